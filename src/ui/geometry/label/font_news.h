#pragma once

// Brings the news that a font has come from the thread that has loaded it to the application's, where labels
// tell their layers. One for the process; it belongs to the application's thread.

#include "core/runtime/invoker.h"
#include "core/system/listener.h"
#include "import/font/font_manager.h"

#include <memory>

namespace Mirath::UIEngine {

class FontNews final : public System::ListenerHolder<FontNews*>,
                       private Image::FontLoadedListener,
                       private Runtime::InvokerListener {
public:
    // Never destroyed: a thread may still load a font while the process exits.
    [[nodiscard]] static FontNews& getInstance();

private:
    FontNews();

    void onFontLoaded() override;
    void onInvoke() override { notifyListeners(this); }

    std::unique_ptr<Runtime::Invoker> invoker;
};

} // namespace Mirath::UIEngine
