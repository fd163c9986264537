/*
 * Carries the engine's calls over to the renderer objects of the application. An adapter method
 * runs the matching method of its owner through callInsideFrame. The two that end a renderer's
 * work, release and onDestroyTexture, also go through logFailureOf, so that an exception of the
 * owner does not reach the engine. The two static lookups answer the adapter that belongs to an
 * owner, and only the one for RenderInterface adds a reference.
 */
#include "api/render/render_callbacks.h"

#include "api/base/log_failure.h"

namespace Qenx {

RenderInterfaceImpl* RenderInterface::getRenderInterfaceImpl(RenderInterface* renderer) {
    if (renderer == nullptr)
        return nullptr;
    RenderInterfaceImpl& adapter = renderer->getAdapter<RenderInterfaceImpl>(*renderer);
    adapter.retain();
    return &adapter;
}

bool RenderInterfaceImpl::needRedraw() {
    // The lambda's result comes back through this captured variable; should the owner not be
    // called, the answer is that no redraw is needed.
    bool isNeeded = false;
    callInsideFrame([&](RenderInterface& owner) { isNeeded = owner.needRedraw(); });
    return isNeeded;
}

void RenderInterfaceImpl::draw() {
    callInsideFrame([](RenderInterface& owner) { owner.draw(); });
}

void RenderInterfaceImpl::init() {
    callInsideFrame([](RenderInterface& owner) { owner.init(); });
}

void RenderInterfaceImpl::release() {
    logFailureOf("RenderInterface::release",
                 [this] { callInsideFrame([](RenderInterface& owner) { owner.release(); }); });
}

SurfaceRendererImpl* SurfaceRenderer::getSurfaceRendererImpl(SurfaceRenderer* renderer) {
    return renderer != nullptr ? &renderer->getAdapter<SurfaceRendererImpl>(*renderer) : nullptr;
}

void SurfaceRendererImpl::onCreateTexture(std::uint32_t textureName) {
    callInsideFrame([=](SurfaceRenderer& owner) { owner.onCreateTexture(int(textureName)); });
}

void SurfaceRendererImpl::onDestroyTexture() {
    logFailureOf("SurfaceRenderer::onDestroyTexture",
                 [this] { callInsideFrame([](SurfaceRenderer& owner) { owner.onDestroyTexture(); }); });
}

void SurfaceRendererImpl::onDraw(std::uint32_t textureName) {
    callInsideFrame([=](SurfaceRenderer& owner) { owner.onDraw(int(textureName)); });
}

} // namespace Qenx
