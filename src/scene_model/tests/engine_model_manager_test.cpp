/*
 * Checks that a factory registered with the EngineModelManager under one thread's key is also
 * found by a thread which that thread starts, and that destroying the manager releases it. The
 * worker looks up both kinds of factory under its own key and keeps the results, which the test
 * reads only after joining.
 */
#include "scene_model/engine_model_manager.h"

#include "core/runtime/thread.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel {
namespace {

using BufferFactories = Runtime::Manager<GraphicBufferFactory>;
using PackerFactories = Runtime::Manager<RectanglePackerFactory>;

struct Worker : Runtime::Runnable {
    void run() override {
        EngineModelManager& manager = EngineModelManager::getInstance();
        const Runtime::ThreadKey self = Runtime::Thread::getCurrentThreadKey();
        // The manager has a get() for each kind of factory, so the qualified name says which one
        // is meant.
        buffers = manager.BufferFactories::get(self);
        packers = manager.PackerFactories::get(self);
    }

    SmartPtr<GraphicBufferFactory> buffers;
    SmartPtr<RectanglePackerFactory> packers;
};

TEST(EngineModelManager, ThreadsFindTheFactoriesOfTheirCreatorUntilItIsDestroyed) {
    SmartPtr<GraphicBufferFactory> factory(new GraphicBufferRawMemoryFactory);
    const WeakPtr<GraphicBufferFactory> registered = factory;
    EngineModelManager::getInstance().BufferFactories::set(factory, Runtime::Thread::getCurrentThreadKey());
    {
        Worker worker;
        Runtime::Thread thread(&worker);
        thread.join();
        EXPECT_EQ(worker.buffers, factory);
        // No packer factory was registered, so the lookup gives null and does not throw.
        EXPECT_FALSE(worker.packers);
    }
    factory.reset();
    // The test has dropped its own pointer and the worker is gone, so what keeps the factory alive
    // is the manager.
    EXPECT_TRUE(registered.lock());

    EngineModelManager::destroy();
    EXPECT_FALSE(registered.lock());
    // getInstance() works again after destroy() and starts without the earlier registrations.
    EXPECT_FALSE(
        EngineModelManager::getInstance().BufferFactories::get(Runtime::Thread::getCurrentThreadKey()));
}

} // namespace
} // namespace Mirath::EngineModel
