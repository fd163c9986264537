/*
 * Steps the properties in order and lets their holders call back into the list meanwhile.
 * Additions join the running loop at its end, while removals wait in a queue, so that no index
 * shifts under the loop.
 */
#include "ui/transitions/timing/animation_property_list.h"

#include <algorithm>

namespace Mirath::UIEngine {

AnimationPropertyList::Properties::iterator AnimationPropertyList::find(Key key) {
    return std::find_if(properties.begin(), properties.end(),
                        [key](const auto& property) { return property->getKey() == key; });
}

void AnimationPropertyList::add(const SmartPtr<AnimationProperty>& property) {
    // The property already there keeps its place and takes over timing and path; the object passed
    // in is not stored.
    if (const auto same = find(property->getKey()); same != properties.end())
        (*same)->adopt(*property);
    else
        properties.push_back(property);
}

void AnimationPropertyList::remove(Key key) {
    if (stepping)
        pendingRemovals.push_back(key);
    else if (const auto found = find(key); found != properties.end())
        properties.erase(found);
}

void AnimationPropertyList::shiftStartTimes(const Duration& delta) {
    for (const auto& property : properties)
        property->shiftStartTime(delta);
}

bool AnimationPropertyList::step(const Duration& now, Properties* finished) {
    stepping = true;
    // By index, since a holder may add a property.
    for (std::size_t index = 0; index < properties.size();) {
        // Retiring moves the next property to this index, so the index advances only when the
        // property stays.
        if (properties[index]->step(now) || !removeFinished)
            ++index;
        else
            retire(index, finished);
    }
    // Must be cleared before the queue is worked off, or remove() would append to the queue while
    // it is being read.
    stepping = false;

    for (const Key key : pendingRemovals)
        remove(key);
    pendingRemovals.clear();
    return !properties.empty();
}

void AnimationPropertyList::retire(std::size_t index, Properties* finished) {
    const auto property = properties.begin() + std::ptrdiff_t(index);
    // Reported before the erase, which gives up the list's own reference.
    if (finished != nullptr && (*property)->getParam()->getCompletionListener() != 0)
        finished->push_back(*property);
    properties.erase(property);
}

} // namespace Mirath::UIEngine
