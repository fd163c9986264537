/*
 * Tracks which states may differ from their base and which ones the coming draw requested.
 * restoreUnrequested() walks the applied states: requested ones stay listed, the others return to
 * their base and leave the list. With a base of 1, a line width of 2 requested for one draw is
 * thus back at 1 before the next draw that does not request it.
 */
#include "renderer/gl_state/gl_state_tracker.h"

#include "renderer/context/gles_library.h"

namespace Mirath::GraphicsEngine {

void GLState::RasterizerDiscard::apply(Value enabled) {
    if (getLoadedVersion() == GLESVersion3)
        enabled ? glEnable(GL_RASTERIZER_DISCARD) : glDisable(GL_RASTERIZER_DISCARD);
}

GLStateTracker::GLStateTracker() {
    // There are sixteen states, each at most once in a list, so the lists stay within this room.
    constexpr std::size_t room = 127;
    applied.reserve(room);
    spare.reserve(room);
    requested.reserve(room);
}

void GLStateTracker::registerAll() {
    if (allRegistered)
        return;
    std::apply([this](auto&... state) { (markApplied(state), ...); }, states);
    allRegistered = true;
}

void GLStateTracker::markApplied(TrackedBase& state) {
    // The index doubles as the mark of membership, which keeps duplicates out.
    if (state.appliedIndex != absent)
        return;
    state.appliedIndex = static_cast<std::uint8_t>(applied.size());
    applied.push_back(&state);
}

void GLStateTracker::markRequested(TrackedBase& state) {
    markApplied(state);
    if (state.requestedIndex != absent)
        return;
    state.requestedIndex = static_cast<std::uint8_t>(requested.size());
    requested.push_back(&state);
}

void GLStateTracker::restoreUnrequested() {
    // markApplied() refills `applied` during the loop, so the old list is walked as `spare`.
    applied.swap(spare);
    requested.clear();
    for (TrackedBase* state : spare) {
        const bool wasRequested = state->requestedIndex != absent;
        state->requestedIndex = absent;
        // Cleared first, or markApplied() would take the state for listed and lose it.
        state->appliedIndex = absent;
        if (wasRequested) {
            markApplied(*state);
        } else if (state->changed) {
            state->restore();
            state->changed = false;
        }
    }
    spare.clear();
}

void GLStateTracker::dropRequests() {
    // The states stay in `applied`, so the next restoreUnrequested() still resets those not
    // requested again.
    for (TrackedBase* state : requested)
        state->requestedIndex = absent;
    requested.clear();
}

} // namespace Mirath::GraphicsEngine
