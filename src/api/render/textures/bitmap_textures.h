#pragma once

// Textures that are filled from Java bitmaps. A bitmap is read when it is uploaded, not when it is set; with
// `recycle` it is recycled then, unless the call refused it. A Java proxy owns each handle; one thread at a
// time.

#include "api/render/textures/texture_property.h"
#include "scene_model/textures/cube_map_texture_property.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

#include <cstdint>
#include <jni.h>

namespace Qenx {

class BitmapTexture2DProperty
    : public HandleOf<EngineModel::GraphicBufferTexture2DProperty, Texture2DProperty> {
public:
    BitmapTexture2DProperty() = default; // stands for no texture
    BitmapTexture2DProperty(std::uint32_t wrapS, std::uint32_t wrapT)
        : HandleOf(makeHandleOfNew<Native>(wrapS, wrapT)) {}
    explicit BitmapTexture2DProperty(const SmartPtr<Native>& texture) : HandleOf(makeHandle(texture)) {}

    void setBitmap(jobject bitmap, bool recycle);
    void setWrapType(std::uint32_t wrapS, std::uint32_t wrapT) {
        native().setWrapType(wrapS, wrapT, defaultWrap);
    }
};

class CubeMapTextureProperty : public HandleOf<EngineModel::CubeMapTextureProperty, TextureProperty> {
public:
    CubeMapTextureProperty()
        : CubeMapTextureProperty(defaultFilter, defaultFilter, defaultWrap, defaultWrap, defaultWrap) {}
    CubeMapTextureProperty(std::uint32_t minFilter, std::uint32_t magFilter, std::uint32_t wrapS,
                           std::uint32_t wrapT, std::uint32_t wrapR)
        : HandleOf(makeHandleOfNew<Native>(minFilter, magFilter, wrapS, wrapT, wrapR)) {}

    // Six squares of one size; anything else leaves the faces as they are.
    void setBitmaps(jobject positiveX, jobject negativeX, jobject positiveY, jobject negativeY,
                    jobject positiveZ, jobject negativeZ, bool recycle);

    [[nodiscard]] std::uint32_t getInternalFormat(std::uint32_t face) const {
        return native().getInternalFormat(face);
    }
    [[nodiscard]] std::uint32_t getDataFormat(std::uint32_t face) const {
        return native().getDataFormat(face);
    }
    [[nodiscard]] std::uint32_t getDataType(std::uint32_t face) const { return native().getDataType(face); }
    [[nodiscard]] std::uint32_t getNumMipmaps() const { return native().getNumMipmaps(); }
    [[nodiscard]] std::uint32_t getSize(std::uint32_t level) const { return native().getSize(level); }
};

} // namespace Qenx
