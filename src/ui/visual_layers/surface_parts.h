#pragma once

// All that a visual layer builds for its surface: on another one it begins with new parts. A base of
// VisualLayer, for that layer and its kinds alone.

#include "scene_model/nodes/group.h"
#include "ui/visual_layers/members/clip_passes.h"
#include "ui/visual_layers/members/filter_chain.h"
#include "ui/visual_layers/members/transition_page.h"

#include <memory>

namespace Mirath::UIEngine {

class SurfaceParts {
public:
    using Group = EngineModel::Group;
    using Drawable = EngineModel::Drawable;
    using Geometry = EngineModel::Geometry;
    using AttachmentTexture = EngineModel::Texture2DAttachmentProperty;

protected:
    // The root node holds the group node or the filter chain; the group node holds, in this order, the mask,
    // the content node, the children node and the unmask.
    SmartPtr<Group> groupNode;
    SmartPtr<Drawable> drawable;
    SmartPtr<UIMaterial> material;

private:
    friend class VisualLayer;

    SmartPtr<Group> rootNode;
    SmartPtr<Group> contentNode;

    SmartPtr<Group> childrenNode;    // with the first child
    uint32_t stencilLevel = 0;       // inside this layer's shape, where its children are drawn
    uint32_t parentStencilLevel = 0; // where its output is drawn
    SmartPtr<Property> skinningRows; // the parent's

    // Few layers have these.
    std::unique_ptr<ClipPasses> clipPasses;
    std::unique_ptr<FilterChain> filterChain;
    std::unique_ptr<TransitionPage> transitionPage;
};

} // namespace Mirath::UIEngine
