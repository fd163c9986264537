/*
 * Reads materials, meshes and pose targets. Materials are only stored at first, and a mesh later
 * picks one by its index and replays it to the listener as a series of events. A mesh is announced
 * as a node of its own: start, geometry, material, pose data, end. The material list therefore has
 * to come before the meshes that use it.
 */
#include "scene_import/binary/geometry_block.h"
#include "scene_import/binary/parser_data.h"
#include "scene_model/geometry/geometry.h"

namespace Mirath::ModelImporter {

using ParserData = Scene3DBinaryParser::ParserData;

bool ParserData::readMaterial() {
    // Added before it is read, so that its index is its place in the file. The reference stays
    // valid because reading properties adds no further material.
    MaterialHolder& material = materials.emplace_back();
    uint16_t propertyCount = 0;
    bool isRead =
        reader.ignore<uint32_t>() && reader.readString(material.name) && reader.readU16(propertyCount);
    for (unsigned i = 0; isRead && i < propertyCount; ++i)
        isRead = readMaterialProperty(material);
    return isRead;
}

bool ParserData::readMaterialProperty(MaterialHolder& material) {
    constexpr std::size_t firstColorType = 1;
    constexpr std::size_t firstTextureType = 4;
    uint16_t type = 0;
    if (!reader.readU16(type))
        return false;
    // Types 1 to 3 are colors and 4 to 7 textures: type 2 goes to `colors[1]`, type 5 to
    // `textures[1]`. This comes before the length is read because `skipEntry` reads it itself.
    if (type < firstColorType || type >= firstTextureType + material.textures.size())
        return skipEntry();
    if (!reader.ignore<uint32_t>()) // the length
        return false;
    // A repeated color replaces the earlier one, whereas repeated textures of a kind add up.
    if (type < firstTextureType)
        return reader.readU32(material.colors[type - firstColorType].emplace());
    return reader.readString(material.textures[type - firstTextureType].emplace_back());
}

bool ParserData::applyMaterial(std::size_t index) {
    if (index >= materials.size())
        return false;
    const MaterialHolder& material = materials[index];
    // A listener that declines the material gets no further events for it, not even the end, and
    // reading goes on. Having no listener counts as declining.
    if (!tell(&SceneParserListener::onMaterialStart, material.name))
        return true;
    for (std::size_t kind = 0; kind < material.textures.size(); ++kind)
        for (const std::string& name : material.textures[kind])
            tell(&SceneParserListener::onTexture, int(kind), name);
    for (std::size_t kind = 0; kind < material.colors.size(); ++kind)
        if (material.colors[kind])
            tell(&SceneParserListener::onColor, int(kind), *material.colors[kind]);
    tell(&SceneParserListener::onMaterialEnd);
    return true;
}

bool ParserData::readMesh() {
    uint64_t end = 0;
    std::string name;
    uint16_t materialIndex = 0;
    if (!reader.readEnd(end) || !reader.readString(name) || !reader.readU16(materialIndex))
        return false;
    // The node has no transform of its own in the file, hence the identity. If it is declined, the
    // geometry is never decoded.
    if (!tell(&SceneParserListener::onNodeStart, name, Math::Matrix4f::identity()))
        return continueAt(end);
    const SmartPtr<EngineModel::Geometry> geometry = readGeometry(reader);
    if (!geometry)
        return false;
    tell(&SceneParserListener::onGeometry, geometry);
    if (!applyMaterial(materialIndex) || !readChunks(end, [this](Tag tag) { return readMeshChunk(tag); }))
        return false;
    tell(&SceneParserListener::onNodeEnd);
    return true; // the list around it checks the position
}

bool ParserData::readMeshChunk(Tag tag) {
    switch (tag) {
    case Tag::AnimationList:
        return readPoseAnimations();
    case Tag::PoseTargetList:
        return readPoseTargets();
    default:
        return skipEntry();
    }
}

// The length is not used here; `readStrictList` checks only where the last record ends.
bool ParserData::readPoseTarget() {
    std::string name;
    if (!reader.ignore<uint32_t>() || !reader.readString(name) || !reader.ignore<uint16_t>())
        return false;
    const SmartPtr<EngineModel::Geometry> geometry = readGeometry(reader);
    if (!geometry)
        return false;
    tell(&SceneParserListener::onPoseTarget, name, geometry);
    return true;
}

} // namespace Mirath::ModelImporter
