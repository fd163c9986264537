#pragma once

// The process-wide registry of what makes renderers, and what is known about the device's OpenGL ES. Any
// thread may use it.

#include "core/runtime/manager.h"
#include "core/system/lifetime_policy_at_exit.h"
#include "core/system/non_copyable.h"
#include "renderer/context/gl_info.h"
#include "renderer/opengl/render_factory.h"

namespace Mirath::GraphicsEngine {

class GraphicsEngineManager : public Runtime::Manager<RenderFactory>, private System::NonCopyable {
public:
    // Created on first use, and again after destroy().
    static GraphicsEngineManager& getInstance();
    static void destroy();

    // Gathered at the first request, and again as long as that fails.
    [[nodiscard]] const GLInfo& getGLInfo();

private:
    friend class System::LifetimePolicyAtExit<GraphicsEngineManager>;
    GraphicsEngineManager() = default;

    GLInfo glInfo;
    Runtime::Mutex gatherMutex;
};

} // namespace Mirath::GraphicsEngine
