#include "scene_model/textures/texture_2d_native_property.h"

#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include <utility>

namespace Mirath::EngineModel {

namespace {

void appendPatch(std::vector<Texture2DProperty::Patch>& waiting, const Texture2DProperty::Patch& patch) {
    const Texture2DProperty::Region region = patch.getUploadRegion();
    std::erase_if(waiting, [&](const auto& older) { return region.covers(older.getUploadRegion()); });
    waiting.push_back(patch);
}

} // namespace

Texture2DNativeProperty::Texture2DNativeProperty(bool generateMipmaps, uint32_t minFilter, uint32_t magFilter,
                                                 uint32_t wrapS, uint32_t wrapT)
    : Texture2DProperty(minFilter, magFilter, wrapS, wrapT, TextureWrap::ClampToEdge),
      generateMipmaps(generateMipmaps) {}

Texture2DNativeProperty::Texture2DNativeProperty(const Texture2DNativeProperty& source)
    : Texture2DProperty(source),
      width(source.width),
      height(source.height),
      generateMipmaps(source.generateMipmaps),
      patches(std::exchange(source.patches, {})) {
    buffer.swap(source.buffer);
}

SmartPtr<Property> Texture2DNativeProperty::clone() const {
    return SmartPtr<Property>(new Texture2DNativeProperty(*this));
}

void Texture2DNativeProperty::copyTo(Property& target) const {
    auto& texture = castCopyTarget<Texture2DNativeProperty>(target);
    if (&texture == this)
        return texture.valueChanged();
    copySamplerTo(texture);
    texture.width = width;
    texture.height = height;
    texture.generateMipmaps = generateMipmaps;
    if (buffer) {
        // Given away, not traded: a buffer that the renderer never took would return with the next copy.
        texture.buffer = buffer;
        buffer.reset();
        texture.patches.clear(); // they were for the drawing before
    }
    for (const Patch& patch : std::exchange(patches, {}))
        appendPatch(texture.patches, patch);
    texture.valueChanged();
}

void Texture2DNativeProperty::setGenerateMipmapsEnabled(bool enabled) {
    generateMipmaps = enabled;
    notifyListeners();
}

Texture2DProperty::Pixels Texture2DNativeProperty::lock(std::size_t /*level*/) {
    throw Exception("Texture2DNativeProperty::lock() called - OBSOLETE AND REMOVED");
}

void Texture2DNativeProperty::unlock(std::size_t /*level*/) {
    throw Exception("Texture2DNativeProperty::unlock() called - OBSOLETE AND REMOVED");
}

void Texture2DNativeProperty::addPatch(const Patch& patch) {
    appendPatch(patches, patch);
    valueChanged();
}

std::vector<Texture2DProperty::Patch> Texture2DNativeProperty::getPatches() {
    return std::exchange(patches, {});
}

void Texture2DNativeProperty::setGraphicBuffer(const SmartPtr<GraphicBuffer>& newBuffer) {
    if (newBuffer) {
        width = newBuffer->getWidth();
        height = newBuffer->getHeight();
    }
    buffer = newBuffer;
    patches.clear();
    valueChanged();
}

SmartPtr<GraphicBuffer> Texture2DNativeProperty::takeGraphicBuffer() {
    SmartPtr<GraphicBuffer> taken;
    taken.swap(buffer);
    return taken;
}

} // namespace Mirath::EngineModel
