#pragma once

// A widget layer whose picture is drawn when the glue logic asks for it, before the changes are synchronised.
// UI thread only.

#include "ui/widget_layers/widget_layer.h"

namespace Mirath::UIEngine {

class WidgetLayerRedrawable : public WidgetLayer {
public:
    // Draws what is dirty, without the model lock.
    virtual void redraw() = 0;
};

} // namespace Mirath::UIEngine
