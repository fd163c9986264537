#pragma once

// The framebuffer object of a render target, and what is attached to it. Part of a render target's cache.

#include "core/system/smart_ptr.h"
#include "scene_model/textures/render_target.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace Mirath::GraphicsEngine {

class RenderOpenGL;
class Texture2DAttachmentCache;

class Framebuffer {
public:
    void bind() const;
    void forget() { name = 0; }
    void release();

    // Binds the framebuffer and attaches what the first `pointCount` points hold, in place of all before.
    // Returns how many attachments that are. Without a multisample mode, each keeps its own.
    std::size_t attach(RenderOpenGL& render, const EngineModel::RenderTarget::Contents& contents,
                       std::size_t pointCount, std::optional<int> multisampleMode);
    // Throws when nothing can be drawn into the bound framebuffer.
    static void checkStatus();

    // False when the application has lent another texture since.
    [[nodiscard]] bool isCurrent() const;
    // To be called before each drawing into the framebuffer.
    void contentChanges() const;
    [[nodiscard]] bool rendersToEGLImage() const;

private:
    struct AttachedTexture {
        System::SmartPtr<Texture2DAttachmentCache> cache;
        std::uint32_t textureName;
    };

    void detachAll();

    std::uint32_t name = 0;
    std::vector<AttachedTexture> textures;
};

} // namespace Mirath::GraphicsEngine
