#pragma once

// The render side of a skeleton layer. Animations pose its own copy of the bones; it turns each pose into the
// "QEMatrixes" that it lends its children. Owner and threads as for VisualLayer.

#include "ui/animation/skeleton/bone_params.h"
#include "ui/visual_layers/kinds/skinning_rows.h"
#include "ui/visual_layers/visual_layer.h"

#include <atomic>

namespace Mirath::UIEngine {

class VisualLayerSkeleton : public VisualLayer, public DataInvalidator {
public:
    VisualLayerSkeleton();
    ~VisualLayerSkeleton() override;

    // Keeps a deep copy. Bones that the application has not moved since the last call stay where animations
    // have moved them: within their parents, or in the world if the application has placed them there.
    void setSkeleton(const SmartPtr<Bone>& root);
    void setBoneParamsChangeListener(const SmartPtr<BoneParamsChangeListener>& listener);
    // At once, until another is set. Needs no lock: a layer that was just taken off its surface has none.
    void silenceBoneParamsChangeListener() { isListenerSilenced = true; }

    // Both do nothing without a skeleton.
    void setBoneParams(const BoneParams& params) override;
    void getBoneParams(BoneParams& params) const override;
    void synchronize() override;
    [[nodiscard]] SmartPtr<Property> getSkinningRows() const override { return rows; }

protected:
    void startAnew() override;

private:
    void updateSkinningRows();

    SmartPtr<Bone> skeleton;
    SmartPtr<Bone> lent; // a copy of it for the listener, who may change it; if there, it is what is shown
    std::size_t rowCount = 0;
    SmartPtr<SkinningRows> rows; // which the renderer reads; another object when the count changes
    BoneParams boneParams;
    SmartPtr<BoneParamsChangeListener> boneParamsListener;
    std::atomic<bool> isListenerSilenced = false;
};

} // namespace Mirath::UIEngine
