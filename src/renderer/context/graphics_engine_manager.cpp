/*
 * Hands out the one manager through its lifetime policy and gathers the OpenGL ES facts on demand.
 */
#include "renderer/context/graphics_engine_manager.h"

namespace Mirath::GraphicsEngine {

using Policy = System::LifetimePolicyAtExit<GraphicsEngineManager>;

GraphicsEngineManager& GraphicsEngineManager::getInstance() {
    return Policy::getInstance();
}

void GraphicsEngineManager::destroy() {
    (void)Policy::destroyInstance();
}

const GLInfo& GraphicsEngineManager::getGLInfo() {
    if (!glInfo.isValid()) {
        Runtime::LockGuard guard(gatherMutex);
        // Asked again under the mutex, since another thread may have gathered meanwhile.
        if (!glInfo.isValid())
            glInfo.gather();
    }
    return glInfo;
}

} // namespace Mirath::GraphicsEngine
