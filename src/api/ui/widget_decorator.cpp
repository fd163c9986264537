#include "api/ui/widget_decorator.h"

namespace Qenx {

using UIEngine::WidgetLayer;

namespace {

// The layer is marked only once the engine has taken it.
template <typename Place>
std::uint32_t placeLayer(const SmartPtr<UIEngine::Widget>& widget, const VILayer& handle, Place place) {
    const SmartPtr<WidgetLayer> layer = handle.getNativeForAttach();
    place(*widget, layer);
    VILayer::setAttachState(*layer, widget);
    return layer->getId();
}

// The first match ends the search, also one without a handle.
template <typename Search>
VILayer* searchOwnLayers(const UIEngine::Widget& widget, Search search) {
    for (unsigned i = 0; i < widget.getLayersCount(); ++i) {
        if (const WidgetLayer* const found = search(*widget.getLayer(i)))
            return VILayer::fromNative(found);
    }
    return nullptr;
}

} // namespace

std::uint32_t WidgetDecorator::addL(const VILayer& layer) {
    return placeLayer(hold(), layer, [](auto& widget, const auto& added) { widget.addLayer(added); });
}

std::uint32_t WidgetDecorator::addL(const VILayer& layer, std::uint32_t index) {
    return placeLayer(hold(), layer,
                      [index](auto& widget, const auto& added) { widget.addLayer(added, index); });
}

void WidgetDecorator::bringLToF(const VILayer& layer) {
    placeLayer(hold(), layer, [](auto& widget, const auto& moved) { widget.bringLayerToFront(moved); });
}

void WidgetDecorator::sendLToB(const VILayer& layer) {
    placeLayer(hold(), layer, [](auto& widget, const auto& moved) { widget.sendLayerToBack(moved); });
}

VILayer* WidgetDecorator::findLayerByName(const std::string& name) const {
    return searchOwnLayers(native(), [&](WidgetLayer& own) { return Qenx::findLayerByName(own, name); });
}

VILayer* WidgetDecorator::findLayerById(std::uint32_t id) const {
    return searchOwnLayers(native(), [id](WidgetLayer& own) { return Qenx::findLayerById(own, id); });
}

void WidgetDecorator::setProgramProperty(const ShaderProgramProperty* program) {
    if (program != nullptr)
        hold()->setProgramProperty(toNative<EngineModel::ProgramProperty>(*program));
    else
        removeProperty(EngineModel::PROPERTY_NAME_PROGRAM);
}

} // namespace Qenx
