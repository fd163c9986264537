/*
 * Makes textures from compressed files, ready buffers and Android bitmaps. A stream goes through
 * loadLevels, which picks a reader by the signature and gathers the buffers of the mipmap levels.
 * A bitmap first becomes a buffer, either one that refers to it or a replacement when its format
 * is unsupported, and then follows the path of ready buffers. Bitmaps in ordinary formats give
 * null at both steps.
 */
#include "import/texture/compressed_texture_factory.h"

#include "core/runtime/java_machine.h"
#include "core/system/image_exception.h"
#include "scene_model/codes.h"
#include "scene_model/graphic_buffers/graphic_buffer_on_bitmap.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

#include <android/bitmap.h>

#include <algorithm>
#include <string_view>

namespace Mirath {

using EngineModel::GraphicBuffer;
using EngineModel::GraphicBufferTexture2DProperty;
using EngineModel::TextureFilter;

namespace {

AndroidBitmapInfo getBitmapInfo(jobject bitmap) {
    if (bitmap == nullptr)
        throw Image::Exception("CompressedTextureFactory::createCompressedBuffer(), Can not create bitmap");
    JNIEnv* const env = Runtime::JavaMachine::getEnv();
    if (env == nullptr)
        throw Image::Exception("CompressedTextureFactory::createCompressedBuffer(), JNIEnv is NULL");
    AndroidBitmapInfo info;
    if (AndroidBitmap_getInfo(env, bitmap, &info) != ANDROID_BITMAP_RESULT_SUCCESS)
        throw Image::Exception("CompressedTextureFactory::createCompressedBuffer() "
                               "Can not get information of android bitmap");
    return info;
}

// Any other number is taken by the caller as the code of a compressed format.
bool isOrdinary(int32_t bitmapFormat) {
    switch (bitmapFormat) {
    case ANDROID_BITMAP_FORMAT_NONE:
    case ANDROID_BITMAP_FORMAT_RGBA_8888:
    case ANDROID_BITMAP_FORMAT_RGB_565:
    case ANDROID_BITMAP_FORMAT_RGBA_4444:
    case ANDROID_BITMAP_FORMAT_A_8:
        return true;
    default:
        return false;
    }
}

} // namespace

CompressedTextureFactory::Texture
CompressedTextureFactory::createTexture(const System::SmartPtr<System::Stream>& stream) {
    const Levels levels = loadLevels(*stream);
    const Texture texture(new GraphicBufferTexture2DProperty);
    for (std::size_t level = 0; level < levels.size(); ++level)
        texture->setGraphicBuffer(levels[level], level);
    // loadLevels never returns an empty list, so this means several levels; the filter must then
    // name mipmaps for them to be used.
    if (levels.size() != 1) {
        texture->setNumMipmaps(levels.size());
        texture->setMinFilter(TextureFilter::LinearMipmapLinear);
        texture->setMagFilter(TextureFilter::Linear);
    }
    return texture;
}

CompressedTextureFactory::Texture CompressedTextureFactory::createTexture(const Buffer& buffer) {
    if (!buffer)
        return nullptr;
    const Texture texture(new GraphicBufferTexture2DProperty);
    texture->setGenerateMipmapsEnabled(false);
    texture->setGraphicBuffer(buffer);
    return texture;
}

CompressedTextureFactory::Texture CompressedTextureFactory::createTexture(jobject bitmap) {
    // A null from createCompressedBuffer passes through as an empty Buffer and comes out as a null
    // texture.
    return createTexture(Buffer(createCompressedBuffer(bitmap).release()));
}

std::unique_ptr<GraphicBuffer> CompressedTextureFactory::createCompressedBuffer(jobject bitmap) {
    const AndroidBitmapInfo info = getBitmapInfo(bitmap);
    if (isOrdinary(info.format))
        return nullptr;
    const auto code = static_cast<uint32_t>(info.format);
    if (!isFormatSupported(code))
        return createUnsupportedBuffer(code, info.width, info.height);
    // The application keeps its bitmap.
    return std::make_unique<EngineModel::GraphicBufferOnBitmap>(
        bitmap, code, getDataSize(code, info.width, info.height), false);
}

CompressedTextureFactory::Levels CompressedTextureFactory::loadLevels(System::Stream& stream) {
    char signature[4] = {};
    // Shorter streams give fewer bytes and leave zeros behind them, so the comparisons below still
    // see four. The readers go on from this position.
    const uint64_t position = std::min<uint64_t>(stream.getLength(), sizeof signature);
    Levels levels;
    if (System::readExactly(stream, 0, position, signature)) {
        // The length is given because the bytes need not end in zero. PKM and DDS files are known
        // by three bytes, KTX files by the second to fourth.
        const std::string_view text(signature, sizeof signature);
        if (text.starts_with("PKM"))
            levels.push_back(readPkm(stream, position));
        else if (text == "\x13\xAB\xA1\x5C")
            levels.push_back(readAstc(stream, position));
        else if (text.starts_with("DDS"))
            readDds(stream, position, levels);
        else if (text.substr(1) == "KTX")
            readKtx(stream, position, levels);
    }
    // Covers a stream that can't be read, an unknown signature and a reader that added no level.
    if (levels.empty())
        throw Image::Exception("CompressedTextureFactory:: Unknown texture compression file format");
    return levels;
}

} // namespace Mirath
