/*
 * Copies lights and gives them the box of the group they stand in. Copy construction and `clone`
 * both end in the assignment, which carries the values over and leaves the target its own parent,
 * listeners and clone.
 */
#include "scene_model/nodes/light_source.h"

#include "scene_model/nodes/group.h"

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
    // Both are derived against this light's own parent, not the source's.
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

// The assignment is virtual, so a kind's own parameters follow too. Callers share one object: a
// clone obtained earlier changes with the next call.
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

} // namespace Mirath::EngineModel
