/*
 * Copies the description of a texture that is rendered into; `clone` hands out a new object made
 * by the copy constructor.
 */
#include "scene_model/textures/texture_2d_attachment_property.h"

#include "scene_model/graphic_buffers/graphic_buffer.h"

namespace Mirath::EngineModel {

// Atomic members cannot be copied, so their values are loaded.
Texture2DAttachmentProperty::Texture2DAttachmentProperty(const Texture2DAttachmentProperty& source)
    : TextureProperty(source),
      TextureAttachment(source),
      generateMipmaps(source.generateMipmaps.load()),
      internalFormat(source.internalFormat),
      dataFormat(source.dataFormat),
      dataType(source.dataType),
      externalId(source.externalId.load()) {}

SmartPtr<Property> Texture2DAttachmentProperty::clone() const {
    return SmartPtr<Property>(new Texture2DAttachmentProperty(*this));
}

} // namespace Mirath::EngineModel
