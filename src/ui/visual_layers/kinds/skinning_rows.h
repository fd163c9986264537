#pragma once

// The property "QEMatrixes", through which both sides of a skeleton layer give shaders the bones' matrices:
// the first three rows of each, from three times the bone's id on.

#include "scene_model/properties/typed_array_property.h"
#include "ui/animation/skeleton/bone.h"
#include "ui/base/fwd.h"

#include <algorithm>
#include <vector>

namespace Mirath::UIEngine {

using SkinningRows = EngineModel::TypedArrayProperty<Vector4f>;

[[nodiscard]] inline SmartPtr<Property> makeEmptySkinningRows() {
    return SmartPtr<Property>(new EngineModel::TypedArrayPropertyHolder<SkinningRows>(0));
}

// Null for no property, and for one of another kind.
[[nodiscard]] inline SkinningRows* findSkinningRows(const SmartPtr<Property>& property) {
    return property ? EngineModel::propertyCast<SkinningRows>(*property) : nullptr;
}

// With its subtree, parents first; none for null.
[[nodiscard]] inline std::vector<Bone*> collectBones(Bone* root) {
    std::vector<Bone*> bones;
    if (root != nullptr)
        root->collectBones(bones);
    return bones;
}

// Bones whose ids are not valid have no rows.
[[nodiscard]] inline std::size_t countSkinningRows(Bone* root) {
    int64_t largestId = -1;
    for (const Bone* const bone : collectBones(root)) {
        if (BoneParams::isValidBoneId(bone->getId()))
            largestId = std::max(largestId, bone->getId());
    }
    return 3 * std::size_t(largestId + 1);
}

} // namespace Mirath::UIEngine
