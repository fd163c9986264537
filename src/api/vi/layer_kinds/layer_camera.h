#pragma once

// The handle of a camera layer. Owner and thread as for VILayer.

#include "api/vi/layer.h"
#include "ui/visual_layers/cameras/widget_layer_camera.h"

#include <cstdint>

namespace Qenx {

class VILayerCamera : public VILayer {
public:
    using Native = UIEngine::WidgetLayerCamera;

    VILayerCamera() : VILayer(makeBound<Native>()) { body().set(Camera, true); }
    // Unlike the others, a surface's camera takes children.
    explicit VILayerCamera(Native& surfaceOwned) : VILayer(surfaceOwned) {}

    void setClearColor(std::uint32_t argb) { hold<Native>()->setClearColor(Mirath::Image::Color(argb)); }
};

} // namespace Qenx
