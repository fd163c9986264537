/*
 * Counts the starts and shutdowns of the engine's users, and sets up or ends the shared registries
 * at the first and the last of them. Each start also registers a render factory for the calling
 * thread. The Android class supplies the log appender and layout, and adds its timer and invoker
 * factories after the common part of the first start.
 */
#include "ui/frame/startup/vi_engine_startup.h"

#include "core/logging/appender_android.h"
#include "core/logging/filter.h"
#include "core/logging/layout.h"
#include "core/logging/log_always.h"
#include "core/logging/logging.h"
#include "core/runtime/exception.h"
#include "core/runtime/invoker_android.h"
#include "core/runtime/java_machine.h"
#include "core/runtime/runtime_manager.h"
#include "core/runtime/timer_android.h"
#include "renderer/context/graphics_engine_manager.h"
#include "ui/base/vi_engine_manager.h"
#include "ui/frame/startup/startup_counter.h"

namespace Mirath::UIEngine {

using GraphicsEngine::GraphicsEngineManager;
using Runtime::RuntimeManager;
using Runtime::Thread;

void VIEngineStartup::startup(const DataProvider& dataProvider) {
    // Made at each start, not just the first, since the factory carries the provider of this
    // particular user.
    const SmartPtr<GraphicsEngine::RenderFactory> factory(
        new GraphicsEngine::RenderFactoryOpenGL(dataProvider));
    GraphicsEngineManager::getInstance().set(factory, Thread::getCurrentThreadKey());
    StartupCounter& counter = StartupCounter::getInstance();
    if (counter.getCount() == 0) {
        RuntimeManager::getInstance();
        configureLogging();
    }
    // Counted last: a start that throws above isn't counted and must not be matched by a shutdown.
    counter.increment();
}

void VIEngineStartup::configureLogging() {
    Logging::Module& root = Logging::Logging::getInstance().getRootModule();
    root.setName("libZel");
    root.getFilterList().addFilter(new Logging::FilterPriority(Logging::Priority::Debug));
    const SmartPtr<Logging::Appender> appender(createAppender());
    appender->setLayout(createLayout());
    root.getAppenders().push_back(appender);
}

void VIEngineStartup::shutdown() {
    StartupCounter& counter = StartupCounter::getInstance();
    // Throws when the count is already 0, before anything is destroyed.
    counter.decrement();
    if (counter.getCount() > 0)
        return;
    VIEngineManager::destroy();
    GraphicsEngineManager::destroy();
    RuntimeManager::destroy();
    // Comes last, so the appenders are still there while the managers end. It also keeps a later
    // first start, which adds a new appender, from writing each message twice.
    Logging::Logging::getInstance().getRootModule().getAppenders().clear();
}

void VIEngineStartupAndroid::startup(jobject applicationContext, const DataProvider& dataProvider) {
    Logging::logAlways(Logging::Priority::Information, "VIEngineStartupAndroid",
                       "ApplicationContext obtained");
    // Checked before the context is set or the start is counted, so a failure here changes
    // neither.
    if (Runtime::JavaMachine::getEnv() == nullptr)
        throw Runtime::Exception(Runtime::Exception::IllegalState,
                                 "VIEngineStartupAndroid::startup(), Can not get enviroment");
    Runtime::JavaMachine::setApplicationContext(applicationContext);
    startup(dataProvider);
}

void VIEngineStartupAndroid::startup(const DataProvider& dataProvider) {
    // Read before the base class increments the counter; afterwards it would be at least 1 and no
    // start would look like the first.
    const bool isFirst = StartupCounter::getInstance().getCount() == 0;
    VIEngineStartup::startup(dataProvider);
    if (!isFirst)
        return;
    RuntimeManager& manager = RuntimeManager::getInstance();
    // The base is named because set() exists for both kinds of factory, and a plain call would be
    // ambiguous.
    manager.Runtime::Manager<Runtime::TimerFactory>::set(
        SmartPtr<Runtime::TimerFactory>(new Runtime::TimerFactoryAndroid), Thread::getCurrentThreadKey());
    manager.Runtime::Manager<Runtime::InvokerFactory>::set(
        SmartPtr<Runtime::InvokerFactory>(new Runtime::InvokerFactoryAndroid), Thread::getCurrentThreadKey());
}

Logging::Appender* VIEngineStartupAndroid::createAppender() {
    return new Logging::AppenderAndroid;
}

Logging::Layout* VIEngineStartupAndroid::createLayout() {
    return new Logging::LayoutAndroid;
}

} // namespace Mirath::UIEngine
