/*
 * Checks how handle bodies, adapters and rectangles behave, above all when an object ends while
 * others still share it. A body reports its end through the caller's integer, and a registry
 * installed for the span of a test counts holds and deregistrations. The adapter tests destroy the
 * owner first and go on using its adapter, on one thread and then on several.
 */
#include "api/base/base.h"
#include "api/base/value_types.h"
#include "core/runtime/java_machine.h"

#include <array>
#include <gtest/gtest.h>
#include <thread>

namespace {

using namespace Qenx;
using Mirath::Runtime::JavaMachine;

struct CountedBody : Handle::Body {
    explicit CountedBody(int& ends) : Body(deleteAs<CountedBody>, &ends), ends(ends) {}
    ~CountedBody() { ++ends; }

    int& ends;
    Handle inner;
};

// Counts the management list, and fails the test when that changes after the object has ended.
struct Registry : JavaMachine::ObjectRegistry {
    Registry() { JavaMachine::setObjectRegistry(this); }
    ~Registry() override { JavaMachine::setObjectRegistry(nullptr); }

    bool registerObject(const void*, jobject) override { return false; }
    bool unregisterObject(const void*) override { return ++deregistrations; }
    bool addToManagementList(const void*) override { return change(1); }
    bool removeFromManagementList(const void*) override { return change(-1); }
    jobject getObject(const void*) override { return nullptr; }

    bool change(int by) {
        EXPECT_EQ(deregistrations, 0);
        // A removal without a hold before it would bring the count to -1 and fail here.
        EXPECT_GE(holds += by, 0);
        return true;
    }

    std::atomic<int> holds = 0;
    std::atomic<int> deregistrations = 0;
};

struct Listener : Base {
    ~Listener() override { isWhole = false; }
    using Base::setBody;

    bool isWhole = true;
};

using ListenerAdapter = AdapterOf<Listener>;

TEST(Handle, LastCopyEndsTheBody) {
    int outerEnds = 0, innerEnds = 0;
    auto* const body = new CountedBody(outerEnds);
    Handle handle(body);
    body->inner = Handle(new CountedBody(innerEnds));
    handle = Handle(handle);
    EXPECT_EQ(handle.get(), &outerEnds);
    // The assigned handle lies inside the body that this releases, so the inner share must be
    // taken before the outer body goes.
    handle = body->inner; // which only the old body keeps alive
    EXPECT_EQ(std::pair(outerEnds, innerEnds), std::pair(1, 0));
    handle = {};
    EXPECT_EQ(std::pair(outerEnds, innerEnds), std::pair(1, 1));
    EXPECT_EQ(handle.get(), nullptr);
}

TEST(Adapter, AllWhoShareItMakeOneHold) {
    Registry registry;
    int bodyEnds = 0;
    auto* const listener = new Listener;
    listener->setBody(new CountedBody(bodyEnds));
    const auto share = [&] {
        return listener->getAdapter<ListenerAdapter>(*listener).share<ListenerAdapter>();
    };
    auto first = share();
    auto second = share();
    first.reset();
    EXPECT_EQ(registry.holds, 1);
    second.reset();
    EXPECT_EQ(registry.holds, 0);

    first = share();
    destroy(listener);
    EXPECT_EQ(std::pair(bodyEnds, registry.deregistrations.load()), std::pair(1, 0)); // that was its proxy's
    // The share outlives its owner: a call now returns false without running the function.
    EXPECT_FALSE(first->call([](Listener&) { ADD_FAILURE(); }));
    first->hold();
    first->drop();
    { Listener borrowed; }
    // The listener on the stack was given no body, and its end makes the one deregistration; the
    // destroyed one, which had a body, made none.
    EXPECT_EQ(registry.deregistrations, 1);
}

TEST(AdapterThreads, OwnerEndsBetweenCallsWhileOthersShareAndCall) {
    for (int round = 0; round < 100; ++round) {
        Registry registry;
        auto* const listener = new Listener;
        std::atomic<int> started = 0;
        std::array<ListenerAdapter*, 3> adapters{};
        // Declared last, so the threads are joined before the adapters, the counter and the
        // registry that they use go away.
        std::vector<std::jthread> threads;
        for (ListenerAdapter*& adapter : adapters)
            threads.emplace_back([&] {
                adapter = &listener->getAdapter<ListenerAdapter>(*listener);
                adapter->retain();
                // Counted only after the retain, so the owner is not destroyed before each thread
                // has a reference of its own.
                ++started;
                // Each pass takes a share and gives it back, until the call returns false because
                // the owner has ended.
                while (adapter->share<ListenerAdapter>()->call([](Listener& owner) {
                    std::this_thread::yield();
                    EXPECT_TRUE(owner.isWhole);
                })) {
                }
                adapter->unref();
            });
        while (started < 3)
            std::this_thread::yield();
        EXPECT_TRUE(adapters[0] == adapters[1] && adapters[1] == adapters[2]);
        destroy(listener);
    }
}

TEST(Rect, MovesResizesAndOrdersItsCorners) {
    const auto corners = [](const Rect& r) { return std::array{r.x1, r.y1, r.x2, r.y2}; };
    Rect rect(4, 6, 1, 2);
    EXPECT_EQ(rect.getSize(), Vector2f(-3, -4));
    rect.normalize();
    EXPECT_EQ(corners(rect), corners({1, 2, 4, 6}));
    rect.setPosition({10, 20});
    // The second corner moves along: 4 + (10 - 1) = 13 and 6 + (20 - 2) = 24.
    EXPECT_EQ(corners(rect), corners({10, 20, 13, 24}));
    rect.setSize({5, 6});
    EXPECT_EQ(corners(rect), corners({10, 20, 15, 26}));
}

} // namespace
