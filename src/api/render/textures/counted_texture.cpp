/*
 * Ties a count of native memory to the lifetime of a texture. countTexture puts the texture and
 * its count into one CountedTexture and returns a pointer that looks like the texture but keeps
 * that pair alive.
 */
#include "api/render/textures/counted_texture.h"

#include "scene_model/textures/texture_property.h"

namespace Qenx {

using EngineModel::Property;

namespace {

struct CountedTexture {
    CountedTexture(const SmartPtr<Property>& texture, std::uint64_t bytes)
        : texture(texture), memory(std::int64_t(bytes)) {}

    const SmartPtr<Property> texture;
    const Mirath::System::NativeMemory memory;
};

std::uint64_t getPictureSize(const Property& texture) {
    // A cast to a reference: a property that is not a two-dimensional texture throws
    // std::bad_cast.
    const auto& picture = dynamic_cast<const EngineModel::Texture2DProperty&>(texture);
    const bool isCompressed = picture.getCompressedType() != EngineModel::CompressedType::None;
    // An estimate from level 0 alone, at four bytes a pixel or one when compressed: 256 by 256
    // counts as 262144 or 65536 bytes.
    return picture.getWidth(0) * picture.getHeight(0) * (isCompressed ? 1 : 4);
}

} // namespace

SmartPtr<Property> countTexture(const SmartPtr<Property>& texture) {
    if (!texture)
        return texture;
    // Shares ownership of the pair while pointing at the texture inside it, so the count ends with
    // the last user of this pointer.
    return {SmartPtr<CountedTexture>::make(texture, getPictureSize(*texture)), texture.get()};
}

} // namespace Qenx
