/*
 * Passes native bone changes on to the Java listener, through an adapter that the layer's body
 * keeps and the native layer calls.
 */
#include "api/vi/layer_kinds/layer_skeleton.h"

#include "ui/animation/skeleton/bone_params_change_listener.h"

namespace Qenx {

namespace {

class BoneParamsChangeListenerImpl final : public AdapterOf<Qenx::BoneParamsChangeListener>,
                                           public UIEngine::BoneParamsChangeListener {
public:
    using AdapterOf::AdapterOf;

    void onBoneParamsChanged(const SmartPtr<UIEngine::Bone>& skeleton) override {
        callInsideFrame([&](Qenx::BoneParamsChangeListener& listener) {
            // The Bone is a temporary, destroyed at the end of this statement, after the listener
            // has returned.
            listener.onBoneParamsChanged(Bone(makeHandle(skeleton)));
        });
    }

    // The engine's references to the listener interface are counted as references to the adapter
    // itself.
    void takeReference() override { retain(); }
    void dropReference() override { unref(); }
};

} // namespace

void VILayerSkeleton::setBoneParamsChangeListener(BoneParamsChangeListener* listener) {
    body().kindListener.replace(adapterOf<BoneParamsChangeListenerImpl>(listener), [this](auto* adapter) {
        native<Native>().setBoneParamsChangeListener(adapter);
    });
}

} // namespace Qenx
