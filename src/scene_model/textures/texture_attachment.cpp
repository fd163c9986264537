/*
 * Runs each access to an attachment's target list under the guard from lockRenderTargets, which
 * lasts until the method returns.
 */
#include "scene_model/textures/texture_attachment.h"

#include "scene_model/textures/render_target.h"

namespace Mirath::EngineModel {

Runtime::LockGuard<Runtime::FastMutex> lockRenderTargets() {
    // Never destroyed: targets may go after it would have.
    static auto& mutex = *new Runtime::FastMutex;
    return Runtime::LockGuard(mutex);
}

TextureAttachment::TextureAttachment(const TextureAttachment& source) {
    const auto lock = lockRenderTargets();
    // Copied in the body because a member initializer would read the source's list before the lock
    // is held. The storage is not copied; the new attachment starts with its own.
    renderTargets = source.renderTargets;
}

bool TextureAttachment::addRenderTarget(RenderTarget* target) {
    const auto lock = lockRenderTargets();
    return renderTargets.add(target);
}

bool TextureAttachment::removeRenderTarget(RenderTarget* target) {
    const auto lock = lockRenderTargets();
    return renderTargets.remove(target);
}

std::size_t TextureAttachment::getRenderTargetCount() const {
    // The count may be outdated as soon as the guard ends.
    const auto lock = lockRenderTargets();
    return renderTargets.getCount();
}

RenderTarget* TextureAttachment::getRenderTarget(std::size_t index) const {
    const auto lock = lockRenderTargets();
    return renderTargets.get(index);
}

} // namespace Mirath::EngineModel
