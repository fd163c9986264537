#pragma once

// The page transition of a layer. While it is shown, it stands in the layer's group node in place of content
// and children, which wait here until it has ended. Under the model lock, as the layer.

#include "ui/base/fwd.h"

#include <vector>

namespace Mirath::UIEngine {

class TransitionPage {
public:
    using Group = EngineModel::Group;
    using Node = EngineModel::Node;

    // The layer's own; others may be shown as well.
    SmartPtr<Transition> own;
    SmartPtr<EngineModel::StencilProperty> stencil; // clips what is shown, if it wants to be clipped

    void show(Transition& transition, Group& groupNode, const Matrix4f& transformation);
    void hide(Group& groupNode);
    [[nodiscard]] bool isShown() const { return shown; }

    // While it is shown, the group node gets its children when it has ended.
    void dropWaiting() { waiting.clear(); }
    void addWaiting(const SmartPtr<Node>& node) { waiting.push_back(node); }

private:
    bool shown = false;
    std::vector<SmartPtr<Node>> waiting;
};

} // namespace Mirath::UIEngine
