#pragma once

// The handle of a layer that shows a text. Owner and thread as for VILayer.

#include "api/vi/layer.h"
#include "ui/widget_layers/kinds/widget_layer_text.h"

#include <string>

namespace Qenx {

class VILayerText : public VILayer {
public:
    using Native = UIEngine::WidgetLayerText;

    VILayerText() : VILayer(makeBound<Native>()) {}
    explicit VILayerText(const Rect& bounds) : VILayerText() { setBounds(bounds); }

    void setText(const std::string& text) { native<Native>().setText(text); }
    void setTextSize(float size) { native<Native>().setTextSize(size); }
};

} // namespace Qenx
