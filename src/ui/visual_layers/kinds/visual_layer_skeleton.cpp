#include "ui/visual_layers/kinds/visual_layer_skeleton.h"

#include "ui/animation/skeleton/bone_params_change_listener.h"
#include "ui/base/layer_property_names.h"
#include "ui/visual_layers/kinds/skinning_rows.h"

#include <utility>

namespace Mirath::UIEngine {

VisualLayerSkeleton::VisualLayerSkeleton() : VisualLayer(false) {
    DataInvalidator::attach(this, true);
}

VisualLayerSkeleton::~VisualLayerSkeleton() = default;

void VisualLayerSkeleton::setSkeleton(const SmartPtr<Bone>& root) {
    skeleton = root ? root->clone(true) : root;
    boneParams = {};
    if (skeleton) {
        skeletonRowCount = countSkinningRows(*skeleton);
        skeleton->getLocalOffsetTransformParams(boneParams);
    }
    DataInvalidator::invalidate();
}

void VisualLayerSkeleton::setBoneParamsChangeListener(const SmartPtr<BoneParamsChangeListener>& listener) {
    if (isListenerSilenced.exchange(false))
        boneParamsListener = nullptr;
    pendingBoneParamsListener = listener;
    DataInvalidator::invalidate();
}

void VisualLayerSkeleton::notifyBoneParamsChanged(const SmartPtr<Bone>& bone) {
    if (bone && boneParamsListener && !isListenerSilenced)
        boneParamsListener->onBoneParamsChanged(bone);
}

void VisualLayerSkeleton::setBoneParams(const BoneParams& params) {
    if (!skeleton)
        return;
    boneParams = params;
    skeleton->setLocalOffsetTransform(boneParams);
    failures.guard("a skeleton's listener", [this] { notifyBoneParamsChanged(skeleton); });
    updateMatrices();
}

void VisualLayerSkeleton::getBoneParams(BoneParams& params) const {
    if (skeleton)
        params = boneParams;
}

void VisualLayerSkeleton::synchronize() {
    const bool dataChanged = DataInvalidator::isInvalid();
    const bool childrenChanged = ChildrenInvalidator::isInvalid();
    if (dataChanged)
        boneParamsListener = pendingBoneParamsListener;
    VisualLayer::synchronize();

    const bool skeletonRemoved = !skeleton && matrixCount != 0;
    if (childrenChanged || skeletonRemoved)
        resetMatricesOfChildren();
    if (childrenChanged || dataChanged)
        updateMatrices();
}

// A layer takes values only for the names that it has.
void VisualLayerSkeleton::resetMatricesOfChildren() {
    const SmartPtr<Property> none = makeEmptySkinningRows();
    for (const SmartPtr<VisualLayer>& child : children) {
        child->setCustomProperty(PROPERTY_NAME_MATRIXES, none, nullptr);
        child->markMaterialDirty();
    }
    matrixCount = 0;
}

void VisualLayerSkeleton::updateMatrices() {
    const SmartPtr<Property>& matrices = getProperty(PROPERTY_NAME_MATRIXES);
    if (!skeleton || !matrices)
        return;
    const std::size_t count = writeMatrices(matrices);
    const bool countChanged = std::exchange(matrixCount, count) != count; // it is part of a program's text
    materialDirty |= countChanged;
    for (const SmartPtr<VisualLayer>& child : children) {
        child->registerPropertyValue(PROPERTY_NAME_MATRIXES, matrices, 0);
        child->setPropertyOfMaterials(PROPERTY_NAME_MATRIXES, matrices);
        if (countChanged)
            child->markMaterialDirty();
    }
}

// Gives the number of rows; 0 for a property of another kind, which stays as it is.
std::size_t VisualLayerSkeleton::writeMatrices(const SmartPtr<Property>& property) const {
    SkinningRows* const rows = findSkinningRows(property);
    if (rows == nullptr)
        return 0;
    if (rows->getCapacity() < skeletonRowCount)
        rows->getArray().resize(skeletonRowCount);
    if (rows->getCount() < skeletonRowCount)
        rows->setCount(skeletonRowCount);
    skeleton->collectSkinningMatrices(rows->getArray());
    rows->notifyListeners();
    return rows->getCount();
}

} // namespace Mirath::UIEngine
