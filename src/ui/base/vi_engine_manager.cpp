/*
 * Leaves creation and destruction of the single manager to the lifetime policy, and turns its
 * report of nothing to destroy into an exception.
 */
#include "ui/base/vi_engine_manager.h"

#include "ui/base/exception.h"

namespace Mirath::UIEngine {

using Policy = System::LifetimePolicyAtExit<VIEngineManager>;

VIEngineManager& VIEngineManager::getInstance() {
    return Policy::getInstance();
}

void VIEngineManager::destroy() {
    if (!Policy::destroyInstance())
        throw Exception("Can not destroy the VIEngineManager, already destroyed");
}

} // namespace Mirath::UIEngine
