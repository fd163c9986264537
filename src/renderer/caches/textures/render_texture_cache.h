#pragma once

// The OpenGL ES texture made from one texture property. Render thread or a builder's thread, its context
// current.

#include "renderer/caches/render_cache.h"

namespace Mirath::GraphicsEngine {

// What a cache mirrors: a texture and its twins have one picture, which outlives each of them.
template <typename Texture>
[[nodiscard]] Texture& getPictureOf(Texture& texture) {
    return static_cast<Texture&>(texture.getPicture());
}

class RenderTextureCache : public RenderCacheMix<> {
public:
    // `target` is what the texture is bound to: GL_TEXTURE_2D and the like.
    RenderTextureCache(RenderOpenGL& render, std::uint32_t target) : RenderCacheMix(render), target(target) {}

    void validate(RenderOpenGL& render) override { validateAt(render, 0); }
    void forgetObjects() override { textureName = 0; }
    void release(RenderOpenGL& render) override;

    // Makes the texture follow its property; what has to be uploaded goes through the unit, which then keeps
    // the texture.
    virtual void validateAt(RenderOpenGL& render, std::uint32_t unit) = 0;
    // For drawing: the texture is up to date and bound.
    virtual void bind(RenderOpenGL& render, std::uint32_t unit);

protected:
    // Creates the texture when there is none. True when it did.
    bool bindTexture(RenderOpenGL& render, std::uint32_t unit);

    const std::uint32_t target;
    std::uint32_t textureName = 0; // 0: none yet
};

} // namespace Mirath::GraphicsEngine
