// The part of CompressedTextureFactory that knows what the device can show, and decodes what it can't.

#include "import/texture/compressed_texture_factory.h"

#include "core/logging/logging.h"
#include "core/system/image_exception.h"
#include "import/texture/astc_decoder.h"
#include "import/texture/compressed_format.h"
#include "import/texture/etc_decoder.h"
#include "renderer/context/graphics_engine_manager.h"
#include "renderer/exception.h"
#include "renderer/gl_loader/gl.h"
#include "scene_model/codes.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include <algorithm>

namespace Mirath {

using EngineModel::GraphicBuffer;
using EngineModel::GraphicBufferRawMemory;
using Image::ColorConfig;

namespace {

const GraphicsEngine::GLInfo& getGLInfo() {
    return GraphicsEngine::GraphicsEngineManager::getInstance().getGLInfo();
}

Logging::Module& getLog() {
    return Logging::Logging::getInstance().getRootModule();
}

// The OpenGL codes of ASTC lie above those of the ETC and EAC formats, so one comparison tells the
// two decoders apart. It is meant for formats already found to be decodable.
bool isAstc(const CompressedFormat& format) {
    return format.code >= GL_COMPRESSED_RGBA_ASTC_4x4_KHR;
}

// What the log calls decoded pixels.
std::string getLabel(const CompressedFormat& format, uint32_t space) {
    // Signed formats are named by their own channels, even if the pixels were widened to RGB for
    // want of two-channel textures.
    if (format.format == ColorConfig::SignedByte)
        return format.space == ColorConfig::R ? "R Signed" : "RG Signed";
    switch (space) {
    case ColorConfig::R:
        return "R";
    case ColorConfig::RG:
        return "RG";
    case ColorConfig::RGB:
        return "RGB";
    default:
        return "RGBA";
    }
}

} // namespace

uint64_t CompressedTextureFactory::getDataSize(uint32_t code, uint32_t width, uint32_t height) {
    // The size depends on the format's blocks, so a code that the table lacks can't be answered
    // with a guess and is refused.
    if (const auto format = findCompressedFormat(code))
        return format->getDataSize(width, height);
    throw Image::Exception("CompressedTextureFactory:: Unknown texture format size");
}

bool CompressedTextureFactory::isFormatSupported(uint32_t code) {
    // Only the exact code counts. A device that lists ETC2 but not ETC1 is taken not to support
    // ETC1, and such textures are decoded.
    const auto& codes = getGLInfo().getCompressedTextureFormats();
    return std::find(codes.begin(), codes.end(), static_cast<int32_t>(code)) != codes.end();
}

bool CompressedTextureFactory::isTextureRgSupported() {
    // Looks only for the extension's name in the device's list; the OpenGL ES version plays no
    // part.
    return getGLInfo().getExtensions().find("GL_EXT_texture_rg") != std::string::npos;
}

bool CompressedTextureFactory::canSoftwareDecompress(uint32_t code) {
    // Unknown codes yield false here, whereas getDataSize throws for them.
    const auto format = findCompressedFormat(code);
    return format && format->isDecodable;
}

uint32_t CompressedTextureFactory::getPixelSpace(uint32_t code, bool ignoresRgExtension) {
    const auto format = findCompressedFormat(code);
    if (!format)
        return ColorConfig::RGBA;
    // Loaded levels pass true, because compressed data keeps its one or two channels; decoding
    // passes false. The device is asked last, and only for formats of one or two channels. Without
    // the extension, a decoded R11 picture becomes RGB with green and blue at 0.
    const bool needsRg = format->space == ColorConfig::R || format->space == ColorConfig::RG;
    return needsRg && !ignoresRgExtension && !isTextureRgSupported() ? ColorConfig::RGB : format->space;
}

uint32_t CompressedTextureFactory::getPixelFormat(uint32_t code) {
    const auto format = findCompressedFormat(code);
    // An unknown code gets ordinary bytes, which fits the RGBA that getPixelSpace returns for it.
    return format ? format->format : ColorConfig::Byte;
}

std::unique_ptr<GraphicBuffer>
CompressedTextureFactory::createUnsupportedBuffer(uint32_t code, uint32_t width, uint32_t height) {
    getLog().fatal("CompressedTextureFactory: Device does not support %x texture compression format", code);
    // The buffer keeps the width and height of the picture but holds just 3 bytes, so its size
    // must not be derived from its sides. The type Placeholder, stored instead of the format's
    // code, tells it apart from real data.
    constexpr uint64_t onePixel = 3;
    return std::make_unique<GraphicBufferRawMemory>(onePixel, width, height, ColorConfig::Grayscale,
                                                    ColorConfig::Byte,
                                                    EngineModel::CompressedType::Placeholder);
}

CompressedTextureFactory::Buffer CompressedTextureFactory::softwareDecompress(const Buffer& level) {
    // Code and sides come from the level itself, so it must have been made with the code of its
    // compressed data, as readLevelData does.
    const uint32_t code = level->getCompressedType();
    const uint32_t width = level->getWidth();
    const uint32_t height = level->getHeight();
    const auto format = findCompressedFormat(code);
    if (!format || !format->isDecodable)
        throw GraphicsEngine::Exception(GraphicsEngine::Exception::InvalidArgument,
                                        "softwareDecompress, can't decompress, internalFormat - " +
                                            std::to_string(code));
    // The ETC decoder isn't told where its input ends. This check is what keeps it from reading
    // past the level; spare bytes at the end do no harm.
    if (level->getSize() < format->getDataSize(width, height))
        throw Image::Exception("CompressedTextureFactory:: Corrupted texture file");

    // Chosen once for the buffer, the size of its pixels and the log, which have to agree: a wider
    // pixel than the buffer was made for would be written past its end.
    const uint32_t space = getPixelSpace(code, false);
    const Buffer decoded(new GraphicBufferRawMemory(width, height, space, format->format));
    // Both locks last until the function returns, as the decoders work on the bare pointers.
    const EngineModel::GraphicBufferLock blocks(*level);
    const EngineModel::GraphicBufferLock pixels(*decoded);
    if (isAstc(*format)) {
        // ASTC needs the footprint, since its blocks differ in width and height between formats;
        // the ETC decoder has a fixed block and gets the code instead.
        AstcDecoder::decode(blocks.get(), level->getSize(), pixels.get(), width, height, format->block.width,
                            format->block.height);
        getLog().information("CompressedTextureFactory: Sofware decompress from ASTC to RGBA buffer");
    } else {
        EtcDecoder::decode(code, blocks.get(), pixels.get(), width, height,
                           ColorConfig::getBytesPerPixel(space, format->format));
        getLog().information("CompressedTextureFactory: Software decompress from ETC to %s buffer",
                             getLabel(*format, space).c_str());
    }
    return decoded;
}

} // namespace Mirath
