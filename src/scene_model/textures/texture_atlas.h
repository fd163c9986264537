#pragma once

// Shares one texture among many small images: reserves rectangles, each known by a key, copies pixels into
// them and tells where they lie. Used on one thread; its packer comes from the factory of the thread that
// constructs it.

#include "core/math/rectangle.h"
#include "scene_model/textures/rectangle_packer.h"
#include "scene_model/textures/texture_property.h"

#include <cstdint>
#include <optional>
#include <unordered_set>
#include <vector>

namespace Mirath::EngineModel {

class TextureAtlas {
public:
    using Key = uint64_t; // 0 names no rectangle

    struct Rect {
        uint16_t left = 0;
        uint16_t top = 0;
        uint16_t right = 0;
        uint16_t bottom = 0;

        bool operator==(const Rect&) const = default;
    };

    struct Offset {
        int16_t x;
        int16_t y;
    };

    // Over a graphic-buffer, image, native or direct texture; throws for any other.
    explicit TextureAtlas(const SmartPtr<TextureProperty>& texture);
    // Without a texture: only the places count.
    TextureAtlas(uint16_t width, uint16_t height);
    // With a texture of its own.
    TextureAtlas(uint16_t width, uint16_t height, uint32_t space, uint32_t format, uint32_t minFilter,
                 uint32_t magFilter, uint32_t wrapS, uint32_t wrapT, uint32_t wrapR);

    // 0 when there is no room.
    [[nodiscard]] Key addRect(uint16_t rectWidth, uint16_t rectHeight);
    bool removeRect(Key key);
    // In texels, and in texture coordinates. Zeros for a key that is not placed.
    [[nodiscard]] Rect getRect(Key key) const;
    [[nodiscard]] Math::Rectangle getTextureCoords(Key key) const;

    // The part of the image that begins at `offset`, as far as it fits into the rectangle; none when nothing
    // does, for a key that is not placed and for an empty image.
    [[nodiscard]] std::optional<Texture2DProperty::Patch>
    cutPatch(Key key, const SmartPtr<GraphicBuffer>& image, const Offset& offset) const;
    // Copies that part into the rectangle. False for a key that is not placed and for an empty image.
    bool addPatch(Key key, const SmartPtr<GraphicBuffer>& image, const Offset& offset = {0, 0});
    [[nodiscard]] const SmartPtr<TextureProperty>& getTexture();

    [[nodiscard]] uint16_t getWidth() const { return width; }
    [[nodiscard]] uint16_t getHeight() const { return height; }
    [[nodiscard]] bool isFilled() const;
    [[nodiscard]] bool isEmpty() const;
    // Forgets the rectangles; the texture keeps its pixels.
    void clear();

    // For callers that draw an image and then hand it to `addPatch`.
    [[nodiscard]] static SmartPtr<GraphicBuffer> createPatchBuffer(uint32_t width, uint32_t height,
                                                                   uint32_t space, uint32_t format);
    // Copies the waiting patches into a buffer of one byte for each pixel, in place of the texture.
    void copyPatchesToBuffer(GraphicBuffer& buffer);

private:
    void createPacker();
    void installPatches();

    uint16_t width = 0;
    uint16_t height = 0;
    SmartPtr<TextureProperty> texture;
    std::vector<Texture2DProperty::Patch> pendingPatches;
    SmartPtr<RectanglePacker> packer;
    std::unordered_set<Key> placed;
};

} // namespace Mirath::EngineModel
