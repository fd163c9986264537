#pragma once

// A layer that shows a picture: a texture, a graphic buffer, an image or a nine-patch, tinted with a colour.
// Without a picture it is a rectangle of that colour. UI thread only.

#include "core/system/color.h"
#include "image/nine_patch_info.h"
#include "ui/widget_layers/widget_layer.h"

#include <memory>

namespace Mirath::Image {
class Image;
class ImageNinePatch;
} // namespace Mirath::Image

namespace Mirath::UIEngine {

class VisualLayerImage;

class WidgetLayerImage : public WidgetLayer, public ImageInvalidator {
public:
    WidgetLayerImage();
    ~WidgetLayerImage() override;

    // Each replaces the picture, by none for an empty pointer. The layer follows the changes of a texture;
    // a property that is no 2D texture is logged, and the picture stays.
    void setTexture(const SmartPtr<Property>& newTexture);
    void setBitmap(const SmartPtr<GraphicBuffer>& buffer);
    void setImage(const SmartPtr<Image::Image>& image);
    void setNinePatchBitmap(const SmartPtr<GraphicBuffer>& buffer, const Image::NinePatchInfo& description);
    void setNinePatchImage(const SmartPtr<Image::ImageNinePatch>& image);

    void setColor(const Image::Color& value) { write<&LayerValues::color>(value.toVector4f()); }
    [[nodiscard]] Image::Color getColor() const { return Image::Color(read<&LayerValues::color>()); }
    void setAlphaBlendingEnabled(bool value) { write<&LayerValues::alphaBlendEnabled>(value); }
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return read<&LayerValues::alphaBlendEnabled>(); }
    void setBlendMode(int value) { write<&LayerValues::blendMode>(value); }
    [[nodiscard]] int getBlendMode() const { return read<&LayerValues::blendMode>(); }
    void setPreMultipliedRGBAEnabled(bool value) { write<&LayerValues::premultiplied>(value); }
    [[nodiscard]] bool isPreMultipliedRGBAEnabled() const { return read<&LayerValues::premultiplied>(); }

    [[nodiscard]] SmartPtr<VisualLayer> getVisualLayer() override;
    void syncWithVisualModel() override;
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::WidgetLayerImage"; }

protected:
    void attachChildrenToGlueLogic() override;
    using WidgetLayer::onNotify;
    void onNotify(Property* property) override;
    virtual void syncImage();

private:
    const SmartPtr<VisualLayerImage> partner;
    SmartPtr<Property> texture;
    SmartPtr<GraphicBuffer> bitmap; // the last one given; the partner takes a nine-patch's away
    std::unique_ptr<const Image::NinePatchInfo> ninePatch; // then the picture is the bitmap, not the texture
};

} // namespace Mirath::UIEngine
