/*
 * Uploads a texture from client memory and then applies patches to parts of it. validateAt sends
 * the full levels first, since the patches write over them, and has the model discard its data
 * after both. Filters and wrap modes come last, because they depend on what the uploads found out:
 * whether the mipmaps are complete and whether the size is a power of two.
 */
#include "renderer/caches/textures/render_texture_2d_cache.h"

#include "core/logging/log_always.h"
#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

namespace Mirath::GraphicsEngine {

using EngineModel::Texture2DProperty;
using EngineModel::TextureWrap;

RenderTexture2DCache::RenderTexture2DCache(RenderOpenGL& render, Texture2DProperty& property)
    : ModelCache(render, getPictureOf(property), std::uint32_t(GL_TEXTURE_2D)) {}

void RenderTexture2DCache::validateAt(RenderOpenGL& render, std::uint32_t unit) {
    validateWith(render, [&] {
        model->takeChanges();
        bindTexture(render, unit);
        uploadLevels(render, *model, levels);
        uploadPatches(render);
        model->discardData();

        setFilters(render, target, *model, levels.isComplete);
        // OpenGL ES 2 on its own can't repeat a texture of, say, 300 by 200, which would then
        // sample as black; unless canRepeat allows it, such a texture is clamped to its edges.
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
        // A patch that does not fit is logged and left out; the others still go up.
        if (!model->canHold(patch)) {
            Logging::logAlways(Logging::Priority::Error, "Core", "A patch does not fit its texture");
            continue;
        }
        const EngineModel::GraphicBufferLock lock(*patch.buffer);
        if (lock.get() != nullptr)
            isChanged |= uploadRegion(region, format,
                                      {lock.get(), patch.buffer->getSize(), patch.buffer->getRowSize()});
    }
    // Done once after the loop instead of per patch. The isComplete set here is what setFilters
    // gets next in validateAt.
    if (isChanged && model->isGenerateMipmapsEnabled() && canGenerateMipmaps(render, format)) {
        generateMipmaps(render, target);
        levels.isComplete = true;
    }
}

} // namespace Mirath::GraphicsEngine
