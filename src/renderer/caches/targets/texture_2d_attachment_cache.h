#pragma once

// The texture behind an attachment that is rendered into and then sampled: the renderer's own, one that the
// application lends by name, or one that shows a platform buffer. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/textures/native_buffer_image.h"

#include <atomic>

namespace Mirath::EngineModel {
class GraphicBuffer;
class Texture2DAttachmentProperty;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class Texture2DAttachmentCache final : public ModelCache<EngineModel::Texture2DAttachmentProperty> {
public:
    using ModelCache::ModelCache;

    void validate(RenderOpenGL& render) override { validateAt(render, 0); }
    void forgetObjects() override;
    void release(RenderOpenGL& render) override;

    void validateAt(RenderOpenGL& render, std::uint32_t unit);
    // For sampling; renews the mipmaps when the texture was drawn into.
    void bind(RenderOpenGL& render, std::uint32_t unit);

    // A mode of MultisampleSupport.
    void setMultisampleMode(int mode);
    // To the bound framebuffer, with storage of that size.
    void attachTexture(RenderOpenGL& render, std::uint32_t attachmentPoint, std::uint32_t newWidth,
                       std::uint32_t newHeight, std::uint64_t level);

    // The texture is about to be drawn into.
    void contentChanges() { mipmapsPending = true; }
    // Others read the platform buffer that the texture shows.
    [[nodiscard]] bool isEGLImageBound() const { return eglImageBound; }
    // False for a new texture, and for one whose pixels are somebody else's. Any renderer may ask.
    [[nodiscard]] bool hasStorage() const { return isAllocated; }
    // The lent texture, or else the renderer's own. 0: none yet.
    [[nodiscard]] std::uint32_t getTextureName() const;

private:
    void allocate(RenderOpenGL& render);
    [[nodiscard]] bool showGraphicBuffer();
    void updateMipmaps(RenderOpenGL& render);

    int multisampleMode = 0;
    std::uint32_t width = 1;
    std::uint32_t height = 1;
    std::uint32_t ownTexture = 0;
    std::uint32_t lentTexture = 0;         // as of the last validation
    std::atomic<bool> isAllocated = false; // ownTexture has storage of this size
    bool hasMipmaps = false;
    bool mipmapsPending = false;
    System::SmartPtr<EngineModel::GraphicBuffer> graphicBuffer; // the one that `image` shows
    NativeBufferImage image;
    bool eglImageBound = false;
};

// The size comes with the render target.
template <>
struct CacheOf<EngineModel::Texture2DAttachmentProperty> : SharedCacheKind<Texture2DAttachmentCache, false> {
};

} // namespace Mirath::GraphicsEngine
