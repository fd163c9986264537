#pragma once

// Named tracks of key frames: of whole poses for skeletal animations, of one weight for pose animations. The
// handle shares the engine's clip. One thread at a time, until the clip is completed.

#include "api/animation/settings.h"
#include "api/animation/skeleton/bone_params.h"
#include "ui/animation/descriptions/clip.h"

#include <string>

namespace Qenx {

class AnimationClip : public HandleOf<Animations::AnimationClip> {
public:
    AnimationClip() = default;
    explicit AnimationClip(const Handle& handle) : HandleOf(handle) {}
    AnimationClip(const std::string& name, int milliseconds) : HandleOf(create<Native>(name, milliseconds)) {}

    [[nodiscard]] std::string getName() const { return native().getName(); }
    [[nodiscard]] int getDuration() const { return AnimationWrapper::toMilliseconds(native().getDuration()); }

protected:
    template <typename Kind>
    static Handle create(const std::string& name, int milliseconds) {
        return makeHandleOfNew<Kind>(name, Animations::Duration::fromMilliseconds(milliseconds));
    }
};

// `Stored` is what the engine has for `T`.
template <typename T, typename Stored = T>
class KeyFrameClip : public HandleOf<Animations::Clip<Stored>, AnimationClip> {
public:
    KeyFrameClip() = default;
    explicit KeyFrameClip(const Handle& handle) : KeyFrameClip::HandleOf(handle) {}
    KeyFrameClip(const std::string& name, int milliseconds)
        : KeyFrameClip(AnimationClip::create<Animations::Clip<Stored>>(name, milliseconds)) {}

    bool addKeyFrame(float time, const T& value) { return this->native().addKeyFrame(time, value); }
    bool removeKeyFrame(float time) { return this->native().removeKeyFrame(time); }
    [[nodiscard]] bool findKeyFrame(float time) const { return this->native().findKeyFrame(time); }
    [[nodiscard]] T getKeyFrame(float time) const { return this->native().getKeyFrame(time); }

    void complete() { this->native().complete(); }
    [[nodiscard]] bool isCompleted() const { return this->native().isCompleted(); }
};

using ClipBoneParams = KeyFrameClip<BoneParams, UIEngine::BoneParams>;
using PoseAnimationClip = KeyFrameClip<float>;

} // namespace Qenx
