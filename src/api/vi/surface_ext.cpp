/*
 * Sets up the engine's surface with a named root layer, handles for that layer and the default
 * camera, and one screen for widgets. It also carries the focus across window changes: on a loss
 * it remembers the deepest focused widget, and on a gain it focuses the top-level widget that now
 * contains it. Static look-ups lead from an engine surface or layer back to the Java handle.
 */
#include "api/vi/surface_ext.h"

#include "api/vi/layer_kinds/layer_camera.h"
#include "api/vi/surface.h"
#include "core/runtime/java_machine.h"

#include <algorithm>

namespace Qenx {

// Each has a context of the driver, which takes megabytes.
static constexpr std::int32_t mostBackgroundThreads = 16;

using UIEngine::PacingMode;
using EngineWidget = SmartPtr<UIEngine::Widget>;

namespace {

// The bytes lie in little-endian memory as 52 4F 4F 54, which are the letters R, O, O, T.
constexpr std::uint32_t rootLayerId = 0x544F4F52; // "ROOT" in memory

// The deepest one below `parent`; empty when no child of it has the focus. An override may change the tree.
EngineWidget findFocusedWidget(const UIEngine::Widget& parent) {
    // The count is read anew each round and the child is held by a shared pointer, because an
    // override called here may remove widgets.
    for (unsigned i = 0; i < parent.getWidgetsCount(); ++i) {
        const EngineWidget child = parent.getWidget(i);
        if (!child->isInFocus())
            continue;
        const EngineWidget deeper = findFocusedWidget(*child);
        return deeper ? deeper : child;
    }
    return nullptr;
}

} // namespace

// The thread count is forced into 0 to 16: -1 gives 0, 4 stays 4 and 40 gives 16.
VISurfaceExt::VISurfaceExt(const Vector2f& size, const SurfaceConfiguration& configuration)
    : Surface(size, configuration.separateThreads,
              configuration.vSync ? PacingMode::Vsync : PacingMode::FrameRateLimit,
              std::size_t(std::clamp(configuration.backgroundThreadCount, 0, mostBackgroundThreads))) {
    init();
}

VISurfaceExt::~VISurfaceExt() {
    destroy();
}

void VISurfaceExt::init() {
    const UIEngine::WidgetLayer::PlainChanges plain;
    UIEngine::WidgetLayer& root = *getRootLayer();
    root.setName("__root__");
    root.setId(rootLayerId);
    root.setSize(getSize()); // the engine sets it only when the surface's size changes
    rootLayerObject = std::make_unique<VILayer>(root);
    defaultCameraObject = std::make_unique<VILayerCamera>(*getDefaultCamera());
    setAtTerminateCallback(this);
    rootScreen.reset(new UIEngine::Screen(getSize(), {0, 0}));
    addScreen(rootScreen);
}

VISurface* VISurfaceExt::getSurfaceObject(const UIEngine::LayersSurface* surface) {
    // The cast gives null for a null surface and for one of another class, and `ownerOf` is then
    // asked with null.
    return ContextBoundBody::ownerOf<VISurface>(dynamic_cast<const VISurfaceExt*>(surface));
}

SmartPtr<VISurfaceExt> VISurfaceExt::holdSurfaceOf(const UIEngine::WidgetLayer& layer) {
    const VISurface* const surface = getSurfaceObject(layer.getSurface());
    return surface != nullptr ? surface->getNative() : nullptr;
}

void VISurfaceExt::setFocus(bool focused) {
    // A second loss in a row must stop here: it would find no focused widget and overwrite the
    // remembered one with null.
    if (rootScreen->isInFocus() == focused)
        return;
    if (focused) {
        const EngineWidget top = getLastFocusedTopWidget();
        (top ? *top : *rootScreen).setFocus();
    } else {
        // Must come before `clearFocus`, after which no focused widget could be found.
        lastFocusedWidget = findFocusedWidget(*rootScreen);
        rootScreen->clearFocus();
    }
}

// Climbs from the remembered widget until the screen is the parent: for a button in a panel on the
// screen it returns the panel. Null when the widget has ended or no longer hangs below the screen;
// `setFocus` then focuses the screen itself.
EngineWidget VISurfaceExt::getLastFocusedTopWidget() const {
    const EngineWidget last = lastFocusedWidget.lock();
    for (UIEngine::Widget* widget = last.get(); widget != nullptr; widget = widget->getParent()) {
        if (rootScreen->isParentOf(widget))
            return rootScreen->getWidget(widget);
    }
    return nullptr;
}

void VISurfaceExt::requestUpdateForScreenshot() {
    Surface::requestUpdateForScreenshot();
    // The screen takes the surface's size as it stands after the engine's own step.
    rootScreen->setSize(getSize());
}

void VISurfaceExt::onTerminate(const std::string& message) {
    // `FatalError` does not return: it ends the process with the message. A thread without a Java
    // environment skips it.
    if (JNIEnv* const env = Mirath::Runtime::JavaMachine::getEnv())
        env->FatalError(message.c_str());
}

} // namespace Qenx
