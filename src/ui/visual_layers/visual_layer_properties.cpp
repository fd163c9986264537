/*
 * Sorts a layer's properties by name into two kinds and keeps both up to date. A default property
 * lives in a plain member, and a static table tells how to store it, make a property of it again,
 * copy it from a block of values and mark what depends on it. Other names go to the custom
 * properties. Single values pass through onDefaultPropertyChange(), which tries the table first,
 * while blocks of values come through takeValues() with a mask of changes. Both only set flags and
 * invalidate the layer, leaving the real work for later.
 */
#include "ui/visual_layers/visual_layer.h"

#include "ui/animation/animation_list.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/pass_on.h"

#include <algorithm>
#include <array>

namespace Mirath::UIEngine {

// How a default property gets into its member, and out again.
struct VisualLayer::DefaultProperty {
    // Returns false and leaves the layer as it was if the property does not hold a value of the
    // member's type.
    bool (*store)(VisualLayer& layer, const SmartPtr<Property>& value);
    SmartPtr<Property> (*make)(const VisualLayer& layer);
    void (*take)(VisualLayer& layer, const LayerValues& values);
    void (*mark)(VisualLayer& layer);

    // The source is left out for a member that has no counterpart in LayerValues, such as the base
    // rectangle; its take step then does nothing.
    template <auto member, auto source = nullptr>
    static DefaultProperty of(void (*mark)(VisualLayer&)) {
        const auto store = [](VisualLayer& layer, const SmartPtr<Property>& property) {
            // The type to look for is derived from the member, so an entry in the table cannot
            // name a type that differs from what it stores.
            const auto* const value = findValue<std::remove_cvref_t<decltype(layer.*member)>>(property);
            if (value != nullptr)
                layer.*member = *value;
            return value != nullptr;
        };
        const auto take = [](VisualLayer& layer, const LayerValues& values) {
            if constexpr (!std::is_null_pointer_v<decltype(source)>)
                layer.*member = values.*source;
        };
        return {store, [](const VisualLayer& layer) { return makeProperty(layer.*member); }, take, mark};
    }

    // This one cannot use the general template: the matrix is held by pointer, with none for the
    // identity, so each write has to go through setLocalTransform().
    static DefaultProperty ofLocalTransform(void (*mark)(VisualLayer&)) {
        const auto store = [](VisualLayer& layer, const SmartPtr<Property>& property) {
            const auto* const value = findValue<Matrix4f>(property);
            if (value != nullptr)
                layer.setLocalTransform(*value);
            return value != nullptr;
        };
        return {store, [](const VisualLayer& layer) { return makeProperty(layer.getLocalTransform()); },
                [](VisualLayer& layer, const LayerValues& values) {
                    layer.setLocalTransform(values.localTransform);
                },
                mark};
    }

    template <auto... flags>
    static void set(VisualLayer& layer) {
        ((layer.*flags = true), ...);
    }
};

const VisualLayer::DefaultProperties& VisualLayer::getDefaultProperties() {
    using D = DefaultProperty;
    using L = VisualLayer;
    using V = LayerValues;
    // Shared by the entries that feed only the final transform. The size has a mark of its own,
    // since more depends on it.
    constexpr auto moves = D::set<&L::transformChanged>;
    // Never destroyed: a render thread may still animate while the process ends.
    static const auto& table = *new DefaultProperties{
        {PROPERTY_NAME_SIZE, D::of<&L::size, &V::size>([](L& layer) { layer.applySize(); })},
        {PROPERTY_NAME_POSITION, D::of<&L::position, &V::position>(moves)},
        {PROPERTY_NAME_POSITION_PIVOT, D::of<&L::positionPivot, &V::positionPivot>(moves)},
        {PROPERTY_NAME_ROTATION, D::of<&L::rotation, &V::rotation>(moves)},
        {PROPERTY_NAME_ROTATION_PIVOT, D::of<&L::rotationPivot, &V::rotationPivot>(moves)},
        {PROPERTY_NAME_SCALE, D::of<&L::scale, &V::scale>(moves)},
        {PROPERTY_NAME_SCALE_PIVOT, D::of<&L::scalePivot, &V::scalePivot>(moves)},
        {PROPERTY_NAME_LOCAL_TRANSFORM, D::ofLocalTransform(moves)},
        {PROPERTY_NAME_GEOMETRY_GENERATOR_PARAM,
         D::of<&L::geometryGeneratorParam, &V::geometryGeneratorParam>(D::set<&L::geometryChanged>)},
        {PROPERTY_NAME_CAMERA_VISIBILITY_MASK,
         D::of<&L::cameraVisibilityMask, &V::cameraVisibilityMask>(D::set<&L::cameraVisibilityMaskChanged>)},
        {PROPERTY_NAME_INHERIT_OPACITY,
         D::of<&L::inheritOpacity, &V::inheritOpacity>(D::set<&L::opacityChanged>)},
        {PROPERTY_NAME_OPACITY, D::of<&L::opacity, &V::opacity>(D::set<&L::opacityChanged>)},
        {PROPERTY_NAME_BASE_RECT, D::of<&L::baseRect>(D::set<&L::textureRectChanged>)},
        {PROPERTY_NAME_TEXTURE_RECT, D::of<&L::textureRect, &V::textureRect>(D::set<&L::textureRectChanged>)},
        {PROPERTY_NAME_TEXTURE_SCALE,
         D::of<&L::textureScale, &V::textureScale>(D::set<&L::textureRectChanged>)},
        {PROPERTY_NAME_TEXTURE_SCALE_PIVOT,
         D::of<&L::textureScalePivot, &V::textureScalePivot>(D::set<&L::textureRectChanged>)},
        {PROPERTY_NAME_CLIP_CHILDREN, D::of<&L::clipChildren, &V::clipChildren>(
                                          [](L& layer) { layer.ChildrenInvalidator::invalidate(); })},
        {PROPERTY_NAME_VISIBILITY, D::of<&L::visible, &V::visibility>(D::set<&L::visibilityChanged>)},
        {PROPERTY_NAME_LIGHT_RECEIVING,
         D::of<&L::lightReceiving, &V::lightReceiving>(D::set<&L::lightReceivingChanged, &L::materialDirty>)},
        {PROPERTY_NAME_SHADOW_CASTING,
         D::of<&L::shadowCasting, &V::shadowCasting>(D::set<&L::shadowCastingChanged, &L::materialDirty>)},
    };
    return table;
}

const VisualLayer::DefaultProperty* VisualLayer::findDefaultProperty(const std::string& name) {
    // The pointer can be kept for good, because the table is constant and is not destroyed.
    const auto entry = getDefaultProperties().find(name);
    return entry != getDefaultProperties().end() ? &entry->second : nullptr;
}

void VisualLayer::markAllDefaultProperties() {
    // No value changes here. The flags alone make each default property count as new, as if it had
    // just been set.
    for (const auto& [name, property] : getDefaultProperties())
        property.mark(*this);
}

void VisualLayer::prefetchForPush() const {
    GraphicsEngine::prefetch(this, GraphicsEngine::cacheLineSize); // the mask and the layer's invalidator
    GraphicsEngine::prefetchRange(&visualLogic, this + 1);
}

void VisualLayer::applySize() {
    // A size of (-5, 20) is clamped to (0, 20) here, while the member size keeps the value that
    // was set.
    clampedSize = {std::max(size.x, 0.0F), std::max(size.y, 0.0F)};
    // The size goes into the geometry generator, the filter chain and the pivot offsets of the
    // transform, so all of these are out of date together.
    sizeChanged = geometryChanged = filtersDirty = transformChanged = true;
    FilterInvalidator::invalidate();
}

void VisualLayer::takeValues(const LayerValues& values, uint32_t changed) {
    // The entries are looked up by name once and then found by place, which spares a search for
    // each value. Every name in this range must be in the table of default properties, as the
    // pointers are used unchecked.
    static const auto& known = *new std::array<const DefaultProperty*, LayerValue::countOfOthers>([] {
        std::array<const DefaultProperty*, LayerValue::countOfOthers> found{};
        for (uint32_t place = 0; place < LayerValue::countOfOthers; ++place)
            found[place] = findDefaultProperty(LayerValue::getName(place));
        return found;
    }());
    for (uint32_t place = 0; place < LayerValue::countOfOthers; ++place) {
        // The mask has one bit for each place. If only the bits of places 0 and 3 are set, just
        // these two members are copied and the others keep their values.
        if ((changed & LayerValue::bitOf(place)) == 0)
            continue;
        // The value has to be in its member before the mark runs, because the mark of the size
        // computes the clamped size from it.
        known[place]->take(*this, values);
        known[place]->mark(*this);
    }
    LayerInvalidator::invalidate();
}

// Ends the animators in slot 0 for the values marked in the mask, so that they no longer write
// over what has been set. Other slots are left alone.
void VisualLayer::endAnimatorsOf(uint32_t changed) {
    if (!animations)
        return;
    for (uint32_t place = 0; place < LayerValue::countOfImageLayers; ++place) {
        if ((changed & LayerValue::bitOf(place)) != 0)
            removeCustomPropertyAnimator(LayerValue::getName(place), 0);
    }
}

// The result tells whether the name is a default one, not whether the value was taken. A value of
// the wrong type is ignored but still returns true, so that it does not end up among the custom
// properties.
bool VisualLayer::onDefaultPropertyChange(const std::string& name, const SmartPtr<Property>& value) {
    const DefaultProperty* const known = findDefaultProperty(name);
    if (known == nullptr) {
        // These two stay custom properties.
        if (name == PROPERTY_NAME_PROGRAM)
            programSet = true;
        else if (name == PROPERTY_NAME_TEXTURE)
            materialDirty = true;
        return false;
    }
    if (known->store(*this, value)) {
        LayerInvalidator::invalidate();
        // Marking comes after storing, for the same reason as in takeValues().
        known->mark(*this);
    }
    return true;
}

SmartPtr<Property> VisualLayer::makeDefaultProperty(const std::string& name) const {
    const DefaultProperty* const known = findDefaultProperty(name);
    // Null tells the caller that the name is not a default property.
    return known != nullptr ? known->make(*this) : nullptr;
}

void VisualLayer::registerPropertyValue(const std::string& name, const SmartPtr<Property>& value,
                                        uint32_t ownerId) {
    if (!value)
        return;
    // A nonzero id belongs to a filter pass or a material, so the layer's own properties are not
    // touched.
    if (ownerId != 0)
        return setAnimatedValue(name, *value, ownerId, false);
    if (onDefaultPropertyChange(name, value))
        return;
    // A name that the layer does not hold is ignored: this path updates custom properties but does
    // not create them.
    if (customProperties.get(name))
        changeCustomProperty(name, value, Change::Changed);
}

const SmartPtr<Property>& VisualLayer::getProperty(const std::string& name) const {
    return customProperties.get(name);
}

void VisualLayer::addCustomProperty(const std::string& name, const SmartPtr<Property>& property,
                                    const SmartPtr<Property>& value) {
    if (!property)
        return;
    // An implicit animation may still hold a value under this name, which must not outlive the new
    // property.
    if (animations)
        animations->dropImplicitValue(name);
    materialDirty = true;
    // The separate value lets the property start from something other than its own content;
    // without it the property supplies both.
    const SmartPtr<Property>& source = value ? value : property;
    // The change is reported as Added even if the name is already held, since the property object
    // behind it is a new one.
    if (!onDefaultPropertyChange(name, source))
        changeCustomProperty(name, passOn(property, renderSide, *source), Change::Added);
}

void VisualLayer::setCustomProperty(const std::string& name, const SmartPtr<Property>& property,
                                    const SmartPtr<Property>& value) {
    if (!property)
        return;
    const SmartPtr<Property>& source = value ? value : property;
    if (onDefaultPropertyChange(name, source))
        return;
    const SmartPtr<Property> holder = passOn(property, renderSide, *source);
    const bool added = !customProperties.get(name);
    // Only a new name can call for another program. Setting the same name twice marks the material
    // the first time and reports a mere Changed the second time.
    materialDirty |= added;
    changeCustomProperty(name, holder, added ? Change::Added : Change::Changed);
}

void VisualLayer::removeCustomProperty(const std::string& name) {
    // Set before the check, so the programs are looked at again even if the layer did not hold the
    // name.
    materialDirty = true;
    if (!customProperties.get(name))
        return;
    if (name == PROPERTY_NAME_PROGRAM)
        programSet = false;
    changeCustomProperty(name, nullptr, Change::Removed);
}

void VisualLayer::exchangeTwin(const std::string& name, const SmartPtr<Property>& property) {
    // Held by a copy of the pointer, not a reference, because the entry it comes from is about to
    // be replaced.
    const SmartPtr<Property> held = customProperties.get(name);
    if (!held)
        return;
    // The value of an animation is the layer's own.
    changeCustomProperty(name, held->isTwin() ? getTwin(property, renderSide, *held) : held, Change::Added);
}

void VisualLayer::changeCustomProperty(const std::string& name, const SmartPtr<Property>& value,
                                       Change change) {
    // The methods above come through here to alter a custom property, so that no change misses the
    // invalidation below.
    customProperties.set(name, value, change);
    CustomPropertyInvalidator::invalidate();
}

void VisualLayer::setPoseParams(const std::map<std::string, float>& weights) {
    // The weights may arrive before a generator does, so the shape source is made here too and
    // keeps them until then.
    if (!shapeSource)
        shapeSource = std::make_unique<ShapeSource>();
    shapeSource->poseParams = weights;
    // The weights are input for the shape, so it has to be generated anew.
    GeometryGeneratorInvalidator::invalidate();
}

void VisualLayer::setBaseRect(const Vector4f& rect) {
    // LayerValues does not carry this rectangle, so takeValues() leaves it alone and it has to be
    // set here or as a property.
    baseRect = rect;
    textureRectChanged = true;
    LayerInvalidator::invalidate();
}

void VisualLayer::setCanvasScale(const Vector2f& newScale) {
    // An equal scale returns early, so nothing is invalidated for it.
    if (newScale == canvasScale)
        return;
    canvasScale = newScale;
    CanvasScaleInvalidator::invalidate();
}

} // namespace Mirath::UIEngine
