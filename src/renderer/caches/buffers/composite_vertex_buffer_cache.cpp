#include "renderer/caches/buffers/composite_vertex_buffer_cache.h"

#include "core/runtime/exception.h"
#include "renderer/caches/buffers/gl_buffer_codes.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

void CompositeVertexBufferCache::validate(RenderOpenGL& render) {
    validateWith([&](const EngineModel::CompositeVertexBuffer& source) {
        if (source.getBuffer() == nullptr)
            throw Runtime::NullPointerException("CompositeVertexBufferCache::validate: data buffer is NULL");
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
    if (transformFeedback == 0)
        glGenTransformFeedbacks(1, &transformFeedback);
    glBindTransformFeedback(GL_TRANSFORM_FEEDBACK, transformFeedback);
    glBindBufferBase(GL_TRANSFORM_FEEDBACK_BUFFER, 0, buffer);
}

void CompositeVertexBufferCache::forgetObjects() {
    IBufferCache::forgetObjects();
    transformFeedback = 0;
}

void CompositeVertexBufferCache::release(RenderOpenGL& render) {
    if (transformFeedback != 0)
        glDeleteTransformFeedbacks(1, &transformFeedback);
    MirroringBufferCache::release(render);
}

} // namespace Mirath::GraphicsEngine
