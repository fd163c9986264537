/*
 * Does the reads that the typed fields build on, with bounds checked before the stream is touched.
 */
#include "scene_import/binary/scene3d_binary_reader.h"

namespace Mirath::ModelImporter {

using Reader = Scene3DBinaryParser::Scene3DBinaryReader;

bool Reader::readBytes(void* destination, uint64_t count) {
    failed = failed || !has(count) || (count != 0 && !readExactly(*stream, position, count, destination));
    // Moves on even after a failure; only `lastGoodPosition` stays behind, for the message about
    // damage.
    position += count;
    if (!failed)
        lastGoodPosition = position;
    return !failed;
}

bool Reader::readString(std::string& value) {
    uint16_t length = 0;
    if (!readU16(length) || !has(length))
        return false;
    value.resize(length);
    return readBytes(value.data(), length);
}

bool Reader::readEnd(uint64_t& end) {
    uint32_t length = 0;
    if (!readU32(length))
        return false;
    // Not checked against the file's size here.
    end = position + length;
    return true;
}

} // namespace Mirath::ModelImporter
