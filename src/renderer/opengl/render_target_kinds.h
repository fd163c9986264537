#pragma once

// What the renderer has to know about the kinds of render targets. Render thread.

namespace Mirath::EngineModel {
class Camera;
class RenderTarget;
class RenderTargetExternalRender;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

// Whether the surface shows what the camera draws; otherwise it goes into a texture.
[[nodiscard]] bool drawsOnScreen(const EngineModel::Camera& camera);

// Null for a target of another kind.
[[nodiscard]] EngineModel::RenderTargetExternalRender*
toExternalRenderTarget(EngineModel::RenderTarget& target);

} // namespace Mirath::GraphicsEngine
