/*
 * Owns a GL framebuffer name and fills it from a render target's contents. attach creates the name
 * when there is none, binds it, clears the attachment points and then gives each its texture or
 * renderbuffer. Textures are remembered with the names they had at that moment. isCurrent compares
 * those names later, and the calls before and after drawing go through the same list, which stubs
 * do not enter.
 */
#include "renderer/caches/targets/framebuffer.h"

#include "renderer/caches/cache_creation.h"
#include "renderer/caches/targets/stub_attachment_cache.h"
#include "renderer/caches/targets/texture_2d_attachment_cache.h"
#include "renderer/exception.h"
#include "renderer/picture_size.h"
#include "scene_model/textures/texture_2d_attachment_property.h"

#include <algorithm>
#include <array>
#include <span>

namespace Mirath::GraphicsEngine {

namespace {

// Depth and stencil have to stay neighbours in this order, because getGLPoints cuts both out as
// one span.
constexpr std::array<std::uint32_t, 3> allPoints{GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT,
                                                 GL_STENCIL_ATTACHMENT};

// Drawing goes to one colour attachment only: all eight colour points of the scene model are that one.
std::span<const std::uint32_t> getGLPoints(std::size_t point) {
    // A depth-stencil attachment gives subspan(1, 2), so attach connects its cache to two GL
    // points, while the others give one. The spans stay valid after the return because they view
    // the constant array above.
    switch (point) {
    case EngineModel::DepthAttachment:
        return std::span(allPoints).subspan(1, 1);
    case EngineModel::StencilAttachment:
        return std::span(allPoints).subspan(2, 1);
    case EngineModel::DepthStencilAttachment:
        return std::span(allPoints).subspan(1, 2);
    default:
        return std::span(allPoints).subspan(0, 1);
    }
}

const char* getStatusMessage(std::uint32_t status) {
    switch (status) {
    case GL_FRAMEBUFFER_INCOMPLETE_ATTACHMENT:
        return "Frame buffer incomplete: GL_FRAMEBUFFER_INCOMPLETE_ATTACHMENT";
    case GL_FRAMEBUFFER_INCOMPLETE_MISSING_ATTACHMENT:
        return "Frame buffer incomplete: GL_FRAMEBUFFER_INCOMPLETE_MISSING_ATTACHMENT";
    case GL_FRAMEBUFFER_INCOMPLETE_DIMENSIONS:
        return "Frame buffer incomplete: GL_FRAMEBUFFER_INCOMPLETE_DIMENSIONS";
    case GL_FRAMEBUFFER_UNSUPPORTED:
        return "Frame buffer incomplete: GL_FRAMEBUFFER_UNSUPPORTED";
    default:
        return "Frame buffer incomplete: unknown error";
    }
}

} // namespace

void Framebuffer::bind() const {
    glBindFramebuffer(GL_FRAMEBUFFER, name);
}

void Framebuffer::release() {
    // After forget the name is 0, so no GL call is made and only the textures are let go.
    if (name != 0)
        glDeleteFramebuffers(1, &name);
    name = 0;
    textures.clear();
}

std::size_t Framebuffer::attach(RenderOpenGL& render, const EngineModel::RenderTarget::Contents& contents,
                                std::size_t pointCount, std::optional<int> multisampleMode) {
    checkPictureSize(contents.width, contents.height);
    if (name == 0)
        glGenFramebuffers(1, &name);
    // Has to come before detachAll and the attaching, which act on whatever framebuffer is bound.
    bind();
    detachAll();
    std::size_t attachedCount = 0;
    for (std::size_t point = 0; point < pointCount; ++point) {
        // The index is not checked here, so pointCount must not exceed the number of attachments
        // in the contents.
        const EngineModel::AttachmentInfo& info = contents.attachments[point].info;
        if (info.texture != nullptr) {
            auto& cache = obtainCache(render, *info.texture);
            if (multisampleMode)
                cache.setMultisampleMode(*multisampleMode);
            for (const std::uint32_t glPoint : getGLPoints(point))
                cache.attachTexture(render, glPoint, contents.width, contents.height, info.level);
            // The pointer keeps the cache alive while it is attached. The name is stored beside it
            // so that isCurrent can notice when the cache has moved to another texture.
            textures.push_back({System::SmartPtr<Texture2DAttachmentCache>(info.texture->getCache()),
                                cache.getTextureName()});
            // The cast gives null for a null attachment too, so an empty point is skipped and not
            // counted.
            ++attachedCount;
        } else if (auto* const stub = dynamic_cast<EngineModel::StubAttachment*>(info.attachment)) {
            auto& cache = obtainCache(render, *stub);
            if (multisampleMode)
                cache.setMultisampleMode(*multisampleMode);
            for (const std::uint32_t glPoint : getGLPoints(point))
                cache.attachRenderbuffer(render, glPoint, contents.width, contents.height);
            ++attachedCount;
        }
    }
    return attachedCount;
}

void Framebuffer::detachAll() {
    // Attaching renderbuffer 0 empties a point even if a texture was there. Without this, a point
    // that the new contents leave empty would keep its old attachment.
    for (const std::uint32_t glPoint : allPoints)
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, glPoint, GL_RENDERBUFFER, 0);
    textures.clear();
}

void Framebuffer::checkStatus() {
    // Asks about the framebuffer that is bound, so it belongs right after attach, before anything
    // else is bound.
    const std::uint32_t status = glCheckFramebufferStatus(GL_FRAMEBUFFER);
    if (status != GL_FRAMEBUFFER_COMPLETE)
        throw Exception(Exception::IllegalState, getStatusMessage(status));
}

bool Framebuffer::isCurrent() const {
    // Without textures this is true, so a target made of stubs alone counts as current.
    return std::ranges::all_of(
        textures, [](const auto& texture) { return texture.cache->getTextureName() == texture.textureName; });
}

void Framebuffer::contentChanges() const {
    for (const AttachedTexture& texture : textures)
        texture.cache->contentChanges();
}

bool Framebuffer::rendersToEGLImage() const {
    return std::ranges::any_of(textures,
                               [](const auto& texture) { return texture.cache->isEGLImageBound(); });
}

} // namespace Mirath::GraphicsEngine
