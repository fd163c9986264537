/*
 * Wraps an image in a graphic buffer and sets that as level 0 of the base class. The texture
 * itself refers to the image weakly, so getImage may come back empty later.
 */
#include "scene_model/textures/image_texture_2d_property.h"

#include "core/runtime/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer_image_wrap.h"

namespace Mirath::EngineModel {

SmartPtr<Property> ImageTexture2DProperty::clone() const {
    return SmartPtr<Property>(new ImageTexture2DProperty(*this));
}

SmartPtr<Property> ImageTexture2DProperty::makeTwin() const {
    // The pointer is to the base class, for which PicturedTexture was instantiated, but the twin
    // is still an image texture.
    return share(SmartPtr<GraphicBufferTexture2DProperty>(new ImageTexture2DProperty(*this, Sharing())));
}

void ImageTexture2DProperty::setImage(const SmartPtr<Image::Image>& newImage) {
    if (!newImage)
        throw Runtime::NullPointerException(
            "ImageTexture2DProperty::setImage error, - try to set invalid image");
    image = newImage;
    setGraphicBuffer(SmartPtr<GraphicBuffer>(new GraphicBufferImageWrap(newImage)));
}

} // namespace Mirath::EngineModel
