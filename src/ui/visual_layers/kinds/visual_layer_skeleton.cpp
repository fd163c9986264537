#include "ui/visual_layers/kinds/visual_layer_skeleton.h"

#include "ui/animation/skeleton/bone_params_change_listener.h"

#include <unordered_map>

namespace Mirath::UIEngine {

VisualLayerSkeleton::VisualLayerSkeleton() : VisualLayer(false) {
    DataInvalidator::attach(this, true);
}

VisualLayerSkeleton::~VisualLayerSkeleton() = default;

void VisualLayerSkeleton::setSkeleton(const SmartPtr<Bone>& root) {
    skeleton = root ? root->clone(true) : root;
    rowCount = skeleton ? countSkinningRows(*skeleton) : 0;
    boneParams = {};
    if (skeleton)
        skeleton->getLocalOffsetTransformParams(boneParams);
    DataInvalidator::invalidate();
}

void VisualLayerSkeleton::updateSkeleton(const SmartPtr<Bone>& root) {
    const SmartPtr<Bone> former = skeleton;
    const BoneParams formerParams = boneParams;
    setSkeleton(root);
    if (!former || !skeleton)
        return;

    std::vector<Bone*> bones;
    former->collectBones(bones);
    std::unordered_map<uint64_t, const Bone*> formerBones;
    for (const Bone* const bone : bones)
        formerBones.emplace(bone->getCopiedRevision(), bone);

    bones.clear();
    skeleton->collectBones(bones);
    for (Bone* const bone : bones) {
        const auto unchanged = formerBones.find(bone->getCopiedRevision());
        if (unchanged == formerBones.end())
            continue;
        bone->setLocalTransform(unchanged->second->getLocalTransform());
        if (!BoneParams::isValidBoneId(bone->getId()))
            continue;
        const auto index = int(bone->getId());
        boneParams.setRotation(index, formerParams.getRotation(std::size_t(index)));
        boneParams.setTranslation(index, formerParams.getTranslation(std::size_t(index)));
        boneParams.setScale(index, formerParams.getScale(std::size_t(index)));
    }
}

void VisualLayerSkeleton::setBoneParamsChangeListener(const SmartPtr<BoneParamsChangeListener>& listener) {
    boneParamsListener = listener;
    isListenerSilenced = false;
}

void VisualLayerSkeleton::setBoneParams(const BoneParams& params) {
    if (!skeleton)
        return;
    boneParams = params;
    skeleton->setLocalOffsetTransform(boneParams);
    DataInvalidator::invalidate();
    if (boneParamsListener && !isListenerSilenced)
        failures.guard("a skeleton's listener",
                       [this] { boneParamsListener->onBoneParamsChanged(skeleton); });
}

void VisualLayerSkeleton::getBoneParams(BoneParams& params) const {
    if (skeleton)
        params = boneParams;
}

void VisualLayerSkeleton::startAnew() {
    rows.reset(); // which children may take to other surfaces
    VisualLayer::startAnew();
}

void VisualLayerSkeleton::synchronize() {
    if (DataInvalidator::isInvalid())
        updateSkinningRows();
    VisualLayer::synchronize();
}

void VisualLayerSkeleton::updateSkinningRows() {
    if (rowCount != (rows ? rows->getCount() : 0)) {
        rows.reset(rowCount != 0 ? new EngineModel::TypedArrayPropertyHolder<SkinningRows>(rowCount)
                                 : nullptr);
        for (const SmartPtr<VisualLayer>& child : children)
            child->MaterialInvalidator::invalidate();
    }
    if (!rows)
        return;
    skeleton->collectSkinningMatrices(rows->getArray());
    rows->notifyListeners();
}

} // namespace Mirath::UIEngine
