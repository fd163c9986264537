#pragma once

// What the caches of both kinds of render target have in common: a framebuffer that follows the target's
// attachments. Render thread, context current.

#include "renderer/caches/model_cache.h"
#include "renderer/caches/targets/framebuffer.h"
#include "renderer/gl_loader/gl.h"

namespace Mirath::GraphicsEngine {

template <typename Target>
class RenderTargetCache : public ModelCache<Target> {
public:
    using ModelCache<Target>::ModelCache;

    // Leaves the window's framebuffer bound.
    void validate(RenderOpenGL& render) override {
        if (this->isValid())
            return;
        build(render);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }

    void forgetObjects() override { framebuffer.forget(); }

    void release(RenderOpenGL& render) override {
        ModelCache<Target>::release(render);
        framebuffer.release();
    }

protected:
    // Puts the target's attachments into the framebuffer, which is bound then.
    virtual void attach(RenderOpenGL& render, const EngineModel::RenderTarget::Contents& contents) = 0;

    // What is drawn next goes into the target.
    void bindFramebuffer(RenderOpenGL& render) {
        if (!framebuffer.isCurrent())
            this->invalidate();
        if (this->isValid())
            framebuffer.bind();
        else
            build(render);
        framebuffer.contentChanges();
    }

    Framebuffer framebuffer;

private:
    void build(RenderOpenGL& render) {
        this->validateWith(render, [&] {
            attach(render, this->model->getContents());
            Framebuffer::checkStatus();
        });
    }
};

} // namespace Mirath::GraphicsEngine
