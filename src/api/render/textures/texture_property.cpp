/*
 * Copies a part of a bitmap into a 2D texture. The check that comes before the copy is a function
 * of its own, because the atlas needs it too.
 */
#include "api/render/textures/texture_property.h"

#include "api/render/bitmap.h"
#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

namespace Qenx {

void requireDrawable(const EngineModel::TextureProperty& texture,
                     const EngineModel::Texture2DProperty::Patch& patch) {
    // Only textures made of graphic buffers are asked; one of another class gives null here and
    // passes.
    const auto* const ofBitmaps = dynamic_cast<const EngineModel::GraphicBufferTexture2DProperty*>(&texture);
    if (ofBitmaps != nullptr && !ofBitmaps->canHold(patch))
        throw EngineModel::Exception("The patch has another format than its texture, or reaches beyond it");
}

void Texture2DProperty::addPatch(jobject bitmap, const Vector2i& position, const Recti* sourceRect,
                                 bool recycle) {
    Native& texture = native();
    BitmapArgument source(bitmap, recycle);
    Recti rect = sourceRect != nullptr
                     ? *sourceRect
                     : Recti(0, 0, int(source.get()->getWidth()), int(source.get()->getHeight()));
    // Works on the copy, so the caller's rectangle keeps its corners as given.
    rect.normalize();
    const Native::Patch patch{source.get(), position.x, position.y, rect.x1, rect.y1, rect.x2, rect.y2};
    // Before addPatch, so that a refused patch never gets to the texture and its bitmap is not
    // accepted.
    requireDrawable(texture, patch);
    texture.addPatch(patch);
    source.accept();
}

} // namespace Qenx
