/*
 * Merges newer patches into the collected ones and hands back those that became invisible, so that
 * the caller decides when their buffers end.
 */
#include "scene_model/textures/texture_picture.h"

#include <algorithm>

namespace Mirath::EngineModel {

using Patch = Texture2DProperty::Patch;

std::vector<Patch> PatchedTextureChanges::addPatches(const std::vector<Patch>& newer) {
    std::vector<Patch> outdated;
    for (const Patch& patch : newer) {
        const Texture2DProperty::Region region = patch.getUploadRegion();
        // The origin alone excludes most of those that fill a texture one after the other.
        const auto covered = std::stable_partition(patches.begin(), patches.end(), [&](const Patch& older) {
            return older.originX < patch.originX || older.originY < patch.originY ||
                   !region.covers(older.getUploadRegion());
        });
        // The partition is stable because the remaining patches may overlap, and their order
        // decides which pixels end up on top.
        outdated.insert(outdated.end(), covered, patches.end());
        patches.erase(covered, patches.end());
    }
    // Added after the loop, so patches of one batch are not tested against each other.
    patches.insert(patches.end(), newer.begin(), newer.end());
    return outdated;
}

} // namespace Mirath::EngineModel
