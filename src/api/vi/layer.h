#pragma once

// The handle of a layer, and the base of those of its kinds. The proxy owns it; those of a surface's root
// layer and default camera belong to the surface. A layer on show is touched on the UI thread alone.

#include "api/animation/animation.h"
#include "api/render/material.h"
#include "api/vi/capturable.h"
#include "api/vi/filter.h"
#include "api/vi/geometry_generator.h"
#include "core/math/rotations.h"
#include "ui/widget_layers/widget_layer.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace Mirath::UIEngine {
class Widget;
}

namespace Qenx {

class VISurface;

class VILayer : public Capturable {
public:
    using Native = UIEngine::WidgetLayer;

    // Beside the two of every context-bound body.
    enum Flags : std::uint32_t {
        AttachedToWidget = 4, // its parent is none that Java knows as a layer
        Camera = 8,           // it takes no children
        SurfaceOwned = 16,    // it stays where the surface has put it
    };

    struct Body final : BodyOf<Native> {
        using BodyOf::BodyOf;

        std::optional<Mirath::System::WeakPtr<UIEngine::Widget>> widget; // whose decorator has attached it
        InstalledAdapter animationListener;
        InstalledAdapter kindListener; // the kind's destructor empties it
    };

    VILayer() : VILayer(makeBound<Native>()) {}
    explicit VILayer(const Rect& bounds) : VILayer() { setBounds(bounds); }
    explicit VILayer(Native& surfaceOwned);
    ~VILayer() override;

    // layer.cpp: between handle and engine. Null for a layer whose handle has ended or that never had one.
    [[nodiscard]] static VILayer* fromNative(const Native* layer) { return Body::ownerOf<VILayer>(layer); }
    [[nodiscard]] static VILayer* fromNative(const SmartPtr<Native>& layer) {
        return fromNative(layer.get());
    }
    // Keeps the layer alive whatever Java deletes meanwhile: a surface's own by keeping the surface, so make
    // no weak pointer from it.
    [[nodiscard]] SmartPtr<Native> getNative() const;
    // For a layer that is to be added, moved or removed; refuses a surface's own.
    [[nodiscard]] SmartPtr<Native> getNativeForAttach() const;
    // Of the engine's layer, since adding it may have ended the handle. No widget clears the state.
    static void setAttachState(const Native& layer, const SmartPtr<UIEngine::Widget>& widget);

    // layer.cpp: the tree. Adding gives the child's id.
    std::uint32_t addL(const VILayer& child);
    std::uint32_t addL(const VILayer& child, std::uint32_t index);
    void bringToF();
    void bringLayerToF(std::uint32_t index) { getNative()->bringLayerToFront(native().getLayer(index)); }
    void bringLayerToF(const VILayer& child);
    void sendToB();
    void sendLayerToB(std::uint32_t index) { getNative()->sendLayerToBack(native().getLayer(index)); }
    void sendLayerToB(const VILayer& child);
    void removeL(const VILayer& child) { getNative()->removeLayer(child.getNativeForAttach()); }
    void removeL(std::uint32_t index) { getNative()->removeLayer(native().getLayer(index)); }
    void removeAllL() { getNative()->removeAllLayers(); }
    void swapL(const VILayer& a, const VILayer& b) { native().swapLayers(a.getNative(), b.getNative()); }
    void swapL(std::uint32_t i, std::uint32_t j) {
        native().swapLayers(native().getLayer(i), native().getLayer(j));
    }
    [[nodiscard]] VILayer* getChild(std::uint32_t index) const {
        return fromNative(getNative()->getLayer(index));
    }
    [[nodiscard]] VILayer* getParent() const { return fromNative(getLayerParent()); }
    // The handle of a widget.
    [[nodiscard]] Base* getParentWidget() const;
    [[nodiscard]] VILayer* findLayerByName(const std::string& name) const;
    [[nodiscard]] VILayer* findLayerById(std::uint32_t id) const;
    [[nodiscard]] VISurface* getSurface() const;
    [[nodiscard]] bool isAddedToSurface() const { return native().isAddedToSurface(); }

    // Its place. Inside a transaction a setter may end an animation, whose listener is Java's.
    void setName(const std::string& name) { native().setName(name); }
    [[nodiscard]] std::string getName() const { return native().getName(); }
    void setTransformationHint(std::uint32_t hint);
    [[nodiscard]] std::uint32_t getTransformationHint() const;
    void setSize(const Vector2f& size) { getNative()->setSize(size); }
    void setSize(float width, float height) { setSize(Vector2f(width, height)); }
    [[nodiscard]] Vector2f getSize() const { return native().getSize(); }

#define QENX_VECTOR_SETTERS(Name)                                                                            \
    void set##Name(const Vector2f& value) {                                                                  \
        getNative()->set##Name(value);                                                                       \
    }                                                                                                        \
    void set##Name(const Vector3f& value) {                                                                  \
        getNative()->set##Name(value);                                                                       \
    }                                                                                                        \
    void set##Name(float x, float y) {                                                                       \
        set##Name(Vector2f(x, y));                                                                           \
    }                                                                                                        \
    void set##Name(float x, float y, float z) {                                                              \
        set##Name(Vector3f(x, y, z));                                                                        \
    }
#define QENX_VECTOR(Name)                                                                                    \
    QENX_VECTOR_SETTERS(Name)                                                                                \
    [[nodiscard]] Vector2f get##Name() const {                                                               \
        return native().get##Name();                                                                         \
    }                                                                                                        \
    [[nodiscard]] Vector3f get##Name##3f() const {                                                           \
        return native().get##Name##3f();                                                                     \
    }

    QENX_VECTOR_SETTERS(Position)
    QENX_VECTOR(Scale)
    QENX_VECTOR(PositionPivot)
    QENX_VECTOR(RotationPivot)
    QENX_VECTOR(ScalePivot)
    QENX_VECTOR_SETTERS(Pivots)
#undef QENX_VECTOR
#undef QENX_VECTOR_SETTERS

    [[nodiscard]] Vector2f getPosition() const {
        return {getPosition3f().x, getPosition3f().y};
    }
    [[nodiscard]] Vector3f getPosition3f() const {
        return native().getPosition();
    }
    void setRotation(const Quaternion& rotation) {
        getNative()->setRotation(rotation);
    }
    void setRotation(float x, float y, float z) {
        setRotation(eulerQuaternion(Vector3f(x, y, z), Mirath::Math::RotationOrder::XYZ));
    }
    void setRotationX(float angle) {
        setRotation(axisQuaternion(Mirath::Math::Axis::X, angle));
    }
    void setRotationY(float angle) {
        setRotation(axisQuaternion(Mirath::Math::Axis::Y, angle));
    }
    void setRotationZ(float angle) {
        setRotation(axisQuaternion(Mirath::Math::Axis::Z, angle));
    }
    [[nodiscard]] Quaternion getRotation() const {
        return native().getRotation();
    }
    [[nodiscard]] Vector3f getRotation3f() const {
        return eulerAnglesXYZ(native().getRotation());
    }
    void setOpacity(float opacity) {
        getNative()->setOpacity(opacity);
    }
    [[nodiscard]] float getOpacity() const {
        return native().getOpacity();
    }
    void setInheritOpacity(bool inherit) {
        getNative()->setInheritOpacity(inherit);
    }
    [[nodiscard]] bool isInheritOpacity() const {
        return native().isInheritOpacity();
    }
    void setVisibility(bool visible) {
        getNative()->setVisibility(visible);
    }
    [[nodiscard]] bool getVisibility() const {
        return native().getVisibility();
    }
    void setVisibilityMask(std::uint64_t mask) {
        getNative()->setVisibilityMask(mask);
    }
    [[nodiscard]] std::uint64_t getVisibilityMask() const {
        return native().getVisibilityMask();
    }
    void setChildrenClipping(bool enabled) {
        getNative()->setChildrenClipping(enabled);
    }
    [[nodiscard]] bool isChildrenClippingEnabled() const {
        return native().isChildrenClippingEnabled();
    }
    void setLocalTransform(const Matrix4f& transform) {
        getNative()->setLocalTransform(transform);
    }
    [[nodiscard]] Matrix4f getLocalTransform() const {
        return native().getLocalTransform();
    }
    [[nodiscard]] Matrix4f getFullTransform() const {
        return native().getFullTransform();
    }
    [[nodiscard]] Matrix4f getRelativeTransform(const VILayer* ancestor) const {
        return native().getRelativeTransform(ancestor != nullptr ? &ancestor->native() : nullptr);
    }
    [[nodiscard]] Matrix4f getRelativeToAnotherParentTransform(const VILayer& other) const {
        return native().getRelativeToAnotherParentTransform(&other.native());
    }

    // layer.cpp: points of the window, and rays
    [[nodiscard]] VILayer* getLayerAtPoint(const Vector2f& point) const;
    [[nodiscard]] Vector2f getLocationInWindow(const Vector2f& point) const;
    [[nodiscard]] Vector2f getLocationInWindow(float x, float y) const {
        return getLocationInWindow(Vector2f(x, y));
    }
    [[nodiscard]] Rect getScreenBounds() const;
    [[nodiscard]] Rect getParentBounds() const;
    void traceRay(const Ray& ray, TraceRayListener& listener);
    void asyncTraceRay(const Ray& ray, AsyncPickListener& listener);

    // What it is drawn with
    void setProperty(const std::string& name, const Property& property) {
        getNative()->setProperty(name, toNative<EngineModel::Property>(property));
    }
    [[nodiscard]] std::uint32_t getPropertyCount() const {
        return native().getPropertyCount();
    }
    [[nodiscard]] std::string getPropertyName(std::uint32_t index) const {
        return native().getPropertyName(index);
    }
    [[nodiscard]] Property getProperty(std::uint32_t index) const {
        return Property(makeHandle(native().getProperty(std::size_t(index))));
    }
    [[nodiscard]] Property getProperty(const std::string& name) const {
        return Property(makeHandle(native().getProperty(name)));
    }
    void removeProperty(std::uint32_t index) {
        getNative()->removeProperty(std::size_t(index));
    }
    void removeProperty(const std::string& name) {
        getNative()->removeProperty(name);
    }
    // Null removes it.
    void setProgramProperty(const ShaderProgramProperty* program);
    [[nodiscard]] Property getProgramProperty() const {
        return getProperty(EngineModel::PROPERTY_NAME_PROGRAM);
    }

    void addMaterial(const Material& material) {
        getNative()->addMaterial(toNative<EngineModel::Material>(material));
    }
    [[nodiscard]] Material getMaterial(std::uint32_t index) const {
        return Material(native().getMaterial(index));
    }
    [[nodiscard]] std::uint32_t getMaterialsCount() const {
        return native().getMaterialsCount();
    }
    void removeMaterial(const Material& material) {
        getNative()->removeMaterial(toNative<EngineModel::Material>(material));
    }
    void removeMaterial(std::uint32_t index) {
        getNative()->removeMaterial(std::size_t(index));
    }
    void removeAllMaterials() {
        getNative()->removeAllMaterials();
    }

    void addFilter(const Filter& filter) {
        getNative()->addFilter(toNative<UIEngine::Filter>(filter));
    }
    [[nodiscard]] Filter getFilter(std::uint32_t index) const {
        return Filter(native().getFilter(index));
    }
    [[nodiscard]] std::uint32_t getFilterCount() const {
        return native().getFilterCount();
    }
    void removeFilter(const Filter& filter) {
        getNative()->removeFilter(toNative<UIEngine::Filter>(filter));
    }
    void removeFilter(std::uint32_t index) {
        getNative()->removeFilter(std::size_t(index));
    }
    void removeAllFilters() {
        getNative()->removeAllFilters();
    }
    void setFilterFrameBufferSize(float width, float height) {
        native().setFilterFrameBufferSize(width, height);
    }
    void resetFilterFrameBufferSize() {
        native().resetFilterFrameBufferSize();
    }
    void setFiltersOptions(bool depth, bool stencil);
    [[nodiscard]] bool isFiltersAttachDepthBuffer() const;
    [[nodiscard]] bool isFiltersAttachStencilBuffer() const;

    // Null removes it.
    void setGeometryGenerator(const GeometryGenerator* generator) {
        getNative()->setGeometryGenerator(toNative(generator));
    }
    void setGeometryGeneratorParam(float param) {
        getNative()->setGeometryGeneratorParam(param);
    }
    [[nodiscard]] float getGeometryGeneratorParam() const {
        return native().getGeometryGeneratorParam();
    }

    // Animations. The target is 0, or the id of one of its materials or filter passes.
    std::uint32_t addAnimation(const Animation& animation, std::uint32_t target = 0) {
        return getNative()->addAnimation(toNative<Animations::AnimationBase>(animation), target);
    }
    std::uint32_t addAnimation(const FilterPass& pass, const Animation& animation) {
        return addAnimation(animation, getFilterPassId(pass));
    }
    void removeAnimation(std::uint32_t id) {
        getNative()->removeAnimation(id);
    }
    void removeAllAnimations() {
        getNative()->removeAllAnimations();
    }
    // Null removes it.
    void setLayerAnimationListener(LayerAnimationListener* listener);

protected:
    // From `makeBound`.
    explicit VILayer(std::unique_ptr<Native> layer);

    void setBounds(const Rect& bounds);
    [[nodiscard]] Body& body() const {
        return *static_cast<Body*>(getBody());
    }
    // For getters, and for setters that only store: nothing on their way runs Java. A kind names its own
    // class of the engine.
    template <typename Kind = Native>
    [[nodiscard]] Kind& native() const {
        return static_cast<Kind&>(body().native());
    }
    // For setters that write a property, and for all else that may call Java, which may end this handle: in a
    // transaction such a setter ends an animation, and its listener hears of that.
    template <typename Kind>
    [[nodiscard]] SmartPtr<Kind> hold() const {
        return {getNative(), &native<Kind>()};
    }

private:
    [[nodiscard]] SmartPtr<Native> getCapturedLayer() const override {
        return getNative();
    }
    template <typename Place>
    std::uint32_t placeChild(const VILayer& child, Place place);
    [[nodiscard]] Native* getLayerParent() const {
        return has(AttachedToWidget) ? nullptr : native().getParent();
    }
};

// Depth first, beginning with the layer itself. Null without a match.
[[nodiscard]] UIEngine::WidgetLayer* findLayerByName(UIEngine::WidgetLayer& root, const std::string& name);
[[nodiscard]] UIEngine::WidgetLayer* findLayerById(UIEngine::WidgetLayer& root, std::uint32_t id);

} // namespace Qenx
