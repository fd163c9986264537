/*
 * Checks what becomes of singletons at and after their destruction. The exit tests run in a child
 * process, where std::exit starts the destruction and a handler or destructor then picks the final
 * exit code with _exit. The last test destroys the RuntimeManager by hand and goes on using it.
 */
#include "core/runtime/runtime_manager.h"
#include "core/system/lifetime_policy_at_exit.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <thread>
#include <unistd.h>

namespace Mirath {

using System::refusalOf;

namespace {

struct Single {
    static inline int alive = 0;
    Single() { ++alive; }
    ~Single() { --alive; }
};

using Policy = System::LifetimePolicyAtExit<Single>;

// Runs after the singleton was destroyed, since it was registered before the first use.
void checkAfterDestruction() {
    const bool destroyed = Single::alive == 0;
    const bool reported = refusalOf([] { Policy::getInstance(); }) ==
                          "LifetimePolicyAtExit::onDeadReference() - detected a dead reference!";
    // The first use after destruction was refused above. The second gets a new object, which
    // brings alive back to 1.
    const bool createdAgain =
        refusalOf([] { Policy::getInstance(); }) == "nothing was thrown" && Single::alive == 1;
    _exit(destroyed && reported && createdAgain ? 0 : 1);
}

} // namespace

TEST(LifetimePolicyAtExitDeathTest, UseAfterExitIsReportedOnceThenStartsOver) {
    const auto useAndExit = [] {
        std::atexit(&checkAfterDestruction);
        Policy::getInstance();
        // Code 2 would remain if the handler never ran, so the expected 0 proves that it did.
        std::exit(2);
    };
    EXPECT_EXIT(useAndExit(), testing::ExitedWithCode(0), "");
}

TEST(LifetimePolicyAtExitDeathTest, DestructorMayWaitForAThreadThatUsesTheSingleton) {
    struct Busy {
        ~Busy() {
            // If the mutex were held while the object is destroyed, this thread could not get it
            // and join would never return.
            std::thread([] { System::LifetimePolicyAtExit<Busy>::getMutex().acquire(); }).join();
            _exit(0);
        }
    };
    const auto useAndExit = [] {
        alarm(60);
        System::LifetimePolicyAtExit<Busy>::getInstance();
        std::exit(1);
    };
    EXPECT_EXIT(useAndExit(), testing::ExitedWithCode(0), "");
}

TEST(RuntimeManager, IsNewAfterItsDestruction) {
    using Runtime::RuntimeManager;
    using Tasks = Runtime::Manager<Runtime::TaskManager>;
    Tasks& tasks = RuntimeManager::getInstance();
    tasks.set(System::SmartPtr<Runtime::TaskManager>(new Runtime::TaskManager), 1);
    EXPECT_TRUE(tasks.get(1));
    RuntimeManager::destroy();
    EXPECT_EQ(refusalOf(&RuntimeManager::destroy), "Can not destroy the RuntimeManager, already destroyed");
    // The new manager starts empty: what was set under 1 went with the old one.
    EXPECT_FALSE(RuntimeManager::getInstance().Tasks::get(1));
}

} // namespace Mirath
