/*
 * Turns each pose animation into an animator and keeps all of them in the first queue, creating
 * that queue on first use. A newcomer gets its fade time fitted against the animator before it;
 * getTimeToBlend later reads that time back from the description. On each frame update adds up
 * weight times fraction per pose name and hands the sums to the target handle.
 */
#include "ui/animation/blending/pose_animation_blender.h"

#include "ui/animation/blending/blended_animators.h"
#include "ui/animation/descriptions/description_cast.h"
#include "ui/animation/guarded.h"

#include <utility>

namespace Mirath::UIEngine::Animations {

static const PoseParamsPropertyAnimator& typed(const Animator& animator) {
    return static_cast<const PoseParamsPropertyAnimator&>(animator);
}

SmartPtr<Animator> PoseAnimationBlender::createAnimator(const SmartPtr<AnimationBase>& animation,
                                                        const Duration& startTime) {
    const auto pose = descriptionCast<PoseAnimation>(animation);
    return SmartPtr<Animator>(new PoseParamsPropertyAnimator(pose, startTime, getDefaultHandle(), {}));
}

void PoseAnimationBlender::onAnimatorAdded(const SmartPtr<Animator>& animator) {
    if (queues.empty())
        queues.emplace_back();
    Queue& queue = queues.front();
    // A finished predecessor leaves nothing to fade from, so the newcomer's own blend time then
    // stays untouched.
    if (!queue.empty() && !queue.back()->isFinished())
        typed(*animator).getDescription().setTimeToBlend(fitTimeToBlend(*animator, *queue.back()));
    queue.push_back(animator);
}

Duration PoseAnimationBlender::getTimeToBlend(const Animator& animator) const {
    return typed(animator).getDescription().getTimeToBlend();
}

void PoseAnimationBlender::update(const Frame& frame, const Duration& /*now*/) {
    if (frame.inputs.empty())
        return;
    // The last frame's entries are used again, so that only a new name allocates.
    PoseWeights former = std::exchange(blendedWeights, {});
    for (auto& entry : former)
        entry.second = 0;
    for (const Input& input : frame.inputs) {
        for (const auto& [name, weight] : typed(*input.animator).getWeights()) {
            const float share = weight * input.fraction;
            if (Math::nearlyEqual(share, 0.0F))
                continue;
            // The first input with a name moves its zeroed entry over. For a second one extract
            // finds nothing, the insert does nothing, and the sum goes on: 0.5 * 0.4 + 0.5 * 0.8 =
            // 0.6.
            blendedWeights.insert(former.extract(name));
            blendedWeights[name] += share;
        }
    }
    guarded("The weights of a pose animation", [this] { getTargetHandle()->setPoseParams(blendedWeights); });
}

} // namespace Mirath::UIEngine::Animations
