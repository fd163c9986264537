#include "ui/widget_layers/widget_layer.h"

#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "ui/animation/descriptions/animation_base.h"
#include "ui/widget_layers/property_kinds.h"

#include <string_view>

namespace Mirath::UIEngine {

namespace {

bool placesLayer(const std::string& name) {
    return name == PROPERTY_NAME_POSITION || name == PROPERTY_NAME_ROTATION || name == PROPERTY_NAME_SCALE ||
           name == PROPERTY_NAME_SIZE || name == PROPERTY_NAME_POSITION_PIVOT ||
           name == PROPERTY_NAME_ROTATION_PIVOT || name == PROPERTY_NAME_SCALE_PIVOT ||
           name == PROPERTY_NAME_LOCAL_TRANSFORM;
}

} // namespace

void WidgetLayer::registerBuiltInProperties() {
    const std::pair<const std::string&, SmartPtr<Property>> builtIn[] = {
        {PROPERTY_NAME_OPACITY, makeProperty(1.0F)},
        {PROPERTY_NAME_POSITION, makeProperty(Vector3f())},
        {PROPERTY_NAME_SCALE, makeProperty(Vector3f(1, 1, 1))},
        {PROPERTY_NAME_ROTATION, makeProperty(Quaternionf::identity())},
        {PROPERTY_NAME_POSITION_PIVOT, makeProperty(Vector3f())},
        {PROPERTY_NAME_SCALE_PIVOT, makeProperty(Vector3f())},
        {PROPERTY_NAME_ROTATION_PIVOT, makeProperty(Vector3f())},
        {PROPERTY_NAME_SIZE, makeProperty(Vector2f(1, 1))},
        {PROPERTY_NAME_TEXTURE_SCALE, makeProperty(Vector2f(1, 1))},
        {PROPERTY_NAME_TEXTURE_SCALE_PIVOT, makeProperty(Vector2f(0.5F, 0.5F))},
        {PROPERTY_NAME_TEXTURE_RECT, makeProperty(Vector4f(0, 0, 1, 1))},
        {PROPERTY_NAME_GEOMETRY_GENERATOR_PARAM, makeProperty(0.0F)},
        {PROPERTY_NAME_VISIBILITY, makeProperty(true)},
        {PROPERTY_NAME_CLIP_CHILDREN, makeProperty(false)},
        {PROPERTY_NAME_INHERIT_OPACITY, makeProperty(true)},
        {PROPERTY_NAME_LOCAL_TRANSFORM, makeProperty(Matrix4f::identity())},
        {PROPERTY_NAME_LIGHT_RECEIVING, makeProperty(true)},
        {PROPERTY_NAME_SHADOW_CASTING, makeProperty(true)},
        {PROPERTY_NAME_CAMERA_VISIBILITY_MASK, makeProperty(~0ULL)},
        {PROPERTY_NAME_BATCHING_GROUP, SmartPtr<Property>(new EngineModel::BatchingGroupProperty)},
    };
    for (const auto& [propertyName, property] : builtIn)
        registerDefaultProperty(propertyName, property);
}

void WidgetLayer::registerDefaultProperty(const std::string& propertyName,
                                          const SmartPtr<Property>& property) {
    setProperty(propertyName, property);
    defaultPropertyCount = properties.size();
}

void WidgetLayer::setProperty(const std::string& propertyName, const SmartPtr<Property>& property) {
    if (!property)
        return;
    // Copies: either argument may be an element of the list.
    const LayerPropertyList::Entry entry{propertyName, property};
    if (isDefaultProperty(entry.name)) {
        const char* const fixed = getPropertyCompatibleTypeName(properties.find(entry.name));
        const char* const type = getPropertyCompatibleTypeName(property);
        if (std::string_view(type) != fixed)
            throw Exception("Replacing default " + entry.name + " property from type " + fixed + " to " +
                            type + " is forbidden");
    }
    Description dropped = nullptr;
    if (properties.set(entry.name, entry.property)) {
        customPropertyWrapper.registerPropertyValue(entry.name, *entry.property, 0);
        dropped = dropImplicitAnimation({0, entry.name});
    }
    CustomPropertyInvalidator::invalidate();
    onPropertyChanged(entry.name);
    reportDiscarded(dropped);
}

void WidgetLayer::onPropertyChanged(const std::string& propertyName) {
    if (placesLayer(propertyName))
        invalidateTransformCache();
    if (propertyName == PROPERTY_NAME_SIZE && !customFilterFrameBufferSize)
        resetFilterFrameBufferSize();
}

void WidgetLayer::removeProperty(const std::string& propertyName) {
    if (const std::size_t index = properties.indexOf(propertyName); index < properties.size())
        removeProperty(index);
}

void WidgetLayer::removeProperty(std::size_t index) {
    const std::string& removed = getPropertyName(index);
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
    return {property, dynamic_cast<EngineModel::ProgramProperty*>(property.get())};
}

void WidgetLayer::setPivots(const Vector3f& pivot) {
    const Vector3f value = pivot; // it may be one of those that are written
    setContentRectPivot(withoutZ(value));
    setScalePivot(value);
    setRotationPivot(value);
    setPositionPivot(value);
}

uint32_t WidgetLayer::getClippingDepth() const {
    uint32_t depth = 0;
    for (const WidgetLayer* layer = this; layer->parent != nullptr && layer->getFilterCount() == 0;
         layer = layer->parent)
        depth += layer->isChildrenClippingEnabled() ? 1 : 0;
    return depth;
}

} // namespace Mirath::UIEngine
