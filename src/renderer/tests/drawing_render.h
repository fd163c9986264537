#pragma once

// A renderer in the middle of drawing one item, as far as caches and commands can tell.

#include "renderer/opengl/render_opengl.h"
#include "testing/engine/render_window.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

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

// Such a renderer, whose calls of OpenGL ES can be captured.
class DrawingTest : public testing::Test {
protected:
    static constexpr int windowSize = 8;

    DrawingTest() { render.initInContext(); }

    const zel_testing::RecordingLibrary recording;
    RenderWindow window{windowSize, windowSize};
    DrawingRender render{window.provider};
};
