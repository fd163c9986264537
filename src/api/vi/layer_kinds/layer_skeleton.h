#pragma once

// The handle of a layer whose bones skin its children, and the listener of its poses. Owner and thread as for
// VILayer; Java implements and owns the listener.

#include "api/animation/skeleton/bone.h"
#include "api/base/adapter.h"
#include "api/vi/layer.h"
#include "ui/widget_layers/kinds/widget_layer_skeleton.h"

namespace Qenx {

// Called on the thread that drives the frames, under the model lock.
class BoneParamsChangeListener : public AdapterOwner {
public:
    // The handle lives during the call.
    virtual void onBoneParamsChanged(const Bone& root) = 0;
    virtual ~BoneParamsChangeListener() = default;
};

class VILayerSkeleton : public VILayer {
public:
    using Native = UIEngine::WidgetLayerSkeleton;

    VILayerSkeleton() : VILayer(makeBound<Native>()) {}
    ~VILayerSkeleton() override { setBoneParamsChangeListener(nullptr); }

    void setSkeleton(const Bone& root) { hold<Native>()->setSkeleton(toNative<UIEngine::Bone>(root)); }
    [[nodiscard]] Bone getSkeleton() const { return Bone(makeHandle(native<Native>().getSkeleton())); }
    // Null removes it.
    void setBoneParamsChangeListener(BoneParamsChangeListener* listener);
};

} // namespace Qenx
