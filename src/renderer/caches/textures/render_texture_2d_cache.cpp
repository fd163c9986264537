#include "renderer/caches/textures/render_texture_2d_cache.h"

#include "core/logging/log_always.h"
#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/texture_format.h"

namespace Mirath::GraphicsEngine {

namespace {

using EngineModel::CompressedType;
using EngineModel::Texture2DProperty;
using EngineModel::TextureWrap;

// The patch is read and stored in the texture's own format.
bool fits(const Texture2DProperty::Patch& patch, const Texture2DProperty::Region& region,
          const Texture2DProperty& texture) {
    return texture.getCompressedType() == CompressedType::None &&
           patch.buffer->getCompressedType() == CompressedType::None &&
           EngineModel::toDataFormat(patch.buffer->getSpace()) == texture.getDataFormat() &&
           EngineModel::toDataType(patch.buffer->getFormat()) == texture.getDataType() && region.x >= 0 &&
           region.y >= 0 && region.x + region.width <= static_cast<std::int64_t>(texture.getWidth(0)) &&
           region.y + region.height <= static_cast<std::int64_t>(texture.getHeight(0));
}

} // namespace

RenderTexture2DCache::RenderTexture2DCache(RenderOpenGL& render, Texture2DProperty& property)
    : ModelCache(render, property, std::uint32_t(GL_TEXTURE_2D)) {}

void RenderTexture2DCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith([&] {
        bindTexture(render, unit);
        uploadLevels(render, *model, levels);
        uploadPatches(render);
        model->discardData();

        setFilters(render, target, *model, levels.isComplete);
        const bool repeats = canRepeat(render, levels.isPowerOfTwo);
        setWrapModes(target, repeats ? model->getWrapS() : TextureWrap::ClampToEdge,
                     repeats ? model->getWrapT() : TextureWrap::ClampToEdge);
    });
}

void RenderTexture2DCache::uploadPatches(RenderOpenGL& render) {
    const std::vector<Texture2DProperty::Patch> patches = model->getPatches();
    if (patches.empty())
        return;
    const TexelFormat format =
        getTexelFormat(model->getInternalFormat(), model->getDataFormat(), model->getDataType());
    bool isChanged = false;
    for (const Texture2DProperty::Patch& patch : patches) {
        const Texture2DProperty::Region region = patch.getUploadRegion();
        if (region.isEmpty())
            continue;
        if (!fits(patch, region, *model)) {
            Logging::logAlways(Logging::Priority::Error, "Core", "A patch does not fit its texture");
            continue;
        }
        const EngineModel::GraphicBufferLock lock(*patch.buffer);
        if (lock.get() != nullptr)
            isChanged |= uploadRegion(region, format,
                                      {lock.get(), patch.buffer->getSize(), patch.buffer->getRowSize()});
    }
    if (isChanged && model->isGenerateMipmapsEnabled() && canGenerateMipmaps(render, format)) {
        generateMipmaps(render, target);
        levels.isComplete = true;
    }
}

} // namespace Mirath::GraphicsEngine
