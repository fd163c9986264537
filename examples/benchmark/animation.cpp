// What animations cost in a frame, before anything is drawn.

#include "examples/benchmark/group.h"
#include "examples/benchmark/table.h"
#include "ui/animation/blending/skeletal_animation_blender.h"
#include "ui/animation/descriptions/skeletal_animation.h"
#include "ui/animation/skeleton/bone.h"

#include <cmath>
#include <string>

namespace benchmark {

namespace {

using namespace Mirath;
using namespace Mirath::UIEngine;
using namespace Mirath::UIEngine::Animations;

constexpr int boneCount = 64;

// The phase shifts the sine, so that clips with different phases hold different poses and blending
// them has something to mix.
SmartPtr<SkeletalAnimation> makeEndlessAnimation(float phase) {
    constexpr int keyCount = 30;
    const SmartPtr<Clip<BoneParams>> clip(new Clip<BoneParams>("", Duration::fromHours(10)));
    for (int key = 0; key < keyCount; ++key) {
        BoneParams pose(boneCount);
        for (int bone = 0; bone < boneCount; ++bone) {
            const float angle = std::sin(phase + static_cast<float>(key + bone));
            // Sine and cosine of one angle make a quaternion of length 1, a turn about z by twice
            // that angle.
            pose.rotations[bone] = {0, 0, std::sin(angle), std::cos(angle)};
            pose.translations[bone] = {angle, 0, 0};
        }
        // Key 0 is at 0 and key 29 at 29/29 = 1, so the keys span the whole clip. In 10 hours they
        // are nearly 21 minutes apart.
        clip->addKeyFrame(static_cast<float>(key) / (keyCount - 1), pose);
    }
    const SmartPtr<SkeletalAnimation> animation(new SkeletalAnimation(clip));
    animation->setRepeatCount(AnimationBase::endlessRepeatCount);
    // makeRow reads this id to name the clip that the next one fades over, so it must exist before
    // the animation is returned.
    animation->generateId();
    return animation;
}

// Does with a pose what a skeleton layer does.
class Skinner : public AnimationHandlerDefault {
public:
    Skinner() {
        // Makes a binary tree: bones 1 and 2 hang on 0, bone 63 on 31. The ids must ascend,
        // because each parent has to be found in the tree before its child is added.
        for (int id = 1; id < boneCount; ++id)
            root.findBoneById((id - 1) / 2)->addBone(SmartPtr<Bone>(new Bone(id, std::to_string(id))));
        // Comes after the last bone is added, so that the bind pose covers the whole tree.
        root.setupBindPose();
    }

    bool setBoneParams(const BoneParams& pose) override {
        root.setLocalOffsetTransform(pose);
        root.collectSkinningMatrices(rows);
        return true;
    }

private:
    Bone root{0, "root"};
    std::vector<Math::Vector4f> rows{3 * boneCount};
};

// Each clip fades in over the one before it, for longer than the measurement takes.
Row makeRow(const std::string& name, int clipCount, IPropertyAnimationHandle* target) {
    // Takes over the target, so callers pass a new object for each row and keep no other owner.
    const SmartPtr<SkeletalAnimationBlender> blender(
        new SkeletalAnimationBlender(SmartPtr<IPropertyAnimationHandle>(target), BoneParams(boneCount)));
    Duration now = Duration::monotonicNow();
    unsigned previous = AnimationBase::getInvalidId();
    for (int i = 0; i < clipCount; ++i) {
        const SmartPtr<SkeletalAnimation> animation = makeEndlessAnimation(static_cast<float>(i));
        // The first clip has no predecessor and gets a fade of 0 hours; the second fades over the
        // first for 10.
        animation->setAnimationToBlend(previous, Duration::fromHours(10 * i));
        blender->registerAnimation(animation, now);
        previous = animation->getId();
    }
    // The step has its own clock, which moves 1 millisecond a call whatever the real time is. A
    // fade of 10 hours would take 36 million calls. The captured pointer keeps the blender alive.
    const auto step = [blender, now]() mutable {
        ChangedAnimators changed;
        now += Duration::fromMilliseconds(1);
        blender->animate(now, now, changed);
    };
    return {name, step};
}

const Group group("animation", "a skeleton of 64 bones whose clips fade into each other", [] {
    // The last two rows differ only in their target, so the gap between them is what the Skinner's
    // work costs.
    measure("A frame of 64 bones", {makeRow("one clip", 1, new AnimationHandlerDefault),
                                    makeRow("cross-fade", 2, new AnimationHandlerDefault),
                                    makeRow("cross-fade and skinning matrices", 2, new Skinner)});
});

} // namespace

} // namespace benchmark
