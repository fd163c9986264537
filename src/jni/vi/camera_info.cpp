#include "jni/vi/camera_info.h"

#include "api/vi/scenes/scene_parser_listener.h"
#include "jni/java_arrays.h"
#include "jni/java_lookup.h"
#include "jni/java_text.h"

namespace Qenx::JavaWrapper {

namespace {

constexpr auto matrixType = "Lcom/corvane/android/sdk/zel/base/QEMatrix4f;";

constinit JavaClass matrixClass("com/corvane/android/sdk/zel/base/QEMatrix4f");
constinit JavaMethod newMatrix(matrixClass, "<init>", "([F)V");
constinit JavaMethod getMatrixData(matrixClass, "getData", "()[F");

constinit JavaClass infoClass("com/corvane/android/sdk/zel/vi/QESceneNode$QECameraInfo");
constinit JavaMethod newInfo(infoClass, "<init>", "()V");
constinit JavaField nameField(infoClass, "mName", "Ljava/lang/String;");
constinit JavaField colorField(infoClass, "mColor", "I");
constinit JavaField worldField(infoClass, "mWorld", matrixType);
constinit JavaField projectionField(infoClass, "mProjection", matrixType);

void readMatrix(JNIEnv* env, jobject info, JavaField& field, Matrix4f& value) {
    const auto matrix = checkedRef(env, env->GetObjectField(info, field.get(env)));
    requireNotNull(env, matrix.get() != nullptr, "Array is null");
    checked(env,
            readValue(env, callObjectMethod<jfloatArray>(env, matrix.get(), getMatrixData).get(), value));
}

void writeMatrix(JNIEnv* env, jobject info, JavaField& field, const Matrix4f& value) {
    const auto components = checkedRef(env, createValue(env, value));
    const auto matrix =
        checkedRef(env, env->NewObject(matrixClass.get(env), newMatrix.get(env), components.get()));
    env->SetObjectField(info, field.get(env), matrix.get());
}

} // namespace

bool readCameraInfo(JNIEnv* env, jobject object, CameraInfo& camera) noexcept {
    return guard(env, [&] {
        requireNotNull(env, object != nullptr, "Qenx::CameraInfo const & reference is null");
        const auto name = checkedRef<jstring>(env, env->GetObjectField(object, nameField.get(env)));
        checked(env, readString(env, name.get(), camera.name));
        camera.color = std::uint32_t(env->GetIntField(object, colorField.get(env)));
        readMatrix(env, object, worldField, camera.world);
        readMatrix(env, object, projectionField, camera.projection);
    });
}

jobject createCameraInfo(JNIEnv* env, const CameraInfo& camera) noexcept {
    return createGuarded<jobject>(env, [&] {
        auto info = checkedRef(env, env->NewObject(infoClass.get(env), newInfo.get(env)));
        const auto name = checkedRef(env, createString(env, camera.name));
        env->SetObjectField(info.get(), nameField.get(env), name.get());
        env->SetIntField(info.get(), colorField.get(env), jint(camera.color));
        writeMatrix(env, info.get(), worldField, camera.world);
        writeMatrix(env, info.get(), projectionField, camera.projection);
        return info.release();
    });
}

} // namespace Qenx::JavaWrapper
