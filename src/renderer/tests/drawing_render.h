#pragma once

// A renderer in the middle of drawing one item, as far as caches and commands can tell.

#include "renderer/opengl/render_opengl.h"

struct DrawingRender : Mirath::GraphicsEngine::RenderOpenGL {
    explicit DrawingRender(
        const Mirath::System::SmartPtr<Mirath::GraphicsEngine::RenderDataProvider>& provider)
        : RenderOpenGL(provider) {
        state.items.resize(1);
        currentDrawState = &state;
    }
    Mirath::Math::Vector2f getViewportSize() override { return {320, 200}; }

    Mirath::GraphicsEngine::DrawState state;
};
