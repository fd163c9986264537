#pragma once

// What the render caches of vertex and index buffers share: one GL buffer that follows the model's bytes.
// Render thread, context current; only swaps and releases of the model's buffers come from other threads.

#include "renderer/caches/fill_turn.h"
#include "renderer/caches/render_cache.h"
#include "renderer/caches/validation.h"
#include "renderer/gl_loader/gl.h"
#include "scene_model/geometry/buffer.h"

#include <atomic>
#include <cstddef>

namespace Mirath::GraphicsEngine {

class IBufferCache : public RenderCacheMix<> {
public:
    using RenderCacheMix::RenderCacheMix;

    void forgetObjects() override;
    void release(RenderOpenGL& render) override;
    // Most change in every frame and belong to one surface: fences would cut its frames into pieces.
    [[nodiscard]] bool isMetByOthers() const override { return isLent() && RenderCacheMix::isMetByOthers(); }

protected:
    // Without a fence nobody knows when the first renderer's bytes arrive, so the second one sends them
    // again.
    void onLent() override {
        if (isMetByOthers())
            invalidate();
    }

    // Sends what changed of `source` to the GL buffer, which is bound to `target`. The data are locked.
    void upload(GLenum target, const EngineModel::SolidBufferStrategy& source, std::size_t elementSize);

    std::uint32_t buffer = 0;
    std::atomic<std::uint32_t> glDataType = 0;
    std::size_t allocatedSize = 0;    // bytes that the GL buffer holds
    std::uint32_t allocatedUsage = 0; // the model's code
};

// What caches with a buffer of their own in the model have in common. Another thread may change that buffer,
// end it, or trade it for another one, at any time.
template <typename BufferType, typename Base = IBufferCache>
class MirroringBufferCache : public Base {
public:
    MirroringBufferCache(RenderOpenGL& render, BufferType& source)
        : Base(render), source(source.getAccess()) {}

    void release(RenderOpenGL& render) override {
        setSource({});
        Base::release(render);
    }

    void onDetach() override {
        setSource({});
        Base::onDetach();
    }

    // False when the new buffer is of another kind.
    [[nodiscard]] bool onSwapped(EngineModel::SolidBufferStrategy& next) override {
        const bool sameKind = dynamic_cast<BufferType*>(&next) != nullptr;
        if (sameKind)
            setSource(next.getAccess());
        return sameKind;
    }

protected:
    // Unless the cache is valid or the buffer gone, runs `build` with the buffer, whose data are locked.
    template <typename Build>
    void validateWith(RenderOpenGL& render, Build build) {
        if (this->isReady())
            return;
        FillTurn turn(*this, render);
        if (this->isValid())
            return;
        turn.begin();
        while (const Access access = getSource()) {
            const Runtime::LockGuard<Runtime::FastMutex> lock(access->mutex);
            if (access != getSource()) // swapped while waiting for the lock
                continue;
            if (access->buffer == nullptr)
                return;
            Validation validation(this->invalid);
            build(static_cast<const BufferType&>(*access->buffer));
            validation.succeed();
            turn.finish();
            return;
        }
    }

private:
    using Access = System::SmartPtr<EngineModel::BufferAccess>;

    [[nodiscard]] Access getSource() const {
        const Runtime::LockGuard<Runtime::FastMutex> lock(sourceMutex);
        return source;
    }
    void setSource(const Access& next) {
        const Runtime::LockGuard<Runtime::FastMutex> lock(sourceMutex);
        source = next;
    }

    mutable Runtime::FastMutex sourceMutex; // taken last
    Access source;
};

} // namespace Mirath::GraphicsEngine
