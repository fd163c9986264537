#pragma once

// Where a camera draws when it does not draw to the window: up to eleven attachments of one size. The
// application changes targets on its own thread while the renderer draws into them: the renderer works on
// `getContents`, and the lock is that of `lockRenderTargets`.

#include "scene_model/back_references.h"
#include "scene_model/cache.h"
#include "scene_model/codes.h"
#include "scene_model/nodes/visitor.h"
#include "scene_model/textures/texture_attachment.h"

#include <array>
#include <atomic>
#include <cstdint>

namespace Mirath::EngineModel {

struct AttachmentInfo {
    enum Kind : uint32_t { Texture = 0, RenderBuffer = 1 };

    uint32_t kind = Texture;
    TextureAttachment* attachment = nullptr;
    Texture2DAttachmentProperty* texture = nullptr; // the same object; null for a render buffer
    uint64_t level = 0;                             // of the texture
};

class RenderTarget : private System::NonCopyable {
public:
    // Everything that makes up a framebuffer, taken in one go; keeps what is attached alive.
    struct Contents {
        struct Attachment {
            AttachmentInfo info;
            SmartPtr<TextureAttachment> owner; // empty for a free point
        };

        uint32_t width = 1;
        uint32_t height = 1;
        uint32_t antiAliasingType = 0;
        std::array<Attachment, AttachmentPointCount> attachments;
    };

    RenderTarget() = default;
    virtual ~RenderTarget();

    virtual void accept(RenderTargetVisitor& visitor) { visitor.onRenderTarget(*this); }

    // Every change invalidates the cache. An empty pointer detaches.
    virtual void attachTexture2D(AttachmentPoint point, const SmartPtr<Texture2DAttachmentProperty>& texture,
                                 uint64_t level);
    virtual void attachRenderBuffer(AttachmentPoint point, const SmartPtr<TextureAttachment>& attachment);
    virtual void detach(AttachmentPoint point);
    // For the thread that attaches and detaches. Null for a free point and for one that does not exist.
    [[nodiscard]] virtual const AttachmentInfo* getAttachment(AttachmentPoint point) const;

    [[nodiscard]] virtual const SmartPtr<Cache>& getCache() const { return cache.get(); }
    virtual void setCache(const SmartPtr<Cache>& next) { cache.set(next); }
    [[nodiscard]] virtual const char* getTypeName() const { return "Mirath::EngineModel::RenderTarget"; }

    [[nodiscard]] Contents getContents() const;

    [[nodiscard]] uint32_t getWidth() const { return width; }
    [[nodiscard]] uint32_t getHeight() const { return height; }
    // At least 1 by 1.
    void setSize(uint32_t newWidth, uint32_t newHeight);
    [[nodiscard]] uint32_t getAntiAliasingType() const { return antiAliasingType; }
    void setAntiAliasingType(uint32_t type);

    [[nodiscard]] const SelfReference<RenderTarget>& getSelfReference() const { return selfReference; }

protected:
    // Hides the target from other threads that look through an attachment's list. The destructor of every
    // kind calls it first, while the target is still whole.
    void leaveAttachments();

private:
    // Replaces what is attached at the point, by nothing for an empty pointer.
    void attach(AttachmentPoint point, const SmartPtr<TextureAttachment>& attachment,
                const AttachmentInfo& info);
    [[nodiscard]] bool isAttached(const TextureAttachment& attachment) const;

    std::atomic<uint32_t> width = 1;
    std::atomic<uint32_t> height = 1;
    std::atomic<uint32_t> antiAliasingType = 0;
    std::array<Contents::Attachment, AttachmentPointCount> attachments;
    CacheSlot cache;
    SelfReference<RenderTarget> selfReference{this};
};

class RenderTargetToTexture : public RenderTarget {
public:
    ~RenderTargetToTexture() override { leaveAttachments(); }

    void accept(RenderTargetVisitor& visitor) override { visitor.onRenderTargetToTexture(*this); }
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::RenderTargetToTexture";
    }
};

// The application's own renderer. Called on the render thread with the context current.
class ExternalRenderInterface {
public:
    virtual ~ExternalRenderInterface() = default;

    [[nodiscard]] virtual bool needRedraw() = 0;
    virtual void draw() = 0;
    virtual void init() {}
    virtual void release() {}

    // The render thread calls `release` after the application may have let the object go: it holds a
    // reference from `init` until then.
    virtual void takeReference() {}
    virtual void dropReference() {}
};

// Drawn into by the application, not by a camera.
class RenderTargetExternalRender : public RenderTarget {
public:
    ~RenderTargetExternalRender() override { leaveAttachments(); }

    void accept(RenderTargetVisitor& visitor) override { visitor.onRenderTargetExternalRender(*this); }

    // Not owned: whoever set it clears it, under the draw controller's mutex, before it dies.
    virtual void setExternalRenderInterface(ExternalRenderInterface* renderer) { externalRender = renderer; }
    [[nodiscard]] virtual ExternalRenderInterface* getExternalRenderInterface() const {
        return externalRender;
    }

private:
    std::atomic<ExternalRenderInterface*> externalRender = nullptr;
};

} // namespace Mirath::EngineModel
