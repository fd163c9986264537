#pragma once

// What the Java tests of this folder see of the engine, through stage.i: they build objects, and a stage
// draws them as layers do.

#include "api/render/camera.h"
#include "api/render/geometry/geometry.h"
#include "api/render/material.h"
#include "api/render/render_callbacks.h"
#include "core/runtime/fast_mutex.h"
#include "platform/log/log_capture.h"
#include "scene_model/nodes/group.h"
#include "scene_model/properties/render_side.h"
#include "testing/engine/render_window.h"

#include <atomic>
#include <string>
#include <thread>
#include <vector>

namespace Qenx {

// A window and a scene, on the thread that makes it. Pictures are 0xFFRRGGBB, the bottom row first.
class Stage {
public:
    Stage(int width, int height, QERenderDataProvider* provider);

    void addCamera(const Camera& camera);
    // Drawn in this order.
    void add(const Geometry& geometry, const Material& material);
    void removeAll();
    // As a layer does: the renderer fills the texture.
    void setRenderer(const Texture2DAttachmentProperty& texture, RenderInterface* renderer);
    void restartRender() { window.restartRender(); }

    std::vector<int> draw();
    // Draws; throws when the picture is another one.
    void expect(const std::vector<int>& picture, int tolerance);
    // Draws; the sizes in bytes of what was uploaded to buffers.
    std::vector<int> drawAndListUploads();

    void setExternalRender(const SmartPtr<EngineModel::ExternalRenderInterface>& renderer);

private:
    void updateMaterials();

    const EngineModel::RenderSide renderSide;
    RenderWindow window;
    EngineModel::Group root;
    std::vector<SmartPtr<EngineModel::Camera>> cameras;
    std::vector<SmartPtr<EngineModel::Material>> materials; // one for each child of the root
    std::vector<SmartPtr<EngineModel::Material>> drawnMaterials;
    SmartPtr<EngineModel::RenderTargetExternalRender> externalTarget{
        new EngineModel::RenderTargetExternalRender};
    SmartPtr<EngineModel::ExternalRenderInterface> externalRender;
};

// A stage on a native thread, which draws until it is deleted. Each frame asks the material's video for a new
// one.
class RenderThread {
public:
    RenderThread(const Camera& camera, const Geometry& geometry, const Material& material,
                 const Texture2DAttachmentProperty& texture);
    ~RenderThread();

    void setRenderer(RenderInterface* renderer);
    [[nodiscard]] int getFrameCount() const { return frameCount; }

private:
    SmartPtr<EngineModel::ExternalRenderInterface> getRenderer();

    Mirath::Runtime::FastMutex mutex;
    SmartPtr<EngineModel::ExternalRenderInterface> nextRenderer;
    std::atomic<int> frameCount = 0;
    std::atomic<bool> stopped = false;
    std::thread thread;
};

// Counts what a property tells its listeners.
class Watcher : private Mirath::System::Listener<EngineModel::Property*> {
public:
    explicit Watcher(const Property& property) : watched(toNative<EngineModel::Property>(property)) {
        watched->addListener(this);
    }
    ~Watcher() override { watched->removeListener(this); }

    int takeCount() { return std::exchange(count, 0); }

private:
    void onNotify(EngineModel::Property*) override { ++count; }

    const SmartPtr<EngineModel::Property> watched;
    int count = 0;
};

// The platform's log from now on.
class Log {
public:
    [[nodiscard]] int countLinesWith(const std::string& text) const;

private:
    platform::LogCapture capture;
};

struct Engine {
    // A property of a kind that Java cannot make: "plain", "image", "native", "external" or "shader".
    static Property makeProperty(const std::string& kind);
    // With one vertex buffer that does not own its bytes.
    static Geometry makeForeignGeometry();
    // As an upload in the background leaves it.
    static void makeReadOnly(const Property& bitmapTexture);
    // Left, top, right and bottom of a video texture's visible part.
    static Vector4f getVisiblePart(const Property& videoTexture);
    static bool isFontLoaded(const std::string& name);
    static std::string getTextureFolder();

    // OpenGL ES for call-backs.
    static void clear(int color);
    static int getBoundVideoTexture();

    // Of this thread; the same for ever under a sanitizer.
    static long long getAllocationCount();
    // Calls both through their adapters.
    static void askForFrame(RenderInterface& renderer, SurfaceRenderer& updater);
};

} // namespace Qenx
