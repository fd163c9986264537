/*
 * Reads nine-patch data from a Java bitmap and creates the Java canvas on which a bitmap layer is
 * redrawn. Both go through JNI and check for a Java exception before they use a result.
 */
#include "api/vi/pictures.h"

#include "api/base/upcall_scope.h"
#include "image/image_nine_patch.h"
#include "ui/base/exception.h"
#include "ui/widget_layers/kinds/widget_layer_bitmap.h"

#include <vector>

namespace Qenx {

using JavaWrapper::throwIfJavaExceptionPending;
using Mirath::Runtime::JavaLocalRef;

namespace {

// Called after each JNI step, because most JNI functions must not be called while an exception is
// pending.
void requireCanvas(JNIEnv* env) {
    if (env->ExceptionCheck())
        throw Mirath::UIEngine::Exception("Can not create a Canvas");
}

// Looked up once for the process.
struct CanvasClass {
    explicit CanvasClass(JNIEnv* env) {
        const JavaLocalRef<jclass> found(env->FindClass("android/graphics/Canvas"));
        requireCanvas(env);
        constructor = env->GetMethodID(found.get(), "<init>", "(Landroid/graphics/Bitmap;)V");
        requireCanvas(env);
        translate = env->GetMethodID(found.get(), "translate", "(FF)V");
        requireCanvas(env);
        // The local reference ends with this constructor, so the class is kept by a global one.
        // That also keeps the class loaded, on which the two method IDs depend.
        type = static_cast<jclass>(env->NewGlobalRef(found.get()));
    }

    jclass type = nullptr;
    jmethodID constructor = nullptr;
    jmethodID translate = nullptr;
};

} // namespace

Mirath::Image::NinePatchInfo readNinePatch(jobject bitmap) {
    JNIEnv* const env = Mirath::Runtime::JavaMachine::getEnv();
    const jmethodID getChunk = JavaWrapper::getMethodID(env, bitmap, "getNinePatchChunk", "()[B");
    throwIfJavaExceptionPending(env);
    const JavaLocalRef<jbyteArray> chunk(env->CallObjectMethod(bitmap, getChunk));
    throwIfJavaExceptionPending(env);
    // A bitmap without a nine-patch chunk gives null, which is answered with a default
    // NinePatchInfo.
    if (!chunk)
        return {};
    std::vector<jbyte> bytes(std::size_t(env->GetArrayLength(chunk.get())));
    env->GetByteArrayRegion(chunk.get(), 0, jsize(bytes.size()), bytes.data());
    return Mirath::Image::ImageNinePatch::recognizeFromChunk(bytes.data(), bytes.size());
}

JavaLocalRef<> createCanvas(const Mirath::UIEngine::WidgetLayerBitmap& layer, jobject bitmap) {
    const UpcallScope scope;
    JNIEnv* const env = scope.getEnv();
    // If the constructor throws, the static stays uninitialised and the next call repeats the
    // lookup.
    static const CanvasClass canvasClass(env);
    JavaLocalRef<> canvas(env->NewObject(canvasClass.type, canvasClass.constructor, bitmap));
    requireCanvas(env);
    if (!layer.isFullRedraw()) {
        // The bitmap holds only a patch of the layer, so the canvas is shifted back by the patch's
        // origin. With origin (30, 40) it is translated by (-30, -40), and what is drawn at (30,
        // 40) lands on the bitmap's (0, 0).
        const Mirath::Math::Vector2i& origin = layer.getPatchOrigin();
        env->CallVoidMethod(canvas.get(), canvasClass.translate, -float(origin.x), -float(origin.y));
        requireCanvas(env);
    }
    return canvas;
}

} // namespace Qenx
