/*
 * Keeps a listener's Java object reachable while a request is pending. The constructor stores it
 * with the surface's proxy, under the address of this request, or falls back on hold(). The
 * destructor must undo the same choice, and surfaceProxy, set only on the first path, tells it
 * which one was made.
 */
#include "api/vi/pending_request.h"

#include "api/base/log_failure.h"
#include "api/base/upcall_scope.h"

namespace Qenx {

using namespace Mirath::Runtime;

PendingRequest::PendingRequest(const VISurface* surface, Adapter& adapter, const void* listener)
    : adapter(adapter) {
    if (surface != nullptr) {
        const UpcallScope upcall;
        const JavaMachine::SharedLocalRef proxy = JavaMachine::getObject(surface);
        if (proxy.get() != nullptr) {
            keep(upcall.getEnv(), proxy.get(), JavaMachine::getObject(listener).get());
            surfaceProxy = JavaWeakRef::create(upcall.getEnv(), proxy.get());
        }
    }
    if (surfaceProxy)
        adapter.retain();
    else
        adapter.hold();
}

PendingRequest::~PendingRequest() {
    if (!surfaceProxy) {
        adapter.drop();
        return;
    }
    logFailureOf("PendingRequest", [this] {
        const UpcallScope upcall;
        // A weak reference gives null here once the proxy has been collected; then there is no
        // entry left to clear.
        const JavaLocalRef<> proxy(upcall.getEnv()->NewLocalRef(surfaceProxy.get()));
        if (proxy)
            keep(upcall.getEnv(), proxy.get(), nullptr);
    });
    adapter.unref();
}

void PendingRequest::keep(JNIEnv* env, jobject proxy, jobject listener) const {
    const jmethodID method = JavaWrapper::getMethodID(env, proxy, "keepPending", "(JLjava/lang/Object;)V");
    if (method != nullptr)
        env->CallVoidMethod(proxy, method, reinterpret_cast<jlong>(this), listener);
    JavaWrapper::throwIfJavaExceptionPending(env);
}

} // namespace Qenx
