#pragma once

// A layer whose tree of bones skins the geometry of its children. It draws nothing itself. Animations pose
// its partner's copy of the tree, never the application's bones. Owner and thread as for WidgetLayer.

#include "ui/animation/skeleton/bone.h"
#include "ui/widget_layers/widget_layer.h"

namespace Mirath::UIEngine {

class VisualLayerSkeleton;

class WidgetLayerSkeleton : public WidgetLayer,
                            public DataInvalidator,
                            public DataListenerInvalidator,
                            private Bone::BoneChangeListener {
public:
    WidgetLayerSkeleton();
    ~WidgetLayerSkeleton() override;

    [[nodiscard]] SmartPtr<VisualLayer> getVisualLayer() override;
    void syncWithVisualModel() override;
    [[nodiscard]] const char* getClassName() const override {
        return "Mirath::UIEngine::WidgetLayerSkeleton";
    }

    // Also writes the tree's skinning matrices into "QEMatrixes", which later changes of the bones do not.
    void setSkeleton(const SmartPtr<Bone>& root);
    [[nodiscard]] const SmartPtr<Bone>& getSkeleton() const { return skeleton; }
    // The new one hears from the next frame on. The old one gets no new call after this returns, nor after
    // the layer has ended; on a surface, a running one is waited for.
    void setBoneParamsChangeListener(BoneParamsChangeListener* listener);
    [[nodiscard]] BoneParamsChangeListener* getBoneParamsChangeListener() const {
        return boneParamsListener.get();
    }

private:
    void onBoneChanged(Bone* /*bone*/, unsigned /*change*/) override { DataInvalidator::invalidate(); }
    void installMatrices();
    void silenceListener();

    const SmartPtr<VisualLayerSkeleton> visualLayerSkeleton;
    SmartPtr<Bone> skeleton;
    SmartPtr<BoneParamsChangeListener> boneParamsListener;
};

} // namespace Mirath::UIEngine
