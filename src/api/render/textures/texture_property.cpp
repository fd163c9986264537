#include "api/render/textures/texture_property.h"

#include "api/render/bitmap.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

namespace Qenx {

void Texture2DProperty::addPatch(jobject bitmap, const Vector2i& position, const Recti* sourceRect,
                                 bool recycle) {
    Native& texture = native();
    BitmapArgument source(bitmap, recycle);
    Recti rect = sourceRect != nullptr
                     ? *sourceRect
                     : Recti(0, 0, int(source.get()->getWidth()), int(source.get()->getHeight()));
    rect.normalize();
    texture.addPatch({source.get(), position.x, position.y, rect.x1, rect.y1, rect.x2, rect.y2});
    source.accept();
}

} // namespace Qenx
