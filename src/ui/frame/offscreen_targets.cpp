/*
 * Prepares drawing off the screen in three steps: a caller makes a colour texture, wraps it in a
 * target of a given size, then adds the depth and stencil buffers its drawing needs.
 */
#include "ui/frame/offscreen_targets.h"

namespace Mirath::UIEngine {

using namespace EngineModel;

SmartPtr<Texture2DAttachmentProperty> createColorTexture(bool mipmaps) {
    return SmartPtr<Texture2DAttachmentProperty>(new Texture2DAttachmentProperty(
        mipmaps, InternalFormat::RGBA, DataFormat::RGBA, DataType::UnsignedByte,
        mipmaps ? TextureFilter::LinearMipmapLinear : TextureFilter::Linear, TextureFilter::Linear,
        TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));
}

SmartPtr<RenderTargetToTexture> createTarget(const Vector2i& size,
                                             const SmartPtr<Texture2DAttachmentProperty>& colors) {
    // The sides are cast to unsigned below, so they must not be negative: -1 would become
    // 4294967295.
    SmartPtr<RenderTargetToTexture> target(new RenderTargetToTexture);
    target->setSize(uint32_t(size.x), uint32_t(size.y));
    target->attachTexture2D(ColorAttachment0, colors, 0);
    return target;
}

void attachRenderBuffers(RenderTarget& target, const RenderBuffers& buffers) {
    const auto attach = [&target](AttachmentPoint point, uint32_t format) {
        target.attachRenderBuffer(point, SmartPtr<TextureAttachment>(new StubAttachment(format)));
    };
    // One packed buffer serves both uses. Without canBePacked, the same request falls through to
    // the two branches below and gets separate buffers.
    if (buffers.depth && buffers.stencil && buffers.canBePacked)
        return attach(DepthStencilAttachment, InternalFormat::Depth24Stencil8);
    if (buffers.depth)
        attach(DepthAttachment, InternalFormat::Depth16);
    if (buffers.stencil)
        attach(StencilAttachment, InternalFormat::Stencil8);
}

} // namespace Mirath::UIEngine
