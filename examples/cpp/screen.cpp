/*
 * Ties a window, its OpenGL context and the engine's renderer together. The constructor makes the
 * context current before the renderer initialises in it, and adds one camera that maps window
 * pixels to the scene. A draw renders through that camera and then swaps the buffers.
 */
#include "examples/cpp/screen.h"

#include "core/math/transform.h"
#include "renderer/opengl/render_data_provider.h"
#include "renderer/opengl/render_factory.h"
#include "scene_model/nodes/camera.h"
#include "shader_generation/builtin_programs/shader_sources.h"

namespace demo {

using namespace Mirath::GraphicsEngine;
using Mirath::EngineModel::Camera;
using Mirath::System::SmartPtr;

namespace {

// Brings the built-in shaders. An application would add its own shaders and images here, and keep compiled
// programs from one run to the next.
class BuiltinShaders final : public RenderDataProvider {
public:
    bool loadShaderData(const std::string& name, std::vector<char>& bytes) override {
        const std::string_view source = Mirath::EngineModel::BuiltinShaderSources::find(name);
        // An empty source counts as not found.
        bytes.assign(source.begin(), source.end());
        return !source.empty();
    }
    SmartPtr<Mirath::Image::Image> loadImage(const std::string&) override { return {}; }

    bool isProgramBinaryCacheEnabled() override { return false; }
    bool loadProgram(const std::string&, const std::string&, std::vector<char>&) override { return false; }
    void saveProgram(const std::string&, const std::string&, const std::vector<char>&) override {}

    bool query() override { return false; }
    void update() override {}
};

} // namespace

Screen::Screen(int width, int height) : window(width, height) {
    context.init({.depthSize = 24, .sampleBuffers = 1, .samples = 4});
    context.makeCurrent();

    render.reset(RenderFactoryOpenGL(SmartPtr<RenderDataProvider>(new BuiltinShaders)).createRender());
    render->initInContext();
    render->surfaceWidth = width;
    render->surfaceHeight = height;
    render->simpleClipping = true;
    // The callback keeps this, so the screen must stay at its address while the renderer lives.
    render->setBufferAgeCallback([this](int& age) { return context.age(age); });
    cameras.push_back(makeCamera({float(width), float(height)}, 1, false));
}

Screen::~Screen() {
    // The renderer goes while its context is still current, since releasing OpenGL objects needs
    // one.
    render.reset();
    context.makeDefaultCurrent();
}

void Screen::draw(Mirath::EngineModel::Node& scene) {
    render->draw(scene, cameras);
    context.swapBuffers();
}

// For a size of 640 by 480, x runs from -1 to 1; y = 0 lands on 1 and y = 480 on -1, or the
// reverse for a texture. A z of 1000 becomes -1, the near end.
SmartPtr<Camera> makeCamera(const Mirath::Math::Vector2f& size, float pixelSize, bool forTexture) {
    using namespace Mirath::Math;
    // A window's first row is its top one, a texture's the one with the coordinate 0.
    const float up = forTexture ? -1 : 1;
    SmartPtr<Camera> camera(new Camera);
    // Only the viewport grows with pixelSize: 640 units at 2 fill 1280 pixels.
    camera->setViewport({}, size * pixelSize);
    camera->setProjection(translation({-1, up, 0}) * scaling({2 / size.x, -2 * up / size.y, -0.001F}));
    return camera;
}

} // namespace demo
