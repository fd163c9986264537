/*
 * Holds what texture caches share: one texture name, created at the first binding and deleted on
 * release.
 */
#include "renderer/caches/textures/render_texture_cache.h"

#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

void RenderTextureCache::release(RenderOpenGL& render) {
    if (textureName != 0)
        render.deleteTextures(1, &textureName);
    // With 0 a second release deletes nothing, and the next bindTexture() creates a new texture.
    textureName = 0;
}

void RenderTextureCache::bind(RenderOpenGL& render, std::uint32_t unit) {
    validateAt(render, unit);
    render.bindTexture(unit, target, textureName);
}

bool RenderTextureCache::bindTexture(RenderOpenGL& render, std::uint32_t unit) {
    const bool isNew = textureName == 0;
    if (isNew)
        glGenTextures(1, &textureName);
    render.bindTexture(unit, target, textureName);
    return isNew;
}

} // namespace Mirath::GraphicsEngine
