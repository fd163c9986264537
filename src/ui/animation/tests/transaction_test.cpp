/*
 * Checks which animation settings count as current on a thread while transactions are opened,
 * ended and destroyed, in order and out of order. Most tests open transactions with distinct
 * durations and read the current duration back, so the number tells which entry is on top. Entries
 * and defaults belong to a thread, which is why several tests start threads of their own.
 */
#include "testing/engine/allocation_count.h"
#include "ui/animation/descriptions/animation_transaction.h"
#include "ui/base/exception.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <thread>

namespace Mirath::UIEngine::Animations {
namespace {

using Transaction = AnimationTransaction;

// In milliseconds; -1 when changes are not animated.
std::int64_t getCurrentDuration() {
    const SmartPtr<AnimationBase> settings = Transaction::getCurrentSettings();
    return settings ? settings->getDuration().toMilliseconds() : -1;
}

std::unique_ptr<Transaction> open(int milliseconds) {
    auto transaction = std::make_unique<Transaction>();
    transaction->begin();
    transaction->setDuration(Duration::fromMilliseconds(milliseconds));
    return transaction;
}

TEST(Transactions, TheInnermostWinsAndTheDefaultsLieBelow) {
    // A thread of its own keeps the defaults set here away from the other tests.
    std::thread([] {
        Transaction::setDefaultDuration(Duration::fromMilliseconds(7));
        EXPECT_EQ(getCurrentDuration(), -1);
        Transaction::setDefaultEnabled(true);
        const auto outer = open(1), inner = open(2);
        EXPECT_EQ(getCurrentDuration(), 2);
        // end() takes off the thread's innermost entry, whichever object it is called on: this
        // call removes the 2 and leaves the 1, and the call on inner then removes the 1.
        // Destruction differs and takes the object's own entry.
        EXPECT_TRUE(outer->end());
        EXPECT_EQ(getCurrentDuration(), 1);
        EXPECT_TRUE(inner->end());
        EXPECT_EQ(getCurrentDuration(), 7);
        EXPECT_FALSE(inner->end());
    }).join();
}

TEST(Transactions, OneThatCannotEndStaysOpenUntilItIsDestroyed) {
    auto unusable = open(-5);
    EXPECT_THROW(unusable->end(), Exception);
    EXPECT_EQ(getCurrentDuration(), -5);
    unusable.reset();
    EXPECT_EQ(getCurrentDuration(), -1);
}

TEST(Transactions, AskingAllocatesNothing) {
    // Also a first call, so anything set up on first use is allocated before the count is read.
    ASSERT_EQ(getCurrentDuration(), -1);
    const std::size_t before = zel_testing::getAllocationCount();
    getCurrentDuration();
    EXPECT_EQ(zel_testing::getAllocationCount(), before);
}

TEST(TransactionsDeathTest, MayOutliveTheRegistry) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto leave = [] {
        // Static and still open, so std::exit destroys it after the main thread's thread-local
        // objects.
        static Transaction transaction;
        transaction.begin();
        std::exit(0);
    };
    EXPECT_EXIT(leave(), testing::ExitedWithCode(0), "");
}

TEST(TransactionThreads, ANewThreadInheritsNothingFromADeadOne) {
    // Keeps the transactions alive after their threads have ended, so a later thread could meet
    // their entries.
    std::vector<std::unique_ptr<Transaction>> leftOpen;
    for (int i = 0; i < 10; ++i) {
        std::thread([&] {
            EXPECT_EQ(getCurrentDuration(), -1);
            Transaction::setDefaultEnabled(true);
            leftOpen.push_back(open(3));
        }).join();
    }
}

TEST(TransactionThreads, DestructionTakesOnlyItsOwnEntryFromItsOwnThread) {
    auto outer = open(1), inner = open(2);
    std::thread other([&] {
        EXPECT_EQ(getCurrentDuration(), -1);
        const auto own = open(3);
        // Removes the main thread's entry from here, while the main thread keeps asking for its
        // own current duration.
        outer.reset();
        EXPECT_EQ(getCurrentDuration(), 3);
    });
    for (int i = 0; i < 1000; ++i)
        EXPECT_EQ(getCurrentDuration(), 2);
    other.join();
    inner.reset();
    EXPECT_EQ(getCurrentDuration(), -1);
}

} // namespace
} // namespace Mirath::UIEngine::Animations
