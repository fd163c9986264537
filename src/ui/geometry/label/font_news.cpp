/*
 * Passes word of a loaded font from the loading thread to the thread that created the object.
 * `onFontLoaded` only triggers the invoker, whose callback then tells the listeners. The first
 * call of `getInstance` fixes that thread, because the constructor takes the invoker factory of
 * the current one.
 */
#include "ui/geometry/label/font_news.h"

#include "core/logging/log_always.h"
#include "core/runtime/runtime_manager.h"
#include "core/runtime/thread.h"
#include "core/system/run_or_report.h"
#include "import/font/font_manager_factory.h"

namespace Mirath::UIEngine {

FontNews& FontNews::getInstance() {
    static FontNews& news = *new FontNews;
    return news;
}

FontNews::FontNews() {
    using Factories = Runtime::Manager<Runtime::InvokerFactory>;
    const auto factory =
        Runtime::RuntimeManager::getInstance().Factories::get(Runtime::Thread::getCurrentThreadKey());
    if (!factory)
        return; // no message loop that could bring anything
    invoker.reset(factory->createInvoker());
    invoker->setListener(this);
    // This comes last, since a font may be reported at once and `onFontLoaded` needs the invoker.
    Image::FontManagerFactoryTtf().getFontManagerTtf()->setFontLoadedListener(this);
}

// The font is there all the same.
void FontNews::onFontLoaded() {
    System::runOrReport([this] { invoker->invoke(); }, "unknown failure",
                        [](const char* cause) {
                            Logging::logAlways(Logging::Priority::Error, "Core",
                                               "Labels do not hear of a new font: %s", cause);
                        });
}

} // namespace Mirath::UIEngine
