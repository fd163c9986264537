/*
 * Checks who is notified, in which order, and what happens when listeners change the list or
 * destroy its owner during a notification. Recorders append their letter to one shared string, so
 * a round reads as a word such as "abc". A recorder's reaction then runs inside the notification
 * and does the disturbing.
 */
#include "core/system/listener.h"

#include "testing/engine/allocation_count.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Mirath::System {

namespace {

struct Subject : ListenerHolder<Subject*> {
    void change() { notifyListeners(this); }
};

class ListenerTest : public testing::Test {
protected:
    struct Recorder : Listener<Subject*> {
        Recorder(std::string& calls, char name) : calls(calls), name(name) {}
        void onNotify(Subject*) override {
            // Written before the reaction, so the order stays readable when that starts a nested
            // round.
            calls += name;
            if (reaction)
                reaction();
        }
        std::string& calls;
        char name;
        std::function<void()> reaction;
    };

    std::string changed() {
        calls.clear();
        subject->change();
        return calls;
    }

    std::string calls;
    // Held by pointer so that a test can destroy it from inside a notification.
    std::unique_ptr<Subject> subject = std::make_unique<Subject>();
    Recorder a{calls, 'a'}, b{calls, 'b'}, c{calls, 'c'}, d{calls, 'd'};
};

} // namespace

TEST_F(ListenerTest, EachIsCalledOnceInOrderOfRegistration) {
    // The second a changes nothing: it keeps its first place and is called once.
    for (Recorder* listener : {&a, &b, &a, &c})
        subject->addListener(listener);
    subject->addListener(nullptr);
    subject->removeListener(nullptr);
    subject->removeListener(&d);
    EXPECT_EQ(changed(), "abc");
    subject->removeListener(&b);
    EXPECT_EQ(changed(), "ac");
    Subject copy(*subject);
    // Copies start without listeners, so this adds nothing to "ac".
    copy.change();
    EXPECT_EQ(calls, "ac");
}

TEST_F(ListenerTest, ListenersMayComeAndGoDuringANotification) {
    for (Recorder* listener : {&a, &b, &c})
        subject->addListener(listener);
    // The running round still reaches c but not d, which came during it. Next time a and b are
    // gone: "cd".
    b.reaction = [this] {
        subject->removeListener(&a);
        subject->removeListener(&b);
        subject->addListener(&d);
    };
    EXPECT_EQ(changed(), "abc");
    EXPECT_EQ(changed(), "cd");

    c.reaction = [this] {
        // Cleared first, or the nested change() would recurse without end. The outer round writes
        // c and the nested one "ca". Back in the outer round, d has been removed and a is too new,
        // which leaves "cca".
        c.reaction = nullptr;
        subject->removeListener(&d);
        subject->addListener(&a);
        subject->change();
    };
    EXPECT_EQ(changed(), "cca");
}

TEST_F(ListenerTest, ManyListenersKeepTheirOrderHoweverTheyComeAndGo) {
    std::vector<std::unique_ptr<Recorder>> many;
    std::string expected;
    for (int i = 0; i < 200; ++i)
        many.push_back(std::make_unique<Recorder>(calls, char('!' + i % 90)));
    for (const auto& listener : many)
        subject->addListener(listener.get());
    many[150]->reaction = [&] {
        // Visits 0, 1, 3, 4, 6, 7 and so on, so the listeners with i % 3 == 2 remain. The one that
        // is reacting, 150, removes itself too.
        for (std::size_t i = 0; i < many.size(); i += i % 3 == 0 ? 1 : 2)
            subject->removeListener(many[i].get());
        subject->addListener(&a);
    };
    static_cast<void>(changed());
    many[150]->reaction = nullptr;
    for (std::size_t i = 2; i < many.size(); i += 3)
        expected += many[i]->name;
    EXPECT_EQ(changed(), expected + 'a');
    // Number 2 is still registered and keeps its place, while number 0 was removed and goes to the
    // end.
    subject->addListener(many[2].get());
    subject->addListener(many[0].get());
    EXPECT_EQ(changed(), expected + 'a' + many[0]->name);
}

TEST_F(ListenerTest, ListenersThatRegisterAnewEachTimeTakeNoMoreMemory) {
    subject->addListener(&b);
    subject->addListener(&a);
    a.reaction = [this] {
        subject->removeListener(&a);
        subject->addListener(&a);
    };
    // Places of removed listeners must be used again, or the list would grow with each round.
    EXPECT_EQ(zel_testing::countAllocationsOfSteps([this](float) { static_cast<void>(changed()); }), 0U);
    EXPECT_EQ(changed(), "ba");
}

TEST_F(ListenerTest, AListenerMayDestroyTheSubject) {
    subject->addListener(&a);
    subject->addListener(&b);
    a.reaction = [this] { subject.reset(); };
    // After a's reaction the subject is gone, so the loop may neither touch it nor call b.
    subject->change();
    EXPECT_EQ(calls, "a");
}

} // namespace Mirath::System
