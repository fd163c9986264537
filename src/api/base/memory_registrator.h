#pragma once

// An object registry written in Java. Making one installs it for the whole process, so that belongs to the
// start; it is then called on any thread. If it ends while installed, the engine's default registry is back.

#include "api/base/adapter.h"

#include <jni.h>

namespace Qenx {

class MemoryRegistrator : public AdapterOwner {
public:
    MemoryRegistrator();
    virtual ~MemoryRegistrator();

    virtual bool Register(jobject object, long long address) = 0;
    virtual bool Deregister(long long address) = 0;
    // Between these two the engine depends on the Java object at this address.
    virtual bool AddToManagementList(long long address) = 0;
    virtual bool RemoveFromManagementList(long long address) = 0;
    // A new local reference, or null.
    virtual jobject GetObjectByPointer(long long address) = 0;
};

} // namespace Qenx
