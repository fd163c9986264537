#pragma once

// The material of a page transition's elements: always a program, and whatever the element files under the
// names that the transition shaders read. It has no copy for the render side; its element changes it between
// frames.

#include "scene_model/properties/material.h"
#include "ui/base/fwd.h"
#include "ui/base/layer_property_names.h"

namespace Mirath::UIEngine {

class TransitionMaterial : public Material {
public:
    // Both throw for an empty program.
    explicit TransitionMaterial(const SmartPtr<EngineModel::ProgramProperty>& program) {
        setProgram(program);
    }
    void setProgram(const SmartPtr<EngineModel::ProgramProperty>& program);

#define ZEL_NAMED_SETTER(setter, name)                                                                       \
    void setter(const SmartPtr<Property>& property) {                                                        \
        setProperty(name, property);                                                                         \
    }
    ZEL_NAMED_SETTER(setTexture, PROPERTY_NAME_TEXTURE)
    ZEL_NAMED_SETTER(setTextureRect, PROPERTY_NAME_TEXTURE_RECT)
    ZEL_NAMED_SETTER(setColor, PROPERTY_NAME_COLOR)
    ZEL_NAMED_SETTER(setSwipe, EngineModel::PROPERTY_NAME_SWIPE)
    ZEL_NAMED_SETTER(setAlphaBlend, PROPERTY_NAME_ALPHA_BLEND)
    ZEL_NAMED_SETTER(setShininess, EngineModel::PROPERTY_NAME_SHININESS)
    ZEL_NAMED_SETTER(setTime, EngineModel::PROPERTY_NAME_TIME)
    ZEL_NAMED_SETTER(setRatio, EngineModel::PROPERTY_NAME_RATIO)
    ZEL_NAMED_SETTER(setCenter, EngineModel::PROPERTY_NAME_CENTER)
    ZEL_NAMED_SETTER(setWidgetRatio, EngineModel::PROPERTY_NAME_WIDGET_RATIO)
    ZEL_NAMED_SETTER(setLightColor, PROPERTY_NAME_LIGHT_COLOR)
    ZEL_NAMED_SETTER(setLightFactor, PROPERTY_NAME_LIGHT_FACTOR)
    ZEL_NAMED_SETTER(setWizzle, EngineModel::PROPERTY_NAME_WIZZLE)
    ZEL_NAMED_SETTER(setOpacity, PROPERTY_NAME_OPACITY)
    ZEL_NAMED_SETTER(setShadowWidth, EngineModel::PROPERTY_NAME_SHADOW_WIDTH)
#undef ZEL_NAMED_SETTER
};

} // namespace Mirath::UIEngine
