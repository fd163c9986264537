#pragma once

// What all textures share. Codes are those of scene_model/codes.h and are stored unchecked. On the thread
// that owns the scene.

#include "api/base/value_types.h"
#include "api/render/properties/property.h"
#include "scene_model/textures/texture_property.h"

#include <cstdint>
#include <jni.h>

namespace Qenx {

class TextureProperty : public HandleOf<EngineModel::TextureProperty, Property> {
public:
    // What textures start with, unless their constructor is told otherwise.
    static constexpr std::uint32_t defaultFilter = EngineModel::TextureFilter::Linear;
    static constexpr std::uint32_t defaultWrap = EngineModel::TextureWrap::ClampToEdge;

    [[nodiscard]] std::uint32_t getInternalFormat() const { return native().getInternalFormat(); }
    [[nodiscard]] std::uint32_t getDataFormat() const { return native().getDataFormat(); }
    [[nodiscard]] std::uint32_t getDataType() const { return native().getDataType(); }
    [[nodiscard]] std::uint32_t getMinFilter() const { return native().getMinFilter(); }
    [[nodiscard]] std::uint32_t getMagFilter() const { return native().getMagFilter(); }
    [[nodiscard]] std::uint32_t getWrapS() const { return native().getWrapS(); }
    [[nodiscard]] std::uint32_t getWrapT() const { return native().getWrapT(); }
    [[nodiscard]] std::uint32_t getWrapR() const { return native().getWrapR(); }
    void setMinFilter(std::uint32_t filter) { native().setMinFilter(filter); }
    void setMagFilter(std::uint32_t filter) { native().setMagFilter(filter); }
    [[nodiscard]] bool isGenerateMipmapsEnabled() const { return native().isGenerateMipmapsEnabled(); }
    void setGenerateMipmapsEnabled(bool enabled) { native().setGenerateMipmapsEnabled(enabled); }

protected:
    using HandleOf::HandleOf;
};

// Throws for a patch that the renderer would leave out. A shared texture refuses it by itself.
void requireDrawable(const EngineModel::TextureProperty& texture,
                     const EngineModel::Texture2DProperty::Patch& patch);

// The textures that take bitmaps as patches.
class Texture2DProperty : public HandleOf<EngineModel::Texture2DProperty, TextureProperty> {
public:
    [[nodiscard]] std::uint32_t getWidth() const { return native().getWidth(0); }
    [[nodiscard]] std::uint32_t getHeight() const { return native().getHeight(0); }

    // Copies a rectangle of the bitmap, all of it for null, to that position of the texture.
    void addPatch(jobject bitmap, const Vector2i& position, const Recti* sourceRect, bool recycle);

protected:
    using HandleOf::HandleOf;
};

} // namespace Qenx
