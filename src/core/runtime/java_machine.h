#pragma once

// The engine's one point of contact with the Java VM that loaded it. The VM, the application's class loader
// and the object registry are set once at start; all other operations may be called from any thread.

#include <atomic>
#include <cstdint>
#include <exception>
#include <jni.h>
#include <string>

namespace Mirath::Runtime {

class JavaMachine {
public:
    class ObjectRegistry;
    class SharedLocalRef;

    JavaMachine() = delete;

    static void setJavaVM(JavaVM* vm, int version);
    static JavaVM* getJavaVM();

    // The calling thread's environment; null without a VM. A thread that is new to the VM is attached, until
    // it ends or calls detachCurrentThread().
    static JNIEnv* getEnv() noexcept;
    static void detachCurrentThread() noexcept;

    // Takes the application's class loader from its context; only the first success counts.
    static void setApplicationContext(jobject aApplicationContext);

    // A local reference to a class of the application, named as for JNI's FindClass ("com/corvane/..."). A
    // class that is not there gives null and leaves the Java exception pending. `aEnv` may be null.
    static jclass findClass(const std::string& aClassName, JNIEnv* aEnv);

    // Raises a RuntimeException with the text of `exception`, in place of a pending one. `env` may be null.
    static void throwJavaException(JNIEnv* env, const std::exception& exception);

    // The registry is not owned; null returns to the default one, which keeps global references.
    static void setObjectRegistry(ObjectRegistry* registry);
    static ObjectRegistry* getObjectRegistry();

    // These forward to the registry.
    static void registerObject(const void* key, jobject object, bool manage);
    static void unregisterObject(const void* key, bool managed);
    static void addToManagementList(const void* key);
    static void removeFromManagementList(const void* key);
    static SharedLocalRef getObject(const void* key);
};

// Maps a native object's address to the Java object that stands for it.
class JavaMachine::ObjectRegistry {
public:
    virtual ~ObjectRegistry() = default;

    virtual bool registerObject(const void* aKey, jobject aObject) = 0;
    virtual bool unregisterObject(const void* aKey) = 0;
    // While on the list, the Java object is kept alive.
    virtual bool addToManagementList(const void* aKey) = 0;
    virtual bool removeFromManagementList(const void* aKey) = 0;
    // A new local reference, or null.
    virtual jobject getObject(const void* aKey) = 0;
};

// A local reference that the last of its copies deletes. Stays on the thread, and within the native call,
// that made it.
class JavaMachine::SharedLocalRef {
public:
    explicit SharedLocalRef(jobject object);
    SharedLocalRef(const SharedLocalRef& other) noexcept;
    SharedLocalRef& operator=(const SharedLocalRef& other) noexcept;
    ~SharedLocalRef();

    [[nodiscard]] jobject get() const noexcept { return object; }
    void swap(SharedLocalRef& other) noexcept;

private:
    jobject object;
    std::atomic<std::uint32_t>* count;
};

} // namespace Mirath::Runtime
