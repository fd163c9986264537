#pragma once

// Where a camera draws when it does not draw to the window, and the render buffers that can be attached
// there. The engine's targets lock themselves: they may be changed while they are drawn into.

#include "api/render/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/render_target.h"

#include <algorithm>
#include <cstdint>

namespace Qenx {

// Pixels that only the renderer sees; it has the size of the target that it is drawn with.
class RenderBuffer : public HandleOf<EngineModel::StubAttachment> {
public:
    explicit RenderBuffer(std::uint32_t internalFormat = EngineModel::InternalFormat::Depth16)
        : HandleOf(makeHandleOfNew<Native>(internalFormat)) {}

    [[nodiscard]] std::uint32_t getInternalFormat() const { return native().getInternalFormat(); }
};

// Attachment points outside 0 to 10 are ignored.
class RenderTarget : public HandleOf<EngineModel::RenderTarget> {
public:
    RenderTarget() : HandleOf(makeHandleOfNew<Native>()) {}
    explicit RenderTarget(const SmartPtr<Native>& target) : HandleOf(makeHandle(target)) {}

    void attachTexture2D(int point, const Texture2DAttachmentProperty& texture, std::uint32_t level) {
        native().attachTexture2D(EngineModel::AttachmentPoint(point),
                                 toNative<EngineModel::Texture2DAttachmentProperty>(texture), level);
    }
    void attachRenderBuffer(int point, const RenderBuffer& buffer) {
        native().attachRenderBuffer(EngineModel::AttachmentPoint(point),
                                    toNative<EngineModel::StubAttachment>(buffer));
    }
    void detach(int point) { native().detach(EngineModel::AttachmentPoint(point)); }

    void setSize(int width, int height) { native().setSize(std::max(width, 1), std::max(height, 1)); }
    [[nodiscard]] std::uint32_t getWidth() const { return native().getWidth(); }
    [[nodiscard]] std::uint32_t getHeight() const { return native().getHeight(); }
    void setAntiAliasingType(std::uint32_t type) { native().setAntiAliasingType(type); }
    [[nodiscard]] std::uint32_t getAntiAliasingType() const { return native().getAntiAliasingType(); }
};

// The kind that gets a framebuffer of its own.
class RenderTargetToTexture : public RenderTarget {
public:
    RenderTargetToTexture() : RenderTarget(SmartPtr<Native>(new EngineModel::RenderTargetToTexture)) {}
};

} // namespace Qenx
