#pragma once

// A node of the tree that applications build. It never draws: it notes which of its aspects changed, and once
// a frame copies those into its partner, a VisualLayer. Its parent, a widget, a surface or the application
// own it. It belongs to the UI thread.

#include "core/runtime/mutex.h"
#include "scene_model/nodes/node.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/layer_queue.h"
#include "ui/frame/picking.h"
#include "ui/frame/screenshot.h"
#include "ui/geometry/geometry_generator.h"
#include "ui/visual_layers/animation_state_relay.h"
#include "ui/widget_layers/members/custom_property_wrapper.h"
#include "ui/widget_layers/members/layer_animation_queue.h"
#include "ui/widget_layers/members/layer_filters.h"
#include "ui/widget_layers/members/layer_materials.h"
#include "ui/widget_layers/members/layer_property_list.h"
#include "ui/widget_layers/members/layer_transform_cache.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace Mirath::UIEngine {

struct PlanePoint;
class WindowRay;

class WidgetLayer : private System::NonCopyable,
                    public PropertyValue,
                    private System::Listener<FilterChangeCommand*>,
                    private System::Listener<FilterPropertyChangeCommand*>,
                    private System::Listener<EngineModel::MaterialChangeCommand*>,
                    private System::Listener<Property*>,
                    public PropertyInvalidator,
                    public LayerInvalidator,
                    public TransformationHintInvalidator,
                    public TransitionInvalidator,
                    public GeometryGeneratorInvalidator,
                    public CustomPropertyInvalidator,
                    public ChildrenInvalidator,
                    public FilterInvalidator,
                    public MaterialInvalidator,
                    public ExplicitAnimationInvalidator,
                    private GeometryGenerator::GeometryChangedListener,
                    public EngineModel::MovableObject,
                    public EngineModel::RotatableObject {
public:
    using GraphicBuffer = EngineModel::GraphicBuffer;
    using Description = SmartPtr<Animations::AnimationBase>;

    // Hears on the UI thread when the layer begins to have animations, and when it has none left.
    class AnimationStateListener {
    public:
        virtual ~AnimationStateListener() = default;
        virtual void onStarted(const SmartPtr<WidgetLayer>& layer) = 0;
        virtual void onFinished(const SmartPtr<WidgetLayer>& layer) = 0;
    };

    // While one exists, its thread's changes are not animated, whatever transaction is open.
    class PlainChanges : private System::NonCopyable {
    public:
        [[nodiscard]] PlainChanges();
        ~PlainChanges();
    };

    WidgetLayer();
    ~WidgetLayer() override;

    // widget_layer.cpp
    [[nodiscard]] const uint32_t& getId() const { return id; }
    void setId(uint32_t newId) { id = newId; }
    [[nodiscard]] const std::string& getName() const { return name; }
    virtual void setName(const std::string& newName) { name = newName; }
    // For the public interface, which keeps its own object for the layer there.
    void setUserData(void* data) { userData = data; }
    [[nodiscard]] void* getUserData() const { return userData; }
    void setTransformationHint(uint32_t hint);
    [[nodiscard]] uint32_t getTransformationHint() const { return transformationHint; }
    void setTransformationModification(const SmartPtr<EngineModel::TransformationModification>& modification);
    virtual void setGeometryGenerator(const SmartPtr<GeometryGenerator>& generator);
    [[nodiscard]] SmartPtr<GeometryGenerator> getGeometryGenerator() const { return geometryGenerator; }
    virtual void setCanvasScale(const Vector2f& /*scale*/) {}
    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::UIEngine::WidgetLayer"; }

    // widget_layer_properties.cpp. A default property keeps its type and can't be removed. A built-in one
    // becomes an object when it is first asked for; who only wants to know whether it exists asks
    // `hasProperty`.
    [[nodiscard]] const SmartPtr<Property>& getProperty(const std::string& propertyName) const override;
    [[nodiscard]] const SmartPtr<Property>& getProperty(std::size_t index) const;
    [[nodiscard]] bool hasProperty(const std::string& propertyName) const {
        return properties.indexOf(propertyName) < properties.size();
    }
    [[nodiscard]] const std::string& getPropertyName(std::size_t index) const {
        return properties.getName(index);
    }
    [[nodiscard]] std::size_t getPropertyCount() const { return properties.size(); }
    void setProperty(const std::string& propertyName, const SmartPtr<Property>& property);
    void removeProperty(const std::string& propertyName);
    void removeProperty(std::size_t index);
    [[nodiscard]] bool isDefaultProperty(const std::string& propertyName) const {
        return properties.indexOf(propertyName) < defaultPropertyCount;
    }
    void setProgramProperty(const SmartPtr<EngineModel::ProgramProperty>& program);
    [[nodiscard]] SmartPtr<EngineModel::ProgramProperty> getProgramProperty() const;

    // The built-in properties. Setters do not compare; inside a transaction most of them animate.
    void setPosition(const Vector3f& value) override { write<&LayerValues::position>(value); }
    void setPosition(const Vector2f& value) { setPosition(Vector3f(value.x, value.y, 0)); }
    [[nodiscard]] Vector3f getPosition() const override { return read<&LayerValues::position>(); }
    void setRotation(const Quaternionf& value) override { write<&LayerValues::rotation>(value); }
    [[nodiscard]] Quaternionf getRotation() const override { return read<&LayerValues::rotation>(); }
    void setScale(const Vector3f& value) { write<&LayerValues::scale>(value); }
    void setScale(const Vector2f& value) { setScale(Vector3f(value.x, value.y, 1)); }
    [[nodiscard]] Vector3f getScale3f() const { return read<&LayerValues::scale>(); }
    [[nodiscard]] Vector2f getScale() const { return withoutZ(getScale3f()); }
    // The x and y of a pivot are fractions of the size.
    void setPositionPivot(const Vector3f& value) { write<&LayerValues::positionPivot>(value); }
    void setPositionPivot(const Vector2f& value) { setPositionPivot(Vector3f(value.x, value.y, 0)); }
    [[nodiscard]] Vector3f getPositionPivot3f() const { return read<&LayerValues::positionPivot>(); }
    [[nodiscard]] Vector2f getPositionPivot() const { return withoutZ(getPositionPivot3f()); }
    void setScalePivot(const Vector3f& value) { write<&LayerValues::scalePivot>(value); }
    void setScalePivot(const Vector2f& value) { setScalePivot(Vector3f(value.x, value.y, 0)); }
    [[nodiscard]] Vector3f getScalePivot3f() const { return read<&LayerValues::scalePivot>(); }
    [[nodiscard]] Vector2f getScalePivot() const { return withoutZ(getScalePivot3f()); }
    void setRotationPivot(const Vector3f& value) { write<&LayerValues::rotationPivot>(value); }
    void setRotationPivot(const Vector2f& value) { setRotationPivot(Vector3f(value.x, value.y, 0)); }
    [[nodiscard]] Vector3f getRotationPivot3f() const { return read<&LayerValues::rotationPivot>(); }
    [[nodiscard]] Vector2f getRotationPivot() const { return withoutZ(getRotationPivot3f()); }
    // These three, and that of the content.
    void setPivots(const Vector3f& pivot);
    void setPivots(const Vector2f& pivot) { setPivots(Vector3f(pivot.x, pivot.y, 0)); }
    virtual void setSize(const Vector2f& value) { write<&LayerValues::size>(value); }
    [[nodiscard]] virtual Vector2f getSize() const { return read<&LayerValues::size>(); }
    void setLocalTransform(const Matrix4f& value) { write<&LayerValues::localTransform>(value); }
    [[nodiscard]] Matrix4f getLocalTransform() const { return read<&LayerValues::localTransform>(); }
    void setOpacity(float value) { write<&LayerValues::opacity>(value); }
    [[nodiscard]] float getOpacity() const { return read<&LayerValues::opacity>(); }
    void setInheritOpacity(bool value) { write<&LayerValues::inheritOpacity>(value); }
    [[nodiscard]] bool isInheritOpacity() const { return read<&LayerValues::inheritOpacity>(); }
    void reapplyInheritOpacity() { setInheritOpacity(isInheritOpacity()); }
    void setContentRect(const Vector4f& value) { write<&LayerValues::textureRect>(value); }
    [[nodiscard]] Vector4f getContentRect() const { return read<&LayerValues::textureRect>(); }
    void setContentRectScale(const Vector2f& value) { write<&LayerValues::textureScale>(value); }
    [[nodiscard]] Vector2f getContentRectScale() const { return read<&LayerValues::textureScale>(); }
    void setContentRectPivot(const Vector2f& value) { write<&LayerValues::textureScalePivot>(value); }
    [[nodiscard]] Vector2f getContentRectPivot() const { return read<&LayerValues::textureScalePivot>(); }
    void setGeometryGeneratorParam(float value) { write<&LayerValues::geometryGeneratorParam>(value); }
    [[nodiscard]] float getGeometryGeneratorParam() const {
        return read<&LayerValues::geometryGeneratorParam>();
    }
    virtual void setVisibility(bool value) { write<&LayerValues::visibility>(value); }
    [[nodiscard]] bool getVisibility() const { return read<&LayerValues::visibility>(); }
    void setChildrenClipping(bool value) { write<&LayerValues::clipChildren>(value); }
    [[nodiscard]] bool isChildrenClippingEnabled() const { return read<&LayerValues::clipChildren>(); }
    void setLightReceiving(bool value) { write<&LayerValues::lightReceiving>(value); }
    [[nodiscard]] bool isLightReceiving() const { return read<&LayerValues::lightReceiving>(); }
    void setShadowCasting(bool value) { write<&LayerValues::shadowCasting>(value); }
    [[nodiscard]] bool isShadowCasting() const { return read<&LayerValues::shadowCasting>(); }
    void setVisibilityMask(unsigned long long value) { write<&LayerValues::cameraVisibilityMask>(value); }
    [[nodiscard]] unsigned long long getVisibilityMask() const {
        return read<&LayerValues::cameraVisibilityMask>();
    }
    void addVisibilityMask(unsigned long long bits) { setVisibilityMask(getVisibilityMask() | bits); }
    void removeVisibilityMask(unsigned long long bits) { setVisibilityMask(getVisibilityMask() & ~bits); }
    // How many layers clip, from this one up to the first with a filter or without a parent.
    [[nodiscard]] uint32_t getClippingDepth() const;

    // widget_layer_tree.cpp. The child at position 0 is the back-most; adding a child again moves it.
    void addLayer(SmartPtr<WidgetLayer> layer, std::size_t position);
    void addLayer(const SmartPtr<WidgetLayer>& layer);
    void bringLayerToFront(const SmartPtr<WidgetLayer>& layer) { moveLayer(layer, children.size() - 1); }
    void sendLayerToBack(const SmartPtr<WidgetLayer>& layer) { moveLayer(layer, 0); }
    void removeLayer(const SmartPtr<WidgetLayer>& layer);
    // Both ends included.
    void removeLayers(std::size_t first, std::size_t last);
    void removeAllLayers();
    void swapLayers(const SmartPtr<WidgetLayer>& first, const SmartPtr<WidgetLayer>& second);
    [[nodiscard]] std::size_t getLayerPosition(const SmartPtr<WidgetLayer>& layer) const;
    [[nodiscard]] SmartPtr<WidgetLayer> getLayer(std::size_t position) const;
    [[nodiscard]] std::size_t getLayersCount() const { return children.size(); }
    // Among the children only.
    [[nodiscard]] SmartPtr<WidgetLayer> findLayerByName(const std::string& wanted) const;
    [[nodiscard]] bool hasLayer(const SmartPtr<WidgetLayer>& layer) const {
        return layer && layer->parent == this;
    }
    // Throws what `addLayer` would, and changes nothing.
    void checkInsertion(const SmartPtr<WidgetLayer>& layer, std::size_t position) const;
    [[nodiscard]] WidgetLayer* getParent() const { return parent; }
    // Without it a layer is never synchronised. `addLayer` sets it; the owner of a root layer must, before
    // `setGlueLogic`.
    void setWeakThis(const WeakPtr<WidgetLayer>& self);
    [[nodiscard]] WeakPtr<WidgetLayer> getWeakThis() const;
    // Ties the subtree to a surface, for as long as that lives.
    void setGlueLogic(const WeakPtr<GlueLogic>& logic);
    [[nodiscard]] const WeakPtr<GlueLogic>& getGlueLogic() const { return glueLogic; }
    // Throws when a layer of the subtree belongs to another surface.
    void requireGlueLogic(const GlueLogic* logic) const;
    void detachFromGlueLogic();
    [[nodiscard]] LayersSurface* getSurface() const;
    [[nodiscard]] LayersSurface* getSurfaceChecked() const;
    virtual void setAddedToSurface(bool added);
    [[nodiscard]] bool isAddedToSurface() const { return addedToSurface; }
    // Draws the canvases of a subtree that no surface draws.
    virtual void redrawImmediately();
    void redrawIfDetached();

    // widget_layer_sync.cpp
    [[nodiscard]] virtual SmartPtr<VisualLayer> getVisualLayer();
    [[nodiscard]] SmartPtr<EngineModel::Group>& getGroupNode();
    // Enlists the layer for the next synchronisation, whatever has changed.
    void invalidate() { onFirstInvalidation(); }
    void requestUpdate();
    // Under the model lock.
    virtual void syncWithVisualModel();
    void syncAndResetInvalidation();

    // widget_layer_materials.cpp. An empty pointer, and an index beyond the end, change nothing.
    void addMaterial(const SmartPtr<Material>& material);
    void removeMaterial(const SmartPtr<Material>& material);
    void removeMaterial(std::size_t index);
    void removeAllMaterials();
    void removeMaterialsByTechnicName(const std::string& technic);
    [[nodiscard]] const SmartPtr<Material>& getMaterial(std::size_t index) const;
    [[nodiscard]] std::size_t getMaterialsCount() const { return materials.getAll().size(); }
    [[nodiscard]] std::vector<SmartPtr<Material>> getMaterialsByTechnicName(const std::string& technic) const;
    [[nodiscard]] SmartPtr<Material> findMaterialById(uint32_t materialId) const;
    void addFilter(const SmartPtr<Filter>& filter);
    void removeFilter(const SmartPtr<Filter>& filter);
    void removeFilter(std::size_t index);
    void removeAllFilters();
    [[nodiscard]] SmartPtr<Filter> getFilter(std::size_t index) const;
    [[nodiscard]] std::size_t getFilterCount() const { return filters.getAll().size(); }
    [[nodiscard]] SmartPtr<FilterPass> findFilterPassById(uint32_t passId) const {
        return filters.findPass(passId);
    }
    // It follows the layer's size until it is set, and again after it is reset.
    void setFilterFrameBufferSize(float width, float height);
    void resetFilterFrameBufferSize();
    [[nodiscard]] const Vector2f& getFilterFrameBufferSize() const { return filterFrameBufferSize; }
    void setFiltersOptions(uint32_t options);
    [[nodiscard]] uint32_t getFiltersOptions() const { return filtersOptions; }

    // widget_layer_geometry.cpp. A null ancestor stands for the world.
    virtual void invalidateTransformCache() { transforms.invalidate(); }
    [[nodiscard]] const Matrix4f& getFullTransform() const;
    [[nodiscard]] const Transform2D& getFullTransform2D() const;
    [[nodiscard]] Matrix4f getRelativeTransform(const WidgetLayer* ancestor) const;
    [[nodiscard]] Transform2D getRelativeTransform2D(const WidgetLayer* ancestor) const;
    [[nodiscard]] Matrix4f getWorldTransform() const { return getRelativeTransform(nullptr); }
    // The local transform with which the layer would keep its place as a child of `other`.
    [[nodiscard]] Matrix4f getRelativeToAnotherParentTransform(const WidgetLayer* other) const;
    // In the ancestor's coordinates; without one, in the window's.
    [[nodiscard]] Math::Rectangle getRelativeBounds(const WidgetLayer* ancestor) const;
    [[nodiscard]] Math::Rectangle getScreenBounds() const { return getRelativeBounds(nullptr); }
    [[nodiscard]] Math::Rectangle getParentBounds() const;
    [[nodiscard]] const BoundingBox& getBoundingBox() const;
    // Points are pixels of the window. These throw for a layer that is seen edge-on, unless `use2D` leaves
    // rotation and perspective out.
    void getLocationInWindow(const Vector2f& point, Vector3f& local, bool use2D) const;
    virtual bool isRawPointOnLayer(const Vector2f& point, Vector3f& local, bool use2D) const;
    [[nodiscard]] bool isRawPointOnLayer(const Vector2f& point, bool use2D) const;
    // For searches, to which such a layer is a miss.
    virtual bool hitsRawPoint(const Vector2f& point, Vector3f& local) const;
    [[nodiscard]] bool isLocalPointOnLayer(const Vector2f& point) const;
    // The front-most visible one of the subtree, or null.
    [[nodiscard]] WidgetLayer* getLayerAtPoint(const Vector2f& point);

    // widget_layer_capture.cpp. A negative side of a size is the layer's own. With a listener they do not
    // wait.
    void traceRay(const Ray& ray, PickHits& hits);
    void asyncTraceRay(const Ray& ray, const SmartPtr<OnPickListener>& listener);
    void asyncTraceRay(const Ray& ray, OnPickListener* listener) { asyncTraceRay(ray, borrow(listener)); }
    void makeScreenShot(GraphicBuffer* buffer, const Recti& region, const ScreenShotOptions& options);
    void makeScreenShot(GraphicBuffer* buffer, const ScreenShotOptions& options) {
        makeScreenShot(buffer, getWholeRegion(), options);
    }
    void makeScreenShot(const SmartPtr<OnGraphicBufferScreenshotListener>& listener,
                        const SmartPtr<GraphicBuffer>& buffer, const Recti& region,
                        const ScreenShotOptions& options);
    void makeScreenShot(const SmartPtr<OnGraphicBufferScreenshotListener>& listener,
                        const SmartPtr<GraphicBuffer>& buffer, const ScreenShotOptions& options) {
        makeScreenShot(listener, buffer, getWholeRegion(), options);
    }
    SmartPtr<Property> makeScreenShot(const Recti& region, const Vector2i& size,
                                      const ScreenShotOptions& options);
    SmartPtr<Property> makeScreenShot(const Vector2i& size, const ScreenShotOptions& options) {
        return makeScreenShot(getWholeRegion(), size, options);
    }
    SmartPtr<Property> makeScreenShot(const ScreenShotOptions& options) {
        return makeScreenShot(ownSize, options);
    }
    void makeScreenShot(const SmartPtr<OnPropertyScreenshotListener>& listener, const Recti& region,
                        const Vector2i& size, const ScreenShotOptions& options);
    void makeScreenShot(const SmartPtr<OnPropertyScreenshotListener>& listener, const Vector2i& size,
                        const ScreenShotOptions& options) {
        makeScreenShot(listener, getWholeRegion(), size, options);
    }
    void makeScreenShot(const SmartPtr<OnPropertyScreenshotListener>& listener,
                        const ScreenShotOptions& options) {
        makeScreenShot(listener, ownSize, options);
    }
    // The same for a listener that its caller keeps alive.
    template <typename... Arguments>
    void makeScreenShot(OnGraphicBufferScreenshotListener* listener, const Arguments&... arguments) {
        makeScreenShot(borrow(listener), arguments...);
    }
    template <typename... Arguments>
    void makeScreenShot(OnPropertyScreenshotListener* listener, const Arguments&... arguments) {
        makeScreenShot(borrow(listener), arguments...);
    }

    // widget_layer_animations.cpp. These queue a copy and give its id. The slot is 0, or the id of the filter
    // pass or material whose property moves.
    uint32_t addAnimation(const Description& animation, uint32_t slot = 0);
    uint32_t addAnimation(uint32_t propertyType, const Description& animation, uint32_t slot);
    // Queues the object itself.
    uint32_t startSlotAnimation(const Description& animation, uint32_t slot);
    // Releases one that waits for its synchronised start.
    void startAnimation(uint32_t animationId);
    void removeAnimation(uint32_t animationId);
    virtual void removeAllAnimations();
    // Implicit animations are taken to their ends, so that the picture shows what the getters say.
    void removeAllAnimationsRecursive();
    // Those that the partner has not got yet.
    [[nodiscard]] std::size_t getAnimationsCount() const { return animations.size(); }
    // Not owned.
    void setAnimationStateListener(AnimationStateListener* listener);
    [[nodiscard]] AnimationStateListener* getAnimationStateListener() const;

    // widget_layer_transitions.cpp
    // Does nothing while the partner has one.
    void setTransition(const SmartPtr<Transition>& newTransition);
    [[nodiscard]] SmartPtr<Transition> getTransition() const { return transition; }
    [[nodiscard]] SmartPtr<Transition> takeTransition();
    [[nodiscard]] bool hasActiveTransition();
    void executeTransitionCommand(const SmartPtr<TransitionCommand>& command, bool synchronise);

protected:
    // A built-in property's value, wherever it lives.
    template <auto member>
    [[nodiscard]] LayerValue::TypeOf<member> read() const {
        constexpr LayerValue::Place place = LayerValue::placeOf<member>;
        return properties.isPlain(place)
                   ? properties.getValues().*member
                   : *findValue<LayerValue::TypeOf<member>>(properties.getObject(place));
    }
    template <auto member>
    void write(const LayerValue::TypeOf<member>& value) {
        constexpr LayerValue::Place place = LayerValue::placeOf<member>;
        if (!staysPlain(place))
            return writeValue(LayerValue::getName(place), value);
        properties.setValue<member>(value);
        CustomPropertyInvalidator::invalidate();
        onPropertyChanged(LayerValue::getName(place));
    }

    // What the kinds override
    virtual void attachChildrenToGlueLogic();
    virtual void onAttachedToParent() {}
    virtual void onDetachedFromParent() {}
    // The named property has a new value or is a new object, however that came about.
    virtual void onPropertyChanged(const std::string& propertyName);
    void onFirstInvalidation() override;
    void onNotify(Property* property) override;
    void onNotify(FilterChangeCommand* command) override;
    void onNotify(FilterPropertyChangeCommand* command) override;
    void onNotify(EngineModel::MaterialChangeCommand* command) override;

    // What the kinds call
    // In the constructor, before any other property is set.
    void registerDefaultProperty(const std::string& propertyName, const SmartPtr<Property>& property);
    void registerImageValues();
    // For a property outside the list that `onNotify` is to hear of. They come in pairs.
    void watchProperty(const SmartPtr<Property>& property) { properties.addUse(property); }
    void unwatchProperty(const SmartPtr<Property>& property) { properties.removeUse(property); }
    // One step of a synchronisation. A failure is logged, and the other changes still arrive.
    template <typename Step>
    void handOver(const char* what, Step step) {
        failures.guard(what, step);
    }

private:
    friend class GlueLogic; // for its ticket and `prefetchForSync`

    static constexpr Vector2i ownSize{-1, -1};
    [[nodiscard]] static Vector2f withoutZ(const Vector3f& v) { return {v.x, v.y}; }

    void onGeometryChanged(GeometryGenerator* /*generator*/) override {
        GeometryGeneratorInvalidator::invalidate();
    }
    [[nodiscard]] const char* getDefaultTypeName(std::size_t index) const;
    // False when the property is an object, or has to be one to be animated.
    [[nodiscard]] bool staysPlain(LayerValue::Place place) const;
    // Until then the thread that draws may call the layer.
    void leavePartner() noexcept;

    // widget_layer_tree.cpp
    void takeFromParent(const SmartPtr<WidgetLayer>& layer);
    void removeKeepingAnimations(const SmartPtr<WidgetLayer>& layer);
    void moveLayer(const SmartPtr<WidgetLayer>& layer, std::size_t position);
    void setParent(WidgetLayer* newParent);
    [[nodiscard]] std::size_t indexOf(const SmartPtr<WidgetLayer>& layer) const;
    [[nodiscard]] LayersSurface& requireSurface(const char* withoutGlueLogic,
                                                const char* withoutSurface) const;

    // widget_layer_sync.cpp
    void attachPartner(GlueLogic& logic);
    // Ask for the scattered lists in which a new value is noted, all at once instead of one after the other.
    void prefetchNotes() const;
    void prefetchForSync() const;
    // The steps of a synchronisation. Each does nothing unless its aspect is raised.
    void syncCustomProperties(VisualLayer& visual);
    void syncFilters(VisualLayer& visual);
    void syncMaterials(VisualLayer& visual);
    void syncFilterFrameBufferSize(VisualLayer& visual);
    void syncFiltersOptions(VisualLayer& visual);
    void syncLayer(VisualLayer& visual);
    void syncTransition(VisualLayer& visual);
    void syncTransformationHint(VisualLayer& visual);
    void syncGeometryGenerator(VisualLayer& visual);
    void syncChildren(VisualLayer& visual);
    void syncExplicitAnimations(VisualLayer& visual);

    // widget_layer_materials.cpp
    void adoptPass(const FilterPass& pass);
    void dropAnimationsOfLostPasses();

    // widget_layer_geometry.cpp
    [[nodiscard]] LayerPlacement getPlacement() const;
    template <typename Transform>
    [[nodiscard]] Transform combineUpTo(const WidgetLayer* ancestor,
                                        const Transform& (WidgetLayer::*own)() const,
                                        const char* notFound) const;
    [[nodiscard]] PlanePoint findPoint(const Vector2f& point, bool use2D) const;
    [[nodiscard]] WindowRay getWindowRay(const Vector2f& point) const;
    [[nodiscard]] WidgetLayer* findFrontMost(const Vector2f& point, const WindowRay& ray,
                                             const Matrix4f& world);

    // widget_layer_capture.cpp
    [[nodiscard]] Recti getWholeRegion() const;
    [[nodiscard]] Vector2i resolveSize(const Vector2i& size) const;
    [[nodiscard]] LayersSurface& getSurfaceForCapture() const;
    [[nodiscard]] LayersSurface& getSurfaceForPicking() const;

    // widget_layer_animations.cpp
    void requireAnimatedProperty(const std::string& propertyName, uint32_t slot) const;
    void onVisualLayerAnimationsStateChanged(bool running);
    static void reportDiscarded(const Description& animation);

    // widget_layer_implicit_animations.cpp
    // By a transaction or the thread's defaults.
    [[nodiscard]] static bool isChangeAnimated();
    [[nodiscard]] bool animateChange(const Description& settings, const SlotProperty& changed,
                                     Property& property);
    Description queuePlainChange(const SlotProperty& changed, const SmartPtr<Property>& property);
    void queueValue(const std::string& propertyName, const SmartPtr<Property>& property);
    Description dropImplicitAnimation(const SlotProperty& replaced);
    void settleImplicitAnimations();
    void settle(const SlotProperty& animated);

    uint32_t id;
    std::string name;
    WidgetLayer* parent = nullptr;
    WeakPtr<GlueLogic> glueLogic;
    QueueTicket glueTicket = 0;
    SmartPtr<VisualLayer> visualLayer; // of every kind, once the layer is attached
    WeakPtr<WidgetLayer> weakThis;
    mutable LayerTransformCache transforms;
    uint32_t transformationHint = TransformationHint::None;
    SmartPtr<EngineModel::TransformationModification> transformationModification;
    SmartPtr<Transition> transition; // until the partner gets it
    SmartPtr<GeometryGenerator> geometryGenerator;
    std::vector<SmartPtr<WidgetLayer>> children;
    LayerAnimationQueue animations;
    mutable LayerPropertyList properties{*this}; // asking for an object makes it
    std::set<SlotProperty> implicitlyAnimated; // their newest values have left only as the ends of animations
    LayerFilters filters{*this, *this};
    LayerMaterials materials{*this};
    mutable Runtime::Mutex mutex; // for the next and `weakThis`, which the thread that draws reads too
    AnimationStateListener* animationStateListener = nullptr;
    AnimationStateRelay<WidgetLayer, &WidgetLayer::onVisualLayerAnimationsStateChanged> partnerRelay{*this};
    Vector2f filterFrameBufferSize{1, 1};
    bool customFilterFrameBufferSize = false;
    void* userData = nullptr;
    bool stopAnimationsOnRemove = true; // false while a child only changes its position
    uint32_t filtersOptions = FilterOptions::DepthAndStencil;
    bool addedToSurface = false;
    bool partnerAddedToSurface = false; // what the partner was told last
    mutable CustomPropertyWrapper customPropertyWrapper;
    std::size_t defaultPropertyCount = LayerValue::countOfOthers; // they come first in the list
    Logging::FailureLog failures;
};

} // namespace Mirath::UIEngine
