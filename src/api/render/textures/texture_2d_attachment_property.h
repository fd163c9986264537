#pragma once

// A texture that a render target draws into, and that has the target's size. The application's thread and the
// renderer share it.

#include "api/render/textures/texture_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"

#include <cstdint>

namespace Qenx {

class Texture2DAttachmentProperty
    : public HandleOf<EngineModel::Texture2DAttachmentProperty, TextureProperty> {
public:
    Texture2DAttachmentProperty(bool generateMipmaps, std::uint32_t internalFormat, std::uint32_t dataFormat,
                                std::uint32_t dataType, std::uint32_t minFilter, std::uint32_t magFilter,
                                std::uint32_t wrapS, std::uint32_t wrapT)
        : HandleOf(makeHandleOfNew<Native>(generateMipmaps, internalFormat, dataFormat, dataType, minFilter,
                                           magFilter, wrapS, wrapT)) {}

    [[nodiscard]] std::uint32_t getExternalId() const { return native().getExternalId(); }
    void setExternalId(std::uint32_t id) { native().setExternalId(id); }
};

} // namespace Qenx
