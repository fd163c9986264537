/*
 * Gives each pixel block one hidden texture and one EGL image, and copies pixels between block and
 * texture whenever one side is newer. create() fills the texture, uploadChanges() brings in
 * processor writes before a draw, and fetchRendered() or the last destroy() brings drawn pixels
 * back. The unlock count noted at each upload tells whether the processor wrote since. One mutex
 * guards the list and the private context, and the GL work runs inside a PrivateContext::Use.
 */
#include "platform/egl/native_images.h"

#include <algorithm>
#include <cstring>

namespace platform {

namespace {

struct GlFormat {
    GLenum format;
    GLenum type;
};

// The same format serves as internal format and as upload format, because OpenGL ES wants the two
// equal when the internal format is unsized.
GlFormat glFormat(PixelFormat format) {
    switch (format) {
    case PixelFormat::RGBA_8888:
        return {GL_RGBA, GL_UNSIGNED_BYTE};
    case PixelFormat::BGRA_8888:
        return {GL_BGRA_EXT, GL_UNSIGNED_BYTE};
    case PixelFormat::RGB_888:
        return {GL_RGB, GL_UNSIGNED_BYTE};
    case PixelFormat::RGB_565:
        return {GL_RGB, GL_UNSIGNED_SHORT_5_6_5};
    }
    return {GL_RGBA, GL_UNSIGNED_BYTE};
}

// OpenGL ES reads every format as four bytes of red, green, blue and alpha.
void storePixel(PixelFormat format, const uint8_t* rgba, std::byte* target) {
    const uint8_t bgra[] = {rgba[2], rgba[1], rgba[0], rgba[3]};
    // The low bits of each channel are dropped: red 255, green 128 and blue 0 become 31, 32 and 0,
    // which pack to 0xFC00.
    const uint16_t packed = uint16_t(rgba[0] >> 3 << 11 | rgba[1] >> 2 << 5 | rgba[2] >> 3);
    switch (format) {
    case PixelFormat::RGBA_8888:
    case PixelFormat::RGB_888:
        std::memcpy(target, rgba, bytesPerPixel(format));
        break;
    case PixelFormat::BGRA_8888:
        std::memcpy(target, bgra, sizeof bgra);
        break;
    case PixelFormat::RGB_565:
        std::memcpy(target, &packed, sizeof packed);
        break;
    }
}

} // namespace

NativeImages& NativeImages::instance() {
    // Never destroyed: threads may draw until the process is gone.
    static auto* const images = new NativeImages;
    return *images;
}

EGLImage NativeImages::create(const NativeBuffer& buffer) {
    std::lock_guard lock(mutex);
    // Blocks are compared by address, so two NativeBuffers over one block get the same image. Each
    // such create() adds a user and needs its own destroy().
    const auto known = std::ranges::find_if(
        pictures, [&](const auto& picture) { return &*picture->pixels == &*buffer.pixels; });
    if (known != pictures.end()) {
        ++(*known)->users;
        return (*known)->image;
    }
    // The context binds no surface here, so it needs no config. It stays for later images even if
    // this one fails.
    if (!context)
        context = std::make_unique<PrivateContext>(EGL_NO_CONFIG_KHR);
    auto picture = std::make_unique<Picture>();
    picture->pixels = buffer.pixels;
    // On failure nothing enters the list, so a later call for the same buffer starts afresh.
    if (!createHidden(*picture))
        return EGL_NO_IMAGE;
    pictures.push_back(std::move(picture));
    count = int(pictures.size());
    return pictures.back()->image;
}

bool NativeImages::createHidden(Picture& picture) {
    const GlFunctions& gl = mesa()->gl;
    const PixelBlock& block = *picture.pixels;
    const GlFormat format = glFormat(block.format);
    PrivateContext::Use use(*context, EGL_NO_SURFACE);
    gl.glGenTextures(1, &picture.hidden);
    gl.glBindTexture(GL_TEXTURE_2D, picture.hidden);
    // The default filter reads mipmaps, and without them the texture would be incomplete: only
    // level 0 exists.
    gl.glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    gl.glTexImage2D(GL_TEXTURE_2D, 0, GLint(format.format), block.width, block.height, 0, format.format,
                    format.type, nullptr);
    upload(picture);
    // Preserving keeps what upload() just stored; otherwise the pixels would be undefined once the
    // image is made.
    const EGLAttrib attributes[] = {EGL_GL_TEXTURE_LEVEL, 0, EGL_IMAGE_PRESERVED, EGL_TRUE, EGL_NONE};
    picture.image =
        mesa()->egl.createImage(mesa()->display, mesa()->egl.getCurrentContext(), EGL_GL_TEXTURE_2D,
                                reinterpret_cast<EGLClientBuffer>(uintptr_t(picture.hidden)), attributes);
    if (!picture.image)
        gl.glDeleteTextures(1, &picture.hidden);
    return picture.image != EGL_NO_IMAGE;
}

bool NativeImages::destroy(EGLImage image) {
    std::lock_guard lock(mutex);
    const auto found =
        std::ranges::find_if(pictures, [&](const auto& picture) { return picture->image == image; });
    if (found == pictures.end())
        return false;
    Picture& picture = **found;
    // While other users remain, the image and its texture stay as they are.
    if (--picture.users > 0)
        return true;
    PrivateContext::Use use(*context, EGL_NO_SURFACE);
    // The block outlives this picture's texture, so the hook goes first and the drawn pixels are
    // saved before the texture is deleted.
    picture.pixels->fetchRendered = nullptr;
    if (picture.drawnInto)
        download(picture);
    mesa()->egl.destroyImage(mesa()->display, image);
    mesa()->gl.glDeleteTextures(1, &picture.hidden);
    // This frees the picture, so nothing may use the reference after it.
    pictures.erase(found);
    count = int(pictures.size());
    return true;
}

void NativeImages::uploadChanges() {
    // Nobody tells of writes under a lock. A buffer that is drawn into is locked to be read, and uploading it
    // would undo the draws before.
    const auto changed = [](const auto& picture) {
        // Counts are tested for inequality, so a wrapped counter still shows as a change: uploaded
        // 3 against 4 unlocks means new pixels. A block held locked is uploaded at each call,
        // unless it was drawn into.
        return (picture->pixels->isLocked && !picture->drawnInto) ||
               picture->pixels->unlockCount.load(std::memory_order_acquire) != picture->uploaded;
    };
    std::lock_guard lock(mutex);
    // Binding the private context finishes the thread's drawing, which is too costly when no block
    // changed.
    if (std::ranges::none_of(pictures, changed))
        return;
    PrivateContext::Use use(*context, EGL_NO_SURFACE);
    for (const auto& picture : pictures) {
        if (changed(picture))
            upload(*picture);
    }
}

// The private context is bound.
void NativeImages::upload(Picture& picture) {
    const GlFunctions& gl = mesa()->gl;
    const PixelBlock& block = *picture.pixels;
    const GlFormat format = glFormat(block.format);
    // The count is read before the pixels. An unlock during the copy then differs from the noted
    // count, and the next draw uploads again.
    picture.uploaded = block.unlockCount.load(std::memory_order_acquire);
    gl.glBindTexture(GL_TEXTURE_2D, picture.hidden);
    // Rows follow each other at exactly the stride, counted in pixels. With the default alignment
    // of 4, an RGB_888 row of 5 pixels would be taken as 16 bytes instead of 15.
    gl.glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl.glPixelStorei(GL_UNPACK_ROW_LENGTH, block.stride);
    gl.glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, block.width, block.height, format.format, format.type,
                       block.bytes.get());
}

// The private context is bound. What the processor unlocked and no draw has shown yet is newer, and stays.
void NativeImages::download(Picture& picture) {
    const GlFunctions& gl = mesa()->gl;
    PixelBlock& block = *picture.pixels;
    if (block.unlockCount.load(std::memory_order_acquire) != picture.uploaded)
        return;
    // Four bytes a pixel whatever the block's format, so the rows need no padding under the
    // default pack alignment. storePixel() converts them afterwards.
    std::vector<uint8_t> pixels(size_t(block.width) * block.height * 4);
    GLuint framebuffer = 0;
    gl.glGenFramebuffers(1, &framebuffer);
    gl.glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    gl.glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture.hidden, 0);
    gl.glReadPixels(0, 0, block.width, block.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    gl.glBindFramebuffer(GL_FRAMEBUFFER, 0);
    gl.glDeleteFramebuffers(1, &framebuffer);

    const uint8_t* source = pixels.data();
    for (int y = 0; y < block.height; ++y) {
        // The target starts anew at each row because the block's rows may be longer than its
        // width, while the source has no gaps.
        std::byte* target = block.bytes.get() + y * block.rowBytes();
        for (int x = 0; x < block.width; ++x, source += 4, target += bytesPerPixel(block.format))
            storePixel(block.format, source, target);
    }
}

void NativeImages::noteTexture(EGLImage image, GLuint texture) {
    std::lock_guard lock(mutex);
    for (const auto& picture : pictures) {
        // A texture shows one image at a time, so its name leaves every picture before it joins
        // the new one. An unknown image only removes it.
        std::erase(picture->textures, texture);
        if (picture->image == image)
            picture->textures.push_back(texture);
    }
}

void NativeImages::noteRenderTarget(GLuint texture) {
    // A process without such images pays no lock when it attaches textures.
    if (count.load(std::memory_order_relaxed) == 0)
        return;
    std::lock_guard lock(mutex);
    for (const auto& picture : pictures) {
        if (std::ranges::find(picture->textures, texture) == picture->textures.end())
            continue;
        // The mark stays until the picture is destroyed. From here on a held lock no longer causes
        // uploads; an unlock still does.
        picture->drawnInto = true;
        picture->pixels->fetchRendered = &fetchRendered;
    }
}

void NativeImages::fetchRendered(PixelBlock& block) {
    NativeImages& images = instance();
    std::lock_guard lock(images.mutex);
    for (const auto& picture : images.pictures) {
        // A block whose picture is gone by now matches nothing and keeps its bytes.
        if (&*picture->pixels != &block)
            continue;
        PrivateContext::Use use(*images.context, EGL_NO_SURFACE);
        images.download(*picture);
    }
}

} // namespace platform
