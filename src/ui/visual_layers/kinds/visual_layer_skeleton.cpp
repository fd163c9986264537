/*
 * Keeps a copy of the application's bones, poses it, and turns it into matrix rows that the
 * children's materials read. `setSkeleton` and `setBoneParams` change the copy at once but only
 * mark the data aspect; `synchronize` then fills the rows. They come from `lent` if the listener
 * was given a copy, and otherwise from `skeleton`.
 */
#include "ui/visual_layers/kinds/visual_layer_skeleton.h"

#include "ui/animation/skeleton/bone_params_change_listener.h"

namespace Mirath::UIEngine {

// A tree with other bones gets another copy. Those that were there before stay where they are shown, unless
// they were moved since.
static void follow(SmartPtr<Bone>& copy, const SmartPtr<Bone>& root) {
    // A copy that can follow stays the same object, which is how `setSkeleton` tells an update
    // from a replacement.
    if (copy && root && copy->followTree(*root))
        return;
    const SmartPtr<Bone> former = copy;
    copy = root ? root->clone(true) : root;
    const std::vector<Bone*> originals = collectBones(root.get());
    const std::vector<Bone*> copies = collectBones(copy.get());
    // Copy and original are paired by index, as a deep clone has its bones in the same order. The
    // test before the decrement lets the unsigned index end at 0: three bones give 2, 1, 0.
    for (std::size_t i = copies.size(); i-- > 0;)
        copies[i]->follow(*originals[i], former ? former->findBoneById(originals[i]->getId()) : nullptr);
}

VisualLayerSkeleton::VisualLayerSkeleton() : VisualLayer(false) {
    DataInvalidator::attach(this, true);
}

VisualLayerSkeleton::~VisualLayerSkeleton() = default;

void VisualLayerSkeleton::setSkeleton(const SmartPtr<Bone>& root) {
    const SmartPtr<Bone> former = skeleton;
    follow(skeleton, root);
    if (skeleton != former) {
        // The old parameters belong to other bones, so they are emptied before the pose of the new
        // copy is read.
        rowCount = countSkinningRows(skeleton.get());
        boneParams = {};
    }
    if (skeleton)
        skeleton->getPose(boneParams);
    // With a null skeleton this sets `lent` to null too, so that no former bones remain on show.
    if (lent)
        follow(lent, skeleton);
    DataInvalidator::invalidate();
}

void VisualLayerSkeleton::setBoneParamsChangeListener(const SmartPtr<BoneParamsChangeListener>& listener) {
    boneParamsListener = listener;
    isListenerSilenced = false;
}

void VisualLayerSkeleton::setBoneParams(const BoneParams& params) {
    if (!skeleton)
        return;
    // Needs the former parameters beside the new ones, so `boneParams` may be overwritten only
    // afterwards.
    skeleton->changePose(boneParams, params);
    boneParams = params;
    DataInvalidator::invalidate();
    if (!boneParamsListener || isListenerSilenced) {
        // Without a listener to change it, the lent copy would hide the pose of `skeleton`.
        lent.reset();
        return;
    }
    // Brought to the new pose before the listener sees it. What the listener changes stays in this
    // copy and does not flow back into `skeleton`.
    follow(lent, skeleton);
    failures.guard("a skeleton's listener", [this] { boneParamsListener->onBoneParamsChanged(lent); });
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
    // Missing rows count as 0, so after `startAnew` a skeleton of 12 rows gets a new object, while
    // 12 against 12 refills the old one.
    if (rowCount != (rows ? rows->getCount() : 0)) {
        rows.reset(rowCount != 0 ? new EngineModel::TypedArrayPropertyHolder<SkinningRows>(rowCount)
                                 : nullptr);
        // Their materials may still have the former object and must fetch the new one.
        for (const SmartPtr<VisualLayer>& child : children)
            child->MaterialInvalidator::invalidate();
    }
    if (!rows)
        return;
    (lent ? lent : skeleton)->collectSkinningMatrices(rows->getArray());
    // The array was filled in place, which the property cannot notice by itself.
    rows->notifyListeners();
}

} // namespace Mirath::UIEngine
