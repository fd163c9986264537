/*
 * Keeps one picture for the partner in one of two forms: a watched texture property, or a bitmap
 * with a nine-patch description. `ninePatch` decides which counts. Buffers and images are wrapped
 * until they fit one of these forms. The setters and the texture's own changes raise the image
 * aspect, and the next synchronisation passes the current form on.
 */
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include "image/image_nine_patch.h"
#include "scene_model/graphic_buffers/graphic_buffer_image_wrap.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "ui/visual_layers/kinds/visual_layer_image.h"

namespace Mirath::UIEngine {

using EngineModel::GraphicBufferTexture2DProperty;

namespace {

// An empty image gives an empty buffer, which `setBitmap` takes as no picture.
SmartPtr<EngineModel::GraphicBuffer> wrap(const SmartPtr<Image::Image>& image) {
    return SmartPtr<EngineModel::GraphicBuffer>(image ? new EngineModel::GraphicBufferImageWrap(image)
                                                      : nullptr);
}

} // namespace

WidgetLayerImage::WidgetLayerImage() : partner(SmartPtr<VisualLayerImage>::make()) {
    ImageInvalidator::attach(this, false);
    registerImageValues();
}

// The texture is shared and may outlive the layer, so it must not go on notifying it.
WidgetLayerImage::~WidgetLayerImage() {
    if (texture)
        unwatchProperty(texture);
}

// Dropping the nine-patch makes the texture count again. Setting the same texture twice leaves one
// watch, as the old one is ended first.
void WidgetLayerImage::setTexture(const SmartPtr<Property>& newTexture) {
    ninePatch.reset();
    if (texture)
        unwatchProperty(texture);
    texture = newTexture;
    if (texture)
        watchProperty(texture);
    ImageInvalidator::invalidate();
}

void WidgetLayerImage::setBitmap(const SmartPtr<GraphicBuffer>& buffer) {
    if (!buffer)
        return setTexture(nullptr);
    const SmartPtr<GraphicBufferTexture2DProperty> picture(new GraphicBufferTexture2DProperty);
    // Filled before the layer watches the property, so this does not come back as a notification.
    picture->setGraphicBuffer(buffer);
    bitmap = buffer;
    setTexture(picture);
}

void WidgetLayerImage::setImage(const SmartPtr<Image::Image>& image) {
    setBitmap(wrap(image));
}

// The description is copied. An earlier texture stays and is still watched, but does not count
// until a setter drops the nine-patch.
void WidgetLayerImage::setNinePatchBitmap(const SmartPtr<GraphicBuffer>& buffer,
                                          const Image::NinePatchInfo& description) {
    bitmap = buffer;
    ninePatch = std::make_unique<const Image::NinePatchInfo>(description);
    ImageInvalidator::invalidate();
}

void WidgetLayerImage::setNinePatchImage(const SmartPtr<Image::ImageNinePatch>& image) {
    setNinePatchBitmap(wrap(image), image ? image->getInfo() : Image::NinePatchInfo());
}

void WidgetLayerImage::onNotify(Property* property) {
    // Under a nine-patch the texture is not what is shown, so its changes need no new hand-over.
    if (property == texture.get() && !ninePatch)
        ImageInvalidator::invalidate();
    WidgetLayer::onNotify(property);
}

SmartPtr<VisualLayer> WidgetLayerImage::getVisualLayer() {
    return partner;
}

// The partner may have had the texture's twin of another surface. A nine-patch picture is the partner's own.
void WidgetLayerImage::attachChildrenToGlueLogic() {
    if (texture && !ninePatch)
        ImageInvalidator::invalidate();
    WidgetLayer::attachChildrenToGlueLogic();
}

void WidgetLayerImage::syncWithVisualModel() {
    handOver("a layer's picture", [this] { syncImage(); });
    WidgetLayer::syncWithVisualModel();
}

void WidgetLayerImage::syncImage() {
    if (!ImageInvalidator::isInvalid())
        return;
    // The partner takes the bitmap away, so a second update without a new `setNinePatchBitmap`
    // would have nothing to give.
    if (ninePatch)
        partner->update(bitmap, *ninePatch);
    else
        partner->update(texture);
}

} // namespace Mirath::UIEngine
