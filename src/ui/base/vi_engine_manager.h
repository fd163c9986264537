#pragma once

// The process-wide registries of the user interface's platform factories, one factory of each kind for each
// thread. The UI thread fills and destroys it; any thread may ask it.

#include "core/runtime/manager.h"
#include "core/runtime/thread.h"
#include "core/system/lifetime_policy_at_exit.h"
#include "core/system/non_copyable.h"

namespace Mirath::UIEngine {

class DrawControllerFactory;
class GlyphAtlasCacheFactory;
class GlyphRendererFactory;
class TextShaperFactory;
class TypefaceFactory;

class VIEngineManager : public Runtime::Manager<DrawControllerFactory>,
                        public Runtime::Manager<GlyphRendererFactory>,
                        public Runtime::Manager<GlyphAtlasCacheFactory>,
                        public Runtime::Manager<TypefaceFactory>,
                        public Runtime::Manager<TextShaperFactory>,
                        private System::NonCopyable {
public:
    // Created on first use, and again after destroy().
    static VIEngineManager& getInstance();
    // Ends every registration of every thread. Throws when there is no manager.
    static void destroy();

    // The calling thread's factory of a kind, or that of its nearest ancestor; empty when there is none.
    template <typename Factory>
    [[nodiscard]] static System::SmartPtr<Factory> getFactory() {
        return getInstance().Runtime::Manager<Factory>::get(Runtime::Thread::getCurrentThreadId());
    }

    // For the calling thread and those that it starts.
    template <typename Factory>
    static void setFactory(const System::SmartPtr<Factory>& factory) {
        getInstance().Runtime::Manager<Factory>::set(factory, Runtime::Thread::getCurrentThreadId());
    }

private:
    friend class System::LifetimePolicyAtExit<VIEngineManager>;
    VIEngineManager() = default;
};

} // namespace Mirath::UIEngine
