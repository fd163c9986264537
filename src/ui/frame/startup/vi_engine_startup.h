#pragma once

// Starts and stops the engine for one of its users, on the UI thread. The first start of the process also
// sets up logging and timers, and the last shutdown ends the registries. Destroying the object shuts nothing
// down.

#include "core/system/non_copyable.h"
#include "ui/base/fwd.h"

#include <jni.h>

namespace Mirath::GraphicsEngine {
class RenderDataProvider;
}

namespace Mirath::Logging {
class Appender;
class Layout;
} // namespace Mirath::Logging

namespace Mirath::UIEngine {

class EngineStartup : private System::NonCopyable {
public:
    virtual ~EngineStartup() = default;
};

class VIEngineStartup : public EngineStartup {
public:
    using DataProvider = SmartPtr<GraphicsEngine::RenderDataProvider>;

    virtual void shutdown();
    // Surfaces of this thread get renderers that ask this provider.
    virtual void startup(const DataProvider& dataProvider);

protected:
    // The caller owns them.
    [[nodiscard]] virtual Logging::Appender* createAppender() = 0;
    [[nodiscard]] virtual Logging::Layout* createLayout() = 0;

private:
    void configureLogging();
};

class VIEngineStartupAndroid : public VIEngineStartup {
public:
    // Only the first application context of the process counts.
    void startup(jobject applicationContext, const DataProvider& dataProvider);
    void startup(const DataProvider& dataProvider) override;

protected:
    [[nodiscard]] Logging::Appender* createAppender() override;
    [[nodiscard]] Logging::Layout* createLayout() override;
};

} // namespace Mirath::UIEngine
