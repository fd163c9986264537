/*
 * Keeps one GL buffer equal to the bytes of a composite vertex buffer. Both ways of binding it
 * validate first, so that GL reads from or writes to a store that is already there.
 */
#include "renderer/caches/buffers/composite_vertex_buffer_cache.h"

#include "core/runtime/exception.h"
#include "renderer/caches/buffers/gl_buffer_codes.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

void CompositeVertexBufferCache::validate(RenderOpenGL& render) {
    validateWith(render, [&](const EngineModel::CompositeVertexBuffer& source) {
        if (source.getBuffer() == nullptr)
            throw Runtime::NullPointerException("CompositeVertexBufferCache::validate: data buffer is NULL");
        // The name is made once and kept, while glBufferData replaces the whole store on each
        // rebuild.
        if (buffer == 0)
            glGenBuffers(1, &buffer);
        render.bindArrayBuffer(buffer);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(source.getBufferSize()), source.getBuffer(),
                     getGLBufferUsage(source.getUsageType()));
    });
}

void CompositeVertexBufferCache::bind(RenderOpenGL& render) {
    validate(render);
    render.bindArrayBuffer(buffer);
}

void CompositeVertexBufferCache::bindTransformFeedback(RenderOpenGL& render) {
    validate(render);
    // The context's own: other transform feedback objects can't be shared.
    glBindTransformFeedback(GL_TRANSFORM_FEEDBACK, 0);
    // This binding belongs to the transform feedback object bound just above, so the order
    // matters.
    glBindBufferBase(GL_TRANSFORM_FEEDBACK_BUFFER, 0, buffer);
}

} // namespace Mirath::GraphicsEngine
