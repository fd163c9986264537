/*
 * Keeps a layer's next transition and sends commands to whichever transition should get them. A
 * transition set here waits in `transition` until `takeTransition` moves it out, while a running
 * one is found on the visual layer and blocks a new one from being set. A command joins the
 * pending ones of a prepared waiting transition, or else becomes a render thread task for the
 * running one.
 */
#include "ui/widget_layers/widget_layer.h"

#include "core/logging/logging.h"
#include "core/runtime/exception.h"
#include "core/system/date_time.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/transitions/transition.h"
#include "ui/widget_layers/transition_command.h"

#include <utility>

namespace Mirath::UIEngine {

void WidgetLayer::setTransition(const SmartPtr<Transition>& newTransition) {
    if (hasActiveTransition())
        return;
    Logging::Logging::getInstance()
        .getModule("Transition")
        .debug("setTransition: time = %s", System::DateTime::now().toString().c_str());
    transition = newTransition;
    TransitionInvalidator::invalidate();
}

// Leaves the field empty, so a second call returns null.
SmartPtr<Transition> WidgetLayer::takeTransition() {
    return std::exchange(transition, nullptr);
}

bool WidgetLayer::hasActiveTransition() {
    const DrawControllerLock lock(getSurface());
    return static_cast<bool>(getVisualLayer()->getTransition());
}

void WidgetLayer::executeTransitionCommand(const SmartPtr<TransitionCommand>& command, bool synchronise) {
    if (!command)
        return;
    LayersSurface* const surface = getSurface();
    {
        const DrawControllerLock lock(surface);
        // A prepared waiting transition comes first, even while another one runs.
        if (transition && transition->isPrepared()) {
            if (command->bind(transition))
                transition->addPendingCommand(command);
            return;
        }
        if (!visualLayer)
            throw Runtime::NullPointerException(
                "Widget has no VisualNode, so transition command cant be executed");
        const SmartPtr<Transition> running = visualLayer->getTransition();
        // `bind` is tried last, once there is a prepared transition and a surface to send the task
        // to.
        if (!running || !running->isPrepared() || surface == nullptr || !command->bind(running))
            return;
    }
    // Without the lock: these wait for the thread that draws.
    if (synchronise)
        surface->synchronizeAndExecuteOnRenderThread(command->createTask());
    else
        surface->executeOnRenderThread(command->createTask());
}

} // namespace Mirath::UIEngine
