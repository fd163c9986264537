#pragma once

// All that a visual layer builds for its surface: on another one it begins with new parts. A base of
// VisualLayer, for that layer and its kinds alone.

#include "scene_model/nodes/group.h"
#include "ui/visual_layers/members/clip_passes.h"

#include <memory>
#include <vector>

namespace Mirath::UIEngine {

struct SurfaceParts {
    using Group = EngineModel::Group;
    using Drawable = EngineModel::Drawable;
    using Geometry = EngineModel::Geometry;
    using AttachmentTexture = EngineModel::Texture2DAttachmentProperty;
    using Stencil = SmartPtr<EngineModel::StencilProperty>;
    using Target = SmartPtr<EngineModel::RenderTargetToTexture>;

    SmartPtr<UIMaterial> material;
    uint32_t stencilLevel = 0;       // inside this layer's shape, where its children are drawn
    uint32_t parentStencilLevel = 0; // where its output is drawn
    SmartPtr<Transition> transition;
    bool generatorRemoved = false; // the drawables still have its shape

    // The root node holds the group node or the filter chain; the group node holds, in this order, the mask,
    // the content node, the children node and the unmask.
    Stencil contentStencil;
    SmartPtr<Group> rootNode;
    SmartPtr<Group> groupNode;
    SmartPtr<Drawable> drawable;
    SmartPtr<Group> contentNode;
    std::vector<SmartPtr<EngineModel::Node>> savedGroupChildren;
    bool transitionShown = false; // the group node's children wait in savedGroupChildren
    SmartPtr<Material> outputMaterial;
    Stencil outputStencil;
    Stencil transitionStencil;
    SmartPtr<EngineModel::Scene> filterContentScene;
    SmartPtr<Geometry> clipGeometry;
    std::unique_ptr<ClipPasses> clipPasses; // once it has clipped
    SmartPtr<Group> childrenNode{new Group};

    SmartPtr<AttachmentTexture> filterDepthTexture;
    SmartPtr<Property> skinningRows; // the parent's
    SmartPtr<AttachmentTexture> filterTexture0;
    SmartPtr<AttachmentTexture> filterTexture1;
    Target filterTarget0; // the content, into texture 0
    Target filterTarget1; // into texture 1
    Target filterTarget2; // into texture 0 again, without the depth texture
};

} // namespace Mirath::UIEngine
