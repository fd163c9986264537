#include "jni/vi/conversions.h"

#include "api/render/handles.h"
#include "jni/java_lookup.h"
#include "scene_model/graphic_buffers/graphic_buffer_on_bitmap.h"

namespace Qenx::JavaWrapper {

namespace {

static_assert(sizeof(VILayer*) == sizeof(jlong));

constinit JavaClass configurationClass("com/corvane/android/sdk/zel/vi/QESurfaceConfiguration");

} // namespace

bool readConfiguration(JNIEnv* env, jobject object, SurfaceConfiguration& configuration) noexcept {
    return guard(env, [&] {
        requireNotNull(env, object != nullptr, "Object is null");
        const auto field = [env](const char* name, const char* type) {
            return checked(env, env->GetFieldID(configurationClass.get(env), name, type));
        };
        const auto number = [&](const char* name) { return env->GetIntField(object, field(name, "I")); };
        const auto flag = [&](const char* name) {
            return env->GetBooleanField(object, field(name, "Z")) != 0;
        };
        configuration = {.context = {.redSize = number("mRedSize"),
                                     .greenSize = number("mGreenSize"),
                                     .blueSize = number("mBlueSize"),
                                     .alphaSize = number("mAlphaSize"),
                                     .depthSize = number("mDepthSize"),
                                     .stencilSize = number("mStencilSize"),
                                     .sampleBuffers = number("mSampleBuffers"),
                                     .samples = number("mSamples"),
                                     .recreateSurfaceOnSizeChange = flag("mRecreateSurfaceOnSizeChange"),
                                     .dirtyBoxVisualization = flag("mDirtyBoxVisualization"),
                                     .simpleClipping = flag("mSimpleClipping")},
                         .backgroundThreadCount = number("mBackgroundThreadCount"),
                         .separateThreads = flag("mSeparateThreads"),
                         .vSync = flag("mVSync")};
    });
}

bool readLayers(JNIEnv* env, jlongArray array, std::vector<VILayer*>& layers) noexcept {
    return guard(env, [&] {
        requireNotNull(env, array != nullptr, "std::vector< Qenx::VILayer * > const & reference is null");
        layers.resize(std::size_t(env->GetArrayLength(array)));
        env->GetLongArrayRegion(array, 0, jsize(layers.size()), reinterpret_cast<jlong*>(layers.data()));
    });
}

jlongArray createLayers(JNIEnv* env, const std::vector<VILayer*>& layers) noexcept {
    return createGuarded<jlongArray>(env, [&] {
        const jlongArray array = checked(env, env->NewLongArray(jsize(layers.size())));
        env->SetLongArrayRegion(array, 0, jsize(layers.size()),
                                reinterpret_cast<const jlong*>(layers.data()));
        return array;
    });
}

jobject createBitmapReference(JNIEnv* env, const GraphicBufferHandle& buffer) noexcept {
    return createGuarded<jobject>(env, [&]() -> jobject {
        const auto* const onBitmap = dynamic_cast<EngineModel::GraphicBufferOnBitmap*>(
            static_cast<EngineModel::GraphicBuffer*>(buffer.get()));
        return onBitmap != nullptr ? env->NewLocalRef(onBitmap->getBitmap().get()) : nullptr;
    });
}

} // namespace Qenx::JavaWrapper
