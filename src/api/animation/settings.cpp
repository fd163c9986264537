/*
 * Turns Java's milliseconds and start flag into engine settings, throwing for negative times.
 */
#include "api/animation/settings.h"

#include <stdexcept>

namespace Qenx::AnimationWrapper {

namespace {

class ReadyListenerImpl final : public ReadyListener {
public:
    void onReady(const SmartPtr<Animations::AnimationBase::Handle>& handle) override {
        // Starting the handle here is what releases the animation; a null handle is passed over.
        if (handle)
            handle->start();
    }
};

Duration toTime(int milliseconds, const char* refusal) {
    // Zero is accepted. The caller's text tells a bad duration from a bad offset.
    if (milliseconds < 0)
        throw std::out_of_range(refusal);
    return Duration::fromMilliseconds(milliseconds);
}

} // namespace

Duration toDuration(int milliseconds) {
    return toTime(milliseconds, "Duration out of range");
}

Duration toOffset(int milliseconds) {
    return toTime(milliseconds, "Offset out of range");
}

ReadyListener* toReadyListener(bool isStartSynchronized) {
    // Never destroyed: events may still be delivered while the process exits.
    static ReadyListener* const listener = new ReadyListenerImpl;
    // The listener has no state, so all animations can share it.
    return isStartSynchronized ? listener : nullptr;
}

} // namespace Qenx::AnimationWrapper
