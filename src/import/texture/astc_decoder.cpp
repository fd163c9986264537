/*
 * Unpacks ASTC blocks into rows of 8-bit RGBA through astcenc. Each call makes a context for its
 * block size, decodes straight into the caller's pixels, swaps the rows in place if asked and
 * frees the context on leaving. Codec errors go through require and leave as exceptions.
 */
#include "import/texture/astc_decoder.h"

#include "core/system/image_exception.h"

#include <astcenc.h>

#include <algorithm>
#include <memory>

namespace Mirath::AstcDecoder {

namespace {

void require(astcenc_error result) {
    if (result != ASTCENC_SUCCESS)
        throw Image::Exception(std::string("CompressedTextureFactory:: ASTC decoding failed: ") +
                               astcenc_get_error_string(result));
}

struct FreeContext {
    void operator()(astcenc_context* context) const { astcenc_context_free(context); }
};
using Context = std::unique_ptr<astcenc_context, FreeContext>;

Context createContext(uint32_t blockX, uint32_t blockY) {
    astcenc_config config{};
    // The depth of 1 makes the blocks flat, and the context can only decode.
    require(astcenc_config_init(ASTCENC_PRF_LDR, blockX, blockY, 1, ASTCENC_PRE_FASTEST,
                                ASTCENC_FLG_DECOMPRESS_ONLY, &config));
    astcenc_context* context = nullptr;
    require(astcenc_context_alloc(&config, 1, &context));
    return Context(context);
}

// Rows trade places in pairs from outside in; with an odd height the middle one stays.
void flipRows(uint8_t* pixels, std::size_t rowSize, uint32_t height) {
    for (uint32_t row = 0; row < height / 2; ++row) {
        uint8_t* const upper = pixels + row * rowSize;
        std::swap_ranges(upper, upper + rowSize, pixels + (height - 1 - row) * rowSize);
    }
}

} // namespace

void decode(const uint8_t* blocks, std::size_t size, uint8_t* pixels, uint32_t width, uint32_t height,
            uint32_t blockX, uint32_t blockY, bool flip) {
    if (width == 0 || height == 0)
        return;
    const Context context = createContext(blockX, blockY);
    void* slice = pixels;
    astcenc_image image{width, height, 1, ASTCENC_TYPE_U8, &slice};
    constexpr astcenc_swizzle unchanged{ASTCENC_SWZ_R, ASTCENC_SWZ_G, ASTCENC_SWZ_B, ASTCENC_SWZ_A};
    // The context was allocated for one thread, so the only valid index is 0.
    require(astcenc_decompress_image(context.get(), blocks, size, &image, &unchanged, 0));
    if (flip)
        flipRows(pixels, std::size_t(width) * 4, height);
}

} // namespace Mirath::AstcDecoder
