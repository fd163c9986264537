#pragma once

// What the render caches of vertex and index buffers share: one GL buffer that follows the model's bytes.
// Render thread, context current; only swaps and releases of the model's buffers come from other threads.

#include "renderer/caches/render_cache.h"
#include "renderer/gl_loader/gl.h"
#include "scene_model/buffer.h"

#include <atomic>
#include <cstddef>

namespace Mirath::GraphicsEngine {

class IBufferCache : public RenderCacheMix<> {
public:
    using RenderCacheMix::RenderCacheMix;

    void forgetObjects() override;
    void release(RenderOpenGL& render) override;

protected:
    // Sends what changed of `source` to the GL buffer, which is bound to `target`. The data are locked.
    void upload(GLenum target, const EngineModel::SolidBufferStrategy& source, std::size_t elementSize);

    std::uint32_t buffer = 0;
    std::uint32_t glDataType = 0;
    std::size_t allocatedSize = 0;    // bytes that the GL buffer holds
    std::uint32_t allocatedUsage = 0; // the model's code
};

// The model's buffer that a cache mirrors. Another thread may give the cache another buffer at any time, with
// both buffers' data locked.
template <typename BufferType>
class MirroredBuffer {
public:
    explicit MirroredBuffer(BufferType& buffer) : buffer(&buffer) {}

    // False when the new buffer is of another kind.
    [[nodiscard]] bool follow(EngineModel::SolidBufferStrategy& next) {
        BufferType* const sameKind = dynamic_cast<BufferType*>(&next);
        if (sameKind != nullptr)
            buffer = sameKind;
        return sameKind != nullptr;
    }
    void forget() { buffer = nullptr; }

    // Calls `use` with the buffer, whose data are locked, unless it is gone.
    template <typename Use>
    void withLockedData(Use use) const {
        while (BufferType* const mirrored = buffer) {
            const auto lock = mirrored->lockData();
            if (mirrored == buffer) // not swapped while waiting for the lock
                return use(*mirrored);
        }
    }

private:
    std::atomic<BufferType*> buffer;
};

} // namespace Mirath::GraphicsEngine
