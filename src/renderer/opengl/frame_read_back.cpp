// Copies what was drawn last into a buffer that the processor can read.

#include "image/rgb565.h"
#include "renderer/exception.h"
#include "renderer/gl_loader/gl_errors.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include <vector>

namespace Mirath::GraphicsEngine {

namespace {

using EngineModel::GraphicBuffer;
using Image::ColorConfig;

constexpr std::size_t rgbaSize = 4; // bytes of a pixel as OpenGL ES delivers it

void checkLayout(const GraphicBuffer& buffer) {
    const auto refuse = [](const char* message) { throw Exception(Exception::InvalidArgument, message); };
    const std::uint32_t space = buffer.getSpace();
    if ((space != ColorConfig::RGBA && space != ColorConfig::RGB) || buffer.getCompressedType() != 0)
        refuse("Render::getFrameBuffer() Uncompatible buffer format");
    if (space == ColorConfig::RGBA && buffer.getFormat() != ColorConfig::Byte)
        refuse("Render::getFrameBuffer() RGBA supported only with 8888");
    if (space == ColorConfig::RGB && buffer.getFormat() != ColorConfig::RGB565)
        refuse("Render::getFrameBuffer() RGB space supports only RGB565 format");

    const std::uint64_t packedRow = ColorConfig::getDataSize(buffer.getWidth(), 1, space, buffer.getFormat());
    if (buffer.getStride() != 0 && buffer.getStride() != packedRow)
        refuse("Render::getFrameBuffer() Buffer must not have aligment");
}

// Rows follow each other without a gap.
void readRGBA(GLint x, GLint y, std::uint32_t width, std::uint32_t height, void* pixels) {
    GLint alignment = 0;
    glGetIntegerv(GL_PACK_ALIGNMENT, &alignment);
    clearGLErrors();
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(x, y, static_cast<GLsizei>(width), static_cast<GLsizei>(height), GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels);
    glPixelStorei(GL_PACK_ALIGNMENT, alignment);
    if (glGetError() != GL_NO_ERROR)
        throw Exception(Exception::DeviceError, "Render::getFrameBuffer() Pixels can not be read");
}

} // namespace

void RenderOpenGL::getFrameBuffer(int x, int y, GraphicBuffer& buffer) {
    checkLayout(buffer);
    const EngineModel::GraphicBufferLock lock(buffer);
    if (lock.get() == nullptr)
        throw Exception(Exception::IllegalState, "Render::getFrameBuffer() Buffer can not be locked");
    const std::uint32_t width = buffer.getWidth();
    const std::uint32_t height = buffer.getHeight();
    if (buffer.getSpace() == ColorConfig::RGBA) {
        readRGBA(x, y, width, height, lock.get());
        return;
    }
    // Not every device reads 5-6-5 by itself.
    std::vector<std::uint8_t> rgba(std::size_t(width) * height * rgbaSize);
    readRGBA(x, y, width, height, rgba.data());
    auto* const target = reinterpret_cast<std::uint16_t*>(lock.get());
    for (std::size_t i = 0; i < rgba.size() / rgbaSize; ++i) {
        const std::uint8_t* const pixel = &rgba[i * rgbaSize];
        target[i] = Image::toRGB565(pixel[0], pixel[1], pixel[2]);
    }
}

} // namespace Mirath::GraphicsEngine
