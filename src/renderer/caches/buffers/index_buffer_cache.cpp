/*
 * Keeps a GL element array buffer in step with the scene model's index data and draws from it.
 * Both draws validate first, so the type and count they pass to GL describe what was last
 * uploaded.
 */
#include "renderer/caches/buffers/index_buffer_cache.h"

#include "core/runtime/exception.h"
#include "renderer/caches/buffers/gl_buffer_codes.h"
#include "renderer/opengl/render_opengl.h"

#include <algorithm>

namespace Mirath::GraphicsEngine {

void IndexBufferCache::validate(RenderOpenGL& render) {
    validateWith(render, [&](const EngineModel::IndexBuffer& source) {
        const std::size_t indexSize = getBufferDataSize(source.getDataType());
        glDataType = getGLBufferDataType(source.getDataType());
        // Whole indices only: 12 bytes of 2-byte indices give 6, and so would 13.
        indexCount = static_cast<std::uint32_t>(source.getBufferSize() / indexSize);
        primitiveMode = getGLPrimitiveType(source.getPrimitiveType());
        if (source.getBuffer() == nullptr)
            throw Runtime::NullPointerException("IndexBufferCache::validate: data buffer is NULL");

        if (buffer == 0)
            glGenBuffers(1, &buffer);
        render.bindElementArrayBuffer(buffer);
        upload(GL_ELEMENT_ARRAY_BUFFER, source, indexSize);
    });
}

void IndexBufferCache::draw(RenderOpenGL& render, std::size_t count, GLenum mode) {
    validate(render);
    render.bindElementArrayBuffer(buffer);
    // The buffer may have shrunk since the count was taken.
    glDrawElements(mode, static_cast<GLsizei>(std::min<std::size_t>(count, indexCount)), glDataType, nullptr);
}

void IndexBufferCache::draw(RenderOpenGL& render, std::size_t count) {
    // Needed although the other overload validates too: primitiveMode is read for the argument
    // before that call, and before the first validation it is still GL_POINTS.
    validate(render);
    draw(render, count, primitiveMode);
}

} // namespace Mirath::GraphicsEngine
