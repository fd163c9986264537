#pragma once

// EGL images of the platform's graphic buffers. On a device such an image is the buffer's memory itself; here
// each buffer has a hidden texture, which follows the processor's writes at the next draw, and whose pixels
// come back when the processor locks a buffer that was drawn into. Any thread.

#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

#include "platform/egl/private_context.h"
#include "platform/graphic_buffer/native_buffer.h"

namespace platform {

class ZEL_PLATFORM_EXPORT NativeImages {
public:
    static NativeImages& instance();

    // Images of one buffer are one image, which each of its users destroys. Null when the driver refuses.
    EGLImage create(const NativeBuffer& buffer);
    // False for an image that is none of these.
    bool destroy(EGLImage image);

    // Before anything is drawn: shows what the processor unlocked since, or holds locked.
    void refresh() {
        if (count.load(std::memory_order_relaxed) > 0)
            uploadChanges();
    }

    // The calling thread's context made a texture of the image, and attached a texture to a framebuffer.
    void noteTexture(EGLImage image, GLuint texture);
    void noteRenderTarget(GLuint texture);

private:
    struct Picture {
        PixelBlockRef pixels;
        GLuint hidden = 0;
        EGLImage image = EGL_NO_IMAGE;
        uint32_t uploaded = 0; // the block's count of unlocks then
        int users = 1;
        bool drawnInto = false;
        std::vector<GLuint> textures; // the application's
    };

    static void fetchRendered(PixelBlock& block);

    NativeImages() = default;
    void uploadChanges();
    bool createHidden(Picture& picture);
    void upload(Picture& picture);
    void download(Picture& picture);

    std::atomic<int> count{0};
    std::mutex mutex;
    std::unique_ptr<PrivateContext> context; // since the first image
    std::vector<std::unique_ptr<Picture>> pictures;
};

} // namespace platform
