/*
 * Connects an application's renderer with the partner that draws with it. A new renderer is only
 * stored and its aspect raised; the partner gets it at the next synchronisation. Alpha blending
 * goes another way, through a default property that is on from the start.
 */
#include "ui/widget_layers/kinds/widget_layer_ogl.h"

#include "core/runtime/exception.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/hold_reference.h"
#include "ui/visual_layers/kinds/visual_layer_ogl.h"

namespace Mirath::UIEngine {

using EngineModel::AlphaBlendProperty;
using EngineModel::holdReference;

// The partner is built from the member `renderMode`, so that member must stay declared before
// `partner`.
WidgetLayerOGL::WidgetLayerOGL(Renderer* renderer, uint32_t renderMode)
    : renderer(holdReference(renderer)),
      renderMode(renderMode),
      partner(SmartPtr<VisualLayerOGL>::make(this->renderMode)) {
    ExternalRenderInvalidator::attach(this, true);
    const SmartPtr<AlphaBlendProperty> alphaBlend(new AlphaBlendProperty);
    alphaBlend->setAlphaBlendingEnabled(true);
    registerDefaultProperty(PROPERTY_NAME_ALPHA_BLEND, alphaBlend);
}

// There is no comparison with the old renderer: setting the same one again also hands it over
// again.
void WidgetLayerOGL::setRenderer(Renderer* newRenderer) {
    renderer = holdReference(newRenderer);
    ExternalRenderInvalidator::invalidate();
}

// The pointer carries no reference of its own; the layer's holds only until the next
// `setRenderer`.
WidgetLayerOGL::Renderer* WidgetLayerOGL::getRenderer() const {
    if (!renderer)
        throw Runtime::NullPointerException(
            "Invalid Renderer. Call setRenderer() method for your WidgetLayerOGL instance.");
    return renderer.get();
}

// A default property keeps its type.
AlphaBlendProperty& WidgetLayerOGL::getAlphaBlend() const {
    return static_cast<AlphaBlendProperty&>(*getProperty(PROPERTY_NAME_ALPHA_BLEND));
}

void WidgetLayerOGL::setAlphaBlendingEnabled(bool enabled) {
    getAlphaBlend().setAlphaBlendingEnabled(enabled);
}

bool WidgetLayerOGL::isAlphaBlendingEnabled() const {
    return getAlphaBlend().isAlphaBlendingEnabled();
}

SmartPtr<VisualLayer> WidgetLayerOGL::getVisualLayer() {
    return partner;
}

void WidgetLayerOGL::syncWithVisualModel() {
    if (ExternalRenderInvalidator::isInvalid()) {
        handOver("a layer's renderer", [this] {
            // Comes before the check, which throws on null. The other way round, the partner would
            // keep the old renderer and go on drawing with it.
            partner->setRenderer(renderer.get());
            static_cast<void>(getRenderer()); // for its complaint
        });
    }
    WidgetLayer::syncWithVisualModel();
}

} // namespace Mirath::UIEngine
