/*
 * Translates the model's codes for data types, usage and primitives to GL constants. Known codes
 * that GLES2 can't take throw an exception, while unknown ones fall back to a default.
 */
#include "renderer/caches/buffers/gl_buffer_codes.h"

#include "renderer/exception.h"
#include "scene_model/codes.h"

namespace Mirath::GraphicsEngine {

using EngineModel::BufferDataType;
using EngineModel::PrimitiveType;

GLenum getGLBufferDataType(std::uint32_t dataType) {
    switch (dataType) {
    case BufferDataType::Byte:
        return GL_BYTE;
    case BufferDataType::UnsignedByte:
        return GL_UNSIGNED_BYTE;
    case BufferDataType::Short:
        return GL_SHORT;
    case BufferDataType::UnsignedShort:
        return GL_UNSIGNED_SHORT;
    case BufferDataType::Int:
        return GL_INT;
    case BufferDataType::UnsignedInt:
        return GL_UNSIGNED_INT;
    case BufferDataType::Double:
        throw Exception(Exception::InvalidArgument,
                        "GL_DOUBLE is not allowed as buffer data format undel GLES2");
    default:
        return GL_FLOAT;
    }
}

std::size_t getBufferDataSize(std::uint32_t dataType) {
    const std::size_t size = BufferDataType::getSize(dataType);
    // An unknown type counts as a float, 4 bytes, to agree with the GL_FLOAT that
    // getGLBufferDataType returns for it.
    return size != 0 ? size : sizeof(GLfloat);
}

GLenum getGLBufferUsage(std::uint32_t usage) {
    using EngineModel::BufferUsage;
    // The tests rely on the numeric order of the codes: everything up to StreamCopy is a stream,
    // even 0. Whatever lies outside both ranges, unknown codes included, becomes static.
    if (usage <= BufferUsage::StreamCopy)
        return GL_STREAM_DRAW;
    if (usage >= BufferUsage::DynamicDraw && usage <= BufferUsage::DynamicCopy)
        return GL_DYNAMIC_DRAW;
    return GL_STATIC_DRAW;
}

GLenum getGLPrimitiveType(std::uint32_t primitiveType) {
    // Only builds the exception; the `throw` stands in each case, which therefore needs no return
    // or break.
    const auto refuse = [](const char* name) {
        return Exception(Exception::InvalidArgument,
                         std::string(name) + " - is unacceptable as geometry type under GLES2");
    };
    switch (primitiveType) {
    case PrimitiveType::LineStrip:
        return GL_LINE_STRIP;
    case PrimitiveType::LineLoop:
        return GL_LINE_LOOP;
    case PrimitiveType::Lines:
        return GL_LINES;
    case PrimitiveType::TriangleStrip:
        return GL_TRIANGLE_STRIP;
    case PrimitiveType::TriangleFan:
        return GL_TRIANGLE_FAN;
    case PrimitiveType::Triangles:
        return GL_TRIANGLES;
    case PrimitiveType::QuadStrip:
        throw refuse("GL_QUAD_STRIP");
    case PrimitiveType::Quads:
        throw refuse("GL_QUADS");
    case PrimitiveType::Polygon:
        throw refuse("GL_POLYGON");
    // Unknown codes are drawn as points instead of being refused.
    default:
        return GL_POINTS;
    }
}

} // namespace Mirath::GraphicsEngine
