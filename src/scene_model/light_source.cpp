#include "scene_model/light_source.h"

#include "scene_model/group.h"

namespace Mirath::EngineModel {

LightSource::LightSource(const LightSource& source) : Node(), ListenerHolder(source) {
    LightSource::operator=(source);
}

LightSource& LightSource::operator=(const LightSource& source) {
    if (&source == this)
        return *this;
    copyNodeState(source);
    if (source.isUpToDate())
        setUpToDate();
    else
        markChanged();
    name = source.name;
    color = source.color;
    firstFactor = source.firstFactor;
    secondFactor = source.secondFactor;
    updateLocalTransformation();
    updateWorldTransformation();
    return *this;
}

const BoundingBox& LightSource::getBoundingBox() const {
    return parent != nullptr ? parent->getBoundingBox() : Node::getBoundingBox();
}

BoundingBox LightSource::getLocalBoundingBox() const {
    return getBoundingBox();
}

SmartPtr<LightSource> LightSource::clone() const {
    if (persistentClone)
        *persistentClone = *this;
    else
        persistentClone = createCopy();
    return persistentClone;
}

SmartPtr<LightSource> LightSource::createCopy() const {
    return SmartPtr<LightSource>(new LightSource(*this));
}

DirectionalLightSource& DirectionalLightSource::operator=(const LightSource& source) {
    LightSource::operator=(source);
    if (const auto* light = dynamic_cast<const DirectionalLightSource*>(&source))
        direction = light->direction;
    return *this;
}

DirectionalLightSource& DirectionalLightSource::operator=(const DirectionalLightSource& source) {
    return *this = static_cast<const LightSource&>(source);
}

SmartPtr<DirectionalLightSource> DirectionalLightSource::clone() const {
    return SmartPtr<DirectionalLightSource>(LightSource::clone());
}

SmartPtr<LightSource> DirectionalLightSource::createCopy() const {
    return SmartPtr<LightSource>(new DirectionalLightSource(*this));
}

PointLightSource& PointLightSource::operator=(const LightSource& source) {
    LightSource::operator=(source);
    if (const auto* light = dynamic_cast<const PointLightSource*>(&source)) {
        constAttenuation = light->constAttenuation;
        linearAttenuation = light->linearAttenuation;
        quadAttenuation = light->quadAttenuation;
    }
    return *this;
}

PointLightSource& PointLightSource::operator=(const PointLightSource& source) {
    return *this = static_cast<const LightSource&>(source);
}

SmartPtr<PointLightSource> PointLightSource::clone() const {
    return SmartPtr<PointLightSource>(LightSource::clone());
}

SmartPtr<LightSource> PointLightSource::createCopy() const {
    return SmartPtr<LightSource>(new PointLightSource(*this));
}

SpotLightSource& SpotLightSource::operator=(const LightSource& source) {
    PointLightSource::operator=(source);
    if (const auto* light = dynamic_cast<const SpotLightSource*>(&source)) {
        cutoff = light->cutoff;
        exponent = light->exponent;
        direction = light->direction;
    }
    return *this;
}

SpotLightSource& SpotLightSource::operator=(const SpotLightSource& source) {
    return *this = static_cast<const LightSource&>(source);
}

SmartPtr<SpotLightSource> SpotLightSource::clone() const {
    return SmartPtr<SpotLightSource>(LightSource::clone());
}

SmartPtr<LightSource> SpotLightSource::createCopy() const {
    return SmartPtr<LightSource>(new SpotLightSource(*this));
}

} // namespace Mirath::EngineModel
