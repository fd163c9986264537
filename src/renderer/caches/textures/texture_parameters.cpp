/*
 * Sets the sampling parameters of whatever texture is bound to the target, so callers have to bind
 * first. Much depends on whether the driver accepts a last level: if so, a mipmap filter also
 * works with a single level; if not, setFilters() reduces it.
 */
#include "renderer/caches/textures/texture_parameters.h"

#include "renderer/caches/textures/gl_texture_codes.h"
#include "renderer/context/gles_library.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/textures/texture_property.h"

namespace Mirath::GraphicsEngine {

namespace {

constexpr std::int32_t lowestPossibleLevel = 1000;

bool canSetLastLevel(const RenderOpenGL& render) {
    return getLoadedVersion() == GLESVersion3 || render.hasExtension("GL_APPLE_texture_max_level");
}

std::uint32_t withoutMipmaps(std::uint32_t filter) {
    // Keeps the filtering within a level and drops the choice between levels:
    // GL_LINEAR_MIPMAP_NEAREST becomes GL_LINEAR, GL_NEAREST_MIPMAP_LINEAR becomes GL_NEAREST.
    const bool isLinear =
        filter == GL_LINEAR || filter == GL_LINEAR_MIPMAP_NEAREST || filter == GL_LINEAR_MIPMAP_LINEAR;
    return isLinear ? GL_LINEAR : GL_NEAREST;
}

void setParameter(std::uint32_t target, std::uint32_t name, std::uint32_t value) {
    glTexParameteri(target, name, static_cast<GLint>(value));
}

} // namespace

void setLastLevel(RenderOpenGL& render, std::uint32_t target, std::int32_t level) {
    if (canSetLastLevel(render))
        glTexParameteri(target, GL_TEXTURE_MAX_LEVEL, level);
}

void generateMipmaps(RenderOpenGL& render, std::uint32_t target) {
    // The texture may still have a lower limit from an earlier upload, and glGenerateMipmap makes
    // no levels beyond the limit.
    setLastLevel(render, target, lowestPossibleLevel);
    glGenerateMipmap(target);
}

void setFilters(RenderOpenGL& render, std::uint32_t target, const EngineModel::TextureProperty& property,
                bool hasMipmaps) {
    const std::uint32_t minFilter = getGLFilterType(property.getMinFilter());
    const bool isUsable = hasMipmaps || canSetLastLevel(render);
    setParameter(target, GL_TEXTURE_MIN_FILTER, isUsable ? minFilter : withoutMipmaps(minFilter));
    setParameter(target, GL_TEXTURE_MAG_FILTER, getGLFilterType(property.getMagFilter()));
}

void setWrapModes(std::uint32_t target, std::uint32_t wrapS, std::uint32_t wrapT) {
    setParameter(target, GL_TEXTURE_WRAP_S, getGLWrapType(wrapS));
    setParameter(target, GL_TEXTURE_WRAP_T, getGLWrapType(wrapT));
}

bool canRepeat(RenderOpenGL& render, bool isPowerOfTwo) {
    return isPowerOfTwo || render.isFeatureSupported(NonPowerOfTwoTextures);
}

} // namespace Mirath::GraphicsEngine
