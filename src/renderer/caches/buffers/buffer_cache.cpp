#include "renderer/caches/buffers/buffer_cache.h"

#include "renderer/caches/buffers/gl_buffer_codes.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

void IBufferCache::forgetObjects() {
    buffer = 0;
    allocatedSize = 0;
}

void IBufferCache::release(RenderOpenGL& render) {
    if (buffer != 0)
        render.deleteBuffers(1, &buffer);
    forgetObjects();
}

void IBufferCache::upload(GLenum target, const EngineModel::SolidBufferStrategy& source,
                          std::size_t elementSize) {
    const std::uint32_t usage = source.getUsageType();
    const std::size_t size = source.getBufferSize();
    const std::size_t changedSize = source.getInvalidSize(elementSize);
    const auto send = [&](std::size_t bytes) {
        glBufferSubData(target, 0, static_cast<GLsizeiptr>(bytes), source.getBuffer());
    };
    // What another renderer is still sending, or drawing with, stays in the old store.
    if (size <= allocatedSize && usage == allocatedUsage && !isMetByOthers()) {
        send(changedSize);
        return;
    }

    // A new store holds nothing yet: it needs everything, however little has changed.
    const bool changedPartly = changedSize < size;
    glBufferData(target, static_cast<GLsizeiptr>(size), changedPartly ? nullptr : source.getBuffer(),
                 getGLBufferUsage(usage));
    if (changedPartly)
        send(size);
    allocatedSize = size;
    allocatedUsage = usage;
}

} // namespace Mirath::GraphicsEngine
