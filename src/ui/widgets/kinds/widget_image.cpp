/*
 * Shows one image layer as the root of a widget and keeps five of the layer's settings in fields
 * of its own. The public constructors first run the private one, which writes the fields' defaults
 * to the layer, and then hand over their content. The setters store a value and pass it on, and
 * the getters read the stored one.
 */
#include "ui/widgets/kinds/widget_image.h"

namespace Mirath::UIEngine {

WidgetImage::WidgetImage(const Vector2f& size) : Widget(size) {
    // Read back from the base class, so that the layer takes the size the widget really has.
    const Vector2f adjusted = getSize();
    setRootLayer(imageLayer);
    imageLayer->setName("ImageLayer");
    imageLayer->setSize(adjusted);
    imageLayer->setContentRect(contentRect);
    imageLayer->setPreMultipliedRGBAEnabled(preMultipliedRGBA);
    imageLayer->setBlendMode(blendMode);
    imageLayer->setColor(color);
    imageLayer->setAlphaBlendingEnabled(alphaBlending);
}

WidgetImage::WidgetImage(const Image::Color& fill, const Vector2f& size) : WidgetImage(size) {
    setColor(fill);
}

WidgetImage::WidgetImage(const SmartPtr<Image::Image>& image, const Vector2f& size) : WidgetImage(size) {
    if (image)
        setImage(image);
}

WidgetImage::WidgetImage(const SmartPtr<Image::ImageNinePatch>& image, const Vector2f& size)
    : WidgetImage(size) {
    if (image)
        setNinePatchImage(image);
}

WidgetImage::WidgetImage(const SmartPtr<GraphicBuffer>& bitmap, const Vector2f& size) : WidgetImage(size) {
    setBitmap(bitmap);
}

WidgetImage::WidgetImage(const SmartPtr<GraphicBuffer>& bitmap, const Image::NinePatchInfo& description,
                         const Vector2f& size)
    : WidgetImage(size) {
    setNinePatchBitmap(bitmap, description);
}

void WidgetImage::setContentRect(const Vector4f& rect) {
    contentRect = rect;
    // The field is written first, as this call may end the widget; the temporary pointer keeps the
    // layer alive until the statement is over.
    holdLayer()->setContentRect(rect);
}

void WidgetImage::setPreMultipliedRGBAEnabled(bool on) {
    preMultipliedRGBA = on;
    holdLayer()->setPreMultipliedRGBAEnabled(on);
}

void WidgetImage::setBlendMode(int mode) {
    blendMode = mode;
    holdLayer()->setBlendMode(mode);
}

void WidgetImage::setColor(const Image::Color& newColor) {
    color = newColor;
    holdLayer()->setColor(newColor);
}

void WidgetImage::setAlphaBlendingEnabled(bool on) {
    alphaBlending = on;
    holdLayer()->setAlphaBlendingEnabled(on);
}

} // namespace Mirath::UIEngine
