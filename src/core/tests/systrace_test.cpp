#include "core/logging/logging.h"
#include "core/system/systrace.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fcntl.h>
#include <optional>
#include <string>
#include <sys/stat.h>
#include <unistd.h>

namespace Mirath::System {
namespace {

// Stands for the kernel's file, which hands out records one write at a time.
class SystraceTest : public testing::Test {
protected:
    SystraceTest() {
        EXPECT_EQ(mkfifo(path.c_str(), 0600), 0);
        reader = open(path.c_str(), O_RDONLY | O_NONBLOCK);
        Logging::Logging::setSystraceEnabled(true);
    }
    ~SystraceTest() override {
        Logging::Logging::setSystraceEnabled(false);
        close(reader);
        unlink(path.c_str());
    }

    std::string written() const {
        char buffer[1024];
        const ssize_t length = read(reader, buffer, sizeof buffer);
        return std::string(buffer, std::max<ssize_t>(length, 0));
    }

    const std::string path = testing::TempDir() + "zel_trace_marker_" + std::to_string(getpid());
    const std::string begin = "B|" + std::to_string(getpid()) + "|";
    int reader = -1;
};

} // namespace

TEST_F(SystraceTest, MarksSections) {
    Systrace systrace(path.c_str());
    {
        const TraceSection section(systrace, "ZEL: picking");
        EXPECT_EQ(written(), begin + "ZEL: picking");
    }
    EXPECT_EQ(written(), "E");

    const std::string longName(300, 'x');
    systrace.beginSection(longName.c_str());
    EXPECT_EQ(written(), (begin + longName).substr(0, 255));
}

TEST_F(SystraceTest, FollowsTheSwitchAndClosesTheFile) {
    std::optional<Systrace> systrace(std::in_place, path.c_str());
    Logging::Logging::setSystraceEnabled(false);
    systrace->beginSection("unseen");
    systrace->endSection();
    EXPECT_EQ(written(), "");

    // A pipe without writers reports its end instead of "nothing yet".
    char byte;
    EXPECT_EQ(read(reader, &byte, 1), -1);
    systrace.reset();
    EXPECT_EQ(read(reader, &byte, 1), 0);

    // Created while switched off, it stays silent.
    systrace.emplace(path.c_str());
    Logging::Logging::setSystraceEnabled(true);
    systrace->beginSection("unseen");
    EXPECT_EQ(written(), "");
}

} // namespace Mirath::System
