/*
 * Builds one geometry from a block of indices and vertex streams. The indices come first, then the
 * vertex count, which sizes the streams behind it, so the block can only be read front to back. A
 * size named by the file is held against the bytes that are left before memory is taken for it. A
 * failure at any step comes back as false or an empty pointer, and the half-filled geometry is
 * dropped.
 */
#include "scene_import/binary/geometry_block.h"

#include "core/system/color.h"
#include "scene_model/codes.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/properties/property_names.h"

#include <algorithm>
#include <cstring>

namespace Mirath::ModelImporter {

using namespace EngineModel;
using Reader = Scene3DBinaryParser::Scene3DBinaryReader;

namespace {

SmartPtr<IndexBuffer> readIndices(Reader& reader) {
    uint8_t primitiveType = 0;
    uint8_t indexType = 0;
    uint32_t count = 0;
    if (!reader.readU8(primitiveType) || primitiveType > PrimitiveType::Polygon ||
        !reader.readU8(indexType) || indexType > BufferDataType::Double || !reader.readU32(count))
        return {};
    // Widened before the multiplication, because a count near the limit of 32 bits times the index
    // size would wrap. The index type has to be in range by now, since it selects that size.
    const uint64_t bytes = uint64_t(count) * BufferDataType::getSize(indexType);
    if (!reader.has(bytes))
        return {};
    const SmartPtr<IndexBufferHolder> indices(
        new IndexBufferHolder(primitiveType, indexType, BufferUsage::StaticDraw));
    indices->setSize(count);
    if (!reader.readBytes(indices->getBuffer(), bytes))
        return {};
    return indices;
}

// Set 0 keeps the plain name and later sets append their number: for a name "uv", sets 0, 1 and 2
// give "uv", "uv1" and "uv2".
std::string nameOfSet(const std::string& name, unsigned set) {
    return set == 0 ? name : name + std::to_string(set);
}

// Adds the vertex streams to a geometry, in the order of the file.
class StreamReader {
public:
    StreamReader(Reader& reader, GeometryHolder& geometry) : reader(reader), geometry(geometry) {}

    [[nodiscard]] bool readStreams() {
        // The chain follows the order of the file and stops at the first failure. A term moved
        // elsewhere would take another stream's bytes for its own.
        return reader.readU32(vertexCount) && readFloats(PROPERTY_NAME_POSITIONS, 3) &&
               readOptionalVectors(PROPERTY_NAME_TANGENTS) && readOptionalVectors(PROPERTY_NAME_BITANGENTS) &&
               readOptionalVectors(PROPERTY_NAME_NORMALS) &&
               readSets(&StreamReader::readTextureCoordinates) && readSets(&StreamReader::readColors) &&
               readSkinning();
    }

private:
    // OpenGL ES would fill a shorter attribute up with a last component of 1: a whole bone's weight.
    static constexpr std::size_t minimumInfluences = 4;

    // A word is 4 bytes, so 100 vertices of 3 words take 1200. The product is made in 64 bits and
    // cannot wrap for counts the file can name.
    [[nodiscard]] uint64_t bytesOf(std::size_t wordsPerVertex) const {
        return uint64_t(vertexCount) * wordsPerVertex * sizeof(float);
    }

    // Of zeros.
    float* addStream(const std::string& name, std::size_t components) {
        const SmartPtr<VertexBufferHolder> buffer(
            new VertexBufferHolder(components, BufferDataType::Float, BufferUsage::StaticDraw));
        buffer->setVertexCount(vertexCount);
        geometry.addBuffer(name, buffer);
        return static_cast<float*>(buffer->getBuffer());
    }

    // The stream is added only once its bytes are known to be there, and the read then fills it in
    // place.
    bool readFloats(const std::string& name, std::size_t components) {
        const uint64_t bytes = bytesOf(components);
        return reader.has(bytes) && reader.readBytes(addStream(name, components), bytes);
    }

    // `Word` has to be as large as a float, because `bytesOf` measures with that size.
    template <typename Word>
    bool readWords(std::vector<Word>& words, std::size_t perVertex) {
        if (!reader.has(bytesOf(perVertex)))
            return false;
        words.resize(vertexCount * perVertex);
        return reader.readAll(words);
    }

    bool readOptionalVectors(const std::string& name) {
        uint8_t isPresent = 0;
        return reader.readU8(isPresent) && (isPresent == 0 || readFloats(name, 3));
    }

    bool readSets(bool (StreamReader::*readSet)(unsigned)) {
        uint8_t count = 0;
        bool isRead = reader.readU8(count);
        for (unsigned set = 0; isRead && set < count; ++set)
            isRead = (this->*readSet)(set);
        return isRead;
    }

    bool readTextureCoordinates(unsigned set) {
        uint8_t components = 0;
        return reader.readU8(components) && components != 0 &&
               readFloats(nameOfSet(PROPERTY_NAME_TEXTURE_COORDS, set), components);
    }

    // The file packs a color into one word, while the stream gets four floats for it: vertex 2
    // starts at float 8.
    bool readColors(unsigned set) {
        std::vector<uint32_t> colors;
        if (!readWords(colors, 1))
            return false;
        float* const stream = addStream(nameOfSet(PROPERTY_NAME_COLORS, set), 4);
        for (std::size_t vertex = 0; vertex < colors.size(); ++vertex) {
            const Math::Vector4f rgba = Image::Color(colors[vertex]).toVector4f();
            std::memcpy(stream + 4 * vertex, &rgba, sizeof rgba);
        }
        return true;
    }

    // One count of influences holds for both streams, and the bones of all vertices come before
    // the first weight. Without skinning, the flag is the only byte.
    bool readSkinning() {
        uint8_t isSkinned = 0;
        uint8_t influences = 0;
        if (!reader.readU8(isSkinned))
            return false;
        return isSkinned == 0 || (reader.readU8(influences) && influences != 0 &&
                                  readInfluences(PROPERTY_NAME_BONES, influences) &&
                                  readInfluences(PROPERTY_NAME_WEIGHTS, influences));
    }

    bool readInfluences(const std::string& name, std::size_t influences) {
        if (influences >= minimumInfluences)
            return readFloats(name, influences);
        std::vector<float> values;
        if (!readWords(values, influences))
            return false;
        float* const stream = addStream(name, minimumInfluences);
        // With 2 influences, vertex 3 moves values 6 and 7 to floats 12 and 13. Floats 14 and 15
        // keep the zeros from `addStream`, so the added influences weigh nothing.
        for (std::size_t vertex = 0; vertex < vertexCount; ++vertex)
            std::copy_n(&values[vertex * influences], influences, stream + vertex * minimumInfluences);
        return true;
    }

    Reader& reader;
    GeometryHolder& geometry;
    uint32_t vertexCount = 0;
};

} // namespace

SmartPtr<Geometry> readGeometry(Reader& reader) {
    const SmartPtr<IndexBuffer> indices = readIndices(reader);
    if (!indices)
        return {};
    const SmartPtr<GeometryHolder> geometry(new GeometryHolder(indices));
    if (!StreamReader(reader, *geometry).readStreams())
        return {};
    return geometry;
}

} // namespace Mirath::ModelImporter
