/*
 * Moves client pixels into the bound texture. uploadLevels() turns the property's codes into a
 * TexelFormat, uploads the levels that the property holds and reports what the texture got.
 * Uncompressed pixels pass through a TexelReader, which checks that the memory covers the
 * rectangle, sets the unpack state and copies rows only when OpenGL ES can't read them in place.
 * The reader has to live until the upload call returns, since it may own the texels. Compressed
 * levels go to the driver as they are.
 */
#include "renderer/caches/textures/texture_upload.h"

#include "core/logging/log_always.h"
#include "renderer/caches/textures/gl_texture_codes.h"
#include "renderer/caches/textures/texture_parameters.h"
#include "renderer/context/gles_library.h"
#include "renderer/opengl/render_opengl.h"
#include "renderer/picture_size.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace Mirath::GraphicsEngine {

namespace {

using EngineModel::CompressedType;
using EngineModel::Texture2DProperty;
using Pixels = Texture2DProperty::Pixels;
using Region = Texture2DProperty::Region;

// 0 for formats that have no signed bytes.
std::uint32_t getSignedInternalFormat(std::uint32_t format) {
    switch (format) {
    case GL_RED:
        return GL_R8_SNORM;
    case GL_RG:
        return GL_RG8_SNORM;
    case GL_RGB:
        return GL_RGB8_SNORM;
    case GL_RGBA:
        return GL_RGBA8_SNORM;
    default:
        return 0;
    }
}

std::size_t getComponentCount(std::uint32_t format) {
    switch (format) {
    case GL_RGBA:
    case GL_BGRA_EXT:
        return 4;
    case GL_RGB:
        return 3;
    case GL_RG:
    case GL_LUMINANCE_ALPHA:
        return 2;
    default:
        return 1;
    }
}

std::size_t getTexelSize(const TexelFormat& format) {
    // Packed types hold a whole texel, so GL_UNSIGNED_SHORT_5_6_5 takes 2 bytes whatever the
    // format. Others multiply: GL_RGBA with GL_FLOAT takes 4 * 4 = 16. Types not listed count as
    // one byte for each component.
    switch (format.type) {
    case GL_UNSIGNED_SHORT_5_6_5:
    case GL_UNSIGNED_SHORT_4_4_4_4:
        return 2;
    case GL_UNSIGNED_INT_24_8_OES:
        return 4;
    case GL_UNSIGNED_SHORT:
    case GL_SHORT:
        return 2 * getComponentCount(format.format);
    case GL_UNSIGNED_INT:
    case GL_INT:
    case GL_FLOAT:
        return 4 * getComponentCount(format.format);
    default:
        return getComponentCount(format.format);
    }
}

std::uint8_t toUnsigned(std::uint8_t signedByte) {
    // Negative values become 0, and 0 to 127 is stretched to 0 to 255 with rounding: 64 gives
    // (16320 + 63) / 127 = 129, and 127 gives 255.
    const int value = std::max<int>(static_cast<std::int8_t>(signedByte), 0);
    return static_cast<std::uint8_t>((value * 255 + 63) / 127);
}

// A rectangle of client memory in the form in which OpenGL ES reads it during this object's life. The texels
// are copied only when it can't read them where they are.
class TexelReader : private System::NonCopyable {
public:
    TexelReader(const Region& region, const TexelFormat& format, const Pixels& pixels)
        : texelSize(getTexelSize(format)), rowSize(pixels.rowSize) {
        // Null data counts as readable, because it asks for storage without contents, and so does
        // an empty region, which needs no texels.
        readable = pixels.data == nullptr || region.isEmpty() || holds(region, pixels.size);
        if (!readable || pixels.data == nullptr)
            return;
        // Rows can end at any byte. With the default alignment of 4, a row of three RGB texels, 9
        // bytes, would be read as 12.
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        const std::size_t offset = static_cast<std::size_t>(region.top) * rowSize +
                                   static_cast<std::size_t>(region.left) * texelSize;
        read(static_cast<const std::uint8_t*>(pixels.data) + offset, region, format.convertsSignedBytes);
    }

    ~TexelReader() {
        // The row length is state of the context, not of the texture: left set, it would skew
        // later uploads.
        if (isRowLengthSet)
            glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    }

    // False when the memory ends before the rectangle does.
    [[nodiscard]] bool isReadable() const { return readable; }
    [[nodiscard]] const void* get() const { return texels; }

private:
    // The last row needs to reach only the rectangle's right edge, not the full row size. With
    // rows of 16 bytes, an edge at byte 12 and 44 bytes in all, (44 - 12) / 16 + 1 = 3 rows fit,
    // although 3 * 16 is 48. Testing `rowEnd <= size` first keeps the unsigned subtraction from
    // wrapping around.
    [[nodiscard]] bool holds(const Region& region, std::size_t size) const {
        const std::size_t rowEnd = (static_cast<std::size_t>(region.left) + region.width) * texelSize;
        const std::size_t rowCount = static_cast<std::size_t>(region.top) + region.height;
        return rowEnd <= rowSize && rowEnd <= size && (size - rowEnd) / rowSize + 1 >= rowCount;
    }

    void read(const std::uint8_t* first, const Region& region, bool convertsSignedBytes) {
        texels = first;
        // Conversion works on a copy, since the client's own bytes must stay as they are.
        if (convertsSignedBytes) {
            copyRows(first, region);
            std::transform(copy.begin(), copy.end(), copy.begin(), toUnsigned);
            return;
        }
        // A single row, or rows that follow each other without a gap, can be read in place.
        if (region.height <= 1 || static_cast<std::size_t>(region.width) * texelSize == rowSize)
            return;
        // GL_UNPACK_ROW_LENGTH needs OpenGL ES 3 and counts whole texels. With texels of 4 bytes,
        // rows of 64 bytes give a length of 16, while rows of 10 bytes have to be copied.
        if (getLoadedVersion() != GLESVersion3 || rowSize % texelSize != 0) {
            copyRows(first, region);
            return;
        }
        glPixelStorei(GL_UNPACK_ROW_LENGTH, static_cast<GLint>(rowSize / texelSize));
        isRowLengthSet = true;
    }

    void copyRows(const std::uint8_t* first, const Region& region) {
        const std::size_t packedSize = static_cast<std::size_t>(region.width) * texelSize;
        copy.resize(packedSize * static_cast<std::size_t>(region.height));
        for (std::size_t row = 0; row < static_cast<std::size_t>(region.height); ++row)
            std::memcpy(copy.data() + row * packedSize, first + row * rowSize, packedSize);
        texels = copy.data();
    }

    const std::size_t texelSize;
    const std::size_t rowSize;
    const void* texels = nullptr;
    std::vector<std::uint8_t> copy;
    bool readable = false;
    bool isRowLengthSet = false;
};

bool reportUnreadable(const TexelReader& texels) {
    if (!texels.isReadable())
        Logging::logAlways(Logging::Priority::Error, "Core",
                           "A texture has fewer pixels than its size needs");
    return texels.isReadable();
}

bool uploadCompressedLevel(const Texture2DProperty& property, std::size_t level, const Pixels& pixels) {
    const std::uint32_t type = property.getCompressedType();
    const auto glLevel = static_cast<GLint>(level);
    if (type == CompressedType::Placeholder) {
        // One black texel takes the place of the level, whatever size the property gives. The four
        // zero bytes cover the three that are read.
        constexpr std::uint32_t black = 0;
        glTexImage2D(GL_TEXTURE_2D, glLevel, GL_RGB, 1, 1, 0, GL_RGB, GL_UNSIGNED_BYTE, &black);
        return true;
    }
    checkPictureSize(property.getWidth(level), property.getHeight(level));
    glCompressedTexImage2D(GL_TEXTURE_2D, glLevel, type, static_cast<GLsizei>(property.getWidth(level)),
                           static_cast<GLsizei>(property.getHeight(level)), 0,
                           static_cast<GLsizei>(pixels.size), pixels.data);
    return true;
}

} // namespace

TexelFormat getTexelFormat(std::uint32_t internalFormat, std::uint32_t dataFormat, std::uint32_t dataType) {
    TexelFormat format{getGLInternalFormat(internalFormat), getGLDataFormat(dataFormat),
                       getGLDataType(dataType)};
    // Only signed bytes need more. OpenGL ES 3 stores them in a signed format where there is one
    // for the components; otherwise they are marked for conversion, which TexelReader does at each
    // upload.
    if (format.type != GL_BYTE)
        return format;
    const std::uint32_t signedFormat =
        getLoadedVersion() == GLESVersion3 ? getSignedInternalFormat(format.format) : 0;
    if (signedFormat != 0) {
        format.internalFormat = signedFormat;
    } else {
        format.type = GL_UNSIGNED_BYTE;
        format.convertsSignedBytes = true;
    }
    return format;
}

bool canGenerateMipmaps(const RenderOpenGL& render, const TexelFormat& format) {
    // glGenerateMipmap needs a format that can be rendered to, which the signed ones are only with
    // this extension.
    return format.type != GL_BYTE || render.hasExtension("GL_EXT_render_snorm");
}

bool isPowerOfTwo(std::uint64_t width, std::uint64_t height) {
    // 0 has no bit set, so an empty picture yields false.
    return std::has_single_bit(width) && std::has_single_bit(height);
}

bool uploadImage(std::uint32_t target, std::size_t level, std::size_t width, std::size_t height,
                 const TexelFormat& format, const Pixels& pixels) {
    checkPictureSize(width, height);
    const Region whole{0, 0, 0, 0, static_cast<std::int32_t>(width), static_cast<std::int32_t>(height)};
    const TexelReader texels(whole, format, pixels);
    if (!reportUnreadable(texels))
        return false;
    glTexImage2D(target, static_cast<GLint>(level), static_cast<GLint>(format.internalFormat), whole.width,
                 whole.height, 0, format.format, format.type, texels.get());
    return true;
}

// The level must already have storage, as uploadImage() gives it. `left` and `top` place the
// region in client memory, `x` and `y` in the texture.
bool uploadRegion(const Region& region, const TexelFormat& format, const Pixels& pixels) {
    const TexelReader texels(region, format, pixels);
    if (!reportUnreadable(texels))
        return false;
    glTexSubImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(region.x), static_cast<GLint>(region.y),
                    region.width, region.height, format.format, format.type, texels.get());
    return true;
}

void uploadLevels(RenderOpenGL& render, Texture2DProperty& property, TextureLevels& levels) {
    const std::size_t levelCount = property.getNumMipmaps();
    // Held until the function ends, while the loop locks level 0 once more, so the property has to
    // bear nested locks. Without level 0 nothing is uploaded and `levels` keeps its values.
    const PixelsLock base(property, std::size_t(0));
    if (!base || levelCount == 0)
        return;
    const TexelFormat format =
        getTexelFormat(property.getInternalFormat(), property.getDataFormat(), property.getDataType());
    const std::size_t width = property.getWidth(0);
    const std::size_t height = property.getHeight(0);
    const bool isCompressed = property.getCompressedType() != CompressedType::None;
    const bool isGenerating =
        !isCompressed && property.isGenerateMipmapsEnabled() && canGenerateMipmaps(render, format);

    std::size_t gapless = 0; // levels without one missing between them
    for (std::size_t level = 0; level < levelCount; ++level) {
        const PixelsLock lock(property, level);
        if (!lock)
            continue;
        const bool isUploaded = isCompressed ? uploadCompressedLevel(property, level, lock.get())
                                             : uploadImage(GL_TEXTURE_2D, level, property.getWidth(level),
                                                           property.getHeight(level), format, lock.get());
        // With levels 0, 1 and 3 this ends at 2: level 3 is uploaded, but the last level is set to
        // 1 below.
        if (isUploaded && level == gapless)
            ++gapless;
        // The levels that the client has replace generated ones.
        if (level == 0 && isGenerating)
            generateMipmaps(render, GL_TEXTURE_2D);
    }
    // Generating has already raised the limit. The maximum keeps the subtraction from wrapping
    // around when not even level 0 was uploaded.
    if (!isGenerating)
        setLastLevel(render, GL_TEXTURE_2D, static_cast<std::int32_t>(std::max<std::size_t>(gapless, 1) - 1));
    levels.isPowerOfTwo = isPowerOfTwo(width, height);
    // The bit width of the longer side is the length of a full chain: 256 x 64 needs 9 levels,
    // from 256 down to 1.
    levels.isComplete = isGenerating || gapless >= std::bit_width(std::max(width, height));
}

} // namespace Mirath::GraphicsEngine
