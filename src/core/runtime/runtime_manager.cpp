/*
 * Hands creation and destruction of the one registry to the lifetime policy, and turns a refused
 * destruction into an exception.
 */
#include "core/runtime/runtime_manager.h"

namespace Mirath::Runtime {

using Policy = System::LifetimePolicyAtExit<RuntimeManager>;

RuntimeManager& RuntimeManager::getInstance() {
    return Policy::getInstance();
}

void RuntimeManager::destroy() {
    if (!Policy::destroyInstance())
        throw Exception(Exception::IllegalState, "Can not destroy the RuntimeManager, already destroyed");
}

} // namespace Mirath::Runtime
