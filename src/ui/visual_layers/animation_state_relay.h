#pragma once

// Passes on to a widget layer or a widget what its partner says on the thread that draws. It is a member and
// no base: a destructor rewrites its object's table of virtual functions before it can take the model lock.

#include "ui/visual_layers/visual_layer.h"

namespace Mirath::UIEngine {

template <typename Owner, void (Owner::*onChanged)(bool)>
class AnimationStateRelay final : public VisualLayer::AnimationStateListener {
public:
    explicit AnimationStateRelay(Owner& owner) : owner(owner) {}
    void onVisualLayerAnimationsStateChanged(bool animating) override { (owner.*onChanged)(animating); }

private:
    Owner& owner;
};

} // namespace Mirath::UIEngine
