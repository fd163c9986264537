/*
 * Holds a page transition together with the textures that stand in for its pages. A transition has
 * to be set before textures are accepted, and each texture goes both to the transition and into a
 * map here. Resolving for a render side rewrites only the map.
 */
#include "ui/animation/descriptions/transition_animation.h"

#include "scene_model/properties/property.h"
#include "ui/base/pass_on.h"
#include "ui/transitions/transition.h"

namespace Mirath::UIEngine::Animations {

using EngineModel::Property;

TransitionAnimation::TransitionAnimation(unsigned transitionDirection, const Duration& duration)
    : transitionDirection(transitionDirection) {
    setType(AnimationType::Transition);
    setDuration(duration);
}

SmartPtr<AnimationBase> TransitionAnimation::clone() const {
    return SmartPtr<AnimationBase>(new TransitionAnimation(*this));
}

bool TransitionAnimation::setTransition(const SmartPtr<Transition>& newTransition) {
    if (!newTransition)
        return false;
    transition = newTransition;
    transition->setInterpolator(SmartPtr<Animation::Interpolator>(new Animation::LinearInterpolator));
    return true;
}

void TransitionAnimation::setTexture(unsigned page, const SmartPtr<Property>& texture) {
    if (!transition)
        return;
    transition->setTexture(page, texture);
    // A clone shares the transition but copies this map, so resolving a clone's textures leaves
    // these entries alone.
    textureOverrides[page] = texture;
}

SmartPtr<Property> TransitionAnimation::getTextureOverride(unsigned page) const {
    const auto entry = textureOverrides.find(page);
    return entry != textureOverrides.end() ? entry->second : nullptr;
}

void TransitionAnimation::resolveTextureOverrides(EngineModel::RenderSide::Id side) {
    for (const unsigned page : {sourcePage, targetPage}) {
        // The test keeps the assignment from adding empty entries for pages without a texture.
        // Overrides under other page numbers are not resolved.
        if (const SmartPtr<Property> texture = getTextureOverride(page))
            textureOverrides[page] = passOn(texture, side);
    }
}

} // namespace Mirath::UIEngine::Animations
