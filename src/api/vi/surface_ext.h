#pragma once

// The engine's surface behind a VISurface: it has one screen for the application's widgets, and the handles
// of its root layer and its default camera. Its body owns it. UI thread only.

#include "api/vi/context_bound.h"
#include "api/vi/surface_configuration.h"
#include "ui/widgets/surface.h"

#include <memory>
#include <string>

namespace Qenx {

class VILayer;
class VILayerCamera;
class VISurface;

class VISurfaceExt final : public UIEngine::Surface, private UIEngine::AtTerminateCallback {
public:
    VISurfaceExt(const UIEngine::Vector2f& size, const SurfaceConfiguration& configuration);
    ~VISurfaceExt() override;

    // Null for null, for a surface that Java did not make, and when its handle has ended.
    [[nodiscard]] static VISurface* getSurfaceObject(const UIEngine::LayersSurface* surface);
    // For a call into the layer's surface that can run Java, which may delete it. Empty in the same cases.
    [[nodiscard]] static SmartPtr<VISurfaceExt> holdSurfaceOf(const UIEngine::WidgetLayer& layer);

    void setUserData(void* data) { userData = data; }
    [[nodiscard]] void* getUserData() const { return userData; }

    [[nodiscard]] UIEngine::Screen& getRootScreen() const { return *rootScreen; }
    [[nodiscard]] VILayer& getRootLayerObject() const { return *rootLayerObject; }
    [[nodiscard]] VILayerCamera& getDefaultCameraObject() const { return *defaultCameraObject; }

    // The window gains or loses the focus, which comes back to the top-level widget that had it.
    void setFocus(bool focused);
    void requestUpdateForScreenshot() override;

private:
    void init();
    void onTerminate(const std::string& message) override;
    [[nodiscard]] SmartPtr<UIEngine::Widget> getLastFocusedTopWidget() const;

    SmartPtr<UIEngine::Screen> rootScreen;
    Mirath::System::WeakPtr<UIEngine::Widget> lastFocusedWidget;
    void* userData = nullptr;
    std::unique_ptr<VILayer> rootLayerObject;
    std::unique_ptr<VILayerCamera> defaultCameraObject;
};

} // namespace Qenx
