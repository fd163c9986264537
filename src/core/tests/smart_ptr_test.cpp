#include "core/system/smart_ptr.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <tuple>
#include <utility>
#include <vector>

namespace Mirath::System {

namespace {

struct First {
    virtual ~First() = default;
    int first = 1;
};

struct Second {
    virtual ~Second() = default;
    int second = 2;
};

struct Both : First, Second {
    explicit Both(int& destroyed) : destroyed(destroyed) {}
    ~Both() override { ++destroyed; }
    int& destroyed;
};

class SmartPtrTest : public testing::Test {
protected:
    int destroyed = 0;
    SmartPtr<Both> both{new Both(destroyed)};
};

} // namespace

TEST_F(SmartPtrTest, LastOwnerOfAnyTypeDestroysTheObjectOnce) {
    SmartPtr<Second> second = both;
    SmartPtr<int> part(both, &both->second);
    SmartPtr<Both> derived(second);
    EXPECT_EQ(derived, second);
    EXPECT_EQ(derived.get(), both.get());
    both = both;
    both.reset();
    derived = nullptr;
    second = SmartPtr<Second>();
    EXPECT_EQ(destroyed, 0);
    EXPECT_EQ(*part, 2);
    part.reset();
    EXPECT_EQ(destroyed, 1);
}

TEST_F(SmartPtrTest, WeakPtrGivesTheObjectOnlyWhileItLives) {
    const WeakPtr<Second> weak = WeakPtr<Both>(both);
    EXPECT_EQ(weak.lock(), both);
    EXPECT_EQ(SmartPtr<Second>(weak), both);
    both.reset();
    EXPECT_EQ(destroyed, 1);
    EXPECT_FALSE(weak.lock());
    try {
        SmartPtr<Second> owner(weak);
        FAIL();
    } catch (const BadWeakPtrException& exception) {
        EXPECT_STREQ(exception.what(), "Bad weak pointer");
    }
}

TEST_F(SmartPtrTest, EmptyPointersHoldNothing) {
    const SmartPtr<Both> empty;
    const SmartPtr<First> copy = empty;
    EXPECT_FALSE(copy);
    EXPECT_EQ(copy, nullptr);
    EXPECT_FALSE(WeakPtr<Both>(empty).lock());
    EXPECT_FALSE(SmartPtr<Both>(WeakPtr<Both>()));
}

// An application has many times more empty pointers than objects.
TEST_F(SmartPtrTest, MovedAndEmptyPointersCountNothing) {
    Both* const object = both.get();
    SmartPtr<First> moved = std::move(both);
    EXPECT_FALSE(both);
    EXPECT_EQ(moved.get(), object);
    SmartPtr<First>& itself = moved;
    moved = std::move(itself);
    WeakPtr<First> weak = moved;
    const WeakPtr<First> movedWeak = std::move(weak);
    EXPECT_FALSE(weak.lock());
    EXPECT_EQ(movedWeak.lock().get(), object);
    moved = nullptr;
    EXPECT_EQ(destroyed, 1);

    const SmartPtr<int> none;
    const SmartPtr<Both> part(none, object); // of nothing: it keeps the address and no object
    EXPECT_EQ(part.get(), object);
}

TEST_F(SmartPtrTest, ObjectMadeWithItsCountsEndsBeforeItsLastWeakReference) {
    SmartPtr<Second> made = SmartPtr<Both>::make(destroyed);
    const WeakPtr<Second> weak = made;
    EXPECT_EQ(weak.lock()->second, 2);
    made.reset();
    EXPECT_EQ(destroyed, 1);
    EXPECT_FALSE(weak.lock());

    struct Refusing {
        Refusing() { throw 1; }
    };
    EXPECT_THROW(std::ignore = SmartPtr<Refusing>::make(), int);
}

TEST_F(SmartPtrTest, DeleterGetsTheOriginalObjectAndItsArgument) {
    std::vector<std::pair<Both*, void*>> calls;
    Both* const object = both.get();
    SmartPtr<Second> second = SmartPtr<Both>(
        object,
        [](Both* deleted, void* argument) {
            static_cast<decltype(calls)*>(argument)->emplace_back(deleted, argument);
        },
        &calls);
    second.reset();
    ASSERT_EQ(calls.size(), 1U);
    EXPECT_EQ(calls[0], std::make_pair(object, static_cast<void*>(&calls)));
    EXPECT_EQ(destroyed, 0);
}

TEST(SmartPtr, ObjectMayReferToItselfWeakly) {
    struct Widget {
        WeakPtr<Widget> self;
        bool& sawItself;
        ~Widget() { sawItself = static_cast<bool>(self.lock()); }
    };
    bool sawItself = true;
    SmartPtr<Widget> widget(new Widget{{}, sawItself});
    widget->self = widget;
    widget.reset();
    EXPECT_FALSE(sawItself);
}

TEST(SmartPtrThreads, OneOwnerAmongManyThreadsDestroysTheObject) {
    for (int round = 0; round < 50; ++round) {
        int destroyed = 0;
        SmartPtr<Both> shared(new Both(destroyed));
        std::vector<std::thread> threads;
        for (int i = 0; i < 16; ++i) {
            threads.emplace_back([own = shared, weak = WeakPtr<Second>(shared)]() mutable {
                for (int step = 0; step < 50; ++step) {
                    SmartPtr<Second> copy = own;
                    EXPECT_TRUE(weak.lock());
                }
                own.reset();
                for (int step = 0; step < 50; ++step) {
                    const SmartPtr<Second> locked = weak.lock();
                    EXPECT_TRUE(!locked || locked->second == 2);
                }
            });
        }
        shared.reset();
        for (std::thread& thread : threads)
            thread.join();
        EXPECT_EQ(destroyed, 1);
    }
}

} // namespace Mirath::System
