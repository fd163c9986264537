// What animations cost in a frame, before anything is drawn.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "testing/engine/layer_window.h"
#include "ui/animation/blending/skeletal_animation_blender.h"
#include "ui/animation/descriptions/skeletal_animation.h"
#include "ui/animation/skeleton/bone.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <cmath>
#include <string>

namespace benchmark {

namespace {

using namespace Mirath;
using namespace Mirath::UIEngine;
using namespace Mirath::UIEngine::Animations;

// The clips, the blender's starting pose and the skinned skeleton share this number, because each
// pose is indexed by bone.
constexpr int boneCount = 64;

// `phase` shifts the sine wave, so clips with different phases hold different poses and a blend of
// them has something to mix. Neighbouring keys lie 10 h / 29, about 1,241 s, apart, so steps of a
// millisecond stay between the same two keys for over a million frames.
SmartPtr<SkeletalAnimation> makeEndlessAnimation(float phase) {
    constexpr int keyCount = 30;
    const SmartPtr<Clip<BoneParams>> clip(new Clip<BoneParams>("", Duration::fromHours(10)));
    for (int key = 0; key < keyCount; ++key) {
        BoneParams pose(boneCount);
        for (int bone = 0; bone < boneCount; ++bone) {
            const float angle = std::sin(phase + static_cast<float>(key + bone));
            // Has unit length, since the squares of sine and cosine add up to 1.
            pose.rotations[bone] = {0, 0, std::sin(angle), std::cos(angle)};
            pose.translations[bone] = {angle, 0, 0};
        }
        // Key times are fractions of the clip: key 0 gets 0 and key 29 gets 29 / 29 = 1. Without
        // the cast, integer division would put all keys but the last at 0.
        clip->addKeyFrame(static_cast<float>(key) / (keyCount - 1), pose);
    }
    const SmartPtr<SkeletalAnimation> animation(new SkeletalAnimation(clip));
    animation->setRepeatCount(AnimationBase::endlessRepeatCount);
    // makeRow passes this id to the next clip as the one to blend with.
    animation->generateId();
    return animation;
}

// Does with a pose what a skeleton layer does.
class Skinner : public AnimationHandlerDefault {
public:
    Skinner() {
        // Builds a binary tree: bones 1 and 2 hang from 0, 3 and 4 from 1, and 63 from 31, six
        // levels below the root. A parent's number is lower than its child's, so the search finds
        // a bone that is already attached.
        for (int id = 1; id < boneCount; ++id)
            root.findBoneById((id - 1) / 2)->addBone(SmartPtr<Bone>(new Bone(id, std::to_string(id))));
        // Comes after the loop, so that the bind pose covers the whole tree.
        root.setupBindPose();
    }

    bool setBoneParams(const BoneParams& pose) override {
        // The pose has to be set first, as the matrices are collected from the bones' transforms.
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
    // The smart pointer takes over `target`, so each row needs a new object of its own.
    const SmartPtr<SkeletalAnimationBlender> blender(
        new SkeletalAnimationBlender(SmartPtr<IPropertyAnimationHandle>(target), BoneParams(boneCount)));
    Duration now = Duration::monotonicNow();
    unsigned previous = AnimationBase::getInvalidId();
    for (int i = 0; i < clipCount; ++i) {
        const SmartPtr<SkeletalAnimation> animation = makeEndlessAnimation(static_cast<float>(i));
        // Clip 0 gets the invalid id and a fade of 0 hours; clip 1 fades over clip 0 for 10 hours.
        animation->setAnimationToBlend(previous, Duration::fromHours(10 * i));
        blender->registerAnimation(animation, now);
        previous = animation->getId();
    }
    // The step holds the blender by a smart pointer, so it outlives this function. Its clock is
    // its own copy and advances 1 ms a call, however long the call really takes.
    const auto step = [blender, now]() mutable {
        ChangedAnimators changed;
        now += Duration::fromMilliseconds(1);
        blender->animate(now, now, changed);
    };
    return {name, step};
}

// Its frames are stepped by hand and never drawn.
class MovingLayers {
public:
    static constexpr int count = 1000;

    MovingLayers() {
        for (int i = 0; i < count; ++i)
            layers.push_back(stage.add<WidgetLayerImage>({0, 0}, {8, 8}));
        stage.waitUntilDrawn();
    }

    void startAnimations() {
        const SmartPtr<CustomPropertyAnimation<PropertyAnimationT<Vector3f>>> slide(
            new CustomPropertyAnimation<PropertyAnimationT<Vector3f>>(PROPERTY_NAME_POSITION));
        slide->setEndValue({50, 0, 0});
        slide->setDuration(Duration::fromSeconds(1));
        slide->setRepeatCount(AnimationBase::endlessRepeatCount);
        for (const auto& layer : layers)
            layer->addAnimation(slide);
        stage.surface->forceSynchronization();
    }

    void animate() {
        const DrawControllerLock lock(stage.surface.get());
        const Duration now = Duration::monotonicNow();
        AnimatorList changed;
        stage.surface->animate(now, now, changed);
    }

    void setPositions() {
        // Gives 1, 2 and so on to 49, then 0, so two calls in a row set different positions.
        x = std::fmod(x + 1, 50.0F);
        for (const auto& layer : layers)
            layer->setPosition(Vector2f(x, 0));
        const DrawControllerLock lock(stage.surface.get());
        stage.surface->syncUIAndVisualModels();
    }

    void updateScene() {
        const DrawControllerLock lock(stage.surface.get());
        ChangesDrawnCallbacks drawn;
        stage.surface->syncVisualAndRenderModels(drawn);
    }

private:
    zel_testing::LayerWindow stage{{.drawing = zel_testing::Drawing::OnTimer}};
    std::vector<SmartPtr<WidgetLayerImage>> layers;
    float x = 0;
};

void measureLayers() {
    // Declared before the layers, so it is destroyed after them.
    const zel_testing::JavaVm vm(zel_testing::JavaVm::Checks::Off);
    MovingLayers set;
    MovingLayers animated;
    animated.startAnimations();
    measure("1,000 layers get their next positions",
            {{"setPosition and the synchronisation", [&] { set.setPositions(); }, [&] { set.updateScene(); }},
             {"an animation for each", [&] { animated.animate(); }, [&] { animated.updateScene(); }}});
}

const Group
    group("animation", "a thousand moving layers, and a skeleton whose clips fade into each other", [] {
        measureLayers();
        measure("A frame of 64 bones", {makeRow("one clip", 1, new AnimationHandlerDefault),
                                        makeRow("cross-fade", 2, new AnimationHandlerDefault),
                                        makeRow("cross-fade and skinning matrices", 2, new Skinner)});
    });

} // namespace

} // namespace benchmark
