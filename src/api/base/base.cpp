/*
 * Ends an interface object, body first, and only logs a failed deregistration, since a destructor
 * must not throw.
 */
#include "api/base/base.h"

#include "api/base/log_failure.h"
#include "core/runtime/java_machine.h"

namespace Qenx {

Base::~Base() {
    if (body != nullptr)
        body->destroy();
    if (isRegistered)
        logFailureOf("Base::~Base", [this] { Mirath::Runtime::JavaMachine::unregisterObject(this, false); });
}

} // namespace Qenx
