#pragma once

// What animations, transactions and a thread's defaults share: how Java's times and its flag for a
// synchronised start become the engine's settings. Any thread.

#include "api/render/handles.h"
#include "ui/animation/descriptions/animation_base.h"

namespace Qenx::AnimationWrapper {

using Mirath::System::Duration;
using ReadyListener = Animations::AnimationBase::AnimationReadyListener;

// Of every new animation and transaction that takes no duration from a clip.
inline constexpr Duration defaultDuration = Duration::fromMilliseconds(1500);

// Both throw std::out_of_range for a negative time.
[[nodiscard]] Duration toDuration(int milliseconds);
[[nodiscard]] Duration toOffset(int milliseconds);

[[nodiscard]] inline int toMilliseconds(const Duration& time) {
    return int(time.toMilliseconds());
}

// The one listener of the process that releases an animation as soon as it is ready, or null.
[[nodiscard]] ReadyListener* toReadyListener(bool isStartSynchronized);

} // namespace Qenx::AnimationWrapper
