#pragma once

// The handle of a layer that shows a picture, or without one a rectangle of its colour. Owner and thread as
// for VILayer.

#include "api/vi/layer_kinds/picture_layer.h"
#include "api/vi/pictures.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <cstdint>
#include <jni.h>

namespace Qenx {

class VILayerImage : public PictureLayer {
public:
    using Native = UIEngine::WidgetLayerImage;

    VILayerImage() : PictureLayer(makeBound<Native>()) {}

    void setColor(std::uint32_t argb) { hold<Native>()->setColor(Color(argb)); }
    [[nodiscard]] std::uint32_t getColor() const { return native<Native>().getColor().getValue(); }
    void setBlendMode(int value) { hold<Native>()->setBlendMode(value); }
    [[nodiscard]] int getBlendMode() const { return native<Native>().getBlendMode(); }
    void setAlphaBlendingEnabled(bool value) { hold<Native>()->setAlphaBlendingEnabled(value); }
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return native<Native>().isAlphaBlendingEnabled(); }
    void setPreMultipliedRGBAEnabled(bool value) { hold<Native>()->setPreMultipliedRGBAEnabled(value); }
    [[nodiscard]] bool isPreMultipliedRGBAEnabled() const {
        return native<Native>().isPreMultipliedRGBAEnabled();
    }

    // Both switch premultiplication on; null takes the picture away and leaves that as it is.
    void setBitmap(jobject bitmap, bool recycle) { showBitmap(*hold<Native>(), bitmap, recycle); }
    void setTexture(const Property* texture) {
        const SmartPtr<Native> layer = hold<Native>();
        if (texture == nullptr)
            return layer->setTexture(nullptr);
        layer->setPreMultipliedRGBAEnabled(true);
        layer->setTexture(toNative<EngineModel::Property>(*texture));
    }

private:
    using Color = Mirath::Image::Color;
};

} // namespace Qenx
