#pragma once

// A graphic-buffer texture that shows an image without copying its pixels. Its buffer keeps the image until
// the renderer has uploaded it. Owners and threads as for Property.

#include "image/image.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

namespace Mirath::EngineModel {

class ImageTexture2DProperty : public GraphicBufferTexture2DProperty {
public:
    using GraphicBufferTexture2DProperty::GraphicBufferTexture2DProperty;
    ImageTexture2DProperty() = default;
    ImageTexture2DProperty(const ImageTexture2DProperty& source) = default;
    ImageTexture2DProperty(const ImageTexture2DProperty& source, Sharing sharing)
        : GraphicBufferTexture2DProperty(source, sharing), image(source.image) {}

    [[nodiscard]] SmartPtr<Property> clone() const override;
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::ImageTexture2DProperty";
    }

    void setImage(const SmartPtr<Image::Image>& newImage);
    // Empty once it has ended.
    [[nodiscard]] SmartPtr<Image::Image> getImage() const { return image.lock(); }

protected:
    [[nodiscard]] SmartPtr<Property> makeTwin() const override;

private:
    WeakPtr<Image::Image> image;
};

} // namespace Mirath::EngineModel
