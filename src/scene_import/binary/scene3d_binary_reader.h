#pragma once

// The fields of a binary scene file, one after the other: little-endian and without padding. It never asks
// its stream for more than the stream has, and after one failed read all fail. It lives for one parse.

#include "core/math/quaternion.h"
#include "core/math/vector.h"
#include "scene_import/scene3d_binary_parser.h"

#include <bit>
#include <type_traits>

namespace Mirath::ModelImporter {

static_assert(std::endian::native == std::endian::little, "fields are copied as they lie in the file");
static_assert(sizeof(Math::Vector3f) == 12 && sizeof(Math::Quaternionf) == 16);

class Scene3DBinaryParser::Scene3DBinaryReader : private System::NonCopyable {
public:
    explicit Scene3DBinaryReader(const SmartPtr<System::Stream>& stream)
        : stream(stream), size(stream->getLength()) {}

    [[nodiscard]] uint64_t getPosition() const { return position; }
    // It may lie beyond the end.
    void setPosition(uint64_t newPosition) { position = newPosition; }
    // To be asked before anything is allocated for a count that the file names.
    [[nodiscard]] bool has(uint64_t bytes) const { return position <= size && bytes <= size - position; }
    // Where the last good read ended: unlike the position, always inside the file.
    [[nodiscard]] uint64_t getLastGoodPosition() const { return lastGoodPosition; }
    [[nodiscard]] bool hasFailed() const { return failed; }

    [[nodiscard]] bool readU8(uint8_t& value) { return readBytes(&value, sizeof value); }
    [[nodiscard]] bool readU16(uint16_t& value) { return readBytes(&value, sizeof value); }
    [[nodiscard]] bool readU32(uint32_t& value) { return readBytes(&value, sizeof value); }
    [[nodiscard]] bool readFloat(float& value) { return readBytes(&value, sizeof value); }
    [[nodiscard]] bool readVector3(Math::Vector3f& value) { return readBytes(&value, sizeof value); }
    [[nodiscard]] bool readQuaternion(Math::Quaternionf& value) { return readBytes(&value, sizeof value); }
    [[nodiscard]] bool readString(std::string& value);
    // A chunk's length, as the position where the chunk ends.
    [[nodiscard]] bool readEnd(uint64_t& end);
    template <typename T>
    [[nodiscard]] bool readAll(std::vector<T>& values) {
        static_assert(std::is_trivially_copyable_v<T>);
        return readBytes(values.data(), values.size() * sizeof(T));
    }
    // A field that means nothing.
    template <typename Field>
    [[nodiscard]] bool ignore() {
        Field field{};
        return readBytes(&field, sizeof field);
    }
    [[nodiscard]] bool readBytes(void* destination, uint64_t count);

private:
    const SmartPtr<System::Stream> stream;
    const uint64_t size;
    uint64_t position = 0;
    uint64_t lastGoodPosition = 0;
    bool failed = false;
};

} // namespace Mirath::ModelImporter
