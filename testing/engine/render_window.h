#pragma once

// A window with the engine's own context, current on this thread, and a renderer that draws into it.

#include "image/image.h"
#include "renderer/context/context_android_opengles2.h"
#include "renderer/opengl/render_data_provider.h"
#include "renderer/opengl/render_factory.h"
#include "renderer/opengl/render_opengl.h"
#include "testing/gl_window.h"

#include <map>
#include <memory>

// Knows the shaders and images that a test gives it.
class TestDataProvider final : public Mirath::GraphicsEngine::RenderDataProvider {
public:
    using Bytes = std::vector<char>;

    bool loadProgram(const std::string& vertexKey, const std::string& fragmentKey, Bytes& bytes) override {
        const auto program = programs.find({vertexKey, fragmentKey});
        if (program == programs.end())
            return false;
        bytes = program->second;
        return true;
    }
    void saveProgram(const std::string& vertexKey, const std::string& fragmentKey,
                     const Bytes& bytes) override {
        programs[{vertexKey, fragmentKey}] = bytes;
    }
    bool query() override { return false; }
    bool loadShaderData(const std::string& name, Bytes& bytes) override {
        const auto shader = shaders.find(name);
        if (shader == shaders.end())
            return false;
        bytes.assign(shader->second.begin(), shader->second.end());
        return true;
    }
    void update() override {}
    bool isProgramBinaryCacheEnabled() override { return keepsPrograms; }
    Mirath::System::SmartPtr<Mirath::Image::Image> loadImage(const std::string& name) override {
        return images[name];
    }

    std::map<std::string, std::string> shaders;
    std::map<std::pair<std::string, std::string>, Bytes> programs;
    std::map<std::string, Mirath::System::SmartPtr<Mirath::Image::Image>> images;
    bool keepsPrograms = false;
};

struct RenderWindow : zel_testing::NativeWindow {
    explicit RenderWindow(int width = 16, int height = 16, bool keepsPrograms = false)
        : NativeWindow(width, height), context(share()) {
        context.init();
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
        Mirath::GraphicsEngine::RenderFactoryOpenGL factory(provider);
        render.reset(static_cast<Mirath::GraphicsEngine::RenderOpenGL*>(factory.createRender()));
        render->initInContext();
        render->surfaceWidth = context.getWidth();
        render->surfaceHeight = context.getHeight();
    }

    Mirath::System::SmartPtr<TestDataProvider> provider{new TestDataProvider()};
    Mirath::GraphicsEngine::ContextAndroidOpenGLES2 context;
    std::unique_ptr<Mirath::GraphicsEngine::RenderOpenGL> render;
};
