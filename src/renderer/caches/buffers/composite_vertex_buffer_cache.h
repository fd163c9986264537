#pragma once

// The render cache of a composite vertex buffer: the GL buffer that the caches of its parts point into, and
// that transform feedback can write. Render thread, context current.

#include "renderer/caches/buffers/buffer_cache.h"

namespace Mirath::GraphicsEngine {

class CompositeVertexBufferCache final : public MirroringBufferCache<EngineModel::CompositeVertexBuffer> {
public:
    using MirroringBufferCache::MirroringBufferCache;

    void validate(RenderOpenGL& render) override;

    void bind(RenderOpenGL& render);
    void bindTransformFeedback(RenderOpenGL& render);
};

template <>
struct CacheOf<EngineModel::CompositeVertexBuffer> : SharedCacheKind<CompositeVertexBufferCache> {};

} // namespace Mirath::GraphicsEngine
