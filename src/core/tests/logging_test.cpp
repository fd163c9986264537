/*
 * Follows log events from a module through filters and layouts to the appenders. The fixture hangs
 * a Recorder on the root module, and events of child modules travel up to it, so tests compare
 * lines such as "Surface 3 text". Modules, filters, layouts and the Android appender are also
 * tested on their own, the latter against a captured system log. The root module is shared by the
 * whole process, so what a test adds to it must be taken off again.
 */
#include "core/logging/appender_android.h"
#include "core/logging/log_always.h"
#include "core/logging/logging.h"
#include "core/logging/profiling_logger.h"
#include "platform/log/log_capture.h"

#include <gtest/gtest.h>

#include <cctype>
#include <thread>

namespace Mirath::Logging {
namespace {

using Lines = std::vector<std::string>;

// Keeps "module priority text" of each event.
class Recorder : public Appender {
public:
    // The layout passes on the bare message, so the expected lines don't depend on any of the real
    // layouts.
    explicit Recorder(Lines& lines) : lines(lines) { setLayout(new MessageOnly); }

    void write(const Event& event, const std::string& text) override {
        lines.push_back(event.getModule() + " " + std::to_string(uint32_t(event.getPriority())) + " " + text);
    }
    const std::string& getName() const override { return name; }

private:
    struct MessageOnly : Layout {
        std::string format(const Event& event) const override { return event.getMessage(); }
        uint32_t getType() const override { return 100; }
    };

    Lines& lines;
    std::string name = "Recorder";
};

class LoggingTest : public testing::Test {
protected:
    LoggingTest() {
        // Without this switch just logUnconditionally() would get through.
        Logging::setDebugInfoEnabled(true);
        record(root, lines);
    }
    ~LoggingTest() override {
        Logging::setDebugInfoEnabled(false);
        // The recorders refer to the lines of this fixture, which end with it. Left on the shared
        // root module, they would write to a dead object in the next test.
        root.getAppenders().clear();
    }

    static void record(Module& module, Lines& lines) {
        module.getAppenders().push_back(System::SmartPtr<Appender>(new Recorder(lines)));
    }

    // Hands over the lines and empties the list, so each check sees what came since the last one.
    Lines taken() { return std::exchange(lines, {}); }

    Module& root = Logging::getInstance().getRootModule();
    Lines lines;
};

class FixedAnswer : public Filter {
public:
    explicit FixedAnswer(FilterResult result) : result(result) {}
    FilterResult decide(const Event&) const override { return result; }
    uint32_t getType() const override { return 100; }

private:
    FilterResult result;
};

} // namespace

TEST_F(LoggingTest, EveryFormOfLoggingReachesTheAppenders) {
    Module& module = getModule("Surface");
    // A std::string is taken as it is, while the const char* forms below are formats.
    module.error(std::string("100%s"));
    module.notice("%d of %s", 1, "two");
    module.log(Priority::Fatal, "%s", "three");
    // endMessage sends the first event. The rest is sent when the temporary stream ends with the
    // statement.
    module.debug() << "Size: " << 10 << "x" << 2.5 << endMessage << "rest";
    // A stream that received nothing sends nothing.
    module.warning();
    EXPECT_EQ(taken(), (Lines{"Surface 3 100%s", "Surface 5 1 of two", "Surface 0 three",
                              "Surface 7 Size: 10x2.5", "Surface 7 rest"}));
}

TEST_F(LoggingTest, SwitchedOffNothingIsLoggedButTheUnconditional) {
    Module& module = getModule("Surface");
    // Opened while logging is on and kept across the switch. What it holds by then survives, what
    // is written while logging is off is lost, and endMessage sends nothing then.
    ModuleStream pending = module.debug();
    pending << "pending";
    Logging::setDebugInfoEnabled(false);
    module.fatal(std::string("text"));
    module.fatal("format");
    module.fatal() << "stream" << endMessage;
    pending << " unseen" << endMessage;
    EXPECT_EQ(taken(), Lines{});
    module.logUnconditionally(Priority::Debug, "always");
    EXPECT_EQ(taken(), Lines{"Surface 7 always"});

    Logging::setDebugInfoEnabled(true);
    // Sends what was held back, without " unseen".
    pending.flush();
    EXPECT_EQ(taken(), Lines{"Surface 7 pending"});
}

TEST_F(LoggingTest, NullTextEndsOneMessageOnly) {
    const char* const null = nullptr;
    ModuleStream stream = getModule("Surface").debug();
    // After a null text the stream ignores everything up to endMessage, so "after" is lost but
    // "before" is kept. A message that begins with null sends no event at all, and the one after
    // it is normal again.
    stream << "before" << null << "after" << endMessage;
    stream << null << endMessage << "next" << endMessage;
    EXPECT_EQ(taken(), (Lines{"Surface 7 before", "Surface 7 next"}));
}

TEST_F(LoggingTest, LongFormatsAreComplete) {
    // With its final zero the first text takes exactly 1024 bytes, the second one byte more, and
    // the last needs several times that.
    for (const size_t length : {1023, 1024, 5000}) {
        const std::string text(length, 'x');
        getModule("Surface").debug("%s", text.c_str());
        EXPECT_EQ(taken(), Lines{"Surface 7 " + text});
    }
    // No room makes this character printable in the "C" locale, so the attempts must end.
    getModule("Surface").debug("%ls", L"\x20AC");
}

TEST_F(LoggingTest, OnlyTheLoggingModuleAsksItsFilters) {
    Module& child = root.getModule("filtered");
    Module& grandchild = child.getModule("inner");
    // The second recorder writes to the same list, so an event from here appears twice: once from
    // this module and once from the root.
    record(grandchild, lines);
    // Added after "inner" was made, so that module has no such filter. Its event still passes
    // through this module on the way up, without this filter being asked.
    child.getFilterList().addFilter(new FixedAnswer(FilterResult::Deny));
    child.error("dropped");
    grandchild.error("kept");
    EXPECT_EQ(taken(), (Lines{"filtered.inner 3 kept", "filtered.inner 3 kept"}));
    // A module made now starts with its parent's filter.
    EXPECT_EQ(child.getModule("later").getFilterList().getCount(), 1u);
    // The modules live on in the shared root and would carry their filters and recorders into
    // other tests.
    root.removeAllModules();
}

TEST_F(LoggingTest, PriorityReachesTheRootAndItsChildren) {
    Module& child = root.getModule("child");
    Module& grandchild = child.getModule("inner");
    // False although the fixture switched debug information on: the answer comes from the root's
    // priority filter, not from that switch.
    EXPECT_FALSE(Logging::getInstance().isDebugEnabled());
    Logging::getInstance().setPriority(Priority::Warning);
    EXPECT_FALSE(Logging::getInstance().isDebugEnabled());
    child.notice("dropped");
    child.warning("kept");
    // The new priority reaches the root and its direct children, not their children. So this
    // notice (5) passes, while the one from child is dropped at the limit of 4.
    grandchild.notice("kept");
    EXPECT_EQ(taken(), (Lines{"child 4 kept", "child.inner 5 kept"}));
    Logging::getInstance().setPriority(Priority::Debug);
    EXPECT_TRUE(Logging::getInstance().isDebugEnabled());

    // Only priority filters have a threshold.
    root.getFilterList().clear();
    root.getFilterList().addFilter(new FixedAnswer(FilterResult::Accept));
    EXPECT_FALSE(Logging::getInstance().isDebugEnabled());
    root.getFilterList().clear();
}

// Full names must follow later renaming of any ancestor instead of being fixed when a module is
// made. An empty root name also drops its dot.
TEST(LogModule, NamesFollowTheirAncestors) {
    Module root;
    Module& inner = root.getModule("Surface").getModule("X");
    EXPECT_EQ(inner.getFullName(), "Surface.X");
    root.setName("libZel");
    EXPECT_EQ(inner.getFullName(), "libZel.Surface.X");
    EXPECT_EQ(root.getModule("a.b").getFullName(), "libZel.a.b");
    root.getModule("Surface").setName("Window");
    root.setName("");
    EXPECT_EQ(inner.getFullName(), "Window.X");
}

// Eight threads ask for the same 200 names. If looking up and creating were not one step, two
// threads could add the same module twice.
TEST(LogModuleThreads, AskForNewModulesAtOnce) {
    Module root;
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i) {
        threads.emplace_back([&root] {
            for (int name = 0; name < 200; ++name)
                EXPECT_EQ(root.getModule(std::to_string(name)).getName(), std::to_string(name));
        });
    }
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(root.getModules().size(), 200u);
}

TEST(LogFilter, FirstAnswerThatIsNotNeutralDecides) {
    using enum FilterResult;
    struct {
        std::vector<FilterResult> answers;
        // An empty list, or one with neutral answers alone, stays neutral. After the first Accept
        // a later Deny has no say.
        FilterResult decision;
    } cases[] = {{{}, Neutral}, {{Accept, Deny}, Accept}, {{Neutral, Deny}, Deny}, {{Neutral}, Neutral}};
    for (const auto& [answers, decision] : cases) {
        FilterList filters;
        for (const FilterResult answer : answers)
            filters.addFilter(new FixedAnswer(answer));
        EXPECT_EQ(filters.decide(Event()), decision);
    }

    // Passes values up to Debug, which is 7. NotSet is refused, while 0x80000000 gets through, as
    // it does when compared as a signed number, where it is negative.
    const FilterPriority upToDebug(Priority::Debug);
    EXPECT_EQ(upToDebug.decide(Event("", "", Priority::Debug)), Accept);
    EXPECT_EQ(upToDebug.decide(Event("", "", Priority::NotSet)), Deny);
    EXPECT_EQ(upToDebug.decide(Event("", "", Priority(0x80000000))), Accept);
}

TEST(LogPriority, Names) {
    EXPECT_EQ(getPriorityName(Priority::Information), "Information");
    // A number without a name reads as NotSet, and so does a name in the wrong case below.
    EXPECT_EQ(getPriorityName(Priority(9)), "NotSet");
    EXPECT_EQ(getPriorityByName("Fatal"), Priority::Fatal);
    EXPECT_EQ(getPriorityByName("debug"), Priority::NotSet);
}

TEST(LogLayout, Lines) {
    Event event("libZel.Surface", "hello", Priority::Debug, "812");
    // The second number is filled up to three digits: 56 must read as 977.056, not 977.56.
    event.setTimestamp({977, 56});
    EXPECT_EQ(LayoutSimple().format(event), "Debug (812) 977.056 libZel.Surface - hello");
    EXPECT_EQ(LayoutAndroid().format(event), "ThreadId(812) hello");
}

TEST(AppenderAndroid, MapsPrioritiesToLevels) {
    const platform::LogCapture log;
    AppenderAndroid appender;
    appender.setLayout(new LayoutAndroid);
    // The index is the priority. The three most severe share level 7, Error (3) is 6, Warning (4)
    // is 5, and Notice (5) and Information share 4. Debug (7) is 3, and the values beyond it fall
    // to 1.
    const int levels[] = {7, 7, 7, 6, 5, 4, 4, 3, 1, 1};
    std::vector<platform::LogRecord> expected;
    for (uint32_t priority = 0; priority < std::size(levels); ++priority) {
        appender.doAppend(Event("libZel.Surface", "hello", Priority(priority), "812"));
        expected.push_back({levels[priority], "libZel.Surface", "ThreadId(812) hello"});
    }
    EXPECT_EQ(log.records(), expected);
}

TEST(LogAlways, WritesWhileDebugInformationIsOff) {
    const platform::LogCapture log;
    logAlways(Priority::Error, "Core", "%d of %s", 1, "two");
    // The text is cut to 4000 characters here, unlike messages of modules, which stay complete.
    logAlways(Priority::Debug, "ZEL", "%s", std::string(5000, 'x').c_str());
    EXPECT_EQ(log.records(), (std::vector<platform::LogRecord>{{6, "Core", "1 of two"},
                                                               {3, "ZEL", std::string(4000, 'x')}}));
}

TEST_F(LoggingTest, ProfilingLoggerMeasures) {
    {
        ProfilingLogger profiling;
        // A stop without a start logs nothing, and neither does the second of two stops below.
        profiling.stop("idle");
        profiling.start("100%s");
        profiling.stop("step");
        profiling.stop("step");
        // Still running when the scope ends, so the destructor stops it and logs its time.
        profiling.start("again");
    }
    // Measured times differ from run to run, so digits are removed. This also takes the priority
    // 7, which leaves two spaces, and turns "100%s" into "%s".
    for (std::string& line : lines)
        std::erase_if(line, [](char character) { return std::isdigit(character); });
    EXPECT_EQ(taken(), (Lines{"ProfilingLogger  %s", "ProfilingLogger  step took  ms",
                              "ProfilingLogger  again", "ProfilingLogger  Destructor call took  ms"}));

    // Marks count from the load time. Moving it back an hour makes the mark start with 3600
    // seconds, and the comparison leaves open what follows.
    ProfilingLogger::setLoadTime(System::DateTime::now() - System::Duration::fromSeconds(3600));
    ProfilingLogger().mark("frame");
    EXPECT_TRUE(lines.at(0).starts_with("ProfilingLogger 7 frame happened at 3600")) << lines.at(0);
}

} // namespace Mirath::Logging
