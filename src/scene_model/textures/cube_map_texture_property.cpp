/*
 * Holds six face textures and passes them on when the cube is copied: a clone, a twin or the
 * target of copyTo takes the face pointers, and the source keeps none. setTextures and
 * setGenerateMipmapsEnabled record the new value in the pending changes through edit and then call
 * valueChanged; add merges later changes into earlier ones, and follow applies them. The size is
 * stored beside the faces, so getSize still answers after they have gone, while reading a face's
 * format then throws and lock yields null pixels.
 */
#include "scene_model/textures/cube_map_texture_property.h"

#include "core/runtime/exception.h"
#include "scene_model/exception.h"

#include <algorithm>
#include <string>
#include <utility>

namespace Mirath::EngineModel {

void CubeMapTextureChanges::add(CubeMapTextureChanges& newer) {
    if (newer.sampler)
        sampler = newer.sampler;
    if (newer.generateMipmaps)
        generateMipmaps = newer.generateMipmaps;
    // The first face stands for all six, since a set is complete or absent. Without a new set the
    // earlier faces stay, and so does their size.
    if (!newer.faces.front())
        return;
    // The swap leaves the earlier faces in `newer`, so this object no longer holds them.
    faces.swap(newer.faces);
    size = newer.size;
}

CubeMapTextureProperty::CubeMapTextureProperty(const CubeMapTextureProperty& source)
    : PicturedTexture(source), generateMipmaps(source.generateMipmaps), size(source.size) {
    // The new object's faces are still empty at this point, so the swap empties the source.
    faces.swap(source.faces);
}

CubeMapTextureProperty::CubeMapTextureProperty(const CubeMapTextureProperty& source, Sharing sharing)
    : PicturedTexture(source, sharing),
      faces(source.faces),
      generateMipmaps(source.generateMipmaps),
      size(source.size) {}

SmartPtr<Property> CubeMapTextureProperty::clone() const {
    return SmartPtr<Property>(new CubeMapTextureProperty(*this));
}

SmartPtr<Property> CubeMapTextureProperty::makeTwin() const {
    const SmartPtr<Property> twin =
        share(SmartPtr<CubeMapTextureProperty>(new CubeMapTextureProperty(*this, Sharing())));
    // The twin's constructor copied the pointers; clearing them here completes the handover.
    faces = {};
    return twin;
}

void CubeMapTextureProperty::copyTo(Property& target) const {
    auto& cubeMap = castCopyTarget<CubeMapTextureProperty>(target);
    cubeMap.generateMipmaps = generateMipmaps;
    cubeMap.size = size;
    // Given away, not traded: the target's old faces would return to it with the next copy.
    if (&cubeMap != this && faces.front())
        cubeMap.faces = std::exchange(faces, {});
    // An earlier copy may have taken it.
    edit([this](Changes& changes) { changes.generateMipmaps = generateMipmaps; });
    copyPictureTo(cubeMap);
}

void CubeMapTextureProperty::follow(const Changes& changes) {
    // The sampler must be present in the changes given here. The mipmap flag and the faces may be
    // missing, and then the present ones stay.
    takeSampler(*changes.sampler);
    generateMipmaps = changes.generateMipmaps.value_or(generateMipmaps);
    if (!changes.faces.front())
        return;
    faces = changes.faces;
    size = changes.size;
}

void CubeMapTextureProperty::setGenerateMipmapsEnabled(bool enabled) {
    if (generateMipmaps == enabled)
        return;
    generateMipmaps = enabled;
    edit([enabled](Changes& changes) { changes.generateMipmaps = enabled; });
    valueChanged();
}

const SmartPtr<Texture2DProperty>& CubeMapTextureProperty::getFace(uint32_t face) const {
    if (face >= faceCount)
        throw Exception("CubeMapTextureProperty: a cube has no face " + std::to_string(face));
    return faces[face];
}

const Texture2DProperty& CubeMapTextureProperty::requireFace(uint32_t face, const char* operation) const {
    // getFace checks the index first, so a wrong index throws Exception and an empty face
    // NullPointerException.
    const SmartPtr<Texture2DProperty>& texture = getFace(face);
    if (!texture)
        throw Runtime::NullPointerException(std::string("CubeMapTextureProperty::") + operation +
                                            ": NULL texture");
    return *texture;
}

uint32_t CubeMapTextureProperty::getInternalFormat(uint32_t face) const {
    return requireFace(face, "getInternalFormat").getInternalFormat();
}

uint32_t CubeMapTextureProperty::getDataFormat(uint32_t face) const {
    return requireFace(face, "getDataFormat").getDataFormat();
}

uint32_t CubeMapTextureProperty::getDataType(uint32_t face) const {
    return requireFace(face, "getDataType").getDataType();
}

// A face of another size must not be read as one of `size` texels: it may be smaller.
bool CubeMapTextureProperty::hasPixels(uint32_t face) const {
    // An index of 6 or more still throws here; false is for a face that is missing or does not
    // fit.
    const SmartPtr<Texture2DProperty>& texture = getFace(face);
    try {
        return texture && texture->getWidth(0) == size && texture->getHeight(0) == size;
    } catch (const Runtime::NullPointerException&) {
        return false; // a texture without a buffer has no size
    }
}

CubeMapTextureProperty::Pixels CubeMapTextureProperty::lock(uint32_t face, std::size_t level) {
    // A face can be null after a copy has taken it, or of another size after setTextures refused
    // the set. Both give null pixels instead of an error.
    return hasPixels(face) ? faces[face]->lock(level) : Pixels();
}

void CubeMapTextureProperty::unlock(uint32_t face, std::size_t level) {
    if (hasPixels(face))
        faces[face]->unlock(level);
}

std::size_t CubeMapTextureProperty::getSize(std::size_t level) const {
    if (level != 0)
        throw Exception("CubeMapTextureProperty::getSize: aMipNumber!=0");
    return size;
}

void CubeMapTextureProperty::discardData() {
    for (const SmartPtr<Texture2DProperty>& face : faces) {
        if (face)
            face->discardData();
    }
}

void CubeMapTextureProperty::setTextures(const SmartPtr<Texture2DProperty>& f0,
                                         const SmartPtr<Texture2DProperty>& f1,
                                         const SmartPtr<Texture2DProperty>& f2,
                                         const SmartPtr<Texture2DProperty>& f3,
                                         const SmartPtr<Texture2DProperty>& f4,
                                         const SmartPtr<Texture2DProperty>& f5) {
    const std::array newFaces{f0, f1, f2, f3, f4, f5};
    const auto requireSize = [](bool isValid) {
        if (!isValid)
            throw Exception("CubeMapTextureProperty::setTextures: invalid size of texture");
    };
    if (!std::ranges::all_of(newFaces, [](const auto& face) { return static_cast<bool>(face); }))
        throw Runtime::NullPointerException("CubeMapTextureProperty::setTextures: NULL texture");
    // The first face sets the edge for the others: with 256 x 256 in f0, a face of 256 x 128 is
    // refused below.
    const std::size_t newSize = f0->getWidth(0);
    requireSize(newSize != 0);

    // Kept even when they turn out not to fit; they have no pixels then.
    faces = newFaces;
    // When this throws, `size` and the pending changes still describe the previous set, because
    // both are written after the loop.
    for (const SmartPtr<Texture2DProperty>& face : faces)
        requireSize(face->getWidth(0) == newSize && face->getHeight(0) == newSize);
    size = newSize;
    Changes::Faces replaced = newFaces;
    edit([&](Changes& changes) {
        // The faces that were waiting move into `replaced`, which outlives the call of edit.
        changes.faces.swap(replaced);
        changes.size = newSize;
    });
    valueChanged();
}

SmartPtr<Texture2DProperty> CubeMapTextureProperty::getTexture(uint32_t face) const {
    return getFace(face);
}

void CubeMapTextureProperty::bufferChanged() {
    // The size tells whether a set was accepted. The faces cannot be tested for this, because a
    // copy may have taken them.
    if (size == 0)
        throw Exception("Try to call CubeMapTextureProperty::bufferChanged() with no texture set. "
                        "Use CubeMapTextureProperty::setTextures.");
    valueChanged();
}

} // namespace Mirath::EngineModel
