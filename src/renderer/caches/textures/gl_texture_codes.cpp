/*
 * Translates the scene model's texture codes into OpenGL ES constants by looking them up in one
 * table per kind of code. The public functions hand their table to translate, which returns the
 * constant or throws InvalidArgument with a message. The order of the rows is the contract with
 * the scene model: a row inserted in the middle would shift the meaning of the codes after it.
 */
#include "renderer/caches/textures/gl_texture_codes.h"

#include "renderer/exception.h"
#include "renderer/gl_loader/gl.h"

#include <iterator>
#include <span>

namespace Mirath::GraphicsEngine {

namespace {

// A row with a refusal makes translate throw that text; a row without one leaves it null and
// yields its value.
struct Translation {
    std::uint32_t value = 0;
    const char* refusal = nullptr;
};

// The index is the scene model's code.

constexpr Translation internalFormats[] = {
    {GL_LUMINANCE},
    {GL_LUMINANCE_ALPHA},
    {GL_DEPTH_COMPONENT},
    {GL_DEPTH_COMPONENT16},
    {0, "GL_DEPTH_COMPONENT24 not allowed under GLES2"},
    {0, "GL_DEPTH_COMPONENT32 not allowed under GLES2"},
    {GL_STENCIL_INDEX_OES},
    {GL_STENCIL_INDEX8},
    {GL_DEPTH24_STENCIL8_OES},
    {GL_RGB},
    {GL_RGBA},
    {GL_RED},
    {GL_RG},
    {0, "RGBA32F not allowed"},
    {0, "RGB32F not allowed"},
};

// Code 3 gives GL_BGRA_EXT, code 1 throws its refusal, and code 10 is past the end and counts as
// unknown.
constexpr Translation dataFormats[] = {
    {GL_RGB},
    {0, "GL_BGR not allowed under GLES2"},
    {GL_RGBA},
    {GL_BGRA_EXT},
    {GL_LUMINANCE},
    {GL_LUMINANCE_ALPHA},
    {GL_DEPTH_COMPONENT},
    {GL_DEPTH_STENCIL_OES},
    {GL_RED},
    {GL_RG},
};

constexpr Translation dataTypes[] = {
    {GL_UNSIGNED_BYTE},
    {GL_BYTE},
    {GL_UNSIGNED_SHORT},
    {GL_SHORT},
    {GL_UNSIGNED_INT},
    {GL_INT},
    {GL_FLOAT},
    {GL_UNSIGNED_SHORT_5_6_5},
    {GL_UNSIGNED_SHORT_4_4_4_4},
    {GL_UNSIGNED_INT_24_8_OES},
};

constexpr Translation filterTypes[] = {
    {GL_NEAREST},
    {GL_LINEAR},
    {GL_NEAREST_MIPMAP_NEAREST},
    {GL_LINEAR_MIPMAP_NEAREST},
    {GL_NEAREST_MIPMAP_LINEAR},
    {GL_LINEAR_MIPMAP_LINEAR},
};

// Codes 0 and 1 hold their places with refusals, so that 2 still means GL_CLAMP_TO_EDGE.
constexpr Translation wrapTypes[] = {
    {0, "GL_CLAMP not allowed under GLES2"},
    {0, "GL_CLAMP_TO_BORDER not allowed under GLES2"},
    {GL_CLAMP_TO_EDGE},
    {GL_MIRRORED_REPEAT},
    {GL_REPEAT},
};

std::uint32_t translate(std::span<const Translation> table, std::uint32_t code, const char* unknown) {
    // A code past the end becomes a refusal too, so both failures share one throw. With a null
    // text it would return 0 instead, which is why getGLInternalFormat checks the range first.
    const Translation translation = code < table.size() ? table[code] : Translation{0, unknown};
    if (translation.refusal != nullptr)
        throw Exception(Exception::InvalidArgument, translation.refusal);
    return translation.value;
}

} // namespace

// Code 13 throws, but 15, the first past the table, gives 1 without throwing.
std::uint32_t getGLInternalFormat(std::uint32_t code) {
    // The scene model has no further codes.
    return code < std::size(internalFormats) ? translate(internalFormats, code, nullptr) : 1;
}

std::uint32_t getGLDataFormat(std::uint32_t code) {
    return translate(dataFormats, code, "RenderTextureCache::getGLDataFormat: unknown data format");
}

std::uint32_t getGLDataType(std::uint32_t code) {
    return translate(dataTypes, code, "RenderTextureCache::getGLDataType: unknown data type");
}

std::uint32_t getGLFilterType(std::uint32_t code) {
    return translate(filterTypes, code, "RenderTextureCache::getGLFilterType: unknown filter type");
}

std::uint32_t getGLWrapType(std::uint32_t code) {
    return translate(wrapTypes, code, "RenderTextureCache::getGLWrapType: unknown wrap type");
}

} // namespace Mirath::GraphicsEngine
