#include "api/vi/context.h"

#include "core/logging/log_always.h"
#include "core/runtime/runtime_manager.h"
#include "core/runtime/thread_tree.h"
#include "core/runtime/timer_group.h"
#include "scene_model/engine_model_manager.h"
#include "scene_model/textures/skyline_bin_packer.h"
#include "ui/frame/context_attachment.h"
#include "ui/frame/startup/vi_engine_startup.h"
#include "ui/text/text_factories_android.h"
#include "zel_version.h"

#include <android/native_window.h>

namespace Qenx {

using namespace Mirath::Runtime;

class VIContextImpl final : public UIEngine::VIEngineStartupAndroid {
public:
    UIDeleteQueue* deleteQueue = nullptr;
};

namespace {

constexpr auto logTag = "ZEL";

template <typename Kind>
void registerForThisThread(Manager<Kind>& manager, Kind* object) {
    manager.set(SmartPtr<Kind>(object), Thread::getCurrentThreadKey());
}

// Only the first start registers one; other threads find it while they are attached.
SmartPtr<TimerFactory> requireTimerFactory() {
    const auto factory =
        RuntimeManager::getInstance().Manager<TimerFactory>::get(Thread::getCurrentThreadKey());
    if (!factory)
        UIDeleteQueue::refuseThread();
    return factory;
}

void registerModelFactories() {
    using namespace EngineModel;
    EngineModelManager& manager = EngineModelManager::getInstance();
    registerForThisThread<GraphicBufferFactory>(manager, new GraphicBufferRawMemoryFactory);
    registerForThisThread<RectanglePackerFactory>(manager, new SkylineBinPackerFactory);
}

void registerTimerGroup() {
    const SmartPtr<Timer> timer(requireTimerFactory()->createTimer());
    registerForThisThread<TimerGroup>(RuntimeManager::getInstance(), new TimerGroup(timer));
}

} // namespace

VIContext::VIContext(jobject applicationContext, IRenderDataProvider* provider) {
    if (UIDeleteQueue::exists()) {
        UIDeleteQueue::requireBinding();
        requireTimerFactory();
    }
    Mirath::Logging::logAlways(Mirath::Logging::Priority::Information, logTag, "%s", Version::contextBanner);
    UIEngine::registerTextFactories();
    impl = std::make_unique<VIContextImpl>();
    impl->startup(applicationContext, toEngineProvider(provider));
    UIDeleteQueue::createInstance();
    impl->deleteQueue = &UIDeleteQueue::requireBinding();
    registerModelFactories();
    registerTimerGroup();
}

VIContext::~VIContext() = default;

// Whatever the tree has under this thread's key is its own entry, or that of a thread that has ended.
void VIContext::attachCurrentThread() {
    UIDeleteQueue& queue = *impl->deleteQueue;
    if (queue.isOwnerThread())
        return;
    ThreadTree::getInstance().attachStarted(queue.getOwnerThreadKey(), Thread::getCurrentThreadKey());
    queue.bindCurrentThread();
}

void VIContext::detachCurrentThread() {
    if (!impl->deleteQueue->isOwnerThread())
        ThreadTree::getInstance().detach(Thread::getCurrentThreadKey());
}

bool VIContext::attachToNativeWindow(VISurface& surface, ANativeWindow* window,
                                     const SurfaceConfiguration& configuration) {
    Mirath::Logging::logAlways(Mirath::Logging::Priority::Warning, logTag, "attachToNativeWindow wind=%p",
                               static_cast<void*>(window));
    std::unique_ptr<ANativeWindow, decltype(&ANativeWindow_release)> owned(window, ANativeWindow_release);
    if (!owned)
        return false;
    const SmartPtr<VISurfaceExt> native = surface.getNativeBetweenFrames();
    return UIEngine::attachToNativeWindow(native, owned.release(), configuration.context);
}

void VIContext::attachToSurface(VISurface& surface, const VISurface& sharing, int width, int height,
                                const SurfaceConfiguration& configuration) {
    UIEngine::attachToSurface(surface.getNativeBetweenFrames(), width, height, configuration.context,
                              sharing.getNative()->getContext().get());
}

void VIContext::detachFromNativeWindow(VISurface& surface) {
    UIEngine::detachFromNativeWindow(surface.getNativeBetweenFrames());
}

} // namespace Qenx
