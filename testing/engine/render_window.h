#pragma once

// A window with the engine's own context, current on this thread, and a renderer that draws into it.

#include "renderer/context/context_android_opengles2.h"
#include "renderer/opengl/render_factory.h"
#include "renderer/opengl/render_opengl.h"
#include "testing/engine/test_data_provider.h"
#include "testing/gl_window.h"

#include <memory>

struct RenderWindow : zel_testing::NativeWindow {
    explicit RenderWindow(int width = 16, int height = 16, bool keepsPrograms = false,
                          const Mirath::GraphicsEngine::ContextConfiguration& configuration = {})
        : NativeWindow(width, height), context(share()) {
        context.init(configuration);
        context.makeCurrent();
        provider->keepsPrograms = keepsPrograms;
        restartRender();
    }
    ~RenderWindow() {
        render.reset();
        context.makeDefaultCurrent();
    }

    // Another renderer in the same context; the one before is gone first.
    void restartRender() {
        render.reset();
        Mirath::GraphicsEngine::RenderFactoryOpenGL factory(usedProvider);
        render.reset(static_cast<Mirath::GraphicsEngine::RenderOpenGL*>(factory.createRender()));
        render->initInContext();
        render->surfaceWidth = context.getWidth();
        render->surfaceHeight = context.getHeight();
    }

    // From now on renderers ask this provider in place of the test's own.
    void useProvider(const Mirath::System::SmartPtr<Mirath::GraphicsEngine::RenderDataProvider>& other) {
        usedProvider = other;
        restartRender();
    }

    Mirath::System::SmartPtr<TestDataProvider> provider{new TestDataProvider()};
    Mirath::System::SmartPtr<Mirath::GraphicsEngine::RenderDataProvider> usedProvider = provider;
    Mirath::GraphicsEngine::ContextAndroidOpenGLES2 context;
    std::unique_ptr<Mirath::GraphicsEngine::RenderOpenGL> render;
};
