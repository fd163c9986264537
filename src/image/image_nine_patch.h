#pragma once

// A stretchable picture: its content and which columns and rows stretch. The description comes from the chunk
// that Android keeps beside a bitmap, or from the marker pixels of a border one pixel wide. One thread at a
// time.

#include "image/image.h"
#include "image/nine_patch_info.h"

#include <cstddef>

namespace Mirath::Image {

class ImageNinePatch : public Image {
public:
    ImageNinePatch() = default;
    ImageNinePatch(const Image& content, const NinePatchInfo& description)
        : Image(content), info(description) {}
    // Takes a picture with its border: the border is read and cut off.
    explicit ImageNinePatch(const Image& bordered) { tryRecognize(bordered, *this); }

    [[nodiscard]] const char* getClassName() const override { return "Mirath::Image::ImageNinePatch"; }
    [[nodiscard]] const NinePatchInfo& getInfo() const { return info; }

    // Throws Exception for a chunk that is shorter than its counts say.
    [[nodiscard]] static NinePatchInfo recognizeFromChunk(const void* chunk, size_t length);

    // Reads the border into the description; the pixels stay as they are. Like the next two it throws
    // Exception for a picture that is no nine-patch.
    void recognize(const Image& bordered);
    // Never answers false: failures are thrown.
    static bool tryRecognize(const Image& bordered, ImageNinePatch& result);

    // The border scans of `recognize`, whose marker is a black pixel (an opaque one).
    void scanRgb565(const Image& bordered);
    void scanRgba8888(const Image& bordered);

    // Compare the descriptions only, never the pixels.
    bool operator==(const ImageNinePatch& other) const { return info == other.info; }

private:
    void scanBorder(const Image& bordered, uint32_t marker);

    NinePatchInfo info;
};

} // namespace Mirath::Image
