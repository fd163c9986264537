/*
 * Drives timers and invokers against a real Java VM, with the test's own thread as the one whose
 * message loop is run. The fixture is itself their listener: a request goes to Java, the loop
 * brings it back to onInvoke, and that counts the call and runs the action a test has set. Calls
 * arrive just while a test runs the loop through java, so tests make their requests first, then
 * run it and compare the counter. The tests at the end need a VM of their own that can be shut
 * down, and therefore run in a child process.
 */
#include "core/runtime/invoker_android.h"
#include "core/runtime/runtime_manager.h"
#include "core/runtime/thread.h"
#include "core/runtime/timer_android.h"
#include "core/runtime/timer_group.h"
#include "testing/engine/refusal.h"
#include "testing/java_vm.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <memory>
#include <random>
#include <string>
#include <thread>
#include <unistd.h>
#include <vector>

namespace Mirath::Runtime {
namespace {

using namespace std::chrono_literals;
using System::DateTime;
using System::Duration;

// Listens to both kinds at once, so calls of a timer and of an invoker add up in one counter. That
// counter is a plain int, which is enough while calls come on the UI thread.
struct JavaTimerTest : ::testing::Test, TimerListener, InvokerListener {
    zel_testing::JavaVm java;
    int calls = 0;
    // Set around a request to catch a call that is made from inside it, instead of later from the
    // loop.
    bool requesting = false;
    const std::thread::id uiThread = std::this_thread::get_id();
    std::function<void()> action = [] {};

    JavaTimerTest() { JavaMachine::setApplicationContext(java.applicationContext()); }

    void onInvoke(const DateTime&) override { onInvoke(); }
    void onInvoke() override {
        EXPECT_EQ(std::this_thread::get_id(), uiThread);
        EXPECT_FALSE(requesting) << "called inside the request";
        // Counted before the action runs, so a call still counts when the action throws or
        // destroys the object that made it.
        ++calls;
        action();
    }

    std::unique_ptr<Timer> createTimer() {
        std::unique_ptr<Timer> timer(TimerFactoryAndroid().createTimer());
        timer->setListener(this);
        return timer;
    }

    std::unique_ptr<Invoker> createInvoker() {
        std::unique_ptr<Invoker> invoker(InvokerFactoryAndroid().createInvoker());
        invoker->setListener(this);
        return invoker;
    }

    // Stops at the first moment the count is reached and so can't notice surplus calls. Tests that
    // need an exact number run the loop a little longer and compare again.
    [[nodiscard]] bool runUntilCalls(int count) {
        return java.runUntil([&] { return calls >= count; });
    }
};

// Requests 40 calls from 6 ms ago (i = 0) to 111 ms ahead (i = 39), in an order unrelated to their
// times.
TEST_F(JavaTimerTest, CallsEachTimerOnceAndInTime) {
    struct Timed : TimerListener {
        std::unique_ptr<Timer> timer{TimerFactoryAndroid().createTimer()};
        DateTime due;
        int calls = 0;

        void onInvoke(const DateTime& at) override {
            ++calls;
            // A call may come up to one millisecond before its due time. Lateness is not checked
            // here.
            EXPECT_GE(at, due - Duration::fromMilliseconds(1));
        }
    };
    std::vector<int> delays(40);
    for (int i = 0; i < 40; ++i)
        delays[i] = 3 * i - 6; // some are past already
    // The fixed seed gives the same order in each run, so a failure can be repeated.
    std::shuffle(delays.begin(), delays.end(), std::minstd_rand(7));
    // Made in full size at once, because the timers keep the addresses of these elements as
    // listeners. Growing the vector later would leave them dangling.
    std::vector<Timed> timers(delays.size());
    for (size_t i = 0; i < timers.size(); ++i) {
        timers[i].timer->setListener(&timers[i]);
        timers[i].due = DateTime::now() + Duration::fromMilliseconds(delays[i]);
        timers[i].timer->invokeAt(timers[i].due);
    }
    const auto all = [&] {
        return std::all_of(timers.begin(), timers.end(), [](const Timed& timed) { return timed.calls > 0; });
    };
    EXPECT_TRUE(java.runUntil(all));
    // The wait above ends with the last first call, so a timer that calls twice needs this time to
    // show it.
    java.runFor(20ms);
    for (const Timed& timed : timers)
        EXPECT_EQ(timed.calls, 1);
}

TEST_F(JavaTimerTest, CancelsAndForcesCalls) {
    const auto timer = createTimer();
    requesting = true;
    timer->invoke();
    requesting = false;
    // The loop has not run since the request, so the call is still outstanding when it is
    // cancelled.
    timer->cancel();
    java.runFor(20ms);
    EXPECT_EQ(calls, 0);

    timer->invokeWithDelay(Duration::fromHours(1));
    timer->invokeWithDelay(Duration::fromMilliseconds(1)); // replaces the hour
    // A forced call comes on top of the delayed one instead of replacing it, hence two calls.
    timer->forceInvoke();
    EXPECT_TRUE(runUntilCalls(2));
}

// The loop takes its messages by their times, so a later request tells what was due however busy the machine
// is.
TEST_F(JavaTimerTest, AreNotLateAndForgetTheCallThatWasReplaced) {
    const auto timer = createTimer();
    // Returns how many calls were due within the given time and sets the counter back to 0. The
    // thread sleeps without running the loop, then queues a marker behind whatever became due
    // meanwhile. Once the marker is reached, those calls must have been made.
    const auto countCallsAfter = [this](std::chrono::milliseconds time) {
        struct Marker : InvokerListener {
            bool isReached = false;
            void onInvoke() override { isReached = true; }
        } marker;
        const auto invoker = createInvoker();
        // Takes the place of the fixture as listener, so the marker's own call is not counted.
        invoker->setListener(&marker);
        std::this_thread::sleep_for(time);
        invoker->forceInvoke();
        EXPECT_TRUE(java.runUntil([&] { return marker.isReached; }));
        return std::exchange(calls, 0);
    };
    timer->invokeWithDelay(Duration::fromMilliseconds(50));
    EXPECT_EQ(countCallsAfter(55ms), 1);
    timer->invokeWithDelay(Duration::fromMilliseconds(50));
    // Replaces the request for 50 ms. If both survived, both would be due before the marker at 55
    // ms and the count would be 2.
    timer->invoke();
    EXPECT_EQ(countCallsAfter(55ms), 1);
}

// Makes requests while a Java exception is pending, a state in which JNI permits few calls. The
// code under test has to do its work and still leave that same exception for the caller. The steps
// share one timer and one invoker and need their order: the first creates them, the last destroys
// them.
TEST_F(JavaTimerTest, LeaveTheCallersExceptionPending) {
    std::unique_ptr<Timer> timer;
    std::unique_ptr<Invoker> invoker;
    const struct {
        const char* name;
        std::function<void()> request;
        // Sum for timer and invoker together, so 2 means one call from each.
        int calls;
    } steps[] = {
        {"create", [&] { timer = createTimer(), invoker = createInvoker(); }, 0},
        {"invoke", [&] { timer->invoke(), invoker->invoke(); }, 2},
        {"force", [&] { timer->forceInvoke(), invoker->forceInvoke(); }, 2},
        {"cancel", [&] { timer->invoke(), timer->cancel(); }, 0},
        {"destroy", [&] { timer.reset(), invoker.reset(); }, 0},
    };
    const JavaLocalRef<jclass> type(java.env()->FindClass("java/lang/IllegalStateException"));
    for (const auto& step : steps) {
        SCOPED_TRACE(step.name);
        java.env()->ThrowNew(type.get(), "the caller's");
        EXPECT_NO_THROW(step.request());
        // Read before the loop runs, so nothing the calls do can affect the result.
        EXPECT_EQ(java.takeException(), "java.lang.IllegalStateException: the caller's");
        EXPECT_TRUE(runUntilCalls(step.calls));
        // For steps that expect no calls the line above returns at once. This is then the time in
        // which a call that was wrongly kept would arrive.
        java.runFor(5ms);
        EXPECT_EQ(std::exchange(calls, 0), step.calls);
    }
}

TEST_F(JavaTimerTest, MayGoDuringTheirCallAndAreNotCalledAfterwards) {
    auto timer = createTimer();
    auto invoker = createInvoker();
    // Whichever call comes first destroys both objects, one of them in the middle of its own call.
    // The other two requests are still queued then and must come to nothing.
    action = [&] {
        timer.reset();
        invoker.reset();
    };
    timer->invoke();
    timer->forceInvoke();
    invoker->forceInvoke();
    EXPECT_TRUE(runUntilCalls(1));
    java.runFor(20ms);
    EXPECT_EQ(calls, 1);
}

// Gives the tests that use several threads a suite name of their own, so they can be selected by
// it.
struct JavaTimerThreads : JavaTimerTest {};

TEST_F(JavaTimerThreads, HaveACallForEveryForcedRequest) {
    const auto invoker = createInvoker();
    constexpr int kThreads = 4;
    constexpr int kRequests = 50;
    std::vector<std::thread> threads;
    for (int i = 0; i < kThreads; ++i) {
        threads.emplace_back([&] {
            for (int n = 0; n < kRequests; ++n)
                invoker->forceInvoke();
        });
    }
    // Runs the loop before joining, so calls are made while the threads are still requesting. 4
    // threads with 50 requests make 200 calls, none of them merged.
    EXPECT_TRUE(runUntilCalls(kThreads * kRequests));
    for (std::thread& thread : threads)
        thread.join();
    java.runFor(5ms);
    EXPECT_EQ(calls, kThreads * kRequests);

    // A plain request must still get its call after the forced ones, the 201st.
    invoker->invoke();
    EXPECT_TRUE(runUntilCalls(kThreads * kRequests + 1));
}

// Each thread with a message loop calls its own invokers.
TEST_F(JavaTimerThreads, AreCalledOnSeveralThreadsAtOnce) {
    // The fixture can't listen here: it expects the UI thread and counts without synchronization.
    struct Counter : InvokerListener {
        std::atomic<int> calls = 0;
        void onInvoke() override { ++calls; }
    } counter;
    std::vector<std::thread> threads;
    std::vector<std::unique_ptr<Invoker>> invokers;
    for (int i = 0; i < 4; ++i) {
        invokers.push_back(createInvoker());
        invokers.back()->setListener(&counter);
        // Enters where Java would call back, with the invoker's address as a number. No loop is
        // needed for that, and the environment is null, so onCallback has to do without it.
        threads.emplace_back([address = reinterpret_cast<jlong>(invokers.back().get())] {
            for (int n = 0; n < 5000; ++n)
                JavaPeer::onCallback(nullptr, address);
        });
    }
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(counter.calls, 4 * 5000);
}

// Destroying an invoker from another thread has to wait until its running call has ended.
// Otherwise the call would go on with a destroyed object.
TEST_F(JavaTimerThreads, MayDestroyAnInvokerOnlyAfterItsCall) {
    auto invoker = createInvoker();
    std::atomic<bool> started = false;
    std::atomic<bool> finished = false;
    action = [&] {
        started = true;
        started.notify_all();
        // Leaves the other thread time to get through reset() early. It would then find finished
        // still false.
        std::this_thread::sleep_for(20ms);
        finished = true;
    };
    invoker->invoke();
    std::thread destroyer([&] {
        // Returns at once if started is already true, so a notification sent before this thread
        // gets here is not lost.
        started.wait(false);
        invoker.reset();
        EXPECT_TRUE(finished);
    });
    EXPECT_TRUE(runUntilCalls(1));
    destroyer.join();
}

// Listeners are called from Java, so a C++ exception must not leave the call but become a Java
// one. The percent sign and the quotes show that the text arrives unchanged, not read as a format.
// A thrown int has no text and gets a fixed one.
TEST_F(JavaTimerTest, PassListenersFailuresToJava) {
    const auto invoker = createInvoker();
    const auto timer = createTimer();
    const std::function<void()> failures[] = {
        [] { throw Exception(Exception::IllegalState, "100 % \"wrong\""); },
        [] { throw 5; },
    };
    const std::string texts[] = {
        "java.lang.RuntimeException: " +
            std::string(Exception(Exception::IllegalState, "100 % \"wrong\"").what()),
        "java.lang.RuntimeException: unknown exception",
    };
    for (int i = 0; i < 2; ++i) {
        action = failures[i];
        invoker->invoke();
        // The counter is not set back between rounds: the calls are the 1st and 2nd for i = 0, the
        // 3rd and 4th for i = 1.
        EXPECT_TRUE(runUntilCalls(2 * i + 1));
        EXPECT_EQ(java.takeException(), texts[i]);
        timer->invoke();
        EXPECT_TRUE(runUntilCalls(2 * i + 2));
        EXPECT_EQ(java.takeException(), texts[i]);
    }
}

TEST_F(JavaTimerTest, IgnoreAddressesThatAreNoTimers) {
    JNIEnv* const env = java.env();
    for (const char* name : {"com/corvane/android/sdk/zel/runtime/QETimerAndroid",
                             "com/corvane/android/sdk/zel/runtime/QEInvokerAndroid"}) {
        const JavaLocalRef<jclass> type(env->FindClass(name));
        // Builds the Java peer by hand around an address at which no timer or invoker lives. Its
        // callback must look the address up and drop it, since following it as a pointer would
        // crash.
        const JavaLocalRef<> peer(
            env->NewObject(type.get(), env->GetMethodID(type.get(), "<init>", "(J)V"), jlong{4096}));
        ASSERT_FALSE(env->ExceptionCheck());
        env->CallVoidMethod(peer.get(), env->GetMethodID(type.get(), "forceInvokeImpl", "()V"));
        ASSERT_FALSE(env->ExceptionCheck());
    }
    java.runFor(20ms);
    EXPECT_EQ(java.takeException(), "");
}

// A thread without a message loop has nowhere to be called back.
TEST_F(JavaTimerTest, NeedAThreadWithALoop) {
    std::thread([] {
        EXPECT_EQ(System::refusalOf([] { TimerFactoryAndroid().createTimer(); }),
                  "TimerAndroid::TimerAndroid(), Can not create TimerAndroid");
    }).join();
}

// Threads that end attached would keep the VM, and the application with it, from ever ending.
TEST(JavaMachineDeathTest, LetsTheVmEndAfterItsThreads) {
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // a VM must not be forked
    // DestroyJavaVM waits for attached threads. If one ended without detaching, the wait would go
    // on until the alarm kills the child by a signal, which is not the expected exit code. The
    // request is built on the thread with the loop and then run from two others, one made by
    // Thread and one by the standard library.
    EXPECT_EXIT(
        {
            alarm(60);
            const zel_testing::JavaVm java;
            JavaMachine::setApplicationContext(java.applicationContext());
            struct Request : Runnable {
                std::unique_ptr<Timer> timer{TimerFactoryAndroid().createTimer()};
                void run() override { timer->invoke(); }
            } request;
            Thread(&request).join();
            std::thread([&] { request.run(); }).join();
            std::_Exit(java.machine()->DestroyJavaVM());
        },
        testing::ExitedWithCode(JNI_OK), "");
}

TEST(JavaMachineDeathTest, LetsTheApplicationExitFromACall) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // System.exit runs the exit handlers while onInvoke is still on the stack. A timer that waited
    // there for its running call would wait forever, until the alarm ends the child. Code 3 shows
    // that the exit went through.
    EXPECT_EXIT(
        {
            alarm(60);
            const zel_testing::JavaVm java;
            JavaMachine::setApplicationContext(java.applicationContext());
            struct Exit : TimerListener {
                // A JNIEnv is valid on its own thread alone. This one is fetched on the thread
                // that later runs the loop and so receives the call.
                JNIEnv* env = JavaMachine::getEnv();
                void onInvoke(const DateTime&) override {
                    const JavaLocalRef<jclass> system(env->FindClass("java/lang/System"));
                    env->CallStaticVoidMethod(system.get(),
                                              env->GetStaticMethodID(system.get(), "exit", "(I)V"), jint{3});
                }
            } exit;
            // Only the manager holds the timer, so it goes at exit, while its call never returns.
            auto* const group = new TimerGroup(System::SmartPtr<Timer>(TimerFactoryAndroid().createTimer()));
            RuntimeManager::getInstance().Manager<TimerGroup>::set(System::SmartPtr<TimerGroup>(group), 1);
            group->registerListener(&exit);
            group->invoke(&exit);
            java.runFor(60s);
        },
        testing::ExitedWithCode(3), "");
}

} // namespace
} // namespace Mirath::Runtime
