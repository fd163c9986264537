#pragma once

// A graphic-buffer texture that shows an image without copying its pixels, and keeps the image until the
// renderer has uploaded it. Owners and threads as for Property.

#include "image/image.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

namespace Mirath::EngineModel {

class ImageTexture2DProperty : public GraphicBufferTexture2DProperty {
public:
    using GraphicBufferTexture2DProperty::GraphicBufferTexture2DProperty;
    ImageTexture2DProperty() = default;

    [[nodiscard]] SmartPtr<Property> clone() const override;
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::ImageTexture2DProperty";
    }
    void discardData() override;

    void setImage(const SmartPtr<Image::Image>& newImage);
    [[nodiscard]] SmartPtr<Image::Image> getImage() const { return image; }

private:
    SmartPtr<Image::Image> image;
};

} // namespace Mirath::EngineModel
