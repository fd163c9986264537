#pragma once

// A renderer records how to draw a drawable, with plain pointers to properties and caches. A few rare changes
// outdate such a recording without telling its drawable: a material gets other properties, a program is
// linked anew, buffers trade their caches, a renderer ends. Each of them advances this number, one for the
// process. While it stays, no recording has to be checked against its model. Any thread.

#include <atomic>
#include <cstdint>

namespace Mirath::EngineModel {

class RecordingEpoch {
public:
    // Once a check would find the change.
    static void advance() { ++epoch; }
    // Before the check. Never 0.
    [[nodiscard]] static std::uint64_t get() { return epoch; }

private:
    static inline std::atomic<std::uint64_t> epoch = 1;
};

} // namespace Mirath::EngineModel
