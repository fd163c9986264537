/*
 * Connects to the platform's Java emoji factory and fetches pictures for its private-use code
 * points. The constructor looks up the class and its methods, makes an instance and reads the
 * range, and gives up at the first step that fails. Only after all of them is the Java object
 * registered under this one's address, where getBitmap finds it again and the destructor removes
 * it.
 */
#include "ui/text/typefaces/emoji_factory_android.h"

#include "core/runtime/java_failure.h"
#include "core/runtime/java_reference.h"

#include <algorithm>

namespace Mirath::UIEngine {

using Runtime::clearJavaFailure;
using Runtime::JavaLocalRef;
using Runtime::JavaMachine;

// Without a Java VM for this thread, or without the class, the members keep their first values and
// the range stays empty.
EmojiFactoryAndroid::EmojiFactoryAndroid() {
    JNIEnv* const env = JavaMachine::getEnv();
    if (env == nullptr)
        return;
    const JavaLocalRef<jclass> factoryClass(env->FindClass("android/emoji/EmojiFactory"));
    if (!clearJavaFailure(*env))
        connect(*env, factoryClass.get());
}

void EmojiFactoryAndroid::connect(JNIEnv& env, jclass factoryClass) {
    const jmethodID newInstance =
        env.GetStaticMethodID(factoryClass, "newAvailableInstance", "()Landroid/emoji/EmojiFactory;");
    // A failed lookup leaves an exception pending, and JNI allows hardly any call until it is
    // cleared. That is why each lookup clears its own.
    clearJavaFailure(env);
    const auto findMethod = [&](const char* name, const char* signature) {
        const jmethodID method = env.GetMethodID(factoryClass, name, signature);
        clearJavaFailure(env);
        return method;
    };
    const jmethodID getPicture = findMethod("getBitmapFromAndroidPua", "(I)Landroid/graphics/Bitmap;");
    const jmethodID getMinimum = findMethod("getMinimumAndroidPua", "()I");
    const jmethodID getMaximum = findMethod("getMaximumAndroidPua", "()I");
    if (newInstance == nullptr || getPicture == nullptr || getMinimum == nullptr || getMaximum == nullptr)
        return;

    const JavaLocalRef<> instance(env.CallStaticObjectMethod(factoryClass, newInstance));
    if (clearJavaFailure(env) || !instance)
        return;
    const jint minimum = env.CallIntMethod(instance.get(), getMinimum);
    if (clearJavaFailure(env))
        return;
    const jint maximum = env.CallIntMethod(instance.get(), getMaximum);
    if (clearJavaFailure(env))
        return;

    // Comes after everything that can fail, so a bitmapMethod that is set means that there is a
    // partner to unregister.
    JavaMachine::registerObject(this, instance.get(), true);
    bitmapMethod = getPicture;
    // A negative bound would turn into a huge unsigned number, so it becomes 0.
    minimumPua = uint32_t(std::max(minimum, 0));
    maximumPua = uint32_t(std::max(maximum, 0));
}

EmojiFactoryAndroid::~EmojiFactoryAndroid() {
    // While the process exits, the Java VM may be gone.
    if (bitmapMethod != nullptr && JavaMachine::getEnv() != nullptr)
        JavaMachine::unregisterObject(this, true);
}

jobject EmojiFactoryAndroid::getBitmap(uint32_t codePoint) {
    // The first test is needed because code point 0 would otherwise lie within an empty range of 0
    // to 0.
    if (maximumPua == 0 || codePoint < minimumPua || codePoint > maximumPua)
        return nullptr;
    JNIEnv* const env = JavaMachine::getEnv();
    if (env == nullptr)
        return nullptr;
    // Holds a reference to the partner until the call below is over.
    const JavaMachine::SharedLocalRef partner = JavaMachine::getObject(this);
    if (partner.get() == nullptr)
        return nullptr;
    const jobject bitmap = env->CallObjectMethod(partner.get(), bitmapMethod, jint(codePoint));
    return clearJavaFailure(*env) ? nullptr : bitmap;
}

} // namespace Mirath::UIEngine
