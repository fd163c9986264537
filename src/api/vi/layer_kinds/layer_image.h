#pragma once

// The handle of a layer that shows a picture, or without one a rectangle of its colour. Owner and thread as
// for VILayer.

#include "api/vi/layer.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <cstdint>

namespace Qenx {

class VILayerImage : public VILayer {
public:
    using Native = UIEngine::WidgetLayerImage;

    VILayerImage() : VILayer(makeBound<Native>()) {}

    void setColor(std::uint32_t argb) { hold<Native>()->setColor(Mirath::Image::Color(argb)); }
    // Switches premultiplication on; null takes the picture away and leaves that as it is.
    void setTexture(const Property* texture) {
        const SmartPtr<Native> layer = hold<Native>();
        if (texture == nullptr)
            return layer->setTexture(UIEngine::emptyPointer<EngineModel::Property>());
        layer->setPreMultipliedRGBAEnabled(true);
        layer->setTexture(toNative<EngineModel::Property>(*texture));
    }
};

} // namespace Qenx
