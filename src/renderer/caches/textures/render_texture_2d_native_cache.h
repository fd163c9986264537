#pragma once

// The render cache of a canvas, which gets a whole buffer or patches for each drawing: platform buffers are
// shown as they are, others are copied. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/textures/native_buffer_image.h"
#include "renderer/caches/textures/render_texture_cache.h"
#include "renderer/caches/textures/texture_upload.h"
#include "scene_model/textures/texture_2d_native_property.h"

#include <optional>
#include <utility>

namespace Mirath::GraphicsEngine {

class RenderTexture2DNativeCache final
    : public ModelCache<EngineModel::Texture2DNativeProperty,
                        RenderCacheMix<EngineModel::Texture2DNativePropertyCache>> {
public:
    RenderTexture2DNativeCache(RenderOpenGL& render, EngineModel::Texture2DNativeProperty& property)
        : ModelCache(render, getPictureOf(property)) {}

    void validate(RenderOpenGL& render) override { validateAt(render, 0); }
    void forgetObjects() override;
    void release(RenderOpenGL& render) override;

    void validateAt(RenderOpenGL& render, std::uint32_t unit);
    void bind(RenderOpenGL& render, std::uint32_t unit);

    // Both throw: pixels are handed to the property in buffers.
    void lock() override;
    void unlock() override;

private:
    // The shape of the last full copy.
    struct Copied {
        std::uint32_t width;
        std::uint32_t height;
        TexelFormat format;

        bool operator==(const Copied&) const = default;
    };

    void createTexture(RenderOpenGL& render, std::uint32_t unit);
    void showChanges();
    [[nodiscard]] bool showBuffer(const EngineModel::GraphicBuffer& buffer);
    void copyBuffer(EngineModel::GraphicBuffer& buffer);
    void copyPatches(const std::vector<EngineModel::Texture2DProperty::Patch>& patches);
    void applyWrapModes(RenderOpenGL& render);

    std::uint32_t textureName = 0;
    NativeBufferImage image;
    bool isPowerOfTwo = false;
    std::optional<Copied> copied;
    std::optional<std::pair<std::uint32_t, std::uint32_t>> wrapModes; // as last applied
};

template <>
struct CacheOf<EngineModel::Texture2DNativeProperty> : SharedCacheKind<RenderTexture2DNativeCache> {};

} // namespace Mirath::GraphicsEngine
