#pragma once

// The render side of one widget layer, which owns it. The UI thread pushes values and commands into it; the
// thread that draws then lets it bring its nodes, materials and targets up to date. Both hold the model lock,
// so it has no lock of its own, and a push touches nothing that the renderer reads.

#include "core/logging/failure_log.h"
#include "core/math/rectangle.h"
#include "core/system/non_copyable.h"
#include "scene_model/properties/render_side.h"
#include "ui/animation/fwd.h"
#include "ui/base/layer_queue.h"
#include "ui/base/layer_values.h"
#include "ui/base/property_invalidator.h"
#include "ui/base/property_value.h"
#include "ui/base/transformation_hint.h"
#include "ui/visual_layers/filter.h"
#include "ui/visual_layers/layer_transform.h"
#include "ui/visual_layers/members/custom_properties.h"
#include "ui/visual_layers/members/shape_source.h"
#include "ui/visual_layers/surface_parts.h"

#include <functional>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

namespace Mirath::UIEngine {

class VisualLayer : private System::NonCopyable,
                    public PropertyValue,
                    protected PropertyInvalidator,
                    public LayerInvalidator,
                    public GeometryGeneratorInvalidator,
                    public TransitionInvalidator,
                    public TransformationHintInvalidator,
                    public CanvasScaleInvalidator,
                    public CustomPropertyInvalidator,
                    public ChildrenInvalidator,
                    public FilterInvalidator,
                    public MaterialInvalidator,
                    protected SurfaceParts {
public:
    using SurfaceParts::AttachmentTexture;
    using SurfaceParts::Drawable;
    using SurfaceParts::Geometry;
    using SurfaceParts::Group;

    // Called on the thread that steps the animations.
    class AnimationStateListener {
    public:
        virtual void onVisualLayerAnimationsStateChanged(bool animating) = 0;

    protected:
        ~AnimationStateListener() = default;
    };

    // With `generatesPrograms` its materials get programs that are made for them.
    explicit VisualLayer(bool generatesPrograms);
    ~VisualLayer() override;

    // visual_layer.cpp: its place in the visual model
    void registerInVisualLogic(const WeakPtr<VisualLogic>& logic);
    [[nodiscard]] WeakPtr<VisualLogic> getVisualLogic() const { return visualLogic; }
    [[nodiscard]] LayersSurface* getLayersSurface() const;
    // Whose twins it shows.
    [[nodiscard]] EngineModel::RenderSide::Id getRenderSide() const { return renderSide; }
    // Enlists the layer for the next frame, once.
    void onFirstInvalidation() override;
    void invalidateLayer() { LayerInvalidator::invalidate(); }
    virtual void setAddedToSurface(bool added);
    void setParent(VisualLayer* newParent) { parent = newParent; }
    [[nodiscard]] VisualLayer* getParent() const { return parent; }
    void setChildren(const std::vector<SmartPtr<WidgetLayer>>& widgetLayers);
    void clearChildren();
    virtual void invalidateParentChildren();
    virtual void setBoneParams(const BoneParams& /*params*/) {}
    virtual void getBoneParams(BoneParams& /*params*/) const {}
    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::UIEngine::VisualLayer"; }

    // visual_layer_properties.cpp. The default properties live in members; all others are custom ones.
    void registerPropertyValue(const std::string& name, const SmartPtr<Property>& value,
                               uint32_t ownerId) override;
    [[nodiscard]] const SmartPtr<Property>& getProperty(const std::string& name) const override;
    // Both get a mask of the built-in properties with new values. The first ends what animates them.
    void endAnimatorsOf(uint32_t changed);
    virtual void takeValues(const LayerValues& values, uint32_t changed);
    // Ahead of a new value for a default property.
    void prefetchForPush() const;
    // A new property with the current value; empty for a name that is no default one.
    [[nodiscard]] virtual SmartPtr<Property> makeDefaultProperty(const std::string& name) const;
    // `value`, unless it is empty, is taken in place of what `property` holds now.
    void addCustomProperty(const std::string& name, const SmartPtr<Property>& property,
                           const SmartPtr<Property>& value);
    void setCustomProperty(const std::string& name, const SmartPtr<Property>& property,
                           const SmartPtr<Property>& value);
    void removeCustomProperty(const std::string& name);
    // Once the layer has come to another surface: puts that one's twin in the place of the former one's.
    void exchangeTwin(const std::string& name, const SmartPtr<Property>& property);
    void setPoseParams(const std::map<std::string, float>& weights);
    void setBaseRect(const Vector4f& rect);
    void setCanvasScale(const Vector2f& newScale);

    // visual_layer_sync.cpp: what was pushed waits until `synchronize`
    // Before any layer is synchronised: the nodes of former children go, or a parent that has become the
    // child of its child would make a ring of them.
    void prepareSynchronization();
    // Ahead of `synchronize`: the layer, its nodes, and their lists of children.
    static constexpr std::size_t prefetchStages = 3;
    void prefetchForMove(std::size_t stage) const;
    // Brings the scene model up to date.
    virtual void synchronize();
    // Its last step, which whoever catches a failure of `synchronize` makes up for: the next change enlists
    // again.
    void finishSynchronization();

    // visual_layer_nodes.cpp
    // With `groupOnly`, the content and the children without the layer's transformation and filters.
    [[nodiscard]] virtual SmartPtr<EngineModel::Node> getRootNode(bool groupOnly);
    virtual SmartPtr<Group>& getGroupNode();
    SmartPtr<Group>& getContentNode();
    // Empty for a layer that draws nothing itself.
    [[nodiscard]] SmartPtr<Drawable> getDrawableCopy() const { return drawable; }
    void setTransition(const SmartPtr<Transition>& newTransition);
    [[nodiscard]] SmartPtr<Transition> getTransition() const;
    // Show a transition in place of content and children, until `releaseNode`.
    virtual void buildNodeGraph();
    virtual void attachTo(Transition* shown);
    virtual void releaseNode();
    void setTransformationHint(uint32_t hint);
    void setTransformationModification(const SmartPtr<EngineModel::TransformationModification>& modification);
    // A size below 1 stands for the layer's own. Empty without a visual logic.
    SmartPtr<AttachmentTexture> renderToTexture(SmartPtr<EngineModel::Camera>* cameraOut, int width,
                                                int height, bool groupOnly);
    void renderWithCamera(const SmartPtr<EngineModel::Camera>& camera, bool groupOnly);

    // visual_layer_clipping.cpp: each clipping layer raises the stencil value inside its shape by one
    [[nodiscard]] uint32_t getStencilLevel() const { return stencilLevel; }
    // What the stencil must be cleared to when the layer, or with `own` its group node, is drawn alone.
    [[nodiscard]] uint32_t getStencilReference(bool own) const;

    // visual_layer_geometry.cpp
    virtual void setGeometrySource(const SmartPtr<GeometryGenerator>& generator);
    [[nodiscard]] bool hasGeometryGenerator() const { return shapeSource && shapeSource->generator; }
    // Both are composed at each call.
    [[nodiscard]] Matrix4f getFinalTransform() const;
    [[nodiscard]] Matrix4f getSizedFinalTransform() const;
    // From the unit square to where it shows. The nodes cannot tell below a filter or during a transition.
    [[nodiscard]] Matrix4f getSizedWorldTransform() const;
    // In the coordinates of the topmost ancestor; the first with the visible children.
    [[nodiscard]] virtual Math::Rectangle getBoundingBox() const;
    [[nodiscard]] Math::Rectangle getOwnBoundingBox() const;
    [[nodiscard]] float getEffectiveOpacity() const;
    [[nodiscard]] Vector4f getScaledTextureRect() const;
    [[nodiscard]] Vector4f mapToBaseRect(const Vector4f& rect) const;

    // visual_layer_materials.cpp. Materials and filter passes come as copies whose set of properties stays.
    // Each list is handed over whenever anything in it has changed, if only a value.
    void setMaterials(const std::vector<SmartPtr<Material>>& copies);
    [[nodiscard]] const std::vector<SmartPtr<Material>>& getMaterials() const { return materials; }
    // `twin` stands in one of the copies, for that property of the application.
    void takeNewest(const SmartPtr<Property>& twin, const Property& original) const;
    // For the twin of that name in a filter pass or material.
    void setAnimatedValue(const std::string& name, const Property& value, uint32_t ownerId, bool isImplicit);
    // Of the filter pass or material with that id, or with 0 the layer's own.
    [[nodiscard]] const SmartPtr<Property>& getProperty(const std::string& name, uint32_t ownerId) const;
    // The "QEMatrixes" that a skeleton layer lends its children; empty for all others.
    [[nodiscard]] virtual SmartPtr<Property> getSkinningRows() const { return {}; }
    // After all layers are synchronised: generates programs.
    virtual void update();

    // visual_layer_filters.cpp
    void setFilterPasses(const std::vector<SmartPtr<FilterPass>>& copies);
    [[nodiscard]] const std::vector<SmartPtr<FilterPass>>& getFilterPasses() const { return filterPasses; }
    void setFilterFrameBufferSize(const Vector2f& newSize);
    void setFiltersOptions(uint32_t options);

    // visual_layer_animations.cpp. The lists collect the animators that have events to deliver.
    void addAnimation(const SmartPtr<Animations::AnimationBase>& animation, uint32_t slot);
    void addAnimations(const std::vector<SmartPtr<Animations::AnimationBase>>& list);
    void removeAnimation(uint32_t id);
    void removeAllAnimations();
    void removeCustomPropertyAnimator(const std::string& name, uint32_t slot);
    // Before they are removed with their layer.
    void settleImplicitAnimations();
    void startSlotAnimation(uint32_t id);
    Animations::StepResult animate(const Duration& frameTime, const Duration& now, AnimatorList& changed);
    // True when no animation is left.
    bool interruptAnimations(AnimatorList& changed);
    bool suspendAnimations(AnimatorList& changed);
    bool resumeAnimations(AnimatorList& changed);
    [[nodiscard]] bool hasAnimations() const;
    // In filter passes and materials.
    void forEachAnimatedTwin(const std::function<void(const Property&)>& visit) const;
    [[nodiscard]] bool hasTransitionAnimator() const;
    void onSynchronizationPhase(bool before);
    void setAnimationStateListener(AnimationStateListener* listener) { animationStateListener = listener; }
    [[nodiscard]] AnimationStateListener* getAnimationStateListener() const { return animationStateListener; }
    void updateAnimationState();
    void notifyAnimationsStarted() { notifyAnimationState(true); }
    void notifyAnimationsFinished() { notifyAnimationState(false); }
    [[nodiscard]] TransitionProgramPropertyStorage* getTransitionProgramStorage() const;

    // The default properties, as last pushed or animated
    [[nodiscard]] virtual const Vector3f& getPosition() const { return position; }
    [[nodiscard]] virtual const Quaternionf& getRotation() const { return rotation; }
    [[nodiscard]] const Vector2f& getSize() const { return size; }
    [[nodiscard]] const Vector2f& getClampedSize() const { return clampedSize; }
    [[nodiscard]] float getGeometryGeneratorParam() const { return geometryGeneratorParam; }
    [[nodiscard]] const Vector3f& getPositionPivot() const { return positionPivot; }
    [[nodiscard]] const Vector3f& getRotationPivot() const { return rotationPivot; }
    [[nodiscard]] const Vector3f& getScale() const { return scale; }
    [[nodiscard]] const Vector3f& getScalePivot() const { return scalePivot; }
    [[nodiscard]] const Matrix4f& getLocalTransform() const;
    [[nodiscard]] float getOpacity() const { return opacity; }
    [[nodiscard]] bool isInheritOpacity() const { return inheritOpacity; }
    [[nodiscard]] const Vector4f& getBaseRect() const { return baseRect; }
    [[nodiscard]] const Vector4f& getTextureRect() const { return textureRect; }
    [[nodiscard]] const Vector2f& getTextureScale() const { return textureScale; }
    [[nodiscard]] const Vector2f& getTextureScalePivot() const { return textureScalePivot; }
    [[nodiscard]] bool isLightReceiving() const { return lightReceiving; }
    [[nodiscard]] bool isShadowCasting() const { return shadowCasting; }
    [[nodiscard]] uint64_t getCameraVisibilityMask() const { return cameraVisibilityMask; }
    [[nodiscard]] bool isClipChildren() const { return clipChildren; }
    [[nodiscard]] bool isVisible() const { return visible; }
    [[nodiscard]] bool isAddedToSurface() const { return addedToSurface; }
    [[nodiscard]] uint32_t getFilterMode() const { return filterMode; }
    [[nodiscard]] bool isOpacityChanged() const { return opacityChanged; }
    [[nodiscard]] bool isSizeChanged() const { return sizeChanged; }
    [[nodiscard]] bool isTransformChanged() const { return transformChanged; }
    [[nodiscard]] bool isLayerInvalid() const { return LayerInvalidator::isInvalid(); }

protected:
    // What the kinds override
    virtual void createMaterial();
    // The surface has ended, and another one is to show the layer: all is built anew, from the values that it
    // has now.
    virtual void startAnew();
    virtual void updateAlphaBlending();
    virtual void applyCameraVisibilityMask();
    // To all materials of the content, whenever the layer's place among those that clip has changed.
    virtual void applyContentStencil();
    virtual void onTextureRectChanged() {}
    // True when the name is that of a default property, which has taken the value.
    virtual bool onDefaultPropertyChange(const std::string& name, const SmartPtr<Property>& value);
    // The shape that the drawables get back when the generator is removed.
    [[nodiscard]] virtual SmartPtr<Geometry> getGeometryWithoutGenerator();
    // From the unit square of the content to the layer's coordinates.
    [[nodiscard]] virtual Matrix4f getContentTransformation() const;

    // What the kinds call
    // Throws when it is gone.
    [[nodiscard]] SmartPtr<VisualLogic> requireVisualLogic() const;
    // Made at the first call.
    SmartPtr<Drawable>& getDrawable();
    // Puts it into the content node, drawn with the layer's material and clipped by the ancestors.
    void showDrawable();
    // Has the ancestors that clip cut off what the material draws.
    void applyContentStencil(Material& content) const;
    [[nodiscard]] Vector4f getEffectiveTextureRect() const { return mapToBaseRect(getScaledTextureRect()); }

private:
    friend class VisualLogic; // for its tickets

    using Change = CustomProperties::Change;
    struct DefaultProperty;
    using DefaultProperties = std::unordered_map<std::string, DefaultProperty>;

    // visual_layer_properties.cpp
    [[nodiscard]] static const DefaultProperties& getDefaultProperties();
    [[nodiscard]] static const DefaultProperty* findDefaultProperty(const std::string& name);
    void markAllDefaultProperties();
    void changeCustomProperty(const std::string& name, const SmartPtr<Property>& value, Change change);
    void applySize();

    // visual_layer_sync.cpp
    void applyCustomProperties();
    void applyCustomProperty(const CustomProperties::Entry& entry);
    void applyPlacement();
    void applyAppearance();
    void applyLightReceiving();
    void applyShadowCasting();

    // visual_layer_materials.cpp
    void applyMaterialChanges();
    void borrowSkinningRows();
    [[nodiscard]] SmartPtr<Material> makeDrawnMaterial(const Material& copy) const;
    void generatePrograms(VisualLogic& logic);

    // visual_layer_nodes.cpp
    SmartPtr<Group>& ensureRootNode();
    void rebuildGroupNode();
    void rebuildChildrenNode();
    void showInGroupNode(const SmartPtr<EngineModel::Node>& node);
    [[nodiscard]] TransitionPage& getTransitionPage();
    [[nodiscard]] bool isTransitionShown() const { return transitionPage && transitionPage->isShown(); }
    void showTransition(Transition& shown);
    void updateTransitionStencil();
    void applyTransformationHint();

    // visual_layer_clipping.cpp
    [[nodiscard]] bool usesSimpleClipping() const;
    [[nodiscard]] ClipPasses& getClipPasses();
    void updateStencilLevels();
    void applyOutputStencil();
    // Has it draw only where the stencil has that value, or with 0 everywhere.
    void testStencil(Material& drawn, uint32_t level) const;

    // visual_layer_geometry.cpp
    void rebuildGeometry();
    [[nodiscard]] SmartPtr<Geometry> generateGeometry(const SmartPtr<Geometry>& current);
    // Its outline, also while nothing is clipped.
    [[nodiscard]] SmartPtr<Geometry> getShape() const;
    [[nodiscard]] SmartPtr<Geometry> getFilterShape() const;
    void setShape(const SmartPtr<Geometry>& geometry);
    void setLocalTransform(const Matrix4f& transform);

    // visual_layer_filters.cpp
    void applyFilterChanges();
    void buildFilterChain();
    void releaseFilterChain();

    // visual_layer_animations.cpp
    void notifyAnimationState(bool running);

    // Rarely used
    std::vector<SmartPtr<FilterPass>> filterPasses;
    std::vector<SmartPtr<Material>> materials; // drawn, in this order, after the layer's own
    SmartPtr<EngineModel::TransformationModification> transformationModification;
    uint32_t transformationHint = TransformationHint::None;
    uint32_t filterMode = FilterOptions::DepthAndStencil;
    Vector2f filterFrameBufferSize{1, 1};
    std::unique_ptr<ShapeSource> shapeSource; // once it had a generator
    AnimationStateListener* animationStateListener = nullptr;
    Vector2f canvasScale{1, 1};
    Vector2f clampedSize{1, 1};
    Vector4f baseRect{0, 0, 1, 1};
    Vector4f textureRect{0, 0, 1, 1};
    Vector2f textureScale{1, 1};
    Vector2f textureScalePivot{0.5F, 0.5F};
    float geometryGeneratorParam = 0;

protected:
    unsigned long long cameraVisibilityMask = 0;
    std::vector<SmartPtr<VisualLayer>> children;
    CustomProperties customProperties;
    // A step that fails must not keep the layer's other changes from the screen.
    Logging::FailureLog failures;

    // From here on lies what a layer needs that moves; the members of the kinds follow.
    WeakPtr<VisualLogic> visualLogic;
    EngineModel::RenderSide::Id renderSide = EngineModel::RenderSide::Id::None; // the visual logic's
    bool sizeChanged = true; // the content node has yet to get it
    bool geometryChanged = false;
    bool transformChanged = false;
    bool opacityChanged = false;
    bool materialDirty = true;
    Vector2f size;

private:
    bool needsEnlisting = true;
    bool addedToSurface = false;
    const bool generatesPrograms;
    bool programSet = false; // the application has given a "QEProgram"
    bool animating = false;
    bool filterPassesChanged = false;
    bool filtersDirty = false;
    bool materialsChanged = false;
    bool textureRectChanged = true;
    bool lightReceiving = false;
    bool lightReceivingChanged = false;
    bool shadowCasting = false;
    bool shadowCastingChanged = false;
    bool cameraVisibilityMaskChanged = false;
    bool clipChildren = false;
    bool visible = false;
    bool visibilityChanged = false;
    bool inheritOpacity = false;
    float opacity = 0;
    QueueTicket pendingTicket = 0;
    QueueTicket synchronizedTicket = 0;
    VisualLayer* parent = nullptr;
    std::unique_ptr<Animations::AnimationList> animations;
    std::unique_ptr<Matrix4f> localTransform; // none for the identity
    Vector3f position;
    Vector3f positionPivot;
    Quaternionf rotation = Quaternionf::identity();
    Vector3f rotationPivot;
    Vector3f scale{1, 1, 1};
    Vector3f scalePivot;
};

} // namespace Mirath::UIEngine
