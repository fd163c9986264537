#pragma once

// The renderbuffer behind an attachment that nobody samples. Render thread, context current.

#include "renderer/caches/model_cache.h"

namespace Mirath::EngineModel {
class StubAttachment;
}

namespace Mirath::GraphicsEngine {

class StubAttachmentCache final : public ModelCache<EngineModel::StubAttachment> {
public:
    using ModelCache::ModelCache;

    void validate(RenderOpenGL& render) override;
    void forgetObjects() override { renderbuffer = 0; }
    void release(RenderOpenGL& render) override;

    // A mode of MultisampleSupport.
    void setMultisampleMode(int mode);
    // To the bound framebuffer, with storage of that size.
    void attachRenderbuffer(RenderOpenGL& render, std::uint32_t attachmentPoint, std::uint32_t newWidth,
                            std::uint32_t newHeight);

private:
    int multisampleMode = 0;
    std::uint32_t width = 1;
    std::uint32_t height = 1;
    std::uint32_t renderbuffer = 0;
};

template <>
struct CacheOf<EngineModel::StubAttachment> : SharedCacheKind<StubAttachmentCache, false> {};

} // namespace Mirath::GraphicsEngine
