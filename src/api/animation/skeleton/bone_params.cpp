/*
 * Makes a skeleton's pose from a bone count or from arrays, copying the rotations by range into
 * the container that the engine's pose takes.
 */
#include "api/animation/skeleton/bone_params.h"

#include <cstddef>
#include <stdexcept>
#include <string>

namespace Qenx {

BoneParams::BoneParams(int count) {
    // Ids start at 0, hence the one extra entry; a negative count would become huge in the cast
    // below.
    if (count < 0 || count > maxBoneId + 1)
        throw std::length_error("Bone count " + std::to_string(count) + " is out of range");
    resize(std::size_t(count));
}

BoneParams::BoneParams(const std::vector<Quaternion>& rotations, const std::vector<Vector3f>& translations)
    : Pose({rotations.begin(), rotations.end()}, translations) {}

BoneParams::BoneParams(const std::vector<Quaternion>& rotations, const std::vector<Vector3f>& translations,
                       const std::vector<Vector3f>& scales)
    : Pose({rotations.begin(), rotations.end()}, translations, scales) {}

} // namespace Qenx
