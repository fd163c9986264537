#pragma once

// Brings pixels from client memory into the texture that is bound, and never reads beyond what the client
// holds. Rows may be longer than the picture. Part of the texture caches.

#include "scene_model/textures/texture_property.h"

#include <tuple>
#include <utility>

namespace Mirath::GraphicsEngine {

class RenderOpenGL;

// How a texture stores its texels and how client memory holds them, in OpenGL ES's terms.
struct TexelFormat {
    std::uint32_t internalFormat = 0;
    std::uint32_t format = 0;
    std::uint32_t type = 0;
    bool convertsSignedBytes = false; // to unsigned ones, without the negative half

    bool operator==(const TexelFormat&) const = default;
};

// From the codes of a texture property. Throws for what OpenGL ES doesn't have.
[[nodiscard]] TexelFormat getTexelFormat(std::uint32_t internalFormat, std::uint32_t dataFormat,
                                         std::uint32_t dataType);
// Whether the driver makes the lower levels of such a texture.
[[nodiscard]] bool canGenerateMipmaps(const RenderOpenGL& render, const TexelFormat& format);

[[nodiscard]] bool isPowerOfTwo(std::uint64_t width, std::uint64_t height);

// Defines a whole level. Null pixels give it storage without contents. When the client has too few pixels, it
// logs that and returns false.
bool uploadImage(std::uint32_t target, std::size_t level, std::size_t width, std::size_t height,
                 const TexelFormat& format, const EngineModel::Texture2DProperty::Pixels& pixels);
// Replaces a part of level 0 of a two-dimensional texture, in the same way.
bool uploadRegion(const EngineModel::Texture2DProperty::Region& region, const TexelFormat& format,
                  const EngineModel::Texture2DProperty::Pixels& pixels);

// What a texture got from its property.
struct TextureLevels {
    bool isPowerOfTwo = false;
    bool isComplete = false; // there are mipmaps down to the last texel
};

// Uploads all levels that the property holds, if it holds level 0, and then updates `levels`.
void uploadLevels(RenderOpenGL& render, EngineModel::Texture2DProperty& property, TextureLevels& levels);

// Pixels of a texture property, locked for the length of a scope: PixelsLock(texture, level) or
// PixelsLock(cubeMap, face, level).
template <typename Property, typename... Place>
class PixelsLock : private System::NonCopyable {
public:
    explicit PixelsLock(Property& property, Place... place)
        : property(property), place(place...), pixels(property.lock(place...)) {}
    ~PixelsLock() {
        if (pixels.data != nullptr)
            std::apply([this](auto... at) { property.unlock(at...); }, place);
    }

    [[nodiscard]] const EngineModel::Texture2DProperty::Pixels& get() const { return pixels; }
    [[nodiscard]] explicit operator bool() const { return pixels.data != nullptr; }

private:
    Property& property;
    const std::tuple<Place...> place;
    const EngineModel::Texture2DProperty::Pixels pixels;
};

} // namespace Mirath::GraphicsEngine
