#include "ui/visual_layers/visual_layer.h"

#include "ui/base/layer_property_names.h"
#include "ui/base/pass_on.h"

#include <algorithm>
#include <array>

namespace Mirath::UIEngine {

// How a default property gets into its member, and out again.
struct VisualLayer::DefaultProperty {
    bool (*store)(VisualLayer& layer, const SmartPtr<Property>& value);
    SmartPtr<Property> (*make)(const VisualLayer& layer);
    void (*take)(VisualLayer& layer, const LayerValues& values);
    void (*mark)(VisualLayer& layer);

    template <auto member, auto source = nullptr>
    static DefaultProperty of(void (*mark)(VisualLayer&)) {
        const auto store = [](VisualLayer& layer, const SmartPtr<Property>& property) {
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

    template <auto... flags>
    static void set(VisualLayer& layer) {
        ((layer.*flags = true), ...);
    }
};

const VisualLayer::DefaultProperties& VisualLayer::getDefaultProperties() {
    using D = DefaultProperty;
    using L = VisualLayer;
    using V = LayerValues;
    const auto moves = [](L& layer) { layer.markTransformChanged(); };
    // Never destroyed: a render thread may still animate while the process ends.
    static const auto& table = *new DefaultProperties{
        {PROPERTY_NAME_SIZE, D::of<&L::size, &V::size>([](L& layer) { layer.applySize(); })},
        {PROPERTY_NAME_POSITION, D::of<&L::position, &V::position>(moves)},
        {PROPERTY_NAME_POSITION_PIVOT, D::of<&L::positionPivot, &V::positionPivot>(moves)},
        {PROPERTY_NAME_ROTATION, D::of<&L::rotation, &V::rotation>(moves)},
        {PROPERTY_NAME_ROTATION_PIVOT, D::of<&L::rotationPivot, &V::rotationPivot>(moves)},
        {PROPERTY_NAME_SCALE, D::of<&L::scale, &V::scale>(moves)},
        {PROPERTY_NAME_SCALE_PIVOT, D::of<&L::scalePivot, &V::scalePivot>(moves)},
        {PROPERTY_NAME_LOCAL_TRANSFORM, D::of<&L::localTransform, &V::localTransform>(moves)},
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
    const auto entry = getDefaultProperties().find(name);
    return entry != getDefaultProperties().end() ? &entry->second : nullptr;
}

void VisualLayer::markAllDefaultProperties() {
    for (const auto& [name, property] : getDefaultProperties())
        property.mark(*this);
}

void VisualLayer::prefetchForPush() const {
    using GraphicsEngine::cacheLineSize;
    using GraphicsEngine::prefetch;
    prefetch(this, 2 * cacheLineSize); // the mask and the invalidators
    prefetch(&finalTransformStale, 1);
    prefetch(&animations, sizeof(animations) + sizeof(visualLogic));
    prefetch(&needsEnlisting, 5 * cacheLineSize); // up to the placement
}

void VisualLayer::markTransformChanged() {
    transformChanged = true;
    finalTransformStale = true;
}

void VisualLayer::applySize() {
    clampedSize = {std::max(size.x, 0.0F), std::max(size.y, 0.0F)};
    sizeChanged = geometryChanged = filtersDirty = true;
    markTransformChanged();
    FilterInvalidator::invalidate();
}

void VisualLayer::takeValues(const LayerValues& values, uint32_t changed) {
    static const auto& known = *new std::array<const DefaultProperty*, LayerValue::countOfOthers>([] {
        std::array<const DefaultProperty*, LayerValue::countOfOthers> found{};
        for (uint32_t place = 0; place < LayerValue::countOfOthers; ++place)
            found[place] = findDefaultProperty(LayerValue::getName(place));
        return found;
    }());
    endAnimatorsOf(changed);
    for (uint32_t place = 0; place < LayerValue::countOfOthers; ++place) {
        if ((changed & LayerValue::bitOf(place)) == 0)
            continue;
        known[place]->take(*this, values);
        known[place]->mark(*this);
    }
    LayerInvalidator::invalidate();
}

void VisualLayer::endAnimatorsOf(uint32_t changed) {
    if (!animations)
        return;
    for (uint32_t place = 0; place < LayerValue::countOfImageLayers; ++place) {
        if ((changed & LayerValue::bitOf(place)) != 0)
            removeCustomPropertyAnimator(LayerValue::getName(place), 0);
    }
}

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
        known->mark(*this);
    }
    return true;
}

SmartPtr<Property> VisualLayer::makeDefaultProperty(const std::string& name) const {
    const DefaultProperty* const known = findDefaultProperty(name);
    return known != nullptr ? known->make(*this) : nullptr;
}

void VisualLayer::registerPropertyValue(const std::string& name, const SmartPtr<Property>& value,
                                        uint32_t ownerId) {
    if (!value)
        return;
    if (ownerId != 0)
        return setAnimatedValue(name, *value, ownerId);
    if (onDefaultPropertyChange(name, value))
        return;
    const auto held = properties.find(name);
    if (held == properties.end())
        return;
    held->second = value;
    postCustomProperty(name, value, Change::Changed);
}

const SmartPtr<Property>& VisualLayer::getProperty(const std::string& name) const {
    const auto held = properties.find(name);
    return held != properties.end() ? held->second : EngineModel::EMPTY_PROPERTY;
}

void VisualLayer::addCustomProperty(const std::string& name, const SmartPtr<Property>& property,
                                    const SmartPtr<Property>& value) {
    if (!property)
        return;
    materialDirty = true;
    const SmartPtr<Property>& source = value ? value : property;
    if (onDefaultPropertyChange(name, source))
        return;
    const SmartPtr<Property> holder = passOn(property, renderSide, *source);
    properties.insert_or_assign(name, holder);
    postCustomProperty(name, holder, Change::Added);
}

void VisualLayer::setCustomProperty(const std::string& name, const SmartPtr<Property>& property,
                                    const SmartPtr<Property>& value) {
    if (!property)
        return;
    const SmartPtr<Property>& source = value ? value : property;
    if (onDefaultPropertyChange(name, source))
        return;
    const SmartPtr<Property> holder = passOn(property, renderSide, *source);
    const bool added = properties.insert_or_assign(name, holder).second;
    materialDirty |= added;
    postCustomProperty(name, holder, added ? Change::Added : Change::Changed);
}

void VisualLayer::removeCustomProperty(const std::string& name) {
    materialDirty = true;
    if (properties.erase(name) == 0)
        return;
    if (name == PROPERTY_NAME_PROGRAM)
        programSet = false;
    postCustomProperty(name, nullptr, Change::Removed);
}

void VisualLayer::exchangeTwin(const std::string& name, const SmartPtr<Property>& property) {
    const auto held = properties.find(name);
    if (held == properties.end())
        return;
    if (held->second->isTwin()) // and not the value of an animation, which is the layer's own
        held->second = getTwin(property, renderSide);
    postCustomProperty(name, held->second, Change::Added);
}

// What the material does not have yet stays an addition, whatever its value becomes.
void VisualLayer::postCustomProperty(const std::string& name, const SmartPtr<Property>& value,
                                     Change change) {
    const auto waiting = std::ranges::find(pendingCustomProperties, name, &PendingProperty::name);
    if (waiting == pendingCustomProperties.end())
        pendingCustomProperties.push_back({name, value, change});
    else if (change == Change::Changed)
        waiting->value = value;
    else
        *waiting = {name, value, change};
    CustomPropertyInvalidator::invalidate();
}

void VisualLayer::setPoseParams(const std::map<std::string, float>& weights) {
    if (!shapeSource)
        shapeSource = std::make_unique<ShapeSource>();
    shapeSource->poseParams = weights;
    GeometryGeneratorInvalidator::invalidate();
}

void VisualLayer::setBaseRect(const Vector4f& rect) {
    baseRect = rect;
    textureRectChanged = true;
    LayerInvalidator::invalidate();
}

void VisualLayer::setCanvasScale(const Vector2f& newScale) {
    if (newScale == canvasScale)
        return;
    canvasScale = newScale;
    CanvasScaleInvalidator::invalidate();
}

} // namespace Mirath::UIEngine
