#pragma once

// The pose of a skeleton: entry i of each array belongs to the bone whose id is i. The arrays may differ in
// length. A plain value, free to copy between threads.

#include "core/math/quaternion.h"
#include "core/math/vector.h"

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Mirath::UIEngine {

class BoneParams {
public:
    // Ids are indices: no array is grown for a bone beyond this one.
    static constexpr std::int64_t maxBoneId = 65535;
    [[nodiscard]] static constexpr bool isValidBoneId(std::int64_t id) { return id >= 0 && id <= maxBoneId; }
    // Throws std::out_of_range for an id that is not valid.
    static void checkBoneId(std::int64_t id);

    static constexpr Math::Quaternionf defaultRotation = Math::Quaternionf::identity();
    static constexpr Math::Vector3f defaultTranslation{0, 0, 0};
    static constexpr Math::Vector3f defaultScale{1, 1, 1};

    BoneParams() = default;
    explicit BoneParams(std::size_t count);
    // These two fill all arrays up to the longest one.
    explicit BoneParams(std::vector<Math::Quaternionf> rotations);
    BoneParams(std::vector<Math::Quaternionf> rotations, std::vector<Math::Vector3f> translations);
    // The arrays keep their lengths.
    BoneParams(std::vector<Math::Quaternionf> rotations, std::vector<Math::Vector3f> translations,
               std::vector<Math::Vector3f> scales);

    void resize(std::size_t count);

    // Each grows its array as needed, and the two others with it. A negative index throws `Exception`, one
    // above `maxBoneId` std::out_of_range.
    void setRotation(int index, const Math::Quaternionf& rotation);
    void setTranslation(int index, const Math::Vector3f& translation);
    void setScale(int index, const Math::Vector3f& scale);

    // The default beyond the end of the array.
    [[nodiscard]] Math::Quaternionf getRotation(std::size_t index) const {
        return index < rotations.size() ? rotations[index] : defaultRotation;
    }
    [[nodiscard]] Math::Vector3f getTranslation(std::size_t index) const {
        return index < translations.size() ? translations[index] : defaultTranslation;
    }
    [[nodiscard]] Math::Vector3f getScale(std::size_t index) const {
        return index < scales.size() ? scales[index] : defaultScale;
    }

    [[nodiscard]] bool hasSameEntry(const BoneParams& other, std::size_t index) const {
        return getRotation(index) == other.getRotation(index) &&
               getTranslation(index) == other.getTranslation(index) &&
               getScale(index) == other.getScale(index);
    }

    std::vector<Math::Quaternionf> rotations;
    std::vector<Math::Vector3f> translations;
    std::vector<Math::Vector3f> scales;

private:
    template <typename T>
    void set(std::vector<T>& array, int index, T value);
    void growTo(std::size_t count);
};

} // namespace Mirath::UIEngine
