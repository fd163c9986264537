#pragma once

// Invokers that a Java peer runs on the message loop of the thread that creates them.

#include "core/runtime/invoker.h"
#include "core/runtime/java_peer.h"

namespace Mirath::Runtime {

class InvokerAndroid : public Invoker {
public:
    InvokerAndroid();

protected:
    void invokeImpl() override;
    void forceInvokeImpl() override;

private:
    JavaPeer peer;
};

class InvokerFactoryAndroid : public InvokerFactory {
public:
    Invoker* createInvoker() override { return new InvokerAndroid; }
};

} // namespace Mirath::Runtime
