#pragma once

// A texture in memory that the application writes itself, between a lock and its unlock. The GPU samples that
// same memory: nothing is uploaded.

#include "api/render/textures/texture_property.h"
#include "scene_model/textures/texture_2d_direct_property.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <jni.h>
#include <span>

namespace Qenx {

class SharedTextureProperty : public HandleOf<EngineModel::Texture2DDirectProperty, Texture2DProperty> {
public:
    // Applications' codes for the layout of a pixel, which are not the engine's.
    enum Space : int { RGB = 0, RGBA = 2 };
    enum Format : int { Byte = 1, RGB565 = 7 };

    SharedTextureProperty(int width, int height, int space, int format,
                          std::uint32_t minFilter = defaultFilter, std::uint32_t magFilter = defaultFilter,
                          std::uint32_t wrapS = defaultWrap, std::uint32_t wrapT = defaultWrap);
    // With a copy of the bitmap's pixels.
    SharedTextureProperty(jobject bitmap, std::uint32_t minFilter, std::uint32_t magFilter,
                          std::uint32_t wrapS, std::uint32_t wrapT, bool recycle);

    // The space that goes with a bitmap's format.
    [[nodiscard]] static Space getSpaceOf(int format) { return format == RGB565 ? RGB : RGBA; }

    [[nodiscard]] Space getSpace() const;
    [[nodiscard]] Format getFormat() const;
    // In bytes.
    [[nodiscard]] std::uint32_t getStride() const { return native().getStride(); }
    [[nodiscard]] std::uint32_t getSize() const { return native().getSize(); }
    // The platform's buffer, not its pixels.
    [[nodiscard]] void* getBuffer() const { return native().getBuffer(); }

    // The pixels; null, and no lock, when they cannot be had.
    [[nodiscard]] void* lockNative() { return native().lock(0).data; }
    // Locks, and answers what `wrap` makes of the pixels. When that is nothing, the lock is given back.
    [[nodiscard]] jobject getBufferAndLock(const std::function<jobject(std::span<std::byte>)>& wrap);
    void unlockNative() { native().unlock(0); }
    void textureUpdated() { native().textureUpdated(); }
};

} // namespace Qenx
