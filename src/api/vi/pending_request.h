#pragma once

// What the engine holds of a listener while a request waits. The proxy of the surface that is to answer keeps
// the Java object meanwhile: on the registry's management list, a listener that mentions its surface would
// keep a detached one for good. Made on the UI thread; any thread may let go.

#include "api/base/adapter.h"
#include "core/runtime/java_reference.h"

namespace Qenx {

class VISurface;

class PendingRequest : private Mirath::System::NonCopyable {
public:
    // Without a surface, or a proxy that the registry knows, the management list keeps the listener.
    template <typename Interface, typename Kind>
    [[nodiscard]] static Mirath::System::SmartPtr<Interface> create(const VISurface* surface, Kind& adapter) {
        const Mirath::System::SmartPtr<PendingRequest> request(
            new PendingRequest(surface, adapter, adapter.getOwner()));
        return {request, &adapter};
    }
    ~PendingRequest();

private:
    PendingRequest(const VISurface* surface, Adapter& adapter, const void* listener);

    // Null lets the listener go.
    void keep(JNIEnv* env, jobject proxy, jobject listener) const;

    Adapter& adapter;
    Mirath::Runtime::JavaWeakRef surfaceProxy; // it keeps this request's listener, which may lead back to it
};

} // namespace Qenx
