#include "ui/visual_layers/kinds/visual_layer_skeleton.h"

#include "ui/animation/skeleton/bone_params_change_listener.h"

#include <unordered_map>

namespace Mirath::UIEngine {

VisualLayerSkeleton::VisualLayerSkeleton() : VisualLayer(false) {
    DataInvalidator::attach(this, true);
}

VisualLayerSkeleton::~VisualLayerSkeleton() = default;

void VisualLayerSkeleton::setSkeleton(const SmartPtr<Bone>& root) {
    skeleton.reset();
    updateSkeleton(root);
}

void VisualLayerSkeleton::updateSkeleton(const SmartPtr<Bone>& root) {
    const SmartPtr<Bone> former = skeleton;
    skeleton = root ? root->clone(true) : root;
    rowCount = skeleton ? countSkinningRows(*skeleton) : 0;
    if (former && skeleton)
        keepPlaces(*former, *root);
    boneParams = {};
    if (skeleton)
        skeleton->getPose(boneParams);
    DataInvalidator::invalidate();
}

void VisualLayerSkeleton::keepPlaces(Bone& former, Bone& root) {
    std::unordered_map<uint64_t, const Bone*> formerBones;
    for (const Bone* const bone : collectBones(former))
        formerBones.emplace(bone->getCopiedRevision(), bone);

    const std::vector<Bone*> originals = collectBones(root);
    const std::vector<Bone*> copies = collectBones(*skeleton);
    for (std::size_t i = 0; i < copies.size(); ++i) {
        const auto unmoved = formerBones.find(copies[i]->getCopiedRevision());
        const Bone& placed = unmoved != formerBones.end() ? *unmoved->second : *originals[i];
        if (originals[i]->isPlacedInWorld())
            copies[i]->setWorldTransform(placed.getWorldTransform());
        else
            copies[i]->setLocalTransform(placed.getLocalTransform());
    }
}

void VisualLayerSkeleton::setBoneParamsChangeListener(const SmartPtr<BoneParamsChangeListener>& listener) {
    boneParamsListener = listener;
    isListenerSilenced = false;
}

void VisualLayerSkeleton::setBoneParams(const BoneParams& params) {
    if (!skeleton)
        return;
    skeleton->changePose(boneParams, params);
    boneParams = params;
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
