#pragma once

// Makes textures from compressed texture files (PKM, ASTC, DDS, KTX) and from bitmaps that hold compressed
// blocks. Levels stay compressed where the device can sample them; otherwise they are decoded, or a
// placeholder stands in that is drawn black. No state: any thread may call. Refusals are of Image::Exception.

#include "core/system/smart_ptr.h"
#include "core/system/stream.h"
#include "scene_model/fwd.h"

#include <cstdint>
#include <functional>
#include <jni.h>
#include <memory>
#include <vector>

namespace Mirath {

class CompressedTextureFactory {
public:
    using Buffer = System::SmartPtr<EngineModel::GraphicBuffer>;
    using Texture = System::SmartPtr<EngineModel::GraphicBufferTexture2DProperty>;
    using Levels = std::vector<Buffer>; // the largest first

    CompressedTextureFactory() = delete;

    // The whole file, with all its levels.
    [[nodiscard]] static Texture createTexture(const System::SmartPtr<System::Stream>& stream);
    // Empty for an empty pointer.
    [[nodiscard]] static Texture createTexture(const Buffer& buffer);
    // Empty for a bitmap with ordinary pixels, as is the buffer below.
    [[nodiscard]] static Texture createTexture(jobject bitmap);
    [[nodiscard]] static std::unique_ptr<EngineModel::GraphicBuffer> createCompressedBuffer(jobject bitmap);

    // At least one level.
    [[nodiscard]] static Levels loadLevels(System::Stream& stream);

    // One reader for each kind of file. `position` is where its signature ends.
    [[nodiscard]] static Buffer readPkm(System::Stream& stream, uint64_t position);
    [[nodiscard]] static Buffer readAstc(System::Stream& stream, uint64_t position);
    static void readDds(System::Stream& stream, uint64_t position, Levels& levels);
    static void readKtx(System::Stream& stream, uint64_t position, Levels& levels);
    // Refuses a stream that holds fewer bytes, before it takes memory for them.
    [[nodiscard]] static Buffer readLevelData(System::Stream& stream, uint64_t position, uint64_t byteSize,
                                              uint32_t width, uint32_t height, uint32_t code);

    // Bytes of a compressed picture.
    [[nodiscard]] static uint64_t getDataSize(uint32_t code, uint32_t width, uint32_t height);

    // Whether the device samples the format. Both ask the device's OpenGL ES, and throw when it has none.
    [[nodiscard]] static bool isFormatSupported(uint32_t code);
    [[nodiscard]] static bool isTextureRgSupported();
    [[nodiscard]] static bool canSoftwareDecompress(uint32_t code);

    // The Image::ColorConfig codes of a format's buffers. Devices without textures of one and two channels
    // need three, unless the data stays compressed.
    [[nodiscard]] static uint32_t getPixelSpace(uint32_t code, bool ignoresRgExtension);
    [[nodiscard]] static uint32_t getPixelFormat(uint32_t code);

    // The placeholder for a texture that the device can't show; logs why.
    [[nodiscard]] static std::unique_ptr<EngineModel::GraphicBuffer>
    createUnsupportedBuffer(uint32_t code, uint32_t width, uint32_t height);
    // A new buffer with the pixels of a compressed one.
    [[nodiscard]] static Buffer softwareDecompress(const Buffer& level);

private:
    // What the header of a file says of level 0.
    struct Picture {
        uint32_t code = 0;
        uint32_t width = 0;
        uint32_t height = 0;
    };

    static Buffer readSingleLevel(System::Stream& stream, uint64_t position, const Picture& picture);
    // Lets `read` append the compressed levels if they are of use, then turns them into what the device
    // shows.
    static void appendLevels(const Picture& picture, Levels& levels, const std::function<void()>& read);
};

} // namespace Mirath
