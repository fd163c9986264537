#pragma once

// The process-wide registry of the factories for graphic buffers and rectangle packers, for each thread. Its
// registries are its bases: getInstance().Runtime::Manager<GraphicBufferFactory>::get(threadKey).

#include "core/runtime/manager.h"
#include "core/system/lifetime_policy_at_exit.h"
#include "core/system/non_copyable.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/rectangle_packer.h"

namespace Mirath::EngineModel {

class EngineModelManager : public Runtime::Manager<GraphicBufferFactory>,
                           public Runtime::Manager<RectanglePackerFactory>,
                           private System::NonCopyable {
public:
    // Created on first use, and again after destroy().
    static EngineModelManager& getInstance();
    // Drops the instance and every registration in it, if there is one.
    static void destroy();

private:
    friend class System::LifetimePolicyAtExit<EngineModelManager>;
    EngineModelManager() = default;
};

} // namespace Mirath::EngineModel
