#pragma once

// The render caches that feed vertex attributes: from a buffer of their own, or from one part of a composite
// buffer. Render thread, context current.

#include "renderer/caches/buffers/buffer_cache.h"
#include "renderer/caches/model_cache.h"

namespace Mirath::GraphicsEngine {

class VertexBufferCache : public IBufferCache {
public:
    using IBufferCache::IBufferCache;

    virtual void bindAsAttribute(RenderOpenGL& render, std::int32_t location) = 0;

    // OpenGL ES has no fixed-function arrays: these always throw.
    void bindAsVertices() const { refuse("bindAsVertices"); }
    void bindAsColor() const { refuse("bindAsColor"); }
    void bindAsTexCoord() const { refuse("bindAsTexCoord"); }

protected:
    [[nodiscard]] virtual const char* getClassName() const = 0;

    std::atomic<std::int32_t> components = 0; // of one vertex

private:
    [[noreturn]] void refuse(const char* operation) const;
};

class SolidVertexBufferCache final
    : public MirroringBufferCache<EngineModel::VertexBuffer, VertexBufferCache> {
public:
    using MirroringBufferCache::MirroringBufferCache;

    void validate(RenderOpenGL& render) override;

    void bindAsAttribute(RenderOpenGL& render, std::int32_t location) override;

private:
    [[nodiscard]] const char* getClassName() const override { return "SolidVertexBufferCache"; }
};

// Has no GL buffer: whoever binds an attribute binds the composite buffer first.
class PartVertexBufferCache final : public ModelCache<EngineModel::PartVertexBuffer, VertexBufferCache> {
public:
    using ModelCache::ModelCache;

    void validate(RenderOpenGL& render) override;
    [[nodiscard]] bool isMetByOthers() const override { return false; } // it uploads nothing

    void bindAsAttribute(RenderOpenGL& render, std::int32_t location) override;

private:
    [[nodiscard]] const char* getClassName() const override { return "PartVertexBufferCache"; }

    std::atomic<std::int32_t> stride = 0;
    std::atomic<std::size_t> offset = 0; // bytes into the composite buffer
};

template <>
struct CacheOf<EngineModel::VertexBuffer> : SharedCacheKind<SolidVertexBufferCache> {};
template <>
struct CacheOf<EngineModel::PartVertexBuffer> : SharedCacheKind<PartVertexBufferCache> {};

} // namespace Mirath::GraphicsEngine
