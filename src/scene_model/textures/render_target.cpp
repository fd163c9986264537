/*
 * Holds what is attached to a target, together with its size and anti-aliasing type. Attaching and
 * detaching both end in one `attach`, which swaps the entry under the render target lock and then
 * updates the back references and the cache. `getContents` takes the same lock to copy everything
 * out, so a drawing thread works on its copy while the fields go on changing.
 */
#include "scene_model/textures/render_target.h"

#include "scene_model/textures/texture_2d_attachment_property.h"

#include <algorithm>

namespace Mirath::EngineModel {

namespace {

bool isPoint(AttachmentPoint point) {
    return point >= 0 && point < AttachmentPointCount;
}

} // namespace

RenderTarget::~RenderTarget() {
    for (const Contents::Attachment& attachment : attachments)
        if (attachment.owner)
            attachment.owner->removeRenderTarget(this);
    leaveAttachments();
    cache.detach();
}

void RenderTarget::leaveAttachments() {
    const auto lock = lockRenderTargets();
    selfReference.clear();
}

void RenderTarget::attachTexture2D(AttachmentPoint point,
                                   const SmartPtr<Texture2DAttachmentProperty>& texture, uint64_t level) {
    // The info holds raw pointers; the owner stored beside it keeps them valid.
    attach(point, texture, {AttachmentInfo::Texture, texture.get(), texture.get(), level});
}

void RenderTarget::attachRenderBuffer(AttachmentPoint point, const SmartPtr<TextureAttachment>& attachment) {
    attach(point, attachment, {AttachmentInfo::RenderBuffer, attachment.get(), nullptr, 0});
}

void RenderTarget::detach(AttachmentPoint point) {
    attach(point, {}, {});
}

void RenderTarget::attach(AttachmentPoint point, const SmartPtr<TextureAttachment>& attachment,
                          const AttachmentInfo& info) {
    if (!isPoint(point))
        return;
    // What was attached may go at the end, when the lock is free.
    Contents::Attachment replaced{info, attachment};
    {
        const auto lock = lockRenderTargets();
        std::swap(attachments[static_cast<std::size_t>(point)], replaced);
    }
    // The same object may sit at another point, or have been attached again at this one. Its back
    // reference goes when no entry holds it any longer.
    if (replaced.owner && !isAttached(*replaced.owner))
        replaced.owner->removeRenderTarget(this);
    if (attachment)
        attachment->addRenderTarget(this);
    cache.invalidate();
}

bool RenderTarget::isAttached(const TextureAttachment& attachment) const {
    return std::any_of(attachments.begin(), attachments.end(),
                       [&attachment](const auto& attached) { return attached.owner.get() == &attachment; });
}

const AttachmentInfo* RenderTarget::getAttachment(AttachmentPoint point) const {
    if (!isPoint(point))
        return nullptr;
    // The result points into the array, so the next `attach` at this point changes what the caller
    // sees.
    const Contents::Attachment& attachment = attachments[static_cast<std::size_t>(point)];
    return attachment.owner ? &attachment.info : nullptr;
}

RenderTarget::Contents RenderTarget::getContents() const {
    Contents contents;
    const auto lock = lockRenderTargets();
    contents.width = width;
    contents.height = height;
    contents.antiAliasingType = antiAliasingType;
    contents.attachments = attachments;
    return contents;
}

void RenderTarget::setSize(uint32_t newWidth, uint32_t newHeight) {
    {
        // Both sides change under one lock, so that `getContents` cannot pair a new width with an
        // old height. A size of 0 by 40 becomes 1 by 40.
        const auto lock = lockRenderTargets();
        width = std::max(newWidth, 1U);
        height = std::max(newHeight, 1U);
    }
    cache.invalidate();
}

void RenderTarget::setAntiAliasingType(uint32_t type) {
    antiAliasingType = type;
    cache.invalidate();
}

} // namespace Mirath::EngineModel
