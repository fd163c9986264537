#pragma once

// The handle behind every animation of Java, with the settings that all kinds share. It shares the engine's
// description, which `toNative<Animations::AnimationBase>` gives and a layer clones. One thread at a time.

#include "api/animation/animation_settings_handle.h"

namespace Qenx {

class Animation : public AnimationSettingsHandle<Animations::AnimationBase> {
public:
    enum class Type { Group, Property, Sprite, Transition };

    Animation() = default;
    explicit Animation(const Handle& handle) : AnimationSettingsHandle(handle) {}

    [[nodiscard]] Type getType() const;
    // Of a property animation: the engine's code, for the types that have a class here.
    [[nodiscard]] int getValueType() const;

    // Below 1 it is endless, which reads as -1.
    void setRepeatCount(int count) {
        native().setRepeatCount(count < 1 ? Native::endlessRepeatCount : unsigned(count));
    }
    [[nodiscard]] int getRepeatCount() const { return int(native().getRepeatCount()); }
    void setAutoReverseEnabled(bool enabled) { native().setAutoReverseEnabled(enabled); }
    [[nodiscard]] bool isAutoReverseEnabled() const { return native().isAutoReverseEnabled(); }
    void setFpsLimit(unsigned limit) { native().setFpsLimit(limit); }
    [[nodiscard]] unsigned getFpsLimit() const { return unsigned(native().getFpsLimit()); }
    void setDirection(int direction) { native().setDirection(direction != 0); }
    [[nodiscard]] int getDirection() const { return native().getDirection() != 0; }

    void setFillBeforeEnabled(bool enabled) { native().setFillBeforeEnabled(enabled); }
    [[nodiscard]] bool isFillBeforeEnabled() const { return native().isFillBeforeEnabled(); }
    // An unknown mode counts as the natural one.
    void setFillAfterMode(int mode);
    [[nodiscard]] int getFillAfterMode() const;
};

// The kinds that move a property, bones and pose weights among them.
class PropertyAnimation : public Animation {
public:
    using Animation::Animation;
};

} // namespace Qenx
