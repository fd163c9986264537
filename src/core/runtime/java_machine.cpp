#include "core/runtime/java_machine.h"

#include "core/runtime/global_ref_object_registry.h"
#include "core/runtime/java_reference.h"
#include "core/runtime/java_text.h"
#include "core/runtime/require_java.h"

#include <algorithm>
#include <utility>

namespace Mirath::Runtime {

namespace {

JavaVM* javaVM = nullptr;
int jniVersion = 0;
jobject classLoader = nullptr; // a global reference for the life of the process
jmethodID loadClass = nullptr;
std::atomic<JavaMachine::ObjectRegistry*> installedRegistry = nullptr;

// Detaches a thread that getEnv() attached: ended threads that stay attached keep the VM from exiting.
struct Attachment {
    bool armed = false;

    ~Attachment() {
        if (armed)
            javaVM->DetachCurrentThread();
    }
};
thread_local Attachment attachment;

// For AttachCurrentThread, which takes a JNIEnv** in the device's jni.h and a void** in the desktop's.
template <typename Env>
JNIEnv* attachWith(jint (JavaVM::*attachCurrentThread)(Env**, void*)) {
    Env* env = nullptr;
    return (javaVM->*attachCurrentThread)(&env, nullptr) == JNI_OK ? static_cast<JNIEnv*>(env) : nullptr;
}

} // namespace

void JavaMachine::setJavaVM(JavaVM* vm, int version) {
    javaVM = vm;
    jniVersion = version;
}

JavaVM* JavaMachine::getJavaVM() {
    return javaVM;
}

JNIEnv* JavaMachine::getEnv() noexcept {
    if (javaVM == nullptr)
        return nullptr;
    void* env = nullptr;
    const jint result = javaVM->GetEnv(&env, jniVersion);
    if (result == JNI_OK)
        return static_cast<JNIEnv*>(env);
    JNIEnv* const attached = attachWith(&JavaVM::AttachCurrentThread);
    if (attached != nullptr && result == JNI_EDETACHED)
        attachment.armed = true;
    return attached;
}

void JavaMachine::detachCurrentThread() noexcept {
    if (javaVM == nullptr)
        return;
    attachment.armed = false;
    javaVM->DetachCurrentThread();
}

void JavaMachine::setApplicationContext(jobject aApplicationContext) {
    constexpr auto operation = "JavaMachine::setApplicationContext(jobject aApplicationContext), ";
    if (classLoader != nullptr)
        return;
    JNIEnv* const env = getEnv();
    requireJava(env, env, operation, "JNIEnv is NULL");

    const JavaLocalRef<jclass> contextClass(requireJava(env, env->FindClass("android/content/Context"),
                                                        operation,
                                                        "Can not find java's class android.content.Context"));
    const jmethodID getClassLoader =
        requireJava(env, env->GetMethodID(contextClass.get(), "getClassLoader", "()Ljava/lang/ClassLoader;"),
                    operation, "Can not get getClassLoader function from android.content.Context");
    const JavaLocalRef<> loader(requireJava(env, env->CallObjectMethod(aApplicationContext, getClassLoader),
                                            operation,
                                            "Can not get get ClassLoader instance from application context"));
    JavaGlobalRef<> keptLoader(requireJava(env, env->NewGlobalRef(loader.get()), operation,
                                           "Can not get global reference on ClassLoader instance"));

    const JavaLocalRef<jclass> loaderClass(requireJava(env, env->FindClass("java/lang/ClassLoader"),
                                                       operation,
                                                       "Can not find java's class java.lang.ClassLoader"));
    loadClass = requireJava(
        env, env->GetMethodID(loaderClass.get(), "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;"),
        operation, "Can not get loadClass function from java.lang.ClassLoader");

    // Kept only now: a failed preparation is tried again by the next start.
    classLoader = keptLoader.release();
}

jclass JavaMachine::findClass(const std::string& aClassName, JNIEnv* aEnv) {
    constexpr auto operation = "JavaMachine::findClass(const std::string& aClassName, JNIEnv *aEnv), ";
    JNIEnv* const env = aEnv != nullptr ? aEnv : getEnv();
    requireJava(env, env, operation, "JNIEnv is NULL");
    requireJava(env, classLoader, operation,
                "ClassLoader is NULL. JavaMachine is used before initialization!");
    requireJava(env, loadClass, operation, "loadClassID is NULL. JavaMachine is used before initialization!");

    // Class loaders take names with dots.
    std::string binaryName = aClassName;
    std::replace(binaryName.begin(), binaryName.end(), '/', '.');
    const JavaLocalRef<jstring> name(env->NewStringUTF(binaryName.c_str()));
    if (!name)
        return nullptr;
    const auto found = static_cast<jclass>(env->CallObjectMethod(classLoader, loadClass, name.get()));
    env->ExceptionCheck(); // as above; the exception itself is the caller's
    return found;
}

void JavaMachine::throwJavaException(JNIEnv* env, const std::exception& exception) {
    if (env == nullptr)
        env = getEnv();
    requireJava(env, env, "JavaMachine::throwJavaException: ", "no java enviroment");
    env->ExceptionClear();
    const JavaLocalRef<jclass> exceptionClass(env->FindClass("java/lang/RuntimeException"));
    if (!exceptionClass) {
        env->ExceptionClear();
        throw std::exception();
    }
    env->ThrowNew(exceptionClass.get(), toJavaText(exception.what()).c_str());
}

void JavaMachine::setObjectRegistry(ObjectRegistry* registry) {
    installedRegistry = registry;
}

JavaMachine::ObjectRegistry* JavaMachine::getObjectRegistry() {
    // Never destroyed: objects that go while the process exits still unregister here.
    static auto* const defaultRegistry = new GlobalRefObjectRegistry;
    ObjectRegistry* const installed = installedRegistry;
    return installed != nullptr ? installed : defaultRegistry;
}

void JavaMachine::registerObject(const void* key, jobject object, bool manage) {
    ObjectRegistry* const registry = getObjectRegistry();
    registry->registerObject(key, object);
    if (manage)
        registry->addToManagementList(key);
}

void JavaMachine::unregisterObject(const void* key, bool managed) {
    ObjectRegistry* const registry = getObjectRegistry();
    if (managed)
        registry->removeFromManagementList(key);
    registry->unregisterObject(key);
}

void JavaMachine::addToManagementList(const void* key) {
    getObjectRegistry()->addToManagementList(key);
}

void JavaMachine::removeFromManagementList(const void* key) {
    getObjectRegistry()->removeFromManagementList(key);
}

JavaMachine::SharedLocalRef JavaMachine::getObject(const void* key) {
    return SharedLocalRef(getObjectRegistry()->getObject(key));
}

JavaMachine::SharedLocalRef::SharedLocalRef(jobject object)
    : object(object), count(new std::atomic<std::uint32_t>(1)) {}

JavaMachine::SharedLocalRef::SharedLocalRef(const SharedLocalRef& other) noexcept
    : object(other.object), count(other.count) {
    ++*count;
}

JavaMachine::SharedLocalRef& JavaMachine::SharedLocalRef::operator=(const SharedLocalRef& other) noexcept {
    SharedLocalRef(other).swap(*this);
    return *this;
}

JavaMachine::SharedLocalRef::~SharedLocalRef() {
    if (--*count != 0)
        return;
    delete count;
    const JavaLocalRef<> deleted(object);
}

void JavaMachine::SharedLocalRef::swap(SharedLocalRef& other) noexcept {
    std::swap(object, other.object);
    std::swap(count, other.count);
}

} // namespace Mirath::Runtime
