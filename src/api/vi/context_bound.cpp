/*
 * Keeps a weak reference to the Java node of an ended handle and calls its `onEngineEnd` when the
 * body is destroyed.
 */
#include "api/vi/context_bound.h"

#include "api/base/log_failure.h"
#include "api/base/upcall_scope.h"

namespace Qenx {

using namespace Mirath::Runtime;

ContextBoundBody::~ContextBoundBody() {
    if (!deletedNode)
        return;
    logFailureOf("ContextBoundBody", [this] {
        const UpcallScope upcall;
        JNIEnv* const env = upcall.getEnv();
        // Gives null when the node has been collected meanwhile; then there is nobody left to
        // tell.
        const JavaLocalRef<> node(env->NewLocalRef(deletedNode.get()));
        if (node)
            env->CallVoidMethod(node.get(), JavaWrapper::getMethodID(env, node.get(), "onEngineEnd", "()V"));
    });
}

void ContextBoundBody::tellOfEngineEnd(jobject node) {
    deletedNode = JavaWeakRef::create(UpcallScope().getEnv(), node);
}

} // namespace Qenx
