#pragma once

// Commands that set the uniforms whose values only the renderer knows, and only while it draws: the matrices
// of the current item, the camera, the viewport and the lights. Part of a drawable's command list.

#include "renderer/commands/render_command.h"

#include <optional>

namespace Mirath::GraphicsEngine {

struct ProgramVariable;

// Empty for a uniform that is not one of these.
[[nodiscard]] std::optional<CommandSlot> createCameraLightCommand(const ProgramVariable& uniform);

} // namespace Mirath::GraphicsEngine
