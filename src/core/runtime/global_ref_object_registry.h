#pragma once

// The object registry in use until Java installs its own: a map of JNI global references, behind a lock.

#include "core/runtime/java_machine.h"
#include "core/runtime/mutex.h"

#include <map>

namespace Mirath::Runtime {

class GlobalRefObjectRegistry : public JavaMachine::ObjectRegistry {
public:
    bool registerObject(const void* aKey, jobject aObject) override;
    bool unregisterObject(const void* aKey) override;
    bool addToManagementList(const void*) override { return true; }
    bool removeFromManagementList(const void*) override { return true; }
    jobject getObject(const void* aKey) override;

private:
    Mutex mutex;
    std::map<const void*, jobject> objects; // global references, left to the VM when the process exits
};

} // namespace Mirath::Runtime
