#pragma once

// A node of the tree that takes input. All that it shows hangs on its root layer: first its own layers, then
// the root layers of its children, back to front. Its parent and the application own it; UI thread only.
// Any handler, be it a listener or an override, may change the tree or let its own widget go.

#include "core/system/color.h"
#include "ui/widget_layers/widget_layer.h"
#include "ui/widgets/visibility.h"
#include "ui/widgets/weak_link.h"
#include "ui/widgets/widget_listeners.h"

#include <list>
#include <optional>
#include <string>
#include <vector>

namespace Mirath::UIEngine {

class Screen;
class Surface;

// Who is offered the first event of a gesture first. With any other number nobody is.
struct TouchDispatchMode {
    enum Code : unsigned { SelfFirst = 0, ChildrenFirst = 1 };
};

// Of the default camera of a surface.
struct CameraSnapshot {
    Matrix4f projection;
    Matrix4f transform;
    Vector2f viewportPosition;
    Vector2f viewportSize;
};

class Widget : public System::NonCopyable, public MessageController::ITouchable {
public:
    using Widgets = std::vector<SmartPtr<Widget>>;

    // Hears on the UI thread when the root layer begins to have animations, and when it has none left.
    class WidgetAnimationStateListener {
    public:
        virtual ~WidgetAnimationStateListener() = default;
        virtual void onStarted(const SmartPtr<Widget>& widget) = 0;
        virtual void onFinished(const SmartPtr<Widget>& widget) = 0;
    };

    static constexpr int32_t noFocusId = -1;

    explicit Widget(const Vector2f& size);
    virtual ~Widget();

    // widget.cpp
    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::UIEngine::Widget"; }
    void setName(const std::string& newName) { name = newName; }
    [[nodiscard]] const std::string& getName() const { return name; }
    void setId(uint32_t newId) { id = newId; }
    [[nodiscard]] uint32_t getId() const { return id; }
    // For the public interface, which keeps its own object for the widget there.
    void setUserData(void* data) { userData = data; }
    [[nodiscard]] void* getUserData() const { return userData; }
    // Anything that is to live as long as the widget.
    void setHeldObject(const SmartPtr<void>& object) { heldObject = object; }
    // `addWidget` and the surface set it. Without it a handler must not let the widget go, and no animation
    // is reported.
    void setWeakThis(const WeakPtr<Widget>& self);
    [[nodiscard]] SmartPtr<WidgetLayer> getRootLayer() const { return rootLayer; }
    // For constructors: no layer moves from the old one to the new one.
    void setRootLayer(SmartPtr<WidgetLayer> layer);
    // A disabled widget handles no input itself; touches and keys still reach its children.
    void setEnabled(bool newEnabled);
    [[nodiscard]] bool isEnabled() const { return enabled; }
    void setStates(const std::vector<StatesItem>& items);
    [[nodiscard]] const std::vector<StatesItem>& getStates() const { return states.getStates(); }
    void setStatesListener(StatesChangeListener* listener) { statesListener = listener; }
    virtual void onStatesChanged(const std::vector<StatesItem>& /*items*/) {}
    virtual void reservedHook() {}

    // widget_children.cpp. The child at position 0 is the back-most; adding a child again moves it. False
    // means that there was nothing to do.
    virtual bool addWidget(SmartPtr<Widget> widget);
    virtual bool addWidget(SmartPtr<Widget> widget, unsigned position);
    virtual bool removeWidget(SmartPtr<Widget> widget);
    virtual bool removeWidget(Widget* widget);
    bool removeWidget(unsigned index) { return removeWidget(getWidget(index)); }
    // Both ends included.
    virtual bool removeWidgets(unsigned from, unsigned to);
    virtual void removeAllWidgets();
    virtual bool swapWidgets(SmartPtr<Widget> first, SmartPtr<Widget> second);
    void bringWidgetToFront(const SmartPtr<Widget>& widget);
    void bringWidgetToFront(unsigned index) { bringWidgetToFront(getWidget(index)); }
    void sendWidgetToBack(const SmartPtr<Widget>& widget);
    void sendWidgetToBack(unsigned index) { sendWidgetToBack(getWidget(index)); }
    virtual void onAttachedToParent() {}
    virtual void onDetachedFromParent() {}

    // widget_lookup.cpp. What is called `get…` throws when it finds nothing.
    [[nodiscard]] Widget* getParent() const { return parent; }
    // Stores the pointer and no more.
    void setParent(Widget* newParent) { parent = newParent; }
    [[nodiscard]] bool isParentOf(const Widget* widget) const {
        return widget != nullptr && widget->parent == this;
    }
    [[nodiscard]] bool isParentOf(const SmartPtr<Widget>& widget) const { return isParentOf(widget.get()); }
    [[nodiscard]] virtual unsigned getWidgetsCount() const { return unsigned(children.size()); }
    [[nodiscard]] virtual bool hasWidgets() const { return !children.empty(); }
    [[nodiscard]] virtual bool isValidIndex(unsigned index) const { return index < children.size(); }
    [[nodiscard]] virtual unsigned getWidgetPosition(const SmartPtr<Widget>& widget) const {
        return getWidgetPosition(widget.get());
    }
    [[nodiscard]] virtual unsigned getWidgetPosition(Widget* widget) const;
    [[nodiscard]] virtual SmartPtr<Widget> getWidget(unsigned index) const;
    [[nodiscard]] virtual SmartPtr<Widget> getWidget(Widget* widget) const;
    [[nodiscard]] virtual SmartPtr<Widget> getWidget(const std::string& wanted, unsigned from,
                                                     unsigned* foundIndex) const;
    // They append.
    virtual void getEnabledWidgets(Widgets& found) const;
    virtual void getVisibleWidgets(Widgets& found) const;
    [[nodiscard]] virtual Widgets::const_iterator findWidget(const SmartPtr<Widget>& widget) const {
        return findWidget(widget.get());
    }
    [[nodiscard]] virtual Widgets::const_iterator findWidget(Widget* widget) const;
    [[nodiscard]] virtual unsigned getWidgetIndex(Widgets::const_iterator entry) const {
        return unsigned(entry - children.begin());
    }
    // Depth first. By name a widget finds itself too, if it has a parent.
    [[nodiscard]] virtual SmartPtr<Widget> findWidgetByName(const std::string& wanted);
    [[nodiscard]] SmartPtr<Widget> findWidgetById(uint32_t wanted) const;
    // The top one first.
    void getAncestors(std::list<Widget*>& ancestors) const;
    // The branches are the ancestors of each just below the common one; they are written only if both exist.
    [[nodiscard]] static Widget* findCommonAncestor(Widget* a, Widget* b, Widget** branchA, Widget** branchB);

    // widget_own_layers.cpp. They lie behind all children, whose root layers these refuse.
    [[nodiscard]] unsigned getLayersCount() const;
    [[nodiscard]] SmartPtr<WidgetLayer> getLayer(unsigned position) const;
    [[nodiscard]] unsigned getLayerPosition(const SmartPtr<WidgetLayer>& layer) const;
    [[nodiscard]] SmartPtr<WidgetLayer> findLayerByName(const std::string& wanted) const;
    // True also for the root layer of a child.
    [[nodiscard]] bool isChildLayer(const SmartPtr<WidgetLayer>& layer) const {
        return rootLayer->hasLayer(layer);
    }
    void addLayer(SmartPtr<WidgetLayer> layer, unsigned position);
    void addLayer(const SmartPtr<WidgetLayer>& layer);
    void bringLayerToFront(const SmartPtr<WidgetLayer>& layer);
    void bringLayerToFront(unsigned position) { bringLayerToFront(getLayer(position)); }
    void sendLayerToBack(const SmartPtr<WidgetLayer>& layer);
    void sendLayerToBack(unsigned position) { sendLayerToBack(getLayer(position)); }
    void swapLayers(const SmartPtr<WidgetLayer>& first, const SmartPtr<WidgetLayer>& second);
    void removeLayer(const SmartPtr<WidgetLayer>& layer) { removeLayer(getLayerPosition(layer)); }
    void removeLayer(unsigned position) { getRootLayer()->removeLayer(getLayer(position)); }
    // Both ends included.
    void removeLayers(unsigned from, unsigned to);
    void removeAllLayers();

    // widget_geometry.cpp: what the transformation listener hears of
    void setWidgetTransformationListener(WidgetTransformationListener* listener) {
        transformationListener = listener;
    }
    [[nodiscard]] WidgetTransformationListener* getWidgetTransformationListener() const {
        return transformationListener;
    }
    void setSize(const Vector2f& size);
    [[nodiscard]] Vector2f getSize() const { return rootLayer->getSize(); }
    [[nodiscard]] virtual Vector2f adjustSize(Vector2f size) const { return size; }
    virtual void onSizeChanged() {}
    void setPosition(const Vector3f& position);
    void setPosition(const Vector2f& position) { setPosition(Vector3f(position.x, position.y, 0)); }
    [[nodiscard]] Vector2f getPosition() const;
    [[nodiscard]] Vector3f getPosition3f() const { return rootLayer->getPosition(); }
    void setScale(const Vector3f& scale);
    void setScale(const Vector2f& scale) { setScale(Vector3f(scale.x, scale.y, 1)); }
    [[nodiscard]] Vector2f getScale() const { return rootLayer->getScale(); }
    [[nodiscard]] Vector3f getScale3f() const { return rootLayer->getScale3f(); }
    virtual void onScaleChanged() {}
    void setRotation(const Quaternionf& rotation);
    // In radians about z. It moves the rotation pivot to the centre.
    void setRotation(float angle);
    [[nodiscard]] Quaternionf getRotation() const { return rootLayer->getRotation(); }
    [[nodiscard]] float getRotationAngleZ() const;
    void setLocalTransform(const Matrix4f& transform);
    [[nodiscard]] Matrix4f getLocalTransform() const { return rootLayer->getLocalTransform(); }
    void setOpacity(float opacity);
    [[nodiscard]] float getOpacity() const { return rootLayer->getOpacity(); }

    // widget_geometry.cpp: what it does not hear of. True means that something has changed.
    void setVisibility(Visibility newVisibility);
    [[nodiscard]] Visibility getVisibility() const { return visibility; }
    [[nodiscard]] bool isVisible() const { return visibility == Visibility::Visible; }
    virtual void onVisibilityChanged() {}
    bool setBounds(const Vector2f& position, const Vector2f& size);
    bool offsetX(int dx) { return setBounds(getPosition() + Vector2f(float(dx), 0), getSize()); }
    bool offsetY(int dy) { return setBounds(getPosition() + Vector2f(0, float(dy)), getSize()); }
    // Moves the visible ones.
    virtual void offsetChildren(int dx, int dy);
    // In its own coordinates; the edges are in the parent's.
    [[nodiscard]] virtual Math::Rectangle getBounds() const { return {0, 0, getSize().x, getSize().y}; }
    [[nodiscard]] int getRight() const;
    [[nodiscard]] int getBottom() const;
    [[nodiscard]] Matrix4f getFullTransform() const { return rootLayer->getFullTransform(); }
    // A null ancestor stands for what lies above the top widget.
    [[nodiscard]] Matrix4f getRelativeTransform(const Widget* ancestor) const;
    [[nodiscard]] Matrix4f getRelativeToAnotherParentTransform(const Widget* destination) const;

    // widget_geometry.cpp: raw points are pixels of the window. A widget that is seen edge-on is a miss to
    // the two searches, and makes the others throw.
    [[nodiscard]] Widget* getWidgetAtPoint(const Vector2f& raw);
    [[nodiscard]] WidgetLayer* getLayerAtPoint(const Vector2f& raw) const {
        return getRootLayer()->getLayerAtPoint(raw);
    }
    [[nodiscard]] bool isRawPointOnWidget(const Vector2f& raw, bool use2D) const {
        return getRootLayer()->isRawPointOnLayer(raw, use2D);
    }
    [[nodiscard]] bool isLocalPointOnWidget(const Vector2f& local) const {
        return getRootLayer()->isLocalPointOnLayer(local);
    }
    [[nodiscard]] Vector2f getLocationInWindow(const Vector2f& raw, bool use2D) const;

    // widget_invalidation.cpp. The two flags are handed down to all descendants; the engine reads neither.
    virtual void invalidate();
    virtual void invalidate(const Math::Rectangle& /*area*/) { invalidate(); }
    void setInheritedFlag1(bool flag);
    [[nodiscard]] bool isInheritedFlag1() const { return inheritedFlag1; }
    virtual void propagateInheritedFlag1(bool flag);
    void setInheritedFlag2(bool flag);
    [[nodiscard]] bool isInheritedFlag2() const { return inheritedFlag2; }
    virtual void propagateInheritedFlag2(bool flag);

    // widget_touch.cpp. The child that consumes the first event of a gesture gets the rest of it.
    bool dispatchTouchEvent(const TouchEvent& event) override;
    bool onTouchEvent(const TouchEvent& event) override;
    // The listener, then `onTouchEvent`.
    bool handleTouch(const TouchEvent& event);
    bool handleTouchIfEnabled(const TouchEvent& event) { return enabled && handleTouch(event); }
    void setTouchListener(TouchEventListener* listener) { touchListener = listener; }
    [[nodiscard]] TouchEventListener* getTouchListener() const { return touchListener; }
    void setTouchDispatchMode(unsigned mode) { touchDispatchMode = mode; }
    [[nodiscard]] unsigned getTouchDispatchMode() const { return touchDispatchMode; }
    // Whether the chain of targets is followed into this widget.
    [[nodiscard]] virtual bool canReceiveTouch() const { return true; }
    // The last one of the chain below this widget, and the first.
    [[nodiscard]] virtual Widget* getTouchTarget() const;
    [[nodiscard]] Widget* getDirectTouchTarget() const { return touchTarget.lock().get(); }
    virtual void resetTouchTarget();
    virtual void releaseTouchTarget(Widget* widget);
    void convertPointersToLocal(TouchEvent& event, bool use2D) const;

    // widget_hover.cpp
    bool dispatchGenericMotionEvent(const TouchEvent& event) override;
    bool dispatchHoverEvent(const TouchEvent& event) override;
    bool onHoverEvent(const TouchEvent& /*event*/) override { return false; }
    // True keeps the event from the children.
    virtual bool onInterceptHoverEvent(const TouchEvent& /*event*/) { return false; }
    // The listener, then `onHoverEvent`; an enter or exit that is consumed sets the hovered state.
    bool handleHover(const TouchEvent& event);
    void setHoverListener(HoverEventListener* listener) { hoverListener = listener; }
    [[nodiscard]] HoverEventListener* getHoverListener() const { return hoverListener; }
    void setHoverEnabled(bool newEnabled) { hoverEnabled = newEnabled; }
    [[nodiscard]] bool isHoverEnabled() const { return hoverEnabled && enabled; }
    void setHovered(bool newHovered);
    [[nodiscard]] bool isHovered() const { return hovered; }
    virtual void onHoverChanged(bool /*hovered*/) {}

    // widget_focus.cpp. The focus path leads from a screen to the one widget of a surface that has the focus.
    // A widget counts as focusable also when a visible child does.
    [[nodiscard]] virtual bool isFocusable();
    virtual void setFocusable(bool newFocusable);
    [[nodiscard]] virtual bool isTouchFocusable();
    virtual void setTouchFocusable(bool newFocusable) { touchFocusable = newFocusable; }
    // These ask whether the widget is focusable and visible...
    bool setFocus();
    bool setFocusFromTouch();
    // ...and these do not. `takeFocus` first lets go of a focus that the widget has.
    bool requestFocus() { return focused || takeFocus(); }
    bool takeFocus();
    bool focusFirstDescendant();
    // Puts the child on the path, if all above agree.
    virtual bool requestChildFocus(Widget* child);
    // Anywhere on the path, it clears all of it.
    virtual void clearFocus();
    // Whether the widget lies on the path.
    [[nodiscard]] virtual bool isInFocus();
    // In the whole tree, and in this widget's subtree.
    [[nodiscard]] virtual Widget* findFocus();
    [[nodiscard]] virtual Widget* findFocusedDescendant();
    virtual void onFocusChanged() { handleFocusChanged(); }
    virtual bool handleFocusChanged() { return false; }

    // widget_keys.cpp. Arrow keys and the tab key that nobody consumes move the focus.
    virtual bool dispatchKeyEvent(const KeyEvent& event);
    virtual bool onKeyEvent(const KeyEvent& /*event*/) { return false; }
    // The listener, then `onKeyEvent`, if the widget has the focus and is enabled.
    bool handleKey(const KeyEvent& event);
    void setKeyEventListener(KeyEventListener* listener) { keyEventListener = listener; }
    [[nodiscard]] KeyEventListener* getKeyEventListener() const { return keyEventListener; }
    // Where the focus goes from the child that is on its path.
    [[nodiscard]] SmartPtr<Widget> findNextFocus(const KeyEvent& event);
    [[nodiscard]] SmartPtr<Widget> findFocusInDirection(const Vector3f& direction, int32_t nextId);
    [[nodiscard]] SmartPtr<Widget> findPreviousFocusableSibling();
    // The id of a descendant of the parent, which an arrow key prefers to the nearest sibling.
    void setNextFocusUpId(int32_t nextId) { nextFocusUpId = nextId; }
    [[nodiscard]] int32_t getNextFocusUpId() const { return nextFocusUpId; }
    void setNextFocusDownId(int32_t nextId) { nextFocusDownId = nextId; }
    [[nodiscard]] int32_t getNextFocusDownId() const { return nextFocusDownId; }
    void setNextFocusLeftId(int32_t nextId) { nextFocusLeftId = nextId; }
    [[nodiscard]] int32_t getNextFocusLeftId() const { return nextFocusLeftId; }
    void setNextFocusRightId(int32_t nextId) { nextFocusRightId = nextId; }
    [[nodiscard]] int32_t getNextFocusRightId() const { return nextFocusRightId; }

    // widget_attachment.cpp. A widget keeps its surface when it is removed; `isAddedToSurface` tells whether
    // it is in the tree.
    void setGlueLogic(const WeakPtr<GlueLogic>& logic);
    [[nodiscard]] Surface* getSurface() const;
    [[nodiscard]] Surface* requireSurface() const;
    [[nodiscard]] bool hasSurface() const { return getSurface() != nullptr; }
    [[nodiscard]] bool isAddedToSurface() const { return rootLayer->isAddedToSurface(); }
    virtual void onSurfaceContextAttached() {}
    [[nodiscard]] SmartPtr<Screen> getDefaultScreen() const;
    void syncUIAndVisualModels() const;
    void showMagnifier(const Vector2f& local) const;
    void hideMagnifier() const;
    // Filled anew at each call.
    [[nodiscard]] SmartPtr<CameraSnapshot>& getCameraSnapshot();
    // The cursor is drawn while the widget is in focus, and comes back with the focus until it is hidden.
    void showCursor(const Vector2f& size, const Vector2f& position, const Image::Color& color);
    void moveCursor(const Vector2f& size, const Vector2f& position, const Image::Color& color);
    void hideCursor();
    void hideSurfaceCursor();
    // Not owned.
    void setWidgetAnimationListener(WidgetAnimationStateListener* listener);
    [[nodiscard]] WidgetAnimationStateListener* getWidgetAnimationListener() const;
    // On the thread that draws.
    void onVisualLayerAnimationsStateChanged(bool started);

    // The rest is the root layer's, which is held for the length of each call.
#define ZEL_PIVOT(Pivot)                                                                                     \
    void set##Pivot(const Vector2f& pivot) {                                                                 \
        getRootLayer()->set##Pivot(pivot);                                                                   \
    }                                                                                                        \
    void set##Pivot(const Vector3f& pivot) {                                                                 \
        getRootLayer()->set##Pivot(pivot);                                                                   \
    }                                                                                                        \
    [[nodiscard]] Vector2f get##Pivot() const {                                                              \
        return rootLayer->get##Pivot();                                                                      \
    }                                                                                                        \
    [[nodiscard]] Vector3f get##Pivot##3f() const {                                                          \
        return rootLayer->get##Pivot##3f();                                                                  \
    }
    ZEL_PIVOT(PositionPivot)
    ZEL_PIVOT(ScalePivot)
    ZEL_PIVOT(RotationPivot)
#undef ZEL_PIVOT
    void setPivots(const Vector2f& pivot) {
        getRootLayer()->setPivots(pivot);
    }
    void setPivots(const Vector3f& pivot) {
        getRootLayer()->setPivots(pivot);
    }
    void setInheritOpacity(bool inherit) {
        getRootLayer()->setInheritOpacity(inherit);
    }
    [[nodiscard]] bool isInheritOpacity() const {
        return rootLayer->isInheritOpacity();
    }
    void setContentRect(const Vector4f& rect) {
        getRootLayer()->setContentRect(rect);
    }
    [[nodiscard]] Vector4f getContentRect() const {
        return rootLayer->getContentRect();
    }
    void setContentRectScale(const Vector2f& scale) {
        getRootLayer()->setContentRectScale(scale);
    }
    [[nodiscard]] Vector2f getContentRectScale() const {
        return rootLayer->getContentRectScale();
    }
    void setContentRectPivot(const Vector2f& pivot) {
        getRootLayer()->setContentRectPivot(pivot);
    }
    [[nodiscard]] Vector2f getContentRectPivot() const {
        return rootLayer->getContentRectPivot();
    }
    void setCanvasScale(const Vector2f& scale) {
        getRootLayer()->setCanvasScale(scale);
    }
    void setChildrenClipping(bool clip) {
        getRootLayer()->setChildrenClipping(clip);
    }
    [[nodiscard]] bool isChildrenClippingEnabled() const {
        return rootLayer->isChildrenClippingEnabled();
    }
    [[nodiscard]] bool isChildrenInvalid() const {
        return rootLayer->ChildrenInvalidator::isInvalid();
    }
    void redrawIfDetached() {
        getRootLayer()->redrawIfDetached();
    }

    virtual void setTransformationHint(bool centred) {
        rootLayer->setTransformationHint(centred ? TransformationHint::WidgetCenter
                                                 : TransformationHint::None);
    }
    virtual void setTransformationHint(unsigned hint) {
        rootLayer->setTransformationHint(hint);
    }
    [[nodiscard]] unsigned getTransformationHint() const {
        return rootLayer->getTransformationHint();
    }
    virtual void
    setTransformationModification(const SmartPtr<EngineModel::TransformationModification>& modification) {
        getRootLayer()->setTransformationModification(modification);
    }

    void setProperty(const std::string& key, const SmartPtr<Property>& property) {
        getRootLayer()->setProperty(key, property);
    }
    [[nodiscard]] SmartPtr<Property> getProperty(const std::string& key) const {
        return rootLayer->getProperty(key);
    }
    [[nodiscard]] SmartPtr<Property> getProperty(unsigned index) const {
        return rootLayer->getProperty(index);
    }
    void removeProperty(const std::string& key) {
        getRootLayer()->removeProperty(key);
    }
    void removeProperty(unsigned index) {
        getRootLayer()->removeProperty(index);
    }
    [[nodiscard]] std::string getPropertyName(unsigned index) const {
        return rootLayer->getPropertyName(index);
    }
    [[nodiscard]] unsigned getPropertyCount() const {
        return unsigned(rootLayer->getPropertyCount());
    }
    void setProgramProperty(const SmartPtr<EngineModel::ProgramProperty>& program) {
        getRootLayer()->setProgramProperty(program);
    }
    [[nodiscard]] SmartPtr<EngineModel::ProgramProperty> getProgramProperty() const {
        return rootLayer->getProgramProperty();
    }

    void addFilter(const SmartPtr<Filter>& filter) {
        getRootLayer()->addFilter(filter);
    }
    void removeFilter(const SmartPtr<Filter>& filter) {
        getRootLayer()->removeFilter(filter);
    }
    void removeFilter(unsigned index) {
        getRootLayer()->removeFilter(index);
    }
    void removeAllFilters() {
        getRootLayer()->removeAllFilters();
    }
    [[nodiscard]] SmartPtr<Filter> getFilter(unsigned index) const {
        return rootLayer->getFilter(index);
    }
    [[nodiscard]] unsigned getFilterCount() const {
        return unsigned(rootLayer->getFilterCount());
    }
    void setFilterFrameBufferSize(const Vector2f& size) {
        rootLayer->setFilterFrameBufferSize(size.x, size.y);
    }
    void resetFilterFrameBufferSize() {
        rootLayer->resetFilterFrameBufferSize();
    }
    void setFiltersOptions(uint32_t options) {
        rootLayer->setFiltersOptions(options);
    }
    [[nodiscard]] uint32_t getFiltersOptions() const {
        return rootLayer->getFiltersOptions();
    }

    void addMaterial(const SmartPtr<Material>& material) {
        getRootLayer()->addMaterial(material);
    }
    void removeMaterial(const SmartPtr<Material>& material) {
        getRootLayer()->removeMaterial(material);
    }
    void removeMaterial(unsigned index) {
        getRootLayer()->removeMaterial(index);
    }
    void removeAllMaterials() {
        getRootLayer()->removeAllMaterials();
    }
    [[nodiscard]] SmartPtr<Material> getMaterial(unsigned index) const {
        return rootLayer->getMaterial(index);
    }
    [[nodiscard]] unsigned getMaterialsCount() const {
        return unsigned(rootLayer->getMaterialsCount());
    }

    void setGeometryGenerator(const SmartPtr<GeometryGenerator>& generator) {
        getRootLayer()->setGeometryGenerator(generator);
    }
    [[nodiscard]] SmartPtr<GeometryGenerator> getGeometryGenerator() const {
        return rootLayer->getGeometryGenerator();
    }
    void setGeometryGeneratorParam(float param) {
        getRootLayer()->setGeometryGeneratorParam(param);
    }
    [[nodiscard]] float getGeometryGeneratorParam() const {
        return rootLayer->getGeometryGeneratorParam();
    }
    void setVisibilityMask(unsigned long long mask) {
        getRootLayer()->setVisibilityMask(mask);
    }
    [[nodiscard]] unsigned long long getVisibilityMask() const {
        return rootLayer->getVisibilityMask();
    }
    void addVisibilityMask(unsigned long long bits) {
        getRootLayer()->addVisibilityMask(bits);
    }
    void removeVisibilityMask(unsigned long long bits) {
        getRootLayer()->removeVisibilityMask(bits);
    }

    uint32_t addAnimation(const WidgetLayer::Description& animation, uint32_t slot = 0) {
        return getRootLayer()->addAnimation(animation, slot);
    }
    uint32_t addAnimation(uint32_t propertyType, const WidgetLayer::Description& animation, uint32_t slot) {
        return getRootLayer()->addAnimation(propertyType, animation, slot);
    }
    void removeAnimation(uint32_t animationId) {
        getRootLayer()->removeAnimation(animationId);
    }
    void removeAllAnimations() {
        getRootLayer()->removeAllAnimations();
    }

    void setTransition(const SmartPtr<Transition>& transition) {
        getRootLayer()->setTransition(transition);
    }
    [[nodiscard]] SmartPtr<Transition> getTransition() const {
        return rootLayer->getTransition();
    }
    [[nodiscard]] bool hasActiveTransition() const {
        return rootLayer->hasActiveTransition();
    }
    void executeTransitionCommand(const SmartPtr<TransitionCommand>& command, bool synchronise = false) {
        getRootLayer()->executeTransitionCommand(command, synchronise);
    }

    // Every form that a layer has.
    template <typename... Arguments>
    auto makeScreenShot(const Arguments&... arguments) {
        return getRootLayer()->makeScreenShot(arguments...);
    }

protected:
    // For operations that go on after a handler, which may let the widget go.
    [[nodiscard]] SmartPtr<Widget> holdSelf() const {
        return weakThis.lock();
    }

private:
    friend class Screen;
    friend class Surface;

    struct CursorInfo {
        Vector2f size;
        Vector2f position;
        Image::Color color;
        bool shown = false;
    };

    enum class Order { BackToFront, FrontToBack };

    // Until then the thread that draws may call the widget.
    void leavePartner() noexcept;

    // The first child that `matches`, which may run handlers: those that leave meanwhile are skipped.
    template <typename Matches>
    SmartPtr<Widget> findChild(Order order, Matches matches) const {
        const SmartPtr<Widget> self = holdSelf();
        const Widgets all = children;
        for (std::size_t i = 0; i < all.size(); ++i) {
            const SmartPtr<Widget>& child = all[order == Order::BackToFront ? i : all.size() - 1 - i];
            if (isParentOf(child) && matches(child))
                return child;
        }
        return nullptr;
    }
    template <typename Visit>
    void forEachChild(Visit visit) const {
        findChild(Order::BackToFront, [&](const SmartPtr<Widget>& child) {
            visit(child);
            return false;
        });
    }

    // widget_children.cpp
    [[nodiscard]] bool hasChild(Widget* widget) const {
        return findWidget(widget) != children.end();
    }
    void requireChild(const SmartPtr<Widget>& widget) const;
    void requireAdoptable(const Widget& widget) const;
    void takeFromOtherParents(const SmartPtr<Widget>& widget);
    void insertChild(const SmartPtr<Widget>& child, unsigned position);
    bool moveChild(const SmartPtr<Widget>& child, unsigned position);
    bool removeChild(const SmartPtr<Widget>& child);
    void releaseInputOf(Widget& child);
    void detachChild(const SmartPtr<Widget>& child);
    void unlinkChild(const SmartPtr<Widget>& child);
    void eraseEntry(Widget& child);

    // widget_own_layers.cpp
    [[nodiscard]] bool isOwnLayer(const SmartPtr<WidgetLayer>& layer) const;
    void requireChildLayer(const SmartPtr<WidgetLayer>& layer) const;

    // widget_touch.cpp
    // Whether all pointers lie on the widget; those that do are given its coordinates.
    [[nodiscard]] bool mapPointersIfHit(TouchEvent& event) const;
    // Offers the event to the visible children under it, front first, until one consumes it or a handler
    // changes the list. Gives the one that has.
    template <typename Admits, typename Offer>
    SmartPtr<Widget> offerToChildren(const TouchEvent& event, Admits admits, Offer offer) {
        if (children.empty())
            return nullptr;
        TouchEvent local = event;
        const uint32_t changesBefore = childListChanges;
        const auto isUnchanged = [&] { return childListChanges == changesBefore; };
        for (std::size_t i = children.size(); i-- > 0 && isUnchanged();) {
            const SmartPtr<Widget> child = children[i];
            if (child->isVisible() && admits(*child) && child->mapPointersIfHit(local) && isUnchanged() &&
                offer(child, local))
                return child;
        }
        return nullptr;
    }
    void prepareForNewGesture();
    SmartPtr<Widget> dispatchTouchToChildren(const TouchEvent& event);
    bool dispatchTouchToSelf(const TouchEvent& event);
    bool concludeTouch(const TouchEvent& event, bool consumed);

    // widget_hover.cpp
    bool dispatchHoverToChildren(const TouchEvent& event);
    bool offerHover(const SmartPtr<Widget>& child, const TouchEvent& local, const TouchEvent& event);
    bool acceptsHoverEntry(const TouchEvent& local);
    static bool sendHoverExit(const SmartPtr<Widget>& receiver, const TouchEvent& event);

    // widget_focus.cpp
    [[nodiscard]] bool askParentForFocus();
    void clearParentFocus();
    // Ends a focus that the widget has not given up when asked, and runs no handler.
    void dropFocus();

    Visibility visibility = Visibility::Visible;
    bool enabled = true;
    Widget* parent = nullptr;
    std::string name;
    uint32_t id;
    void* userData = nullptr;
    SmartPtr<void> heldObject;
    WeakLink<GlueLogic> glueLogic; // of a screen; all others have only that of the root layer
    Widgets children;
    uint32_t childListChanges = 0;   // tells a search that a handler has changed the list
    SmartPtr<WidgetLayer> rootLayer; // never empty after construction
    WidgetTransformationListener* transformationListener = nullptr;
    bool inheritedFlag1 = false;
    bool inheritedFlag2 = false;
    States states;
    StatesChangeListener* statesListener = nullptr;
    SmartPtr<CameraSnapshot> cameraSnapshot;
    std::optional<CursorInfo> cursor;

    TouchEventListener* touchListener = nullptr;
    unsigned touchDispatchMode = TouchDispatchMode::ChildrenFirst;
    WeakLink<Widget> touchTarget;
    bool selfTouched = false; // the gesture is the widget's own

    HoverEventListener* hoverListener = nullptr;
    bool hoverEnabled = false;
    bool hovered = false;
    WeakLink<Widget> hoveredChild;
    bool selfHovered = false;

    KeyEventListener* keyEventListener = nullptr;
    int32_t nextFocusUpId = noFocusId;
    int32_t nextFocusDownId = noFocusId;
    int32_t nextFocusLeftId = noFocusId;
    int32_t nextFocusRightId = noFocusId;
    bool focusable = false;
    bool touchFocusable = false;
    bool focused = false;
    WeakLink<Widget> focusedChild;

    bool listensToPartner = false;
    AnimationStateRelay<Widget, &Widget::onVisualLayerAnimationsStateChanged> partnerRelay{*this};
    mutable Runtime::Mutex animationListenerMutex; // for the next two, which the thread that draws reads too
    WidgetAnimationStateListener* animationStateListener = nullptr;
    WeakLink<Widget> weakThis;
};

} // namespace Mirath::UIEngine
