/*
 * Checks the stream of a DataReader, and the readers of assets and file descriptors, against the
 * bytes of one font file. The stream's own tests use FontReader, whose short reads, false counts
 * and failures can be set. PlatformReaders instead takes its objects from the Java class Sources
 * in a running virtual machine. Both lead to expectFont, which reads in order and at random and
 * compares the pieces through expectRead. The font must be installed, or the size check in
 * expectFont fails.
 */
#include "api/base/readers/asset_data_reader.h"
#include "api/base/readers/file_data_reader.h"
#include "jni/java_lookup.h"
#include "jni/java_wrapper.h"
#include "platform/log/log_capture.h"
#include "testing/java_vm.h"

#include <algorithm>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <unistd.h>

namespace {

using namespace Qenx;
using namespace Qenx::JavaWrapper;
using Mirath::System::Stream;

constexpr auto fontName = "DejaVuSerif.ttf";

// The bytes are read on the first call and live until the program ends, so FontReader can keep a
// reference to them.
const std::string& getFont() {
    std::ifstream file(std::string("/usr/share/fonts/truetype/dejavu/") + fontName, std::ios::binary);
    static const std::string bytes(std::istreambuf_iterator<char>(file), {});
    return bytes;
}

// Behaves as Java's streams do: delivers less than it was asked for, and -1 at the end.
struct FontReader : DataReader {
    long long getSize() override { return size; }
    int read(unsigned wanted, void* buffer) override {
        ++reads;
        // Also keeps font.copy from throwing, as it does for a position beyond the string's end.
        if (position >= font.size())
            return -1;
        const std::size_t count =
            font.copy(static_cast<char*>(buffer), std::min(wanted, mostAtOnce), position);
        position += count;
        // Fails after the position has moved, so whoever reads on can't assume that the reader
        // stands where it was.
        if (std::exchange(failsOnce, false))
            throw std::runtime_error("failed half way");
        // With an exaggeration of 5, claims five bytes more than were put into the buffer.
        return static_cast<int>(count) + exaggeration;
    }
    void seek(long long newPosition) override { ++seeks, position = newPosition; }
    void close() override { ++closes; }

    const std::string& font = getFont();
    long long size = std::ssize(font);
    std::size_t position = 0;
    unsigned mostAtOnce = ~0U;
    int exaggeration = 0;
    bool failsOnce = false;
    int reads = 0, seeks = 0, closes = 0;
};

// Reads once and compares count, end flag and bytes. With 30 bytes left, a read of 100 must give
// 30 and report the end; a read of exactly 30 must not report it yet.
void expectRead(Stream& stream, std::uint64_t position, std::size_t size) {
    const std::string expected = position < getFont().size() ? getFont().substr(position, size) : "";
    std::vector<char> bytes(size);
    bool ended = false;
    ASSERT_EQ(stream.read(position, size, bytes.data(), &ended), expected.size()) << position << '+' << size;
    ASSERT_EQ(ended, expected.size() != size);
    ASSERT_TRUE(std::equal(expected.begin(), expected.end(), bytes.begin())) << position << '+' << size;
}

void expectFont(DataReader& reader) {
    const auto stream = reader.getStream(false);
    ASSERT_GT(getFont().size(), 100'000U);
    EXPECT_EQ(stream->getLength(), getFont().size());
    // The fixed seed repeats the same reads in each run, so a failure can be reproduced.
    std::mt19937 random(1);
    std::uint64_t position = 0;
    for (int round = 0; round < 1000 && !testing::Test::HasFailure(); ++round) {
        const std::size_t size = random() % (round % 3 == 0 ? 40'000 : 300);
        expectRead(*stream, position, size);
        // Four ways on: right behind the last read, 8192 further, anywhere, or near the end, from
        // 9000 bytes before it to 999 behind it.
        const std::uint64_t next[] = {position + size, position + 8192, random() % getFont().size(),
                                      getFont().size() - 9000 + random() % 10'000};
        position = next[random() % 4];
    }
    // These don't fit 32 bits, and the last two don't fit a signed 64-bit number either. They must
    // count as past the end and not wrap round into the file.
    for (const std::uint64_t far : {1ULL << 32, 1ULL << 63, ~0ULL})
        expectRead(*stream, far, 10);
    expectRead(*stream, 0, getFont().size() + 1);
}

// Catches stream failures alone; another exception passes through and fails the test that called.
template <typename Action>
std::string failureOf(Action action) {
    try {
        action();
    } catch (const std::ios_base::failure& failure) {
        return failure.what();
    }
    return "none";
}

TEST(DataReaderStream, GoesOnAfterShortReads) {
    // Less than a window of 8192 at a time, exactly one, and as much as is asked for.
    for (const unsigned mostAtOnce : {777U, 8192U, ~0U}) {
        FontReader reader;
        reader.mostAtOnce = mostAtOnce;
        expectFont(reader);
        expectFont(reader); // a second stream finds the reader wherever the first one left it
        // One close for each stream, when expectFont lets go of it.
        EXPECT_EQ(reader.closes, 2);
    }
}

TEST(DataReaderStream, ReadsAheadOneWindowAtATime) {
    FontReader reader;
    const auto stream = reader.getStream(false);
    // As long as a stream is in use, asking again gives the same one.
    EXPECT_EQ(reader.getStream(false), stream);
    // The 819 reads of 100 bytes end at 81,900, within the tenth window, so ten reads of the
    // reader must do, even where a piece crosses from one window into the next.
    for (std::size_t position = 0; position + 100 <= 10 * 8192; position += 100)
        expectRead(*stream, position, 100);
    EXPECT_EQ(reader.reads, 10);
    expectRead(*stream, 10 * 8192, 5 * 8192 + 1); // whole windows go straight to the caller
    // One more read for the five whole windows and one for the byte behind them. As all positions
    // follow one another, no seek is needed.
    EXPECT_EQ(reader.reads, 12);
    EXPECT_EQ(reader.seeks, 0);
}

TEST(DataReaderStream, DistrustsItsReader) {
    // On the heap, so that it can be destroyed below while its stream lives on.
    auto reader = std::make_unique<FontReader>();
    const auto stream = reader->getStream(false);
    reader->size = -1;
    reader->exaggeration = 5;
    EXPECT_EQ(stream->getLength(), 0U);
    expectRead(*stream, 5, 20'000);
    reader->failsOnce = true;
    // The failed read must leave nothing behind that the stream takes for valid data: the same
    // read is repeated next and has to give the right bytes.
    EXPECT_THROW(expectRead(*stream, 5 + 3 * 8192, 10), std::runtime_error);
    expectRead(*stream, 5 + 3 * 8192, 10);
    expectRead(*stream, 20'000, 10);

    EXPECT_EQ(failureOf([&] { stream->write(0, 1, ""); }), "Can't write, input stream is not writeable");
    // From here on the stream must notice that its reader is gone and fail with a message instead
    // of using it.
    reader.reset();
    EXPECT_EQ(failureOf([&] { expectRead(*stream, 20'000, 1); }), "Object of DataReader class is NULL");
    EXPECT_EQ(failureOf([&] { return stream->getLength(); }), "Can't get length");
}

// While a stream exists its reader is held once on the management list, which the registry counts
// by address. A stream asked to own its reader also deletes it.
TEST(DataReaderStream, KeepsItsReaderOnTheManagementListAndMayOwnIt) {
    struct Registry : Mirath::Runtime::JavaMachine::ObjectRegistry {
        bool registerObject(const void*, jobject) override { return false; }
        bool unregisterObject(const void*) override { return false; }
        bool addToManagementList(const void* key) override { return ++held[key]; }
        bool removeFromManagementList(const void* key) override { return held[key]--; }
        jobject getObject(const void*) override { return nullptr; }
        std::map<const void*, int> held;
    } registry;
    Mirath::Runtime::JavaMachine::setObjectRegistry(&registry);
    FontReader reader;
    auto stream = reader.getStream(false);
    EXPECT_EQ(registry.held[&reader], 1);
    stream.reset();
    EXPECT_EQ(registry.held[&reader], 0);
    // The registry is a local of this test, so the engine must let go of it before it goes out of
    // scope.
    Mirath::Runtime::JavaMachine::setObjectRegistry(nullptr);

    struct Owned : FontReader {
        std::shared_ptr<int> life = std::make_shared<int>();
    }* const owned = new Owned;
    // Expires when the reader is destroyed, since the reader has the only shared pointer to it.
    // Thus the deletion can be seen without touching the deleted object.
    const std::weak_ptr life = owned->life;
    static_cast<void>(owned->getStream(true));
    EXPECT_TRUE(life.expired());
}

class PlatformReaders : public testing::Test {
protected:
    jobject make(const std::string& kind) {
        static constinit JavaStaticMethod method(sources, "make", "(Ljava/lang/String;)Ljava/lang/Object;");
        const auto text = checkedRef(env, createString(env, kind));
        return checked(env, env->CallStaticObjectMethod(sources.get(env), method.get(env), text.get()));
    }

    int getCloseCount() {
        return env->GetStaticIntField(sources.get(env),
                                      env->GetStaticFieldID(sources.get(env), "closeCount", "I"));
    }

    // What Java would see of an export that does this.
    template <typename Action>
    std::string thrownBy(Action action) {
        guard(env, action);
        return vm.takeException();
    }

    static inline constinit JavaClass sources{"Sources"};
    const zel_testing::JavaVm vm;
    // Initialised from vm, which therefore has to be declared before it.
    JNIEnv* const env = vm.env();
};

TEST_F(PlatformReaders, AssetGivesTheFile) {
    AssetDataReader reader;
    AssetDataReader another;
    EXPECT_EQ(reader.init(make("manager"), fontName), std::ssize(getFont()));
    another.init(make("manager"), "DejaVuSans.ttf");
    expectFont(reader);
    // The stream within expectFont closed the reader as it went, so seeking and reading must now
    // fail.
    EXPECT_EQ(failureOf([&] { expectRead(*reader.getStream(false), 5, 1); }), "Asset seek error");
    EXPECT_EQ(failureOf([&] { reader.read(1, nullptr); }), "Asset reading error");

    reader.init(make("manager"), fontName);
    EXPECT_EQ(failureOf([&] { reader.seek(reader.getSize() + 1); }), "Asset seek error");
    EXPECT_EQ(failureOf([&] { reader.init(make("manager"), "missing"); }), "Can't open asset");
    EXPECT_EQ(failureOf([&] { reader.init(make("other"), fontName); }), "Can't load asset manager");
    EXPECT_EQ(failureOf([&] { reader.init(nullptr, fontName); }), "Can't load asset manager");
    // A failed init doesn't leave the font that was open before: the size is back to 0.
    EXPECT_EQ(reader.getSize(), 0);
}

TEST_F(PlatformReaders, AssetStreamGivesTheFile) {
    AssetDataReader reader;
    const jobject stream = make("asset stream");
    reader.init(stream);
    expectFont(reader);
    // The first of these is the stream that was just read to its end and closed; it can't be used
    // a second time.
    for (const jobject bad : {stream, make("closed asset stream"), make("other"), jobject()})
        EXPECT_EQ(failureOf([&] { reader.init(bad); }), "Can't get asset descriptor mAsset");

    const jobject closedEarly = make("asset stream");
    reader.init(closedEarly);
    env->CallVoidMethod(closedEarly, getMethodID(env, closedEarly, "close", "()V"));
    EXPECT_EQ(failureOf([&] { reader.read(1, nullptr); }), "Asset reading error");
}

TEST_F(PlatformReaders, DescriptorGivesTheFile) {
    FileDataReader reader;
    reader.init(make("file"));
    // Unlike an asset, a file may be positioned past its end; reading there gives 0 bytes and no
    // error.
    reader.seek(reader.getSize() + 1);
    EXPECT_EQ(reader.read(1, nullptr), 0);
    reader.init(make("file"));
    // The second init closed the stream of the first. The other reader stays open throughout and
    // adds nothing to the count.
    EXPECT_EQ(getCloseCount(), 1);
    FileDataReader another;
    another.init(make("/proc/self/exe"));
    expectFont(reader);
    EXPECT_EQ(getCloseCount(), 2);
    EXPECT_EQ(failureOf([&] { reader.seek(0); }), "File seek error");
    EXPECT_EQ(failureOf([&] { reader.read(1, nullptr); }), "File reading error: Bad file descriptor");

    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    // A pipe opens as a descriptor but can't be positioned, so it is refused like an invalid one.
    for (const std::string& kind :
         {"/proc/self/fd/" + std::to_string(ends[0]), std::string("invalid descriptor")})
        EXPECT_EQ(failureOf([&] { reader.init(make(kind)); }), "Can't open asset");
    EXPECT_EQ(failureOf([&] { reader.init(nullptr); }), "Parameter is NULL");
}

// POSIX gives a new file the lowest free number. A reader that kept the bare number of its closed
// stream would read or move the file opened next, so that file's position must still be 0 at the
// end.
TEST_F(PlatformReaders, ClosedByJavaNeitherReadsNorMovesTheNextFile) {
    FileDataReader reader;
    const jobject stream = make("file");
    reader.init(stream);
    env->CallVoidMethod(stream, getMethodID(env, stream, "close", "()V"));
    const int next = open("/proc/self/exe", O_RDONLY); // gets the number of the closed one
    char byte = 0;
    EXPECT_EQ(failureOf([&] { reader.read(1, &byte); }), "File reading error: Bad file descriptor");
    EXPECT_EQ(failureOf([&] { reader.seek(100); }), "File seek error");
    EXPECT_EQ(lseek(next, 0, SEEK_CUR), 0);
    close(next);
}

TEST_F(PlatformReaders, JavasFailuresReachTheCallerButNotFromADestructor) {
    const platform::LogCapture log;
    EXPECT_EQ(thrownBy([&] { FileDataReader().init(make("throwing getFD")); }),
              "java.io.IOException: no descriptor");
    EXPECT_TRUE(
        thrownBy([&] { FileDataReader().init(make("other")); }).starts_with("java.lang.NoSuchMethodError"));

    FileDataReader reader;
    reader.init(make("throwing close"));
    EXPECT_EQ(thrownBy([&] { reader.close(); }), "java.lang.IllegalStateException: cannot close 2");
    reader.init(make("throwing close"));
    // The temporary stream closes the reader when the expression ends. An exception must not leave
    // a destructor, so this one goes to the log, where it is looked for below.
    EXPECT_EQ(thrownBy([&] { expectRead(*reader.getStream(false), 0, 10); }), "");
    EXPECT_EQ(getCloseCount(), 3);
    EXPECT_TRUE(log.records().back().text.ends_with("cannot close 3"));
}

ZEL_JAVA_TEST(Assets, Sources, assetsAreTheFilesOfAFolder)

} // namespace
