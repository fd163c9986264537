/*
 * Points vertex attributes at their data, either in a GL buffer that the cache fills itself or at
 * an offset and stride within a composite buffer. Binding an attribute validates first, so the
 * layout handed to GL is the one last read from the model object.
 */
#include "renderer/caches/buffers/vertex_buffer_cache.h"

#include "core/runtime/exception.h"
#include "renderer/caches/buffers/gl_buffer_codes.h"
#include "renderer/exception.h"
#include "renderer/opengl/render_opengl.h"

namespace Mirath::GraphicsEngine {

namespace {

// OpenGL ES refuses any other count, and the draw would then read where the attribute pointed before.
std::int32_t checkComponents(std::size_t count) {
    if (count < 1 || count > 4)
        throw Exception(Exception::InvalidArgument, "A vertex buffer has " + std::to_string(count) +
                                                        " components for each vertex instead of 1 to 4");
    return static_cast<std::int32_t>(count);
}

} // namespace

// The virtual class name makes the message tell which kind of buffer was refused.
void VertexBufferCache::refuse(const char* operation) const {
    throw Exception(Exception::InvalidArgument,
                    std::string(getClassName()) + "::" + operation + " is anasseptable under GLES2");
}

void SolidVertexBufferCache::validate(RenderOpenGL& render) {
    validateWith(render, [&](const EngineModel::VertexBuffer& source) {
        // Checked before a GL buffer is created, so a bad count throws without leaving a new one
        // behind.
        components = checkComponents(source.getComponentsPerElement());
        glDataType = getGLBufferDataType(source.getDataType());
        if (source.getBuffer() == nullptr)
            throw Runtime::NullPointerException("SolidVertexBufferCache::validate: data buffer is NULL");

        if (buffer == 0)
            glGenBuffers(1, &buffer);
        render.bindArrayBuffer(buffer);
        // The last argument is the size of one whole vertex: 3 components of 4 bytes make 12.
        upload(GL_ARRAY_BUFFER, source,
               getBufferDataSize(source.getDataType()) * source.getComponentsPerElement());
    });
}

void SolidVertexBufferCache::bindAsAttribute(RenderOpenGL& render, std::int32_t location) {
    validate(render);
    // Bound here as well, because validation binds only when it uploads, and the attribute takes
    // its data from the array buffer bound at the time of the pointer call.
    render.bindArrayBuffer(buffer);
    // A stride of 0 means tightly packed vertices, which start at the beginning of the buffer.
    render.vertexAttribPointer(location, components, glDataType, false, 0, nullptr);
}

void PartVertexBufferCache::validate(RenderOpenGL& render) {
    validateWith(render, [&] {
        if (!model->getCompositeBuffer())
            throw Exception(Exception::DeviceError,
                            "PartVertexBufferCache::validate: no composite buffer in part buffer");
        // With an offset of 12 and a stride of 24, vertex 2 is read from byte 12 + 2 * 24 = 60.
        offset = model->getOffset();
        stride = static_cast<std::int32_t>(model->getStride());
        components = checkComponents(model->getComponentsPerElement());
        glDataType = getGLBufferDataType(model->getDataType());
    });
}

void PartVertexBufferCache::bindAsAttribute(RenderOpenGL& render, std::int32_t location) {
    validate(render);
    // OpenGL ES takes the offset as an address.
    render.vertexAttribPointer(location, components, glDataType, false, stride,
                               reinterpret_cast<const void*>(offset.load()));
}

} // namespace Mirath::GraphicsEngine
