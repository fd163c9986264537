#pragma once

// The animation properties of one element, stepped in the order in which they came. It belongs to the thread
// that drives the frames.

#include "ui/transitions/timing/animation_property.h"

namespace Mirath::UIEngine {

class AnimationPropertyList {
public:
    using Key = AnimationProperty::Key;
    using Properties = AnimationProperty::Properties;

    // Finished properties that stay write their end values at every step, and run again when the time goes
    // back.
    explicit AnimationPropertyList(bool removeFinished = true) : removeFinished(removeFinished) {}
    virtual ~AnimationPropertyList() = default;

    [[nodiscard]] std::size_t getCount() const { return properties.size(); }
    // One that is there with the same key adopts the new one instead.
    void add(const SmartPtr<AnimationProperty>& property);
    // During a step it takes effect at that step's end.
    void remove(Key key);
    void shiftStartTimes(const Duration& delta);
    // True while a property is left. `finished` gets those that were removed and have a completion listener.
    bool step(const Duration& now, Properties* finished);

private:
    [[nodiscard]] Properties::iterator find(Key key);
    void retire(std::size_t index, Properties* finished);

    Properties properties;
    bool stepping = false;
    std::vector<Key> pendingRemovals;
    const bool removeFinished;
};

} // namespace Mirath::UIEngine
