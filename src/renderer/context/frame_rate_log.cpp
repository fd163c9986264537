/*
 * Measures the time between every twentieth call and logs it as a frame rate; two atomics hold the
 * count and the start of the interval.
 */
#include "renderer/context/frame_rate_log.h"

#include "core/logging/log_always.h"

#include <atomic>
#include <chrono>
#include <cstdint>

namespace Mirath::GraphicsEngine {

void countSwap() {
    constexpr std::uint32_t interval = 20;
    static std::atomic<std::uint32_t> swaps = 0;
    static std::atomic<std::int64_t> intervalStart = 0;

    const std::uint32_t swap = swaps.fetch_add(1, std::memory_order_relaxed);
    if (swap % interval != 0)
        return;
    const std::int64_t now =
        std::chrono::nanoseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
    // The exchange returns the former start and stores the new one in one step. 20 frames in
    // 400,000,000 ns give 20 / 4e8 * 1e9 = 50.
    const std::int64_t elapsed = now - intervalStart.exchange(now, std::memory_order_relaxed);
    // The first call has no former start to measure from, so it just sets one.
    if (swap != 0)
        Logging::logAlways(Logging::Priority::Information, "Core", "SwapBuffer calculated FPS: %f",
                           20.0F / static_cast<float>(elapsed) * 1e9F);
}

} // namespace Mirath::GraphicsEngine
