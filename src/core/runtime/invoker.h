#pragma once

// An invoker lets any thread ask for one call of a listener on the thread that created the invoker. Factories
// are registered for a thread in the RuntimeManager.

#include "core/system/non_copyable.h"

namespace Mirath::Runtime {

class InvokerListener {
public:
    virtual ~InvokerListener() = default;
    virtual void onInvoke() = 0;
};

class Invoker : private System::NonCopyable {
public:
    virtual ~Invoker() = default;

    void invoke() { invokeImpl(); }
    // Has a call of its own, where several plain requests may share one.
    void forceInvoke() { forceInvokeImpl(); }
    // Not owned. Set before the first request.
    void setListener(InvokerListener* invokerListener) { listener = invokerListener; }
    // For the platform's call-back. The listener may destroy the invoker.
    void notifyListener() {
        if (listener != nullptr)
            listener->onInvoke();
    }

protected:
    virtual void invokeImpl() = 0;
    virtual void forceInvokeImpl() { invokeImpl(); }

private:
    InvokerListener* listener = nullptr;
};

class InvokerFactory {
public:
    virtual ~InvokerFactory() = default;
    // The caller owns the invoker.
    [[nodiscard]] virtual Invoker* createInvoker() = 0;
};

} // namespace Mirath::Runtime
