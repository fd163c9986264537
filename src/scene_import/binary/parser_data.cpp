/*
 * Checks the header of a scene file, then walks the chunks behind it until the file ends. A
 * failure travels up as false to `readFile`, which logs where reading stopped unless an error was
 * reported on the way. Chunks with other tags are passed over by their length.
 */
#include "scene_import/binary/parser_data.h"

#include "core/logging/log_always.h"

#include <cinttypes>
#include <cstring>

namespace Mirath::ModelImporter {

using ParserData = Scene3DBinaryParser::ParserData;

void ParserData::readFile(const std::string& fileName) {
    if (!readHeader())
        return reportError("Scene3DBinaryParser: Invalid file format.");
    if (readTopLevel() || hasReportedError)
        return;
    Logging::logAlways(Logging::Priority::Error, "Core",
                       "Scene3DBinaryParser: '%s' is damaged: reading ended at byte %" PRIu64,
                       fileName.c_str(), reader.getLastGoodPosition());
}

bool ParserData::readHeader() {
    static constexpr char expectedSignature[] = "SCENE3D.binary";
    // The fields add up to the whole header: 31 + 4 + 4 + 1 + 24 = 64 bytes.
    char signature[31] = {};
    uint32_t version = 0;
    uint32_t reserved = 0;
    uint8_t handedness = 0;
    if (!reader.readBytes(signature, sizeof signature) || !reader.readU32(version) ||
        !reader.readU32(reserved) || !reader.readU8(handedness) || !reader.ignore<std::array<uint8_t, 24>>())
        return false;
    isLeftHanded = handedness != 0;
    // Compares 15 bytes, the closing zero included, so a longer signature with the same beginning
    // is refused. The other 16 bytes are not looked at.
    return std::memcmp(signature, expectedSignature, sizeof expectedSignature) == 0 && version == 1 &&
           reserved == 0;
}

bool ParserData::readTopLevel() {
    const auto readChunk = [this](Tag tag) {
        switch (tag) {
        case Tag::SceneColor:
            return readSceneColor();
        case Tag::MaterialList:
            return readStrictList(Tag::Material, &ParserData::readMaterial);
        case Tag::ObjectList:
            return readObjects();
        default:
            return skipEntry();
        }
    };
    // A single byte at the end is no damage.
    for (Tag tag{}; reader.has(sizeof tag);)
        if (!readTag(tag) || !readChunk(tag))
            return false;
    // A record that was passed over by its length may have led beyond the end.
    return !reader.hasFailed() && reader.has(0);
}

bool ParserData::readSceneColor() {
    uint64_t end = 0;
    return reader.readEnd(end) && reader.ignore<uint32_t>() && continueAt(end);
}

// The length does not count itself: if it lies at byte 100 and says 20, reading goes on at 124.
bool ParserData::skipEntry() {
    uint32_t length = 0;
    if (reader.readU32(length) && reader.has(length))
        return continueAt(reader.getPosition() + length);
    reportError("Scene3DBinaryParser: Could not skip undefined entry.");
    return false;
}

bool ParserData::readTag(Tag& tag) {
    return reader.readBytes(&tag, sizeof tag);
}

// An empty list passes. A record that runs beyond the list ends the loop too, and the last check
// then refuses it.
bool ParserData::readStrictList(Tag recordTag, RecordReader readRecord) {
    uint64_t end = 0;
    if (!reader.readEnd(end))
        return false;
    for (Tag tag{}; reader.getPosition() < end;)
        if (!readTag(tag) || tag != recordTag || !(this->*readRecord)())
            return false;
    return isAt(end);
}

// Gives true so that callers can return it directly. A position beyond the file shows up only at a
// later check or read.
bool ParserData::continueAt(uint64_t position) {
    reader.setPosition(position);
    return true;
}

void ParserData::reportError(const std::string& message) {
    hasReportedError = true;
    parser.reportError(message);
}

} // namespace Mirath::ModelImporter
