#pragma once

// Uploads pictures as textures on threads of their own, in contexts that share with the surface's. The
// surface owns it; the UI thread makes the requests and hears of their results.

#include "core/system/non_copyable.h"
#include "ui/base/fwd.h"

#include <memory>

namespace Mirath::GraphicsEngine {
class Context;
class Render;
} // namespace Mirath::GraphicsEngine

namespace Mirath::Runtime {
class TimerFactory;
}

namespace Mirath::UIEngine {

class BackgroundPropertyCacheBuilder : private System::NonCopyable {
public:
    class Listener {
    public:
        virtual ~Listener() = default;
        // The texture can be drawn at once. A request that failed is logged, and nobody hears of it.
        virtual void onFinish(const SmartPtr<Property>& property, uint32_t id) = 0;
    };

    BackgroundPropertyCacheBuilder(GraphicsEngine::Context& context, GraphicsEngine::Render& render,
                                   Runtime::TimerFactory& timerFactory, std::size_t workerCount);
    // Waits for the uploads under way and drops all others. It may run inside `onFinish`.
    ~BackgroundPropertyCacheBuilder();

    // No worker sees a request before `pushQueue`.
    void createRequest(const SmartPtr<EngineModel::GraphicBuffer>& buffer, const SmartPtr<Listener>& listener,
                       uint32_t id);
    void createRequest(const SmartPtr<EngineModel::GraphicBuffer>& buffer, Listener* listener, uint32_t id) {
        createRequest(buffer, borrow(listener), id);
    }
    void pushQueue();

private:
    class Impl;
    class WorkerLogic;

    std::unique_ptr<Impl> state;
};

} // namespace Mirath::UIEngine
