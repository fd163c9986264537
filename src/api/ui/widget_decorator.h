#pragma once

// The way to the layer through which a widget draws. It shares the engine's widget, and works on after the
// widget's handle has ended. Its proxy owns it. UI thread only.

#include "api/ui/widget.h"
#include "api/vi/layer.h"

#include <cstdint>
#include <string>

namespace Qenx {

class WidgetDecorator : public Handle {
public:
    explicit WidgetDecorator(Widget& widget) : Handle(new Body(widget.getNative())) {}

    // The widget's own layers, which lie behind those of its children. Adding gives the layer's id.
    std::uint32_t addL(const VILayer& layer);
    std::uint32_t addL(const VILayer& layer, std::uint32_t index);
    void removeL(const VILayer& layer) { hold()->removeLayer(layer.getNative()); }
    void removeL(std::uint32_t index) { hold()->removeLayer(index); }
    void removeAllL() { hold()->removeAllLayers(); }
    [[nodiscard]] VILayer* getChild(std::uint32_t index) const {
        return VILayer::fromNative(hold()->getLayer(index));
    }
    void swapL(const VILayer& a, const VILayer& b) { hold()->swapLayers(a.getNative(), b.getNative()); }
    void bringLToF(std::uint32_t index) { hold()->bringLayerToFront(index); }
    void bringLToF(const VILayer& layer);
    void sendLToB(std::uint32_t index) { hold()->sendLayerToBack(index); }
    void sendLToB(const VILayer& layer);
    [[nodiscard]] VILayer* findLayerByName(const std::string& name) const;
    [[nodiscard]] VILayer* findLayerById(std::uint32_t id) const;

    void setProperty(const std::string& name, const Property& property) {
        hold()->setProperty(name, toNative<EngineModel::Property>(property));
    }
    [[nodiscard]] std::uint32_t getPropertyCount() const { return native().getPropertyCount(); }
    [[nodiscard]] std::string getPropertyName(std::uint32_t index) const {
        return native().getPropertyName(index);
    }
    [[nodiscard]] Property getProperty(std::uint32_t index) const {
        return Property(makeHandle(native().getProperty(index)));
    }
    [[nodiscard]] Property getProperty(const std::string& name) const {
        return Property(makeHandle(native().getProperty(name)));
    }
    void removeProperty(std::uint32_t index) { hold()->removeProperty(index); }
    void removeProperty(const std::string& name) { hold()->removeProperty(name); }
    // Null removes it.
    void setProgramProperty(const ShaderProgramProperty* program);
    [[nodiscard]] Property getProgramProperty() const {
        return getProperty(EngineModel::PROPERTY_NAME_PROGRAM);
    }

    void addMaterial(const Material& material) {
        hold()->addMaterial(toNative<EngineModel::Material>(material));
    }
    [[nodiscard]] Material getMaterial(std::uint32_t index) const {
        return Material(native().getMaterial(index));
    }
    [[nodiscard]] std::uint32_t getMaterialsCount() const { return native().getMaterialsCount(); }
    void removeMaterial(const Material& material) {
        hold()->removeMaterial(toNative<EngineModel::Material>(material));
    }
    void removeMaterial(std::uint32_t index) { hold()->removeMaterial(index); }
    void removeAllMaterials() { hold()->removeAllMaterials(); }

    void addFilter(const Filter& filter) { hold()->addFilter(toNative<UIEngine::Filter>(filter)); }
    [[nodiscard]] Filter getFilter(std::uint32_t index) const { return Filter(native().getFilter(index)); }
    [[nodiscard]] std::uint32_t getFilterCount() const { return native().getFilterCount(); }
    void removeFilter(const Filter& filter) { hold()->removeFilter(toNative<UIEngine::Filter>(filter)); }
    void removeFilter(std::uint32_t index) { hold()->removeFilter(index); }
    void removeAllFilters() { hold()->removeAllFilters(); }
    void setFilterFrameBufferSize(float width, float height) {
        native().setFilterFrameBufferSize({width, height});
    }
    void resetFilterFrameBufferSize() { native().resetFilterFrameBufferSize(); }

    // Null removes it.
    void setGeometryGenerator(const GeometryGenerator* generator) {
        hold()->setGeometryGenerator(toNative(generator));
    }
    void setGeometryGeneratorParam(float param) { hold()->setGeometryGeneratorParam(param); }
    [[nodiscard]] float getGeometryGeneratorParam() const { return native().getGeometryGeneratorParam(); }

private:
    using Body = EngineBody<UIEngine::Widget>;

    // For what runs no Java; else `hold`, since Java may end the decorator.
    [[nodiscard]] UIEngine::Widget& native() const { return *static_cast<UIEngine::Widget*>(get()); }
    [[nodiscard]] SmartPtr<UIEngine::Widget> hold() const { return static_cast<Body*>(getBody())->shared; }
};

} // namespace Qenx
