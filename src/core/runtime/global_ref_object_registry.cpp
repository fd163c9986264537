#include "core/runtime/global_ref_object_registry.h"

#include "core/runtime/exception.h"

namespace Mirath::Runtime {

namespace {

JNIEnv* requireEnv(const char* text) {
    JNIEnv* const env = JavaMachine::getEnv();
    if (env == nullptr)
        throw Exception(Exception::IllegalState, text);
    return env;
}

} // namespace

bool GlobalRefObjectRegistry::registerObject(const void* aKey, jobject aObject) {
    JNIEnv* const env =
        requireEnv("GlobalRefObjectRegistry::registerObject(void* aKey, jobject aObject), JNIEnv is NULL");
    LockGuard guard(mutex);
    const auto [entry, added] = objects.emplace(aKey, nullptr);
    if (!added)
        throw Exception(Exception::IllegalState,
                        "GlobalRefObjectRegistry::registerObject(void* aKey, jobject aObject), "
                        "object with specified key is already exists");
    entry->second = env->NewGlobalRef(aObject);
    return true;
}

bool GlobalRefObjectRegistry::unregisterObject(const void* aKey) {
    JNIEnv* const env = requireEnv("GlobalRefObjectRegistry::unregisterObject(void* aKey), JNIEnv is NULL");
    LockGuard guard(mutex);
    const auto entry = objects.find(aKey);
    if (entry == objects.end())
        return true;
    env->DeleteGlobalRef(entry->second);
    objects.erase(entry);
    return true;
}

jobject GlobalRefObjectRegistry::getObject(const void* aKey) {
    JNIEnv* const env = requireEnv("GlobalRefObjectRegistry::getObject(void* aKey), JNIEnv is NULL");
    LockGuard guard(mutex);
    const auto entry = objects.find(aKey);
    return entry != objects.end() ? env->NewLocalRef(entry->second) : nullptr;
}

} // namespace Mirath::Runtime
