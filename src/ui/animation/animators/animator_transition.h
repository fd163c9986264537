#pragma once

// Plays a page transition on a visual layer: it takes the two pages, starts the transition and moves its time
// by the eased progress. Until it is started it has no progress and no events. Threads as for `Animator`; the
// start runs on the thread that drives the frames.

#include "ui/animation/animators/animator.h"

#include <optional>

namespace Mirath::UIEngine::Animations {

class AnimatorTransition final : public Animator {
public:
    // The description must have a transition.
    AnimatorTransition(const SmartPtr<TransitionAnimation>& animation, const Duration& startTime);

    // Not owned.
    void setTarget(VisualLayer* layer) { target = layer; }
    // Takes the source page; or takes the target page and starts. Does nothing once started.
    void startTransition(bool sourceOnly);

    Progress update(const Duration& frameTime, const Duration& now) override;
    bool applyProgress(float progress) override;
    void onRepeat() override;
    [[nodiscard]] SmartPtr<VisualValue> getCurrentValue() const override;
    // Refuses once, so that the transition's last state is drawn.
    bool canFinish() override;

private:
    [[nodiscard]] TransitionAnimation& getDescription() const;
    void prepareTexture(unsigned page);

    VisualLayer* target = nullptr;
    bool started = false;
    bool finishRefused = false;
    Duration transitionStart;
    // The transition's time at progress 0. A pause moves the animator's start time, but not this.
    std::optional<Duration> baseTime;
};

} // namespace Mirath::UIEngine::Animations
