#include "ui/visual_layers/kinds/visual_layer_skeleton.h"

#include "ui/animation/skeleton/bone_params_change_listener.h"

namespace Mirath::UIEngine {

static bool isTwin(const Bone* copy, const Bone* original) {
    return copy->isCopyOf(*original) && copy->getBonesCount() == original->getBonesCount();
}

VisualLayerSkeleton::VisualLayerSkeleton() : VisualLayer(false) {
    DataInvalidator::attach(this, true);
}

VisualLayerSkeleton::~VisualLayerSkeleton() = default;

void VisualLayerSkeleton::setSkeleton(const SmartPtr<Bone>& root) {
    const std::vector<Bone*> originals = collectBones(root.get());
    const SmartPtr<Bone> former = skeleton;
    std::vector<Bone*> copies = collectBones(former.get());
    std::vector<Bone*> shown = copies;
    if (!std::ranges::equal(copies, originals, isTwin)) {
        skeleton = root ? root->clone(true) : root;
        rowCount = countSkinningRows(skeleton.get());
        boneParams = {};
        copies = collectBones(skeleton.get());
        shown.clear();
        for (const Bone* const bone : originals)
            shown.push_back(former ? former->findBoneById(bone->getId()) : nullptr);
    }
    for (std::size_t i = copies.size(); i-- > 0;)
        copies[i]->follow(*originals[i], shown[i]);
    if (skeleton)
        skeleton->getPose(boneParams);
    DataInvalidator::invalidate();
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
