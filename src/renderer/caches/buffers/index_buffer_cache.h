#pragma once

// The render cache of an index buffer, which draws with it. Render thread, context current.

#include "renderer/caches/buffers/buffer_cache.h"

#include <limits>

namespace Mirath::GraphicsEngine {

class IndexBufferCache final : public MirroringBufferCache<EngineModel::IndexBuffer> {
public:
    using MirroringBufferCache::MirroringBufferCache;

    void validate(RenderOpenGL& render) override;

    // Draws the first `count` indices, or as many as there are. Without `mode`, as the buffer's primitives.
    void draw(RenderOpenGL& render, std::size_t count, GLenum mode);
    void draw(RenderOpenGL& render, std::size_t count = std::numeric_limits<std::size_t>::max());

private:
    std::atomic<std::uint32_t> indexCount = 0;
    std::atomic<GLenum> primitiveMode = GL_POINTS;
};

template <>
struct CacheOf<EngineModel::IndexBuffer> : SharedCacheKind<IndexBufferCache> {};

} // namespace Mirath::GraphicsEngine
