#include "ui/widget_layers/members/layer_animation_queue.h"

#include "core/system/add_once.h"
#include "ui/animation/descriptions/animation_group.h"
#include "ui/animation/descriptions/sprite_animation.h"
#include "ui/visual_layers/visual_layer.h"

#include <algorithm>

namespace Mirath::UIEngine {

using Animations::AnimationBase;
using Animations::AnimationType;
using Description = LayerAnimationQueue::Description;

bool LayerAnimationQueue::addParameterAnimation(const Description& animation) {
    if (std::ranges::count(pendingParameterAnimations, animation) != 0)
        return false;
    pendingParameterAnimations.push_back(animation);
    return true;
}

void LayerAnimationQueue::addPropertyAnimation(const SlotProperty& property, const Description& animation,
                                               bool replacesImplicit) {
    Queued& queued = pendingPropertyAnimations[property];
    queued = {.animation = animation, .hasValue = queued.hasValue || replacesImplicit};
}

LayerAnimationQueue::Dropped LayerAnimationQueue::remove(uint32_t id) {
    const auto isHeard = [](const Description& animation) {
        return animation->getAnimationListener() != nullptr;
    };
    const auto parameters = std::ranges::find_if(pendingParameterAnimations, [&](const Description& each) {
        return each->getId() == id && isHeard(each);
    });
    if (parameters != pendingParameterAnimations.end()) {
        const Description taken = *parameters;
        pendingParameterAnimations.erase(parameters);
        return {.animation = taken};
    }
    const auto found = std::ranges::find_if(pendingPropertyAnimations, [&](const auto& entry) {
        const Queued& queued = entry.second;
        return queued.animation->getId() == id && (queued.hasValue || isHeard(queued.animation));
    });
    if (found != pendingPropertyAnimations.end()) {
        const auto taken = pendingPropertyAnimations.extract(found);
        return {taken.mapped().animation, taken.key(), taken.mapped().hasValue};
    }
    animationIdsToRemove.push_back(id);
    return {};
}

std::vector<LayerAnimationQueue::Dropped> LayerAnimationQueue::removeAll() {
    std::vector<Dropped> dropped;
    for (const Description& animation : std::exchange(pendingParameterAnimations, {}))
        dropped.push_back({.animation = animation});
    for (const auto& [property, queued] : std::exchange(pendingPropertyAnimations, {}))
        dropped.push_back({queued.animation, property, queued.hasValue});
    for (const Description& animation : std::exchange(pendingAnimations, {}))
        dropped.push_back({.animation = animation});
    animationIdsToRemove.clear();
    animationIdsToStart.clear();
    removeAllAnimationsPending = true;
    return dropped;
}

void LayerAnimationQueue::stopRunning(const SlotProperty& property) {
    System::addOnce(removedPropertyAnimations, property);
}

Description LayerAnimationQueue::supersede(const SlotProperty& property) {
    stopRunning(property);
    const auto entry = pendingPropertyAnimations.find(property);
    if (entry == pendingPropertyAnimations.end())
        return nullptr;
    const Queued& queued = entry->second;
    if (property.first == 0 && !queued.implicit && queued.animation->getAnimationListener() == nullptr)
        return nullptr;
    return pendingPropertyAnimations.extract(entry).mapped().animation;
}

std::size_t LayerAnimationQueue::size() const {
    return pendingParameterAnimations.size() + pendingAnimations.size() + pendingPropertyAnimations.size();
}

void LayerAnimationQueue::handOverSuperseded(VisualLayer& partner) {
    for (const auto& [slot, name] : removedPropertyAnimations)
        partner.removeCustomPropertyAnimator(name, slot);
    removedPropertyAnimations.clear();
}

void LayerAnimationQueue::handOver(VisualLayer& partner, GraphicsEngine::FailureLog& failures) {
    const auto add = [&](const Description& animation, uint32_t slot) {
        failures.guard("an animation", [&] {
            // The layer shows the first frame until the animation begins.
            if (const auto* const sprite =
                    dynamic_cast<const Animations::SpriteAnimation*>(findSpriteAnimation(animation).get()))
                partner.setBaseRect(sprite->getFrameRect(sprite->getStartIndex()));
            partner.addAnimation(animation, slot);
        });
    };
    if (std::exchange(removeAllAnimationsPending, false))
        partner.removeAllAnimations();
    for (const Description& animation : std::exchange(pendingParameterAnimations, {}))
        add(animation, 0);
    for (const auto& [property, queued] : std::exchange(pendingPropertyAnimations, {}))
        add(queued.animation, property.first);
    for (const Description& animation : std::exchange(pendingAnimations, {}))
        add(animation, 0);
    for (const uint32_t id : std::exchange(animationIdsToRemove, {}))
        partner.removeAnimation(id);
    for (const uint32_t id : std::exchange(animationIdsToStart, {}))
        partner.startSlotAnimation(id);
}

Description findSpriteAnimation(const Description& animation) {
    if (animation->getType() == AnimationType::Sprite)
        return animation;
    if (const auto* const group = dynamic_cast<const Animations::AnimationGroup*>(animation.get())) {
        for (const Description& member : group->getAnimations()) {
            if (member->getType() == AnimationType::Sprite || member->getType() == AnimationType::Group)
                return findSpriteAnimation(member);
        }
    }
    return nullptr;
}

} // namespace Mirath::UIEngine
