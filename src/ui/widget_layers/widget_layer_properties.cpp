/*
 * Keeps a layer's properties by name. A built-in one can stay a plain value until somebody asks
 * for its object; getProperty then makes the object and later calls get the same one. Setting or
 * removing a property updates the list, the values remembered for animations and the waiting
 * implicit animation together, then marks the properties for the synchronisation.
 * onPropertyChanged carries the side effects on cached transforms and the filter buffer size.
 */
#include "ui/widget_layers/widget_layer.h"

#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "ui/animation/descriptions/animation_base.h"
#include "ui/widget_layers/property_kinds.h"

#include <string_view>

namespace Mirath::UIEngine {

namespace {

// The names whose values enter LayerPlacement. A further property that moves the layer has to be
// added here, or getFullTransform would go on returning the old matrix.
bool placesLayer(const std::string& name) {
    return name == PROPERTY_NAME_POSITION || name == PROPERTY_NAME_ROTATION || name == PROPERTY_NAME_SCALE ||
           name == PROPERTY_NAME_SIZE || name == PROPERTY_NAME_POSITION_PIVOT ||
           name == PROPERTY_NAME_ROTATION_PIVOT || name == PROPERTY_NAME_SCALE_PIVOT ||
           name == PROPERTY_NAME_LOCAL_TRANSFORM;
}

} // namespace

const SmartPtr<Property>& WidgetLayer::getProperty(const std::string& propertyName) const {
    const std::size_t index = properties.indexOf(propertyName);
    // An index at or past the end means an unknown name. The result is a reference, so the empty
    // answer must be an object that outlives the call.
    return index < properties.size() ? getProperty(index) : EngineModel::EMPTY_PROPERTY;
}

const SmartPtr<Property>& WidgetLayer::getProperty(std::size_t index) const {
    // The method is const, yet it may turn a plain value into an object here. References to
    // properties are therefore got through it and not straight from the list.
    if (!properties.isPlain(index))
        return properties.getObject(index);
    const bool isUnderWay = properties.makeObject(index);
    const SmartPtr<Property>& made = properties.getObject(index);
    if (isUnderWay) // an animation of this frame begins there
        customPropertyWrapper.updatePropertyValue(getPropertyName(index), *made);
    return made;
}

// Tells a setter whether it may write the value directly. Once property animations exist, or the
// change is made inside a transaction, the value has to be an object, so that onNotify hears of
// the change and can animate it.
bool WidgetLayer::staysPlain(LayerValue::Place place) const {
    if (!properties.isPlain(place))
        return false;
    if (!animations.hasPropertyAnimations() && !isChangeAnimated())
        return true;
    // Called for its effect alone: it makes the object.
    static_cast<void>(getProperty(place));
    return false;
}

const char* WidgetLayer::getDefaultTypeName(std::size_t index) const {
    // For a plain value a temporary property is built just to name the type, so that asking does
    // not turn the value into an object.
    return getPropertyCompatibleTypeName(properties.isPlain(index)
                                             ? makeBuiltInProperty(uint32_t(index), properties.getValues())
                                             : properties.getObject(index));
}

void WidgetLayer::registerDefaultProperty(const std::string& propertyName,
                                          const SmartPtr<Property>& property) {
    setProperty(propertyName, property);
    // The count covers the whole list up to this point, so defaults have to be registered before
    // the properties of the application.
    defaultPropertyCount = properties.size();
}

void WidgetLayer::registerImageValues() {
    properties.addImageValues();
    defaultPropertyCount = properties.size();
}

void WidgetLayer::setProperty(const std::string& propertyName, const SmartPtr<Property>& property) {
    if (!property)
        return;
    // Copies: either argument may be an element of the list.
    const EngineModel::PropertyHolder::Entry entry{propertyName, property};
    // A default property may be replaced but must keep its type. This is checked before anything
    // is written, so the exception leaves the layer unchanged.
    if (isDefaultProperty(entry.name)) {
        const char* const fixed = getDefaultTypeName(properties.indexOf(entry.name));
        const char* const type = getPropertyCompatibleTypeName(property);
        if (std::string_view(type) != fixed)
            throw Exception("Replacing default " + entry.getName() + " property from type " + fixed + " to " +
                            type + " is forbidden");
    }
    Description dropped = nullptr;
    // The new value is remembered under slot 0, the layer's own, and an implicit animation still
    // heading for the old property's value is dropped.
    if (properties.set(entry.name, entry.property)) {
        customPropertyWrapper.registerPropertyValue(entry.name, *entry.property, 0);
        dropped = dropImplicitAnimation({0, entry.name});
    }
    CustomPropertyInvalidator::invalidate();
    onPropertyChanged(entry.name);
    // Reported last, when the list, the remembered value and the caches are already in their new
    // state.
    reportDiscarded(dropped);
}

// Reached both when a property is replaced and when its value changes through onNotify.
void WidgetLayer::onPropertyChanged(const std::string& propertyName) {
    if (placesLayer(propertyName))
        invalidateTransformCache();
    // The filter buffer follows the layer's size until setFilterFrameBufferSize gives it one of
    // its own.
    if (propertyName == PROPERTY_NAME_SIZE && !customFilterFrameBufferSize)
        resetFilterFrameBufferSize();
}

void WidgetLayer::removeProperty(const std::string& propertyName) {
    if (const std::size_t index = properties.indexOf(propertyName); index < properties.size())
        removeProperty(index);
}

void WidgetLayer::removeProperty(std::size_t index) {
    // May refer to the name inside the list, so everything that needs it comes before
    // properties.remove.
    const std::string& removed = getPropertyName(index);
    // Default properties cannot be removed; the call is ignored without an exception.
    if (isDefaultProperty(removed))
        return;
    customPropertyWrapper.erase(removed, 0);
    const Description dropped = dropImplicitAnimation({0, removed});
    properties.remove(index);
    CustomPropertyInvalidator::invalidate();
    reportDiscarded(dropped);
}

void WidgetLayer::setProgramProperty(const SmartPtr<EngineModel::ProgramProperty>& program) {
    setProperty(PROPERTY_NAME_PROGRAM, program);
}

SmartPtr<EngineModel::ProgramProperty> WidgetLayer::getProgramProperty() const {
    const SmartPtr<Property>& property = getProperty(PROPERTY_NAME_PROGRAM);
    // Shares ownership with the property. The cast gives null when the property is missing or of
    // another kind, so the result can be empty.
    return {property, dynamic_cast<EngineModel::ProgramProperty*>(property.get())};
}

void WidgetLayer::setPivots(const Vector3f& pivot) {
    const Vector3f value = pivot; // it may be one of those that are written
    setContentRectPivot(withoutZ(value));
    setScalePivot(value);
    setRotationPivot(value);
    setPositionPivot(value);
}

// Counts the layers that clip their children, from this one upwards. It stops before the root and
// before the first layer with filters, neither of which is counted. For root > A (clips) > B > C
// (clips) the depth of C is 2; if A has a filter it is 1, and if C itself has one it is 0.
uint32_t WidgetLayer::getClippingDepth() const {
    uint32_t depth = 0;
    for (const WidgetLayer* layer = this; layer->parent != nullptr && layer->getFilterCount() == 0;
         layer = layer->parent)
        depth += layer->isChildrenClippingEnabled() ? 1 : 0;
    return depth;
}

} // namespace Mirath::UIEngine
