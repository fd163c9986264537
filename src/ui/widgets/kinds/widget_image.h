#pragma once

// A widget whose root layer shows a picture or a colour. Its getters answer what its setters were given,
// whatever has been written to the layer since. UI thread only.

#include "ui/widget_layers/kinds/widget_layer_image.h"
#include "ui/widgets/widget.h"

namespace Mirath::UIEngine {

class WidgetImage : public Widget {
public:
    using GraphicBuffer = EngineModel::GraphicBuffer;

    WidgetImage(const Image::Color& fill, const Vector2f& size);
    WidgetImage(const SmartPtr<Image::Image>& image, const Vector2f& size);
    WidgetImage(const SmartPtr<Image::ImageNinePatch>& image, const Vector2f& size);
    WidgetImage(const SmartPtr<GraphicBuffer>& bitmap, const Vector2f& size);
    WidgetImage(const SmartPtr<GraphicBuffer>& bitmap, const Image::NinePatchInfo& description,
                const Vector2f& size);

    void setTexture(const SmartPtr<Property>& texture) { imageLayer->setTexture(texture); }
    void setBitmap(const SmartPtr<GraphicBuffer>& bitmap) { imageLayer->setBitmap(bitmap); }
    void setImage(const SmartPtr<Image::Image>& image) { imageLayer->setImage(image); }
    void setNinePatchBitmap(const SmartPtr<GraphicBuffer>& bitmap, const Image::NinePatchInfo& description) {
        imageLayer->setNinePatchBitmap(bitmap, description);
    }
    void setNinePatchImage(const SmartPtr<Image::ImageNinePatch>& image) {
        imageLayer->setNinePatchImage(image);
    }

    void setContentRect(const Vector4f& rect);
    [[nodiscard]] const Vector4f& getContentRect() const { return contentRect; }
    void setPreMultipliedRGBAEnabled(bool on);
    [[nodiscard]] bool isPreMultipliedRGBAEnabled() const { return preMultipliedRGBA; }
    void setBlendMode(int mode);
    [[nodiscard]] int getBlendMode() const { return blendMode; }
    void setColor(const Image::Color& newColor);
    [[nodiscard]] Image::Color getColor() const { return color; }
    void setAlphaBlendingEnabled(bool on);
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return alphaBlending; }

    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::WidgetImage"; }

private:
    explicit WidgetImage(const Vector2f& size);

    // Held for a write, which may discard an animation, whose listener may let the widget go.
    [[nodiscard]] SmartPtr<WidgetLayerImage> holdLayer() const { return imageLayer; }

    const SmartPtr<WidgetLayerImage> imageLayer{new WidgetLayerImage};
    Vector4f contentRect{0, 0, 1, 1};
    bool preMultipliedRGBA = false;
    int blendMode = 2;
    Image::Color color{0xFFFFFFFF};
    bool alphaBlending = true;
};

} // namespace Mirath::UIEngine
