#pragma once

// The render side of a skeleton layer. Animations pose its own copy of the bones; it turns each pose into the
// "QEMatrixes" of its children and their materials. Owner and threads as for VisualLayer.

#include "ui/frame/bone_params.h"
#include "ui/visual_layers/visual_layer.h"

#include <atomic>

namespace Mirath::UIEngine {

class VisualLayerSkeleton : public VisualLayer, public DataInvalidator {
public:
    VisualLayerSkeleton();
    ~VisualLayerSkeleton() override;

    // Keeps a deep copy.
    void setSkeleton(const SmartPtr<Bone>& root);
    // It hears from the next `synchronize` on.
    void setBoneParamsChangeListener(const SmartPtr<BoneParamsChangeListener>& listener);
    // At once, until another is set. Needs no lock: a layer that was just taken off its surface has none.
    void silenceBoneParamsChangeListener() { isListenerSilenced = true; }
    [[nodiscard]] BoneParamsChangeListener* getBoneParamsChangeListener() const {
        return boneParamsListener.get();
    }
    void notifyBoneParamsChanged(const SmartPtr<Bone>& bone);

    // Both do nothing without a skeleton.
    void setBoneParams(const BoneParams& params) override;
    void getBoneParams(BoneParams& params) const override;
    void synchronize() override;

private:
    void resetMatricesOfChildren();
    void updateMatrices();
    [[nodiscard]] std::size_t writeMatrices(const SmartPtr<Property>& property) const;

    SmartPtr<Bone> skeleton;
    std::size_t skeletonRowCount = 0; // the least that "QEMatrixes" must have
    BoneParams boneParams;
    SmartPtr<BoneParamsChangeListener> boneParamsListener;
    SmartPtr<BoneParamsChangeListener> pendingBoneParamsListener = boneParamsListener;
    std::atomic<bool> isListenerSilenced = false;
    std::size_t matrixCount = 0; // the rows that the children's programs were made for
};

} // namespace Mirath::UIEngine
