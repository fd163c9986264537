/*
 * Keeps a GL_TEXTURE_2D in step with a canvas property. Each validation binds the texture,
 * creating it when there is none, then brings in the pending buffer, then the patches, and sets
 * the wrap modes last. A buffer with a platform handle is attached as an EGL image; when it has
 * none or that fails, its pixels are locked and copied. `copied` remembers the shape of the
 * storage that a copy defined, so that the next buffer of that shape can overwrite it in place.
 */
#include "renderer/caches/textures/render_texture_2d_native_cache.h"

#include "core/logging/log_always.h"
#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/exception.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include <EGL/egl.h>

namespace Mirath::GraphicsEngine {

namespace {

using EngineModel::GraphicBuffer;
using EngineModel::GraphicBufferLock;
using EngineModel::Texture2DProperty;
using Image::ColorConfig;

struct CopiedSpace {
    std::uint32_t space;
    std::uint32_t pixelFormat; // the only one that is copied
    TexelFormat format;
    const char* refusal;
};

constexpr CopiedSpace copiedSpaces[] = {
    {ColorConfig::RGB,
     ColorConfig::RGB565,
     {GL_RGB, GL_RGB, GL_UNSIGNED_SHORT_5_6_5},
     "RenderTexture2DNativeCache::validateCopy() RGB supported only with 565"},
    {ColorConfig::RGBA,
     ColorConfig::Byte,
     {GL_RGBA, GL_RGBA, GL_UNSIGNED_BYTE},
     "RenderTexture2DNativeCache::validateCopy() RGBA supported only with 8888"},
    {ColorConfig::BGRA,
     ColorConfig::Byte,
     {GL_RGBA, GL_BGRA_EXT, GL_UNSIGNED_BYTE},
     "RenderTexture2DNativeCache::validateCopy() BGRA supported only with 8888"},
    {ColorConfig::Grayscale,
     ColorConfig::Byte,
     {GL_LUMINANCE, GL_LUMINANCE, GL_UNSIGNED_BYTE},
     "RenderTexture2DNativeCache::validateCopy() Grayscale supported only with UNSIGNED BYTE"},
};

// The first row with the buffer's space decides. An RGB buffer that isn't RGB565 throws with that
// row's text, and so does a space without a row, with a general one.
const TexelFormat& getCopyFormat(const GraphicBuffer& buffer) {
    for (const CopiedSpace& copied : copiedSpaces) {
        if (copied.space != buffer.getSpace())
            continue;
        if (copied.pixelFormat != buffer.getFormat())
            throw Exception(Exception::InvalidArgument, copied.refusal);
        return copied.format;
    }
    throw Exception(Exception::InvalidArgument,
                    "RenderTexture2DNativeCache::validateCopy() Uncompatible buffer format");
}

Texture2DProperty::Pixels getPixels(const GraphicBufferLock& lock, const GraphicBuffer& buffer) {
    return {lock.get(), buffer.getSize(), buffer.getRowSize()};
}

} // namespace

// Makes no OpenGL call. `copied` and `wrapModes` describe the forgotten texture: if they stayed,
// the next one would be overwritten in place without having storage, or would miss its wrap modes.
void RenderTexture2DNativeCache::forgetObjects() {
    textureName = 0;
    image.reset();
    copied.reset();
    wrapModes.reset();
}

void RenderTexture2DNativeCache::release(RenderOpenGL& render) {
    ModelCache::release(render);
    image.reset();
    if (textureName != 0)
        render.deleteTextures(1, &textureName);
    textureName = 0;
}

void RenderTexture2DNativeCache::bind(RenderOpenGL& render, std::uint32_t unit) {
    validateAt(render, unit);
    render.bindTexture(unit, GL_TEXTURE_2D, textureName);
}

void RenderTexture2DNativeCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith(render, [&] {
        model->takeChanges();
        if (textureName == 0)
            createTexture(render, unit);
        else
            render.bindTexture(unit, GL_TEXTURE_2D, textureName);
        showChanges();
        applyWrapModes(render);
    });
}

void RenderTexture2DNativeCache::showChanges() {
    const auto buffer = model->takeGraphicBuffer();
    const auto patches = model->getPatches();
    // Both steps can throw, for example for a format that has no row in `copiedSpaces`. The buffer
    // and the patches then go back to the property, so that a later validation can try again.
    try {
        if (buffer && !showBuffer(*buffer))
            copyBuffer(*buffer);
        copyPatches(patches); // they are newer than the buffer
    } catch (...) {
        model->putBack(buffer, patches);
        throw;
    }
}

void RenderTexture2DNativeCache::createTexture(RenderOpenGL& render, std::uint32_t unit) {
    glGenTextures(1, &textureName);
    render.bindTexture(unit, GL_TEXTURE_2D, textureName);
    setFilters(render, GL_TEXTURE_2D, *model, false);
    // Only level 0 is ever filled here. Drivers that can't be told so got a filter without mipmaps
    // from setFilters().
    setLastLevel(render, GL_TEXTURE_2D, 0);
}

// False tells the caller to copy the pixels instead. Both making the image and attaching it to the
// bound texture have to succeed.
bool RenderTexture2DNativeCache::showBuffer(const GraphicBuffer& buffer) {
    if (buffer.getNativeBuffer() == nullptr)
        return false;
    std::int32_t error = image.create(buffer);
    if (error == EGL_SUCCESS)
        error = image.showIn(GL_TEXTURE_2D);
    if (error != EGL_SUCCESS) {
        Logging::logAlways(Logging::Priority::Debug, "Core",
                           "RenderTexture2DNativeCache: copies a buffer that has no image: error code %d",
                           error);
        image.reset();
        return false;
    }
    copied.reset(); // the next copy must not go into the platform's buffer
    return true;
}

void RenderTexture2DNativeCache::copyBuffer(GraphicBuffer& buffer) {
    // The format is looked up before the lock, so an unsupported buffer throws without having been
    // locked.
    const Copied shape{buffer.getWidth(), buffer.getHeight(), getCopyFormat(buffer)};
    const GraphicBufferLock lock(buffer);
    if (lock.get() == nullptr) {
        Logging::logAlways(Logging::Priority::Error, "Core",
                           "RenderTexture2DNativeCache: the pixels of a buffer are not accessible");
        return;
    }
    // The storage fits already: a 256 x 128 buffer after another one of the same format only
    // replaces the texels from 0, 0 to 256, 128.
    if (shape == copied) {
        const Texture2DProperty::Region whole{
            0, 0, 0, 0, static_cast<std::int32_t>(shape.width), static_cast<std::int32_t>(shape.height)};
        uploadRegion(whole, shape.format, getPixels(lock, buffer));
        return;
    }
    // Cleared before the upload, so that a failed one leaves no shape behind and the next copy
    // defines the level anew. Defining it also detaches the texture from an image shown before,
    // which is why the image is let go only afterwards.
    copied.reset();
    if (!uploadImage(GL_TEXTURE_2D, 0, shape.width, shape.height, shape.format, getPixels(lock, buffer)))
        return;
    copied = shape;
    isPowerOfTwo = GraphicsEngine::isPowerOfTwo(shape.width, shape.height);
    image.reset(); // nobody sees it any more
}

// Goes in the order of the list, so where patches overlap the later one wins. An empty region is
// skipped before its format is looked at, and a patch without accessible pixels is left out.
void RenderTexture2DNativeCache::copyPatches(const std::vector<Texture2DProperty::Patch>& patches) {
    for (const Texture2DProperty::Patch& patch : patches) {
        const Texture2DProperty::Region region = patch.getUploadRegion();
        if (region.isEmpty())
            continue;
        const TexelFormat& format = getCopyFormat(*patch.buffer);
        const GraphicBufferLock lock(*patch.buffer);
        if (lock.get() != nullptr)
            uploadRegion(region, format, getPixels(lock, *patch.buffer));
    }
}

// Has to run after showChanges(), because a copy can change `isPowerOfTwo`. On a device that
// repeats only powers of two, a canvas that goes from 256 x 256 to 300 x 200 changes from the
// property's modes to clamping here. Modes that are already set cost no OpenGL call.
void RenderTexture2DNativeCache::applyWrapModes(RenderOpenGL& render) {
    using EngineModel::TextureWrap;
    std::pair<std::uint32_t, std::uint32_t> wanted{model->getWrapS(), model->getWrapT()};
    if (!canRepeat(render, isPowerOfTwo))
        wanted = {TextureWrap::ClampToEdge, TextureWrap::ClampToEdge};
    if (wanted == wrapModes)
        return;
    setWrapModes(GL_TEXTURE_2D, wanted.first, wanted.second);
    wrapModes = wanted;
}

void RenderTexture2DNativeCache::lock() {
    throw Exception(Exception::InvalidOperation,
                    "RenderTexture2DNativeCache::lock() called - OBSOLETE AND REMOVED");
}

void RenderTexture2DNativeCache::unlock() {
    throw Exception(Exception::InvalidOperation,
                    "RenderTexture2DNativeCache::unlock() called - OBSOLETE AND REMOVED");
}

} // namespace Mirath::GraphicsEngine
