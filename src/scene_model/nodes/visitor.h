#pragma once

// Visitors over the rest of the scene model: a node's, buffer's or render target's `accept` calls the one
// operation of its own kind. Nothing descends by itself: a visitor walks a group's children on its own. A
// visitor overrides only the kinds it cares about.

#include "scene_model/fwd.h"

namespace Mirath::EngineModel {

class Visitor {
public:
    virtual ~Visitor() = default;

    virtual void onNode(Node& /*node*/) {}
    virtual void onGroup(Group& /*group*/) {}
    virtual void onGateGroup(GateGroup& /*group*/) {}
    virtual void onScene(Scene& /*scene*/) {}
    virtual void onCamera(Camera& /*camera*/) {}
    virtual void onDrawable(Drawable& /*drawable*/) {}
    virtual void onDirectionalLightSource(DirectionalLightSource& /*light*/) {}
    virtual void onPointLightSource(PointLightSource& /*light*/) {}
    virtual void onSpotLightSource(SpotLightSource& /*light*/) {}
    // No node dispatches here; for visitors that log groups while they walk them.
    virtual void onLogGroup(Group& /*group*/) {}
};

class BufferVisitor {
public:
    virtual ~BufferVisitor() = default;

    virtual void visit(Buffer& /*buffer*/) {}
    virtual void visit(VertexBuffer& /*buffer*/) {}
    virtual void visit(CompositeVertexBuffer& /*buffer*/) {}
    virtual void visit(PartVertexBuffer& /*buffer*/) {}
    virtual void visit(IndexBuffer& /*buffer*/) {}
};

class RenderTargetVisitor {
public:
    virtual ~RenderTargetVisitor() = default;

    virtual void onRenderTarget(RenderTarget& /*target*/) {}
    virtual void onRenderTargetExternalRender(RenderTargetExternalRender& /*target*/) {}
    virtual void onRenderTargetToTexture(RenderTargetToTexture& /*target*/) {}
    // No target dispatches here; for renderers, whose window is a target too.
    virtual void onScreenRenderTarget(RenderTarget& /*target*/) {}
};

} // namespace Mirath::EngineModel
