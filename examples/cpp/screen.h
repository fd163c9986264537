#pragma once

// A window that the engine draws into, with its context and renderer. Whatever is drawn goes before the
// screen does.

#include "renderer/context/context_android_opengles2.h"
#include "renderer/opengl/render_opengl.h"
#include "testing/gl_window.h"

#include <memory>

namespace demo {

class Screen {
public:
    Screen(int width, int height);
    ~Screen();

    void draw(Mirath::EngineModel::Node& scene);
    // From now on the engine draws only what changed, and around it what shares a tile of 32 pixels.
    void redrawOnlyChanges() { render->partialUpdateEnabled = true; }
    // What it drew for the last picture; counted from the bottom left.
    [[nodiscard]] const Mirath::GraphicsEngine::ScissorRect& getRedrawnArea() const {
        return render->scissorRect;
    }

    [[nodiscard]] zel_testing::Picture getPicture() const { return window.picture(); }
    [[nodiscard]] const Mirath::GraphicsEngine::GLConnectionInfo& getConnectionInfo() const {
        return render->glConnectionInfo;
    }

private:
    zel_testing::NativeWindow window;
    Mirath::GraphicsEngine::ContextAndroidOpenGLES2 context{window.share()};
    std::unique_ptr<Mirath::GraphicsEngine::Render> render;
    Mirath::GraphicsEngine::Render::CameraList cameras;
};

// Sees the plane z = 0 from (0, 0) at the top left to `size`, and 1000 pixels in front of it and behind it.
// `pixelSize` is how many pixels of its target one unit takes, to each side.
[[nodiscard]] Mirath::System::SmartPtr<Mirath::EngineModel::Camera>
makeCamera(const Mirath::Math::Vector2f& size, float pixelSize, bool forTexture);

} // namespace demo
