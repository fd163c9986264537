/*
 * Leaves making and dropping the one registry to the lifetime policy, and ignores what
 * `destroyInstance` returns.
 */
#include "scene_model/engine_model_manager.h"

namespace Mirath::EngineModel {

using Policy = System::LifetimePolicyAtExit<EngineModelManager>;

EngineModelManager& EngineModelManager::getInstance() {
    return Policy::getInstance();
}

void EngineModelManager::destroy() {
    static_cast<void>(Policy::destroyInstance());
}

} // namespace Mirath::EngineModel
