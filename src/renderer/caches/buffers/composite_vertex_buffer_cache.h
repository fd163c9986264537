#pragma once

// The render cache of a composite vertex buffer: the GL buffer that the caches of its parts point into, and
// that transform feedback can write. Render thread, context current.

#include "renderer/caches/buffers/buffer_cache.h"

namespace Mirath::GraphicsEngine {

class CompositeVertexBufferCache final : public MirroringBufferCache<EngineModel::CompositeVertexBuffer> {
public:
    using MirroringBufferCache::MirroringBufferCache;

    void validate(RenderOpenGL& render) override;
    void forgetObjects() override;
    void release(RenderOpenGL& render) override;

    void bind(RenderOpenGL& render);
    void bindTransformFeedback(RenderOpenGL& render);
    [[nodiscard]] std::uint32_t getTransformFeedback() const { return transformFeedback; }

private:
    std::uint32_t transformFeedback = 0;
};

template <>
struct CacheOf<EngineModel::CompositeVertexBuffer> : CacheKind<CompositeVertexBufferCache> {};

} // namespace Mirath::GraphicsEngine
