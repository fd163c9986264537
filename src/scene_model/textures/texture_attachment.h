#pragma once

// What can be attached to a render target. An attachment knows its render targets, which add and remove
// themselves. The application attaches and detaches on its own thread while the renderer draws: one lock for
// all render targets and attachments guards their lists.

#include "core/runtime/fast_mutex.h"
#include "core/system/native_memory.h"
#include "scene_model/back_references.h"
#include "scene_model/cache.h"

#include <cstddef>
#include <cstdint>

namespace Mirath::EngineModel {

// Never held while listeners, destructors or Java run. Not recursive: the operations of render targets and
// attachments take it themselves.
[[nodiscard]] Runtime::LockGuard<Runtime::FastMutex> lockRenderTargets();

class TextureAttachment {
public:
    TextureAttachment() = default;
    // Lists the same render targets.
    TextureAttachment(const TextureAttachment& source);
    TextureAttachment& operator=(const TextureAttachment&) = delete;
    virtual ~TextureAttachment() = default;

    // False when the list has it already.
    virtual bool addRenderTarget(RenderTarget* target);
    // The last entry takes its place. False when the list does not have it.
    virtual bool removeRenderTarget(RenderTarget* target);
    [[nodiscard]] virtual std::size_t getRenderTargetCount() const;
    // Null for an index beyond the count.
    [[nodiscard]] virtual RenderTarget* getRenderTarget(std::size_t index) const;
    [[nodiscard]] virtual const char* getTypeName() const { return "Mirath::EngineModel::TextureAttachment"; }

    // From the renderer, whenever it gives the attachment storage.
    void setStorageSize(uint32_t width, uint32_t height) { storage.set(int64_t(4) * width * height); }

    // For other threads than the application's: the targets live while `visit` looks at them. It takes shares
    // of what it needs and calls nothing that locks again.
    template <typename Visit>
    void forEachRenderTarget(Visit visit) const {
        const auto lock = lockRenderTargets();
        renderTargets.forEach(visit);
    }

private:
    BackReferences<RenderTarget> renderTargets;
    System::NativeMemory storage;
};

// Storage of one internal format, for depth or stencil values that nobody samples.
class StubAttachment : public TextureAttachment {
public:
    explicit StubAttachment(uint32_t internalFormat) : internalFormat(internalFormat) {}

    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::StubAttachment"; }
    [[nodiscard]] virtual const SmartPtr<Cache>& getCache() const { return cache.get(); }
    virtual void setCache(const SmartPtr<Cache>& next) { cache.set(next); }
    virtual void invalidateCache() { cache.invalidate(); }
    [[nodiscard]] virtual uint32_t getInternalFormat() const { return internalFormat; }

private:
    const uint32_t internalFormat;
    CacheSlot cache;
};

} // namespace Mirath::EngineModel
