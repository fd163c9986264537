/*
 * Reads pixels of the current framebuffer into a buffer in memory, either as RGBA bytes or as
 * 5-6-5 pixels. The layout is checked before the buffer is locked, so a buffer that doesn't fit is
 * refused before OpenGL is asked for anything. RGBA rows without a gap are read straight into the
 * locked memory. Other layouts go through a temporary RGBA picture, from which each row is copied
 * or packed to its place.
 */
#include "renderer/opengl/frame_read_back.h"

#include "image/rgb565.h"
#include "renderer/exception.h"
#include "renderer/gl_loader/gl_errors.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include <algorithm>
#include <cstring>
#include <span>
#include <vector>

namespace Mirath::GraphicsEngine {

namespace {

using EngineModel::GraphicBuffer;
using Image::ColorConfig;

constexpr std::size_t rgbaSize = 4; // bytes of a pixel as OpenGL ES delivers it

// Size of one row without padding: asking for a height of 1 leaves the rounding of formats to
// ColorConfig.
std::uint64_t getPackedRowSize(const GraphicBuffer& buffer) {
    return ColorConfig::getDataSize(buffer.getWidth(), 1, buffer.getSpace(), buffer.getFormat());
}

// Rows follow each other without a gap.
void readRGBA(GLint x, GLint y, std::uint32_t width, std::uint32_t height, void* pixels) {
    GLint alignment = 0;
    glGetIntegerv(GL_PACK_ALIGNMENT, &alignment);
    // Errors left by earlier calls would otherwise be taken for a failure of this read.
    clearGLErrors();
    // With an alignment of 8, for example, a row of 3 pixels (12 bytes) would take 16, and the
    // packed target would be too short.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(x, y, static_cast<GLsizei>(width), static_cast<GLsizei>(height), GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels);
    // Restored before the error check, so the context keeps its setting even when this throws.
    glPixelStorei(GL_PACK_ALIGNMENT, alignment);
    if (glGetError() != GL_NO_ERROR)
        throw Exception(Exception::DeviceError, "Render::getFrameBuffer() Pixels can not be read");
}

// Alpha is dropped. The size of `rgba` must be a multiple of 4, and `target` needs half as many
// bytes.
void packRGB565(std::span<const std::uint8_t> rgba, std::uint8_t* target) {
    for (std::size_t i = 0; i < rgba.size(); i += rgbaSize, target += sizeof(std::uint16_t)) {
        const std::uint16_t pixel = Image::toRGB565(rgba[i], rgba[i + 1], rgba[i + 2]);
        // Copied bytewise, as the target needn't be aligned for 16-bit values.
        std::memcpy(target, &pixel, sizeof(pixel));
    }
}

} // namespace

void requireReadBackLayout(const GraphicBuffer& buffer) {
    const auto refuse = [](const char* message) { throw Exception(Exception::InvalidArgument, message); };
    const std::uint32_t space = buffer.getSpace();
    if ((space != ColorConfig::RGBA && space != ColorConfig::RGB) || buffer.getCompressedType() != 0)
        refuse("Render::getFrameBuffer() Uncompatible buffer format");
    if (space == ColorConfig::RGBA && buffer.getFormat() != ColorConfig::Byte)
        refuse("Render::getFrameBuffer() RGBA supported only with 8888");
    if (space == ColorConfig::RGB && buffer.getFormat() != ColorConfig::RGB565)
        refuse("Render::getFrameBuffer() RGB space supports only RGB565 format");
    // Longer rows pass, since getFrameBuffer() steps over their padding; in shorter ones a row
    // would run into the next and the last one past the end.
    if (buffer.getRowSize() < getPackedRowSize(buffer))
        refuse("Render::getFrameBuffer() Buffer must not have aligment");
}

void RenderOpenGL::getFrameBuffer(int x, int y, GraphicBuffer& buffer) {
    requireReadBackLayout(buffer);
    const EngineModel::GraphicBufferLock lock(buffer);
    if (lock.get() == nullptr)
        throw Exception(Exception::IllegalState, "Render::getFrameBuffer() Buffer can not be locked");
    const std::uint32_t width = buffer.getWidth();
    const std::uint32_t height = buffer.getHeight();
    const bool isRGBA = buffer.getSpace() == ColorConfig::RGBA;
    if (isRGBA && buffer.getRowSize() == getPackedRowSize(buffer)) {
        readRGBA(x, y, width, height, lock.get());
        return;
    }
    // Not every device reads longer rows or 5-6-5 by itself.
    const std::size_t rowSize = std::size_t(width) * rgbaSize;
    // Always four bytes for a pixel, whatever the target: 3 pixels of 5-6-5 take 12 bytes here and
    // 6 in the buffer.
    std::vector<std::uint8_t> rgba(rowSize * height);
    readRGBA(x, y, width, height, rgba.data());
    for (std::size_t row = 0; row < height; ++row) {
        const std::span source(rgba.data() + row * rowSize, rowSize);
        // Steps by the buffer's own row size, so padding at the end of a row keeps its bytes.
        std::uint8_t* const target = lock.get() + row * buffer.getRowSize();
        isRGBA ? void(std::ranges::copy(source, target)) : packRGB565(source, target);
    }
}

} // namespace Mirath::GraphicsEngine
