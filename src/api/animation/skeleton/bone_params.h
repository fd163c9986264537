#pragma once

// The pose of a skeleton, as Java builds and reads it: entry i belongs to the bone whose id is i. A plain
// value that its proxy owns, and that the engine takes as its own kind.

#include "api/base/value_types.h"
#include "ui/animation/skeleton/bone_params.h"

#include <vector>

namespace Qenx {

class BoneParams : public Mirath::UIEngine::BoneParams {
public:
    using Pose = Mirath::UIEngine::BoneParams;

    BoneParams() = default;
    BoneParams(const Pose& pose) : Pose(pose) {}
    // Throws std::length_error for more entries than there are valid ids, and for fewer than none.
    explicit BoneParams(int count);
    // Fills all arrays up to the longest one.
    explicit BoneParams(const std::vector<Quaternion>& rotations,
                        const std::vector<Vector3f>& translations = {});
    BoneParams(const std::vector<Quaternion>& rotations, const std::vector<Vector3f>& translations,
               const std::vector<Vector3f>& scales);

    [[nodiscard]] std::vector<Quaternion> getRotations() const {
        return {rotations.begin(), rotations.end()};
    }
    [[nodiscard]] const std::vector<Vector3f>& getTranslations() const { return translations; }
    [[nodiscard]] const std::vector<Vector3f>& getScales() const { return scales; }

    // These throw std::out_of_range for an index that is no valid id.
    void setRotation(int index, const Quaternion& rotation) { Pose::setRotation(checked(index), rotation); }
    void setTranslation(int index, const Vector3f& translation) {
        Pose::setTranslation(checked(index), translation);
    }
    void setScale(int index, const Vector3f& scale) { Pose::setScale(checked(index), scale); }

private:
    static int checked(int index) {
        checkBoneId(index);
        return index;
    }
};

} // namespace Qenx
