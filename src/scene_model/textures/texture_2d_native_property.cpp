#include "scene_model/textures/texture_2d_native_property.h"

#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

namespace Mirath::EngineModel {

void NativeTextureChanges::add(NativeTextureChanges& newer) {
    if (newer.sampler)
        sampler = newer.sampler;
    if (newer.buffer) {
        buffer.swap(newer.buffer);
        patches.swap(newer.patches); // the others were for the drawing before
    } else {
        newer.patches = addPatches(newer.patches);
    }
}

Texture2DNativeProperty::Texture2DNativeProperty(bool generateMipmaps, uint32_t minFilter, uint32_t magFilter,
                                                 uint32_t wrapS, uint32_t wrapT)
    : PicturedTexture(minFilter, magFilter, wrapS, wrapT, uint32_t(TextureWrap::ClampToEdge)),
      generateMipmaps(generateMipmaps) {}

Texture2DNativeProperty::Texture2DNativeProperty(const Texture2DNativeProperty& source, Sharing sharing)
    : PicturedTexture(source, sharing),
      width(source.width),
      height(source.height),
      generateMipmaps(source.generateMipmaps) {}

SmartPtr<Property> Texture2DNativeProperty::clone() const {
    return SmartPtr<Property>(new Texture2DNativeProperty(*this));
}

SmartPtr<Property> Texture2DNativeProperty::makeTwin() const {
    return share(SmartPtr<Texture2DNativeProperty>(new Texture2DNativeProperty(*this, Sharing())));
}

void Texture2DNativeProperty::copyTo(Property& target) const {
    auto& texture = castCopyTarget<Texture2DNativeProperty>(target);
    texture.width = width;
    texture.height = height;
    texture.generateMipmaps = generateMipmaps;
    copyPictureTo(texture);
}

void Texture2DNativeProperty::follow(Changes& changes) {
    takeSampler(*changes.sampler);
    news.add(changes);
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
    std::vector<Patch> outdated;
    edit([&](Changes& changes) { outdated = changes.addPatches({patch}); });
    valueChanged();
}

std::vector<Texture2DProperty::Patch> Texture2DNativeProperty::getPatches() {
    std::vector<Patch> taken;
    edit([&taken](Changes& changes) { taken.swap(changes.patches); });
    return taken;
}

void Texture2DNativeProperty::setGraphicBuffer(const SmartPtr<GraphicBuffer>& newBuffer) {
    if (newBuffer) {
        width = newBuffer->getWidth();
        height = newBuffer->getHeight();
        memory = newBuffer->getMemory();
    }
    SmartPtr<GraphicBuffer> replaced = newBuffer;
    std::vector<Patch> outdated;
    edit([&](Changes& changes) {
        changes.buffer.swap(replaced);
        outdated.swap(changes.patches);
    });
    valueChanged();
}

SmartPtr<GraphicBuffer> Texture2DNativeProperty::takeGraphicBuffer() {
    SmartPtr<GraphicBuffer> taken;
    edit([&taken](Changes& changes) { taken.swap(changes.buffer); });
    return taken;
}

void Texture2DNativeProperty::putBack(const SmartPtr<GraphicBuffer>& taken,
                                      const std::vector<Patch>& takenPatches) {
    edit([&](Changes& changes) {
        if (changes.buffer)
            return;
        changes.buffer = taken;
        changes.patches.insert(changes.patches.begin(), takenPatches.begin(), takenPatches.end());
    });
}

} // namespace Mirath::EngineModel
