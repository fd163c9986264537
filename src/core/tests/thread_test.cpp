#include "core/runtime/condition_variable.h"
#include "core/runtime/manager.h"
#include "core/runtime/thread.h"
#include "core/runtime/thread_tree.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <stdexcept>

namespace Mirath::Runtime {

using System::refusalOf;
using System::SmartPtr;

namespace {

struct Task : Runnable {
    explicit Task(std::function<void()> body) : body(std::move(body)) {}
    void run() override { body(); }
    std::function<void()> body;
};

void runOnThread(std::function<void()> body) {
    Task task(std::move(body));
    Thread thread(&task);
    EXPECT_EQ(thread.join(), 0);
}

// Lets one thread wait for a step of another.
class Gate {
public:
    void open() {
        LockGuard guard(condition);
        isOpen = true;
        condition.broadcast();
    }
    void pass() {
        LockGuard guard(condition);
        while (!isOpen)
            condition.wait(System::Duration::max());
    }

private:
    ConditionVariable condition;
    bool isOpen = false;
};

ThreadTree& tree() {
    return ThreadTree::getInstance();
}

} // namespace

TEST(ThreadThreads, ShortThreadsInARowEnterAndLeaveTheTree) {
    const ThreadKey creator = Thread::getCurrentThreadKey();
    for (int i = 0; i < 2000; ++i) {
        ThreadKey key = 0;
        runOnThread([&] {
            key = Thread::getCurrentThreadKey();
            EXPECT_EQ(tree().getParent(key), creator);
        });
        EXPECT_EQ(tree().getParent(key), 0U);
    }
}

// The platform gives a new thread the handle of the last one that ended.
TEST(ThreadThreads, ThreadStartsUnderAKeyThatAnEndedOneLeftInTheTree) {
    ThreadKey left = 0;
    runOnThread([&] { left = Thread::getCurrentThreadKey(); });
    tree().attach(1, left);
    ThreadKey key = 0;
    ThreadKey parent = 0;
    runOnThread([&] {
        key = Thread::getCurrentThreadKey();
        parent = tree().getParent(key);
    });
    EXPECT_EQ(parent, Thread::getCurrentThreadKey());
    if (key != left) {
        tree().detach(left);
        GTEST_SKIP() << "the key was not given out again";
    }
}

TEST(Thread, SleepsAtLeastAsLongAsItIsAsked) {
    const auto start = std::chrono::steady_clock::now();
    Thread::sleep(System::Duration::fromMilliseconds(30));
    const auto slept = std::chrono::steady_clock::now() - start;
    EXPECT_GE(slept, std::chrono::milliseconds(30));
    EXPECT_LT(slept, std::chrono::seconds(30)) << "in another unit";
}

TEST(ThreadThreads, ThreadInheritsRegistrationsAlsoAfterItsCreatorEnded) {
    Manager<int> manager;
    const SmartPtr<int> mine(new int(1));
    manager.set(SmartPtr<int>(new int(0)), Thread::getCurrentThreadKey());
    manager.set(mine, Thread::getCurrentThreadKey());
    EXPECT_FALSE(manager.get(12345));

    Gate creatorEnded;
    std::unique_ptr<Thread> grandchild;
    Task grandchildsTask([&] {
        const ThreadKey key = Thread::getCurrentThreadKey();
        EXPECT_EQ(manager.get(key), mine);
        creatorEnded.pass();
        EXPECT_EQ(manager.get(key), mine);
        const SmartPtr<int> own(new int(2));
        manager.set(own, key);
        EXPECT_EQ(manager.get(key), own);
    });
    runOnThread([&] { grandchild = std::make_unique<Thread>(&grandchildsTask); });
    creatorEnded.open();
    grandchild->join();
}

TEST(ThreadThreads, LookupFindsItsWayWhileACreatorEnds) {
    Manager<int> manager;
    manager.set(SmartPtr<int>(new int(1)), Thread::getCurrentThreadKey());
    for (int round = 0; round < 200; ++round) {
        int misses = 0;
        Task lookups([&] {
            for (int i = 0; i < 500; ++i)
                misses += !manager.get(Thread::getCurrentThreadKey());
        });
        std::unique_ptr<Thread> grandchild;
        runOnThread([&] { grandchild = std::make_unique<Thread>(&lookups); });
        grandchild->join();
        EXPECT_EQ(misses, 0);
    }
}

TEST(ThreadThreads, ThrowingThreadStillLeavesTheTree) {
    ThreadKey key = 0;
    runOnThread([&] {
        key = Thread::getCurrentThreadKey();
        throw std::runtime_error("thrown on purpose");
    });
    EXPECT_EQ(tree().getParent(key), 0U);
}

TEST(ThreadThreads, KernelIdSelectsTheThreadForAffinity) {
    const unsigned available = Thread::getAffinity(nullptr);
    const unsigned lowest = available & -available;
    Gate checked;
    Task task([&] { checked.pass(); });
    Thread thread(&task);
    const unsigned id = thread.getKernelThreadId();
    EXPECT_EQ(Thread::setAffinity(lowest, &id), 0);
    EXPECT_EQ(Thread::getAffinity(&id), lowest);
    EXPECT_EQ(Thread::getAffinity(nullptr), available);
    checked.open();
    thread.join();
    const unsigned none = 0x7FFFFFFF;
    EXPECT_EQ(Thread::setAffinity(lowest, &none), -1);
    EXPECT_EQ(Thread::getAffinity(&none), 0xFFFFFFFF);
}

TEST(ThreadTree, RefusesWhatIsAttachedTwiceOrAbsent) {
    tree().attach(1, 2);
    EXPECT_EQ(refusalOf([] { tree().attach(3, 2); }), "Can not attach threads, already in ThreadTree");
    EXPECT_EQ(tree().getParent(2), 1U);
    tree().detach(2);
    EXPECT_EQ(refusalOf([] { tree().detach(2); }), "Can not dettach threads, absent in ThreadTree");
    EXPECT_EQ(refusalOf(&ThreadTree::init), "Can not init the ThreadTree, already initialized");
}

TEST(ThreadTree, ReusedKeysNeitherBlockAThreadNorALookup) {
    Manager<int> manager;
    tree().attach(1, 2);
    tree().attach(2, 3);
    tree().attachStarted(3, 2); // 2 ended without detaching, 3 started a thread that has its key now
    EXPECT_EQ(tree().getParent(3), 1U);
    EXPECT_EQ(tree().getParent(2), 3U);
    tree().attachStarted(2, 1); // the root's key in turn: 1, 2 and 3 form a circle
    EXPECT_FALSE(manager.get(3));
    manager.set(SmartPtr<int>(new int(1)), 1);
    EXPECT_TRUE(manager.get(3));
    for (const ThreadKey key : {1, 2, 3})
        tree().detach(key);
}

} // namespace Mirath::Runtime
