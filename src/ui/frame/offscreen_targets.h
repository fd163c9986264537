#pragma once

// The textures and targets into which screenshots, filters, transitions and OpenGL layers draw. They belong
// to the thread that draws.

#include "core/math/saturate.h"
#include "scene_model/textures/render_target.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

// Sizes are floats in layers and whole pixels in targets.
[[nodiscard]] inline Vector2i toPixels(const Vector2f& size) {
    return {Math::saturate<int>(size.x), Math::saturate<int>(size.y)};
}

[[nodiscard]] inline Vector2f toFloats(const Vector2i& size) {
    return {float(size.x), float(size.y)};
}

// RGBA bytes, filtered linearly, clamped at the edges.
[[nodiscard]] SmartPtr<EngineModel::Texture2DAttachmentProperty> createColorTexture(bool mipmaps);

[[nodiscard]] SmartPtr<EngineModel::RenderTargetToTexture>
createTarget(const Vector2i& size, const SmartPtr<EngineModel::Texture2DAttachmentProperty>& colors);

struct RenderBuffers {
    bool depth = false;
    bool stencil = false;
    bool canBePacked = false; // the renderer has one buffer for both
};
void attachRenderBuffers(EngineModel::RenderTarget& target, const RenderBuffers& buffers);

} // namespace Mirath::UIEngine
