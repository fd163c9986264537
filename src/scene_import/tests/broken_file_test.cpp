/*
 * Feeds damaged files to the parser and checks how it answers: with an error event, which becomes
 * an exception when nobody listens, with an early end of the events and one record in the log, or
 * with an exception that passes a listener by. The helpers build the damage by changing a byte, by
 * nesting records deeply or by a stream that stops early. The last two tests go through a whole
 * scene byte by byte, cutting it at each place and then changing each byte.
 */
#include "platform/log/log_capture.h"
#include "scene_import/tests/scene_events.h"
#include "testing/engine/refusal.h"

#include <cmath>
#include <sys/resource.h>

namespace Mirath::ModelImporter {
namespace {

using namespace zel_testing::scene_file;
using System::refusalOf;

// Works on its own copy, so one good file can serve many cases. Only the low eight bits of the
// value are kept: 0xFF + 1 is stored as 0.
Bytes changed(Bytes file, std::size_t position, unsigned value) {
    file.at(position) = uint8_t(value);
    return file;
}

// Without a listener only what lies outside all nodes is read.
Bytes inNode(const Bytes& body) {
    // The node "later" stands behind the damage and is in none of the expected events, which shows
    // that reading stops altogether and does not go on with the next record.
    return header() + materials(material("m")) + objects(node("n", {}, body) + node("later"));
}

// Without copying each level's contents: there are many.
Bytes nest(std::size_t levels, const std::function<Bytes(std::size_t)>& emptyRecord, bool hasLists) {
    // A record starts with a two-byte code and a four-byte length, which makes the 6 for the
    // list's header. The size is measured at level 0 and used for all levels, so emptyRecord must
    // give equally long records.
    const std::size_t levelSize = emptyRecord(0).size() + (hasLists ? 6 : 0);
    Bytes bytes;
    for (std::size_t level = 0; level < levels; ++level) {
        const Bytes record = emptyRecord(level);
        // The bytes of all deeper levels. With 3 levels of 20 bytes each, level 0 holds 40, level
        // 1 holds 20 and level 2 holds 0.
        const std::size_t inside = (levels - 1 - level) * levelSize;
        // Keeps the record's code and replaces its length, which has to count the level's own
        // bytes after the header as well as all that lies inside.
        bytes += Bytes(record.begin(), record.begin() + 2) + u32(levelSize - 6 + inside) +
                 Bytes(record.begin() + 6, record.end());
        if (hasLists)
            bytes += u16(0x1003) + u32(inside);
    }
    return bytes;
}

// ru_maxrss is a high-water mark, in kilobytes on Linux. It does not fall when memory is freed, so
// the difference of two calls shows how far the peak has risen between them.
long peakKilobytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss;
}

TEST(BrokenSceneFile, FourFaultsAreToldOrThrown) {
    const std::string cannotOpen = "Scene3DBinaryParser: Can not open scene file - 'a.s3d'.";
    const std::string invalid = "Scene3DBinaryParser: Invalid file format.";
    const std::string cannotSkip = "Scene3DBinaryParser: Could not skip undefined entry.";
    const Bytes good = header();
    // The header has 64 bytes. Byte 13 is the last letter of the signature and 14 its closing
    // zero; 31 is the low byte of the version, which must be 1, and 38 the last of four reserved
    // bytes, which must be 0. The first unknown chunk claims two bytes and has one; the second
    // ends in the middle of its length.
    const std::pair<std::optional<Bytes>, std::string> cases[] = {
        {std::nullopt, cannotOpen},
        {Bytes(good.begin(), good.end() - 1), invalid},
        {changed(good, 13, 0), invalid},
        {changed(good, 14, 'x'), invalid},
        {changed(good, 31, 2), invalid},
        {changed(good, 38, 1), invalid},
        {good + u16(0x7777) + u32(2) + u8(0), cannotSkip},
        {good + u16(0x7777) + u16(0), cannotSkip},
    };
    const platform::LogCapture log;
    for (const auto& [file, message] : cases) {
        SceneEvents events;
        const auto read = [&] { return file ? events.read(*file) : events.read(SmartPtr<System::Stream>()); };
        EXPECT_EQ(read(), Lines{"error " + message});
        // The same fault is read again without a listener, and must now be thrown with the same
        // text.
        events.parser.setListener(nullptr);
        EXPECT_EQ(refusalOf(read), message);
    }
    // What is told to a listener or thrown is not logged as well.
    EXPECT_TRUE(log.records().empty());

    SceneEvents events;
    Scene3DBinaryParser(nullptr, &events).parse("a.s3d");
    EXPECT_EQ(events.lines, Lines{"error " + cannotOpen + " ResourceProvider is null pointer."});
    EXPECT_EQ(refusalOf([] { Scene3DBinaryParser(nullptr, nullptr).parse("a.s3d"); }),
              cannotOpen + " ResourceProvider is null pointer.");
}

TEST(BrokenSceneFile, OtherDamageEndsTheEventsAndIsLoggedOnce) {
    const Bytes all = u32(0xFFFFFFFF);
    // Primitive type, index type, index count and vertex count. With both counts 0 the optional
    // vertex data follows at once, so Bytes(3) passes over tangents, bitangents and normals, and
    // Bytes(5) over texture coordinates and colours too.
    const Bytes noVertices = u8(6) + u8(3) + u32(0) + u32(0);
    // The 64 zero bytes leave something to read behind the bad field, so the record does not
    // simply end there.
    const auto block = [](const Bytes& bytes) { return meshes(mesh("p", 0, bytes + Bytes(64))); };
    const Lines failedMesh{"node n (0 0 0)", "node p (0 0 0)", "end"};
    const Lines failedBody{"node n (0 0 0)", "end"};
    const Lines failedPoses{"node n (0 0 0)", "node p (0 0 0)", "geometry 6 3 () QEPositions 3 ()",
                            "material m",     "material end",   "end"};
    const auto poses = [](const Bytes& body) { return meshes(mesh("p", 0, geometry({}, {}), body)); };
    const struct {
        const char* name;
        Bytes body;
        const Lines& events;
    } cases[] = {
        {"index count", block(u8(6) + u8(7) + all), failedMesh},
        {"vertex count", block(u8(6) + u8(3) + u32(0) + all), failedMesh},
        {"primitive type", block(u8(10) + u8(3)), failedMesh},
        {"index type", block(u8(6) + u8(8)), failedMesh},
        {"no components", block(noVertices + Bytes(3) + u8(1) + u8(0)), failedMesh},
        {"no influences", block(noVertices + Bytes(5) + u8(1) + u8(0)), failedMesh},
        {"skeletal key count", animations(chunk(0x100B, text("c") + floats({1}) + u16(0xFFFF) + all)),
         failedBody},
        {"no animations", animations({}), failedBody},
        {"stranger among meshes", meshes(objects({})), failedBody},
        {"list ends inside a record", u16(0x1003) + u32(1) + chunk(0x7777, {}), failedBody},
        {"pose key count", poses(animations(chunk(0x100E, text("c") + text("t") + floats({1}) + all))),
         failedPoses},
        {"stranger among targets", poses(poseTargets(objects({}))), failedPoses},
    };
    // A count of 0xFFFFFFFF would need gigabytes if it were believed. The limit of about 100 MB
    // below checks that counts are compared with what the file can hold before memory is taken for
    // them.
    const long memoryBefore = peakKilobytes();
    for (const auto& [name, body, expected] : cases) {
        const platform::LogCapture log;
        EXPECT_EQ(SceneEvents().read(inNode(body)), expected) << name;
        // Has to be an ASSERT, because the next check takes the first record.
        ASSERT_EQ(log.records().size(), 1U) << name;
        EXPECT_NE(log.records()[0].text.find("'a.s3d'"), std::string::npos);
    }
    EXPECT_LT(peakKilobytes() - memoryBefore, 100'000);
}

TEST(BrokenSceneFile, AnEndInsideWhatIsPassedOverIsLoggedToo) {
    Bytes file = header() + objects(node("n", {}, objects(node("inner"))));
    SceneEvents events;
    events.declined = {"n"};
    const platform::LogCapture log;
    const Lines whole = events.read(file);
    EXPECT_TRUE(log.records().empty());
    // The lost byte lies within the contents of "n", which the listener declined. The events can't
    // show the loss, so the log is the one place that tells of it.
    file.pop_back();
    EXPECT_EQ(events.read(file), whole);
    EXPECT_EQ(log.records().size(), 1U);
}

TEST(BrokenSceneFile, NodesAndBonesNestOnlySoFar) {
    const auto nodes = [](std::size_t levels) {
        return nest(
            levels, [](std::size_t) { return node("n"); }, true);
    };
    const auto bones = [](std::size_t levels) {
        return nest(
            levels, [](std::size_t level) { return bone(level, std::to_string(1'000'000 + level)); }, false);
    };
    const auto boneCount = [](const Bytes& records) {
        SceneEvents events;
        events.read(header() + objects(records));
        std::vector<UIEngine::Bone*> all;
        events.skeleton->collectBones(all);
        return all.size();
    };
    // Each node gives a start and an end. All 256 levels and "later" make 2 * 257 lines; with
    // 100'000 levels the first 256 are still started and ended, but "later" is not reached.
    EXPECT_EQ(SceneEvents().read(header() + objects(nodes(256) + node("later"))).size(), 2 * 257U);
    EXPECT_EQ(SceneEvents().read(header() + objects(nodes(100'000) + node("later"))).size(), 2 * 256U);
    EXPECT_EQ(boneCount(bones(100'000)), 256U);
    // The surrounding node takes one of the 256 levels and leaves 255 for bones, so nodes and
    // bones count against the same limit.
    EXPECT_EQ(boneCount(node("n", {}, objects(bones(300)))), 255U);
}

TEST(BrokenSceneFile, DurationsStayInRange) {
    // Not a number becomes 0, and what is too large stops at the end of the range: 1e30 seconds
    // become 9223372036854775 milliseconds.
    const std::pair<float, int64_t> cases[] = {
        {NAN, 0}, {1e30F, INT64_MAX / 1000}, {-1e30F, INT64_MIN / 1000}};
    for (const auto& [seconds, milliseconds] : cases) {
        SceneEvents events;
        events.read(inNode(animations(skeletalAnimation("c", seconds, 0xFFFF, {}))));
        EXPECT_EQ(events.clip->getDuration().toMilliseconds(), milliseconds);
    }
}

TEST(BrokenSceneFile, ARepeatedBoneNameIsThrownAlsoWithAListener) {
    SceneEvents events;
    // The ids 0 and 1 differ, so it is the name that is refused. The exception leaves parse at
    // once: neither an error nor the end of "n" is noted.
    const std::string refusal =
        refusalOf([&] { events.read(inNode(objects(bone(0, "", {}, bone(1, ""))))); });
    EXPECT_NE(refusal.find("same id or name"), std::string::npos);
    EXPECT_EQ(events.lines, Lines{"node n (0 0 0)"});
}

// Claims a length, and ends before it.
struct ShortStream : MemoryStream {
    ShortStream(const Bytes& bytes, uint64_t end) : MemoryStream(bytes), end(end) {}
    // Cuts the length down to what is left before `end`. With an end of 10, a read of 5 bytes at 8
    // gets 2, and one at 12 gets 0; the inner min keeps the unsigned subtraction from wrapping
    // round.
    uint64_t read(uint64_t position, uint64_t length, void* buffer, bool* endOfStream) override {
        return MemoryStream::read(position, std::min(length, end - std::min(end, position)), buffer,
                                  endOfStream);
    }
    const uint64_t end;
};

TEST(BrokenSceneFile, CutAnywhereGivesABeginningOfItsEvents) {
    const Bytes file = wholeScene();
    const Lines whole = SceneEvents().read(file);
    for (std::size_t size = 0; size < file.size(); ++size) {
        // read returns a reference into a temporary SceneEvents, so its lines are copied before
        // that object is gone. Each size is tried with a file that is really shorter and with one
        // that only claims its full length.
        for (const Lines& lines :
             {Lines(SceneEvents().read(Bytes(file.begin(), file.begin() + size))),
              Lines(SceneEvents().read(SmartPtr<System::Stream>(new ShortStream(file, size))))}) {
            // Skips the beginning that both have in common. After it may come the ends of nodes
            // still open, a skeleton that differs because bones were cut off, or an error; any
            // other line would be an event the whole file doesn't give.
            for (auto line = std::ranges::mismatch(lines, whole).in1; line != lines.end(); ++line)
                ASSERT_TRUE(*line == "end" || line->starts_with("skeleton") || line->starts_with("error"))
                    << size << ": " << *line;
        }
    }
}

TEST(BrokenSceneFile, WithAnyByteChangedItEndsAndLetsItsStreamGo) {
    const Bytes file = wholeScene();
    for (std::size_t position = 0; position < file.size(); ++position) {
        for (const unsigned value : {0U, 0xFFU, file[position] + 1U, file[position] ^ 0x80U}) {
            System::WeakPtr<System::Stream> watched;
            SceneEvents events;
            // A changed byte may make the parser throw, which is allowed here, so the text of the
            // refusal is not looked at.
            refusalOf([&] {
                const SmartPtr<System::Stream> stream(new MemoryStream(changed(file, position, value)));
                watched = stream;
                events.read(stream);
            });
            // The stream's owner inside the lambda is gone by now, but `events` and its parser
            // still live. The lock therefore fails only if neither they nor the objects made from
            // the file hold on to the stream.
            ASSERT_FALSE(watched.lock()) << position;
        }
    }
}

} // namespace
} // namespace Mirath::ModelImporter
