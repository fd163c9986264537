#pragma once

// The animations that a widget layer has accepted, and what was asked of running ones, until the next
// synchronisation. It tells no listener: it hands back what it drops. Part of the layer; UI thread only.

#include "core/logging/failure_log.h"
#include "ui/base/fwd.h"

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::UIEngine {

// A property of the layer (slot 0), or of the filter pass or material with that id.
using SlotProperty = std::pair<uint32_t, std::string>;

class LayerAnimationQueue {
public:
    using Description = SmartPtr<Animations::AnimationBase>;

    struct Dropped {
        Description animation; // its listener is told at once
        SlotProperty property{};
        bool hasValue = false; // the partner knows the property's newest value from no other
    };

    // Of bones and poses. False when this very object waits already.
    bool addParameterAnimation(const Description& animation);
    // Groups, sprites and transitions.
    void addAnimation(const Description& animation) { obtainLists().otherAnimations.push_back(animation); }
    // It replaces the one that waits for the same property. Whether it also takes the place of an implicit
    // one that was on its way to the newest value.
    void addPropertyAnimation(const SlotProperty& property, const Description& animation,
                              bool replacesImplicit);
    void requestStart(uint32_t id) { obtainLists().idsToStart.push_back(id); }

    // Drops and gives a waiting animation that has a listener or a value; any other is left to the partner.
    [[nodiscard]] Dropped remove(uint32_t id);
    [[nodiscard]] std::vector<Dropped> removeAll();
    // The implicit ones that run are to show their ends.
    void settleRunning() {
        if (lists)
            lists->settlesRunning = true;
    }
    // The property got another value than that of an implicit animation which the waiting one has replaced.
    void dropReplaced(const SlotProperty& property);
    // The running animation of the property is to show nothing more.
    void stopRunning(const SlotProperty& property);
    // The property was given a value. Stops the running animation, and drops and gives the waiting one,
    // except an explicit animation of the layer's own that nobody listens to.
    [[nodiscard]] Description supersede(const SlotProperty& property);

    // False for a layer that was never animated.
    [[nodiscard]] bool isUsed() const { return lists != nullptr; }
    [[nodiscard]] std::size_t size() const;
    [[nodiscard]] bool hasPropertyAnimations() const { return lists && !lists->propertyAnimations.empty(); }

    // The first and the last step of a synchronisation.
    void handOverSuperseded(VisualLayer& partner);
    void handOver(VisualLayer& partner, Logging::FailureLog& failures);

private:
    struct Queued {
        Description animation;
        Description replaced;  // an implicit one that waited: its value is still owed
        bool hasValue = false; // of its own, or of an implicit one that it has replaced
    };

    struct Lists {
        std::vector<Description> parameterAnimations;
        std::vector<Description> otherAnimations;
        std::vector<uint32_t> idsToRemove;
        std::vector<uint32_t> idsToStart;
        std::map<SlotProperty, Queued> propertyAnimations;
        std::vector<SlotProperty> superseded;
        bool settlesRunning = false;
        bool removesAll = false;
    };

    [[nodiscard]] Lists& obtainLists();

    std::unique_ptr<Lists> lists; // none until the layer is first animated: nothing runs or waits then
};

// The animation itself, or the first of a group, looking into its first inner group but no further. Else
// empty.
[[nodiscard]] LayerAnimationQueue::Description
findSpriteAnimation(const LayerAnimationQueue::Description& animation);

} // namespace Mirath::UIEngine
