#pragma once

// A point in what a context was told, which the GPU has yet to reach. Others that need what was drawn or
// uploaded before it go on from there. Whoever makes a fence owns it; any thread with a current context may
// use it, one at a time.

#include "core/system/non_copyable.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace Mirath::GraphicsEngine {

class Render;

class GpuFence : private System::NonCopyable {
public:
    // Behind all that the current context was told so far, which is then on its way to the GPU. Null where
    // the device has no fences, which is asked once in the process, of the first renderer.
    [[nodiscard]] static std::unique_ptr<GpuFence> create(Render& render);
    ~GpuFence();

    [[nodiscard]] bool isPassed() const;
    // Whether the current context comes after the fence anyway and has been here in this frame of its window:
    // then there is no need to ask the GPU again, however many drawables use what was uploaded.
    [[nodiscard]] bool isKnownIn(std::uint64_t windowFrame);
    // The GPU does what the current context is told from now on after it has passed the fence; this thread
    // goes on. False where the driver can't do that.
    [[nodiscard]] bool holdBackGPU();
    // This thread goes on after the GPU has passed the fence.
    void wait() const;

private:
    explicit GpuFence(void* sync);

    struct Follower {
        void* context;
        std::uint64_t windowFrame = 0; // in which it was here last
    };

    void* const sync;
    std::vector<Follower> followers; // contexts that come after the fence; at first the one that made it
};

// Returns when everything is done that the current context was told so far: for pictures that the processor
// or another context reads right after they were drawn. Answers whether the device has a fence for that.
bool waitForGPU(Render& render);

} // namespace Mirath::GraphicsEngine
