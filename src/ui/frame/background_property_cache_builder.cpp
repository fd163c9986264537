/*
 * Builds the render caches of textures on worker threads and tells listeners when each is ready.
 * Requests gather in a list of the UI thread until pushQueue moves them to the queue that all
 * workers share. A worker takes one, builds it on its own offscreen context, stores a notification
 * and triggers its own timer, whose callback then calls the listener. Destruction stops the queue
 * and joins the threads before the workers and the queue go.
 */
#include "ui/frame/background_property_cache_builder.h"

#include "core/logging/failure_log.h"
#include "core/runtime/condition_variable.h"
#include "core/runtime/fast_mutex.h"
#include "core/runtime/thread.h"
#include "core/runtime/timer.h"
#include "core/system/first_failure.h"
#include "renderer/context/context.h"
#include "renderer/opengl/dedicated_render_cache_builder.h"
#include "renderer/opengl/render.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "ui/frame/controllers/exit_gate.h"

#include <deque>
#include <optional>
#include <vector>

namespace Mirath::UIEngine {

using Runtime::LockGuard;

namespace {

struct Notification {
    SmartPtr<BackgroundPropertyCacheBuilder::Listener> listener;
    uint32_t id = 0;
    SmartPtr<Property> property; // empty for a request that failed
};

struct Texture2DRequest {
    Notification notification;
    SmartPtr<EngineModel::GraphicBuffer> graphicBuffer;

    // The property is set last, so if building or finishing throws it stays empty, and the
    // notification that still goes out causes no onFinish.
    void process(GraphicsEngine::DedicatedRenderCacheBuilder& cacheBuilder) {
        const auto texture = EngineModel::GraphicBufferTexture2DProperty::createReadOnly(graphicBuffer);
        cacheBuilder.build(texture);
        cacheBuilder.finish();
        notification.property = texture;
    }
};

// The requests that the workers may take.
class RequestQueue {
public:
    void push(const std::vector<Texture2DRequest>& more) {
        const LockGuard lock(changed);
        requests.insert(requests.end(), more.begin(), more.end());
        // Wakes all waiting workers, since one push may bring work for several.
        changed.broadcast();
    }

    void stop() {
        const LockGuard lock(changed);
        stopRequested = true;
        changed.broadcast();
    }

    // Waits for one; nothing once stopped.
    std::optional<Texture2DRequest> take() {
        const LockGuard lock(changed);
        // Checked again after each wake-up, because another worker may have emptied the queue
        // first.
        while (requests.empty() && !stopRequested)
            changed.wait(Duration::infinite());
        // Stopping goes before waiting work: with three requests left, take still gives nothing
        // and they are dropped with the queue.
        if (stopRequested)
            return std::nullopt;
        Texture2DRequest request = requests.front();
        requests.pop_front();
        return request;
    }

private:
    Runtime::ConditionVariable changed;
    std::deque<Texture2DRequest> requests;
    bool stopRequested = false;
};

} // namespace

class BackgroundPropertyCacheBuilder::WorkerLogic final : public Runtime::Runnable,
                                                          private System::NonCopyable,
                                                          private Runtime::TimerListener {
public:
    WorkerLogic(GraphicsEngine::Context& surfaceContext, GraphicsEngine::Render& render,
                Runtime::TimerFactory& timerFactory, RequestQueue& queue)
        : context(surfaceContext.createOffscreenContext(1, 1)),
          cacheBuilder(render.createDedicatedCacheBuilder()),
          timer(timerFactory.createTimer()),
          queue(queue) {
        timer->setListener(this);
    }
    // Tells an onInvoke that is still on the stack that its object is gone.
    ~WorkerLogic() override { *ended = true; }

    void run() override {
        // A worker that cannot prepare its context ends here and takes no requests.
        if (!work("preparing a background thread", [this] {
                context->makeCurrent();
                cacheBuilder->prepare();
            }))
            return;
        while (std::optional<Texture2DRequest> request = queue.take()) {
            work("a background texture", [&] { request->process(*cacheBuilder); });
            // Also after a failure, so that the listener is let go on the UI thread.
            work("a background texture's notification", [&] { deliver(std::move(request)); });
        }
        work("ending a background thread", [this] {
            cacheBuilder.reset(); // it deletes GL objects that nobody needs any more
            context->makeDefaultCurrent();
        });
    }

private:
    // Runs one step while holding a pass of the exit gate. Waiting in take() is outside any step,
    // so an idle worker holds no pass. Once the gate refuses, the thread never comes back from
    // here.
    template <typename Step>
    bool work(const char* what, Step step) {
        if (const ExitGate::Pass pass; pass)
            return failures.guard(what, step);
        ExitGate::sleepForGood();
    }

    void deliver(std::optional<Texture2DRequest>&& request) {
        const LockGuard lock(mutex);
        deliveries.push_back(request->notification);
        // The worker drops its references while the lock still keeps onInvoke from the copy, so
        // the last one to the listener is not released on this thread.
        request.reset();
        // Only the first delivery into an empty list triggers the timer. If three arrive before it
        // runs, the one call takes all three.
        if (deliveries.size() == 1)
            timer->forceInvoke();
    }

    void onInvoke(const System::DateTime& /*now*/) override {
        std::vector<Notification> arrived;
        {
            const LockGuard lock(mutex);
            // Swapping lets the listeners run without the lock, so the worker can go on delivering
            // meanwhile.
            arrived.swap(deliveries);
        }
        // The copy keeps the flag alive after this object; from the first listener call on, the
        // loop uses only locals.
        const SmartPtr<bool> gone = ended; // a listener may destroy the surface, and this with it
        // A listener that throws does not keep the others from being called; the first exception
        // is passed on after the loop.
        System::FirstFailure failure;
        for (const Notification& each : arrived) {
            if (!*gone && each.listener && each.property)
                failure.run([&] { each.listener->onFinish(each.property, each.id); });
        }
        failure.rethrow();
    }

    const std::unique_ptr<GraphicsEngine::Context> context;
    std::unique_ptr<GraphicsEngine::DedicatedRenderCacheBuilder> cacheBuilder; // gone when the thread ends
    const std::unique_ptr<Runtime::Timer> timer;
    RequestQueue& queue;
    Runtime::FastMutex mutex; // for the deliveries
    std::vector<Notification> deliveries;
    const SmartPtr<bool> ended{new bool(false)};
    Logging::FailureLog failures;
};

class BackgroundPropertyCacheBuilder::Impl {
public:
    // Join waits for a build in progress. Notifications not yet given to listeners go with their
    // workers.
    ~Impl() {
        queue.stop();
        for (const std::unique_ptr<Runtime::Thread>& thread : threads)
            thread->join();
    }

    // No thread starts before every worker could be made.
    void createWorkersLogic(GraphicsEngine::Context& context, GraphicsEngine::Render& render,
                            Runtime::TimerFactory& timerFactory, std::size_t count) {
        for (std::size_t i = 0; i < count; ++i)
            workers.push_back(std::make_unique<WorkerLogic>(context, render, timerFactory, queue));
        // Each thread has only a plain pointer to its worker, so the workers must outlive the
        // threads.
        for (const std::unique_ptr<WorkerLogic>& worker : workers)
            threads.push_back(std::make_unique<Runtime::Thread>(worker.get()));
    }

    // Declared before the workers, which refer to it, and so destroyed after them.
    RequestQueue queue;
    std::vector<std::unique_ptr<WorkerLogic>> workers;
    std::vector<std::unique_ptr<Runtime::Thread>> threads;
    std::vector<Texture2DRequest> pendingRequests; // the UI thread's own
};

BackgroundPropertyCacheBuilder::BackgroundPropertyCacheBuilder(GraphicsEngine::Context& context,
                                                               GraphicsEngine::Render& render,
                                                               Runtime::TimerFactory& timerFactory,
                                                               std::size_t workerCount)
    : state(std::make_unique<Impl>()) {
    // If this throws, the destructor of Impl still stops and joins the threads that had started.
    state->createWorkersLogic(context, render, timerFactory, workerCount);
}

// Joining would hang here, because workers that meet the closed gate sleep for good.
BackgroundPropertyCacheBuilder::~BackgroundPropertyCacheBuilder() {
    // A surface that `exit` destroys leaves its workers where they are, with all that they use.
    if (ExitGate::isClosed())
        static_cast<void>(state.release());
}

// Only notes the request; no worker sees it before pushQueue.
void BackgroundPropertyCacheBuilder::createRequest(const SmartPtr<EngineModel::GraphicBuffer>& buffer,
                                                   const SmartPtr<Listener>& listener, uint32_t id) {
    state->pendingRequests.push_back({{listener, id, nullptr}, buffer});
}

void BackgroundPropertyCacheBuilder::pushQueue() {
    if (state->pendingRequests.empty())
        return;
    // Cleared only after the push, so that requests stay pending if it throws.
    state->queue.push(state->pendingRequests);
    state->pendingRequests.clear();
}

} // namespace Mirath::UIEngine
