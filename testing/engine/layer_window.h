#pragma once

// A surface of layers that draws into a window, on an engine that is started as an application starts it. The
// test's thread is the UI thread, and its message loop turns only while the test waits for something.

#include "shader_generation/builtin_programs/shader_sources.h"
#include "testing/engine/test_data_provider.h"
#include "testing/engine/text_label.h"
#include "testing/gl_window.h"
#include "testing/java_vm.h"
#include "ui/frame/context_attachment.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/startup/vi_engine_startup.h"
#include "ui/visual_layers/cameras/widget_layer_camera.h"

#include <gtest/gtest.h>

namespace zel_testing {

// Started for as long as it lives; there may be several.
struct StartedEngine {
    StartedEngine() {
        for (const auto& [name, source] : Mirath::EngineModel::BuiltinShaderSources::getEntries())
            provider->shaders[std::string(name)] = source;
        startup.startup(vm.applicationContext(), provider);
        registerTextServices();
    }
    ~StartedEngine() { startup.shutdown(); }

    JavaVm vm;
    Mirath::System::SmartPtr<TestDataProvider> provider{new TestDataProvider};
    Mirath::UIEngine::VIEngineStartupAndroid startup;
};

enum class Drawing { OnRenderThread, OnTimer };

inline void PrintTo(Drawing drawing, std::ostream* out) {
    *out << (drawing == Drawing::OnTimer ? "timer" : "render thread");
}

struct SurfaceOptions {
    int width = 64;
    int height = 64;
    Drawing drawing = Drawing::OnRenderThread;
    unsigned pacingMode = 2; // does not wait
    std::size_t backgroundThreads = 0;
    bool offscreen = false; // then the window stays empty
    Mirath::GraphicsEngine::ContextConfiguration configuration{.stencilSize = 8};
};

// `Kind` is LayersSurface or a class with the same constructor.
template <typename Kind>
struct SurfaceWindow : StartedEngine {
    explicit SurfaceWindow(const SurfaceOptions& options = {})
        : window(options.width, options.height),
          surface(new Kind(Mirath::Math::Vector2f(float(options.width), float(options.height)),
                           options.drawing == Drawing::OnRenderThread, options.pacingMode,
                           options.backgroundThreads)) {
        if (options.offscreen)
            attachToSurface(surface, options.width, options.height, options.configuration, nullptr);
        else
            attachToNativeWindow(surface, window.share(), options.configuration);
        surface->setSize(surface->getSize());
    }
    ~SurfaceWindow() {
        if (surface)
            surface->destroy();
    }

    [[nodiscard]] Mirath::UIEngine::WidgetLayer& root() const { return *surface->getRootLayer(); }

    // A new front-most child of `parent`, or of the root.
    template <typename Layer = Mirath::UIEngine::WidgetLayer, typename... Arguments>
    Mirath::System::SmartPtr<Layer>
    add(const Mirath::Math::Vector2f& position, const Mirath::Math::Vector2f& size,
        Mirath::UIEngine::WidgetLayer* parent = nullptr, const Arguments&... arguments) {
        const Mirath::System::SmartPtr<Layer> layer(new Layer(arguments...));
        layer->setPosition(position);
        layer->setSize(size);
        (parent != nullptr ? *parent : root()).addLayer(layer);
        return layer;
    }

    // Returns when all changes made so far are in the window.
    void waitUntilDrawn() {
        struct Drawn : Mirath::UIEngine::ChangesDrawnCallback {
            void onChangesDrawn() override { isDrawn = true; }
            bool isDrawn = false;
        };
        const Mirath::System::SmartPtr<Drawn> drawn(new Drawn);
        surface->addChangesDrawnListener(
            Mirath::System::SmartPtr<Mirath::UIEngine::ChangesDrawnCallback>(drawn));
        EXPECT_TRUE(vm.runUntil([&] { return drawn->isDrawn; })) << "no frame";
    }

    [[nodiscard]] Picture draw() {
        waitUntilDrawn();
        return window.picture();
    }

    NativeWindow window;
    Mirath::System::SmartPtr<Kind> surface;
};

using LayerWindow = SurfaceWindow<Mirath::UIEngine::LayersSurface>;

} // namespace zel_testing
