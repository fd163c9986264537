/*
 * Obtains the stretch divisions of a nine-patch image, either from a binary chunk or from marker
 * pixels in the top row and left column of a bordered image. The chunk route only returns a
 * NinePatchInfo; the border route fills the info of the object, and tryRecognize then also copies
 * the picture without its border.
 */
#include "image/image_nine_patch.h"

#include "core/system/image_exception.h"

#include <cstring>

namespace Mirath::Image {

namespace {

constexpr const char* NOT_RECOGNIZED = "Image not recognized as Nine Patch image";

// The fixed start of a chunk; the x divisions, the y divisions and the colours follow. Numbers have the
// machine's byte order.
struct ChunkHeader {
    uint8_t valid;
    uint8_t xDivCount;
    uint8_t yDivCount;
    uint8_t colorCount;
    uint32_t divisionOffsets[2];
    int32_t paddingLeft;
    int32_t paddingRight;
    int32_t paddingTop;
    int32_t paddingBottom;
    uint32_t colorsOffset;
};
// The header is filled by a raw copy, so padding or a changed field would shift everything read
// after it.
static_assert(sizeof(ChunkHeader) == 32);

// Copies the bytes rather than casting the pointer, since the chunk need not be aligned for
// int32_t.
std::vector<int32_t> readNumbers(const unsigned char* bytes, size_t count) {
    std::vector<int32_t> numbers(count);
    if (count > 0)
        std::memcpy(numbers.data(), bytes, count * sizeof(int32_t));
    return numbers;
}

// Follows one side of the border from its second pixel to the corner. A run that is open there stays without
// its end.
template <typename IsMarker>
std::vector<int32_t> findDivisions(uint32_t length, IsMarker isMarker) {
    std::vector<int32_t> divisions;
    bool inside = false;
    // Records each change between marked and unmarked, less 1 for the border pixel. Markers at 2
    // and 3 give 1 and 3: the start, and the first position past the run, both counted without the
    // border.
    for (uint32_t position = 1; position < length; ++position) {
        if (isMarker(position) == inside)
            continue;
        inside = !inside;
        divisions.push_back(int32_t(position - 1));
    }
    return divisions;
}

} // namespace

NinePatchInfo ImageNinePatch::recognizeFromChunk(const void* chunk, size_t length) {
    constexpr const char* ABSENT = "Cannot recognize ImageNinePatch: nine patch data is absent";
    ChunkHeader header;
    if (!chunk || length < sizeof header)
        throw Exception(ABSENT);
    std::memcpy(&header, chunk, sizeof header);
    const size_t xSize = header.xDivCount * sizeof(int32_t);
    const size_t ySize = header.yDivCount * sizeof(int32_t);
    // The subtraction can't wrap, as the length was checked against the header above. The counts
    // are single bytes, so the sum stays small.
    if (length - sizeof header < xSize + ySize)
        throw Exception(ABSENT);

    const unsigned char* divisions = static_cast<const unsigned char*>(chunk) + sizeof header;
    NinePatchInfo result;
    result.valid = header.valid;
    result.xDivCount = header.xDivCount;
    result.yDivCount = header.yDivCount;
    result.colorCount = header.colorCount;
    result.xDivs = readNumbers(divisions, header.xDivCount);
    result.yDivs = readNumbers(divisions + xSize, header.yDivCount);
    result.paddingLeft = header.paddingLeft;
    result.paddingRight = header.paddingRight;
    result.paddingTop = header.paddingTop;
    result.paddingBottom = header.paddingBottom;
    return result;
}

void ImageNinePatch::recognize(const Image& bordered) {
    if (bordered.getWidth() <= 2 || bordered.getHeight() <= 2)
        throw Exception(NOT_RECOGNIZED);
    if (bordered.getSpace() == ColorConfig::RGB && bordered.getFormat() == ColorConfig::RGB565)
        scanRgb565(bordered);
    else if (bordered.getSpace() == ColorConfig::RGBA && bordered.getFormat() == ColorConfig::Byte)
        scanRgba8888(bordered);
    else
        throw Exception("Image has unsupproted combination of Space and Format");
}

bool ImageNinePatch::tryRecognize(const Image& bordered, ImageNinePatch& result) {
    result.recognize(bordered);
    // Recognition comes first because it needs the border and refuses sizes up to 2, so the inner
    // rectangle is never empty: 3 x 3 leaves one pixel.
    extractSubset(bordered, result, 1, 1, bordered.getWidth() - 1, bordered.getHeight() - 1);
    return true;
}

void ImageNinePatch::scanRgb565(const Image& bordered) {
    // getPixel puts the two bytes of such a pixel on top of zeros, so black reads as 0.
    scanBorder(bordered, 0x00000000);
}

void ImageNinePatch::scanRgba8888(const Image& bordered) {
    // Opaque black: zero colours above an alpha of 0xFF. Transparent black doesn't match.
    scanBorder(bordered, 0x000000FF);
}

void ImageNinePatch::scanBorder(const Image& bordered, uint32_t marker) {
    if (!bordered.getData())
        throw Exception(NOT_RECOGNIZED);
    // Stays 0 if the scan throws below, so half-filled divisions are not marked valid.
    info.valid = 0;
    info.xDivs =
        findDivisions(bordered.getWidth(), [&](uint32_t x) { return bordered.getPixel(x, 0) == marker; });
    info.yDivs =
        findDivisions(bordered.getHeight(), [&](uint32_t y) { return bordered.getPixel(0, y) == marker; });
    info.xDivCount = static_cast<uint8_t>(info.xDivs.size());
    info.yDivCount = static_cast<uint8_t>(info.yDivs.size());
    if (info.xDivs.empty() || info.yDivs.empty())
        throw Exception(NOT_RECOGNIZED);
    info.valid = 1;
}

} // namespace Mirath::Image
