/*
 * Collects what a widget layer asks of its animations and passes it to the visual partner at the
 * synchronisation. Storage is made by the first request to add or start something; before that,
 * removals and stops have no effect. At most one animation waits for each slot and property name,
 * while the other kinds wait in plain lists. `handOverSuperseded` stops the animators of
 * properties that got new values, and `handOver` later sends the rest in a fixed order: settle,
 * remove all, add, remove by id, start by id.
 */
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

namespace {

// Nobody hears of one that is replaced before it begins.
Description silence(const Description& animation) {
    // The cast selects the overload for this kind of listener. The shared description itself is
    // changed, not a copy.
    animation->setAnimationListener(static_cast<Animations::IAnimationStatusEventListener*>(nullptr));
    animation->setSynchronizedStartListener(nullptr);
    return animation;
}

} // namespace

LayerAnimationQueue::Lists& LayerAnimationQueue::obtainLists() {
    if (!lists)
        lists = std::make_unique<Lists>();
    return *lists;
}

bool LayerAnimationQueue::addParameterAnimation(const Description& animation) {
    std::vector<Description>& waiting = obtainLists().parameterAnimations;
    if (std::ranges::count(waiting, animation) != 0)
        return false;
    waiting.push_back(animation);
    return true;
}

void LayerAnimationQueue::addPropertyAnimation(const SlotProperty& property, const Description& animation,
                                               bool replacesImplicit) {
    Queued& queued = obtainLists().propertyAnimations[property];
    // An implicit newcomer leads to the newest value itself, so nothing older is owed. An explicit
    // one that displaces a waiting implicit one keeps it, silenced, for `handOver` to deliver.
    // After implicit A, explicit B and explicit C, A is still kept beneath C, because replacing B
    // leaves `replaced` alone.
    if (animation->isImplicit())
        queued.replaced = nullptr;
    else if (queued.animation && queued.animation->isImplicit())
        queued.replaced = silence(queued.animation);
    queued.animation = animation;
    // Once set, the flag stays for as long as the entry waits: each newcomer inherits the value
    // owed by the one before it.
    queued.hasValue |= replacesImplicit || animation->isImplicit();
}

LayerAnimationQueue::Dropped LayerAnimationQueue::remove(uint32_t id) {
    if (!lists)
        return {};
    const auto isHeard = [](const Description& animation) {
        return animation->getAnimationListener() != nullptr;
    };
    const auto parameters = std::ranges::find_if(lists->parameterAnimations, [&](const Description& each) {
        return each->getId() == id && isHeard(each);
    });
    if (parameters != lists->parameterAnimations.end()) {
        // Copied first, because the erase invalidates the iterator and destroys the list's own
        // pointer.
        const Description taken = *parameters;
        lists->parameterAnimations.erase(parameters);
        return {.animation = taken};
    }
    const auto found = std::ranges::find_if(lists->propertyAnimations, [&](const auto& entry) {
        const Queued& queued = entry.second;
        return queued.animation->getId() == id && (queued.hasValue || isHeard(queued.animation));
    });
    if (found != lists->propertyAnimations.end()) {
        // The extracted node keeps the key and the value alive outside the map, so both can be
        // returned.
        const auto taken = lists->propertyAnimations.extract(found);
        return {taken.mapped().animation, taken.key(), taken.mapped().hasValue};
    }
    // An animation that waits with this id but has neither listener nor value stays queued.
    // `handOver` adds it first and removes the ids afterwards, so the partner gets to cancel it.
    lists->idsToRemove.push_back(id);
    return {};
}

std::vector<LayerAnimationQueue::Dropped> LayerAnimationQueue::removeAll() {
    if (!lists)
        return {};
    std::vector<Dropped> dropped;
    for (const Description& animation : std::exchange(lists->parameterAnimations, {}))
        dropped.push_back({.animation = animation});
    for (const auto& [property, queued] : std::exchange(lists->propertyAnimations, {}))
        dropped.push_back({queued.animation, property, queued.hasValue});
    for (const Description& animation : std::exchange(lists->otherAnimations, {}))
        dropped.push_back({.animation = animation});
    // Earlier requests for single ids lose their meaning when everything goes. What is queued
    // after this call survives, since `handOver` removes all before it adds.
    lists->idsToRemove.clear();
    lists->idsToStart.clear();
    lists->removesAll = true;
    return dropped;
}

void LayerAnimationQueue::dropReplaced(const SlotProperty& property) {
    if (!lists)
        return;
    if (const auto entry = lists->propertyAnimations.find(property); entry != lists->propertyAnimations.end())
        entry->second.replaced = nullptr;
}

void LayerAnimationQueue::stopRunning(const SlotProperty& property) {
    if (lists)
        System::addOnce(lists->superseded, property);
}

Description LayerAnimationQueue::supersede(const SlotProperty& property) {
    if (!lists)
        return nullptr;
    // Asked for even when nothing waits, as an animation may be running in the partner.
    stopRunning(property);
    const auto entry = lists->propertyAnimations.find(property);
    if (entry == lists->propertyAnimations.end())
        return nullptr;
    Queued& queued = entry->second;
    // The value owed by the replaced implicit animation is out of date now.
    queued.replaced = nullptr;
    // Such an animation stays queued and will play over the new value. Null is returned all the
    // same, so null does not mean that nothing waits for the property.
    if (property.first == 0 && !queued.animation->isImplicit() &&
        queued.animation->getAnimationListener() == nullptr)
        return nullptr;
    return lists->propertyAnimations.extract(entry).mapped().animation;
}

std::size_t LayerAnimationQueue::size() const {
    return lists ? lists->parameterAnimations.size() + lists->otherAnimations.size() +
                       lists->propertyAnimations.size()
                 : 0;
}

void LayerAnimationQueue::handOverSuperseded(VisualLayer& partner) {
    if (!lists)
        return;
    // This has to come before `handOver`, or it would take away the animators just added for the
    // same properties.
    for (const auto& [slot, name] : lists->superseded)
        partner.removeCustomPropertyAnimator(name, slot);
    lists->superseded.clear();
}

void LayerAnimationQueue::handOver(VisualLayer& partner, Logging::FailureLog& failures) {
    if (!lists)
        return;
    const auto add = [&](const Description& animation, uint32_t slot) {
        // Each animation has a guard of its own, not one for the whole batch.
        failures.guard("an animation", [&] {
            // The layer shows the first frame until the animation begins.
            if (const auto* const sprite =
                    dynamic_cast<const Animations::SpriteAnimation*>(findSpriteAnimation(animation).get()))
                partner.setBaseRect(sprite->getFrameRect(sprite->getStartIndex()));
            partner.addAnimation(animation, slot);
        });
    };
    // Settling comes before removal, so that running implicit animations reach their ends instead
    // of vanishing halfway.
    if (std::exchange(lists->settlesRunning, false))
        partner.settleImplicitAnimations();
    if (std::exchange(lists->removesAll, false))
        partner.removeAllAnimations();
    for (const Description& animation : std::exchange(lists->parameterAnimations, {}))
        add(animation, 0);
    for (const auto& [property, queued] : std::exchange(lists->propertyAnimations, {})) {
        // The replaced one goes first, so that the animation meant to be seen is added last.
        if (queued.replaced)
            add(queued.replaced, property.first);
        add(queued.animation, property.first);
    }
    for (const Description& animation : std::exchange(lists->otherAnimations, {}))
        add(animation, 0);
    for (const uint32_t id : std::exchange(lists->idsToRemove, {}))
        partner.removeAnimation(id);
    // Starts come last because the animation to start may have been added in this same pass.
    for (const uint32_t id : std::exchange(lists->idsToStart, {}))
        partner.startSlotAnimation(id);
}

Description findSpriteAnimation(const Description& animation) {
    if (animation->getType() == AnimationType::Sprite)
        return animation;
    if (const auto* const group = dynamic_cast<const Animations::AnimationGroup*>(animation.get())) {
        for (const Description& member : group->getAnimations()) {
            // The first sprite or group decides the result. A group that holds an inner group
            // without sprites, followed by a sprite, gives null; members of other kinds are
            // skipped.
            if (member->getType() == AnimationType::Sprite || member->getType() == AnimationType::Group)
                return findSpriteAnimation(member);
        }
    }
    return nullptr;
}

} // namespace Mirath::UIEngine
