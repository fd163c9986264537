/*
 * Reads sound files and compares the events with what they should be. Most tests use wholeScene or
 * small files put together by the scene_file helpers, and compare lines of text; one spells out
 * its bytes by hand, so that an error shared by the helpers and the parser would show. The text
 * has just the positions of matrices, so the last test compares whole matrices and directions with
 * results that glm computes in double precision.
 */
#include "scene_import/tests/scene_events.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

namespace Mirath::ModelImporter {
namespace {

using namespace zel_testing::scene_file;

// Other tests find events here by index, from "node ship" at 0 to "camera eye" at 27. Neighbouring
// literals without a comma make one event, so the long geometry and the long clip count as one
// each. A new line means that the ranges in PassesOverWhatTheListenerDeclines must change.
const Lines wholeSceneEvents{
    "node ship (1 2 3)",
    "node sail (0 0 0)",
    "geometry 6 3 (0 0 1 0 2 0) QEPositions 3 (0 0 0 1 0 0 0 1 0) QETangents 3 (1 1 1 1 1 1 1 1 1) "
    "QEBitangents 3 (2 2 2 2 2 2 2 2 2) QENormals 3 (3 3 3 3 3 3 3 3 3) QETextureCoords 2 (0 0 1 0 0 1) "
    "QETextureCoords1 1 (7 8 9) QEColors 4 (1 0 0 0.2 0 1 0 1 0 0 1 1) QEColors1 4 (0 0 0 0 0 0 0 0 0 0 0 0) "
    "QEBones 4 (0 1 0 0 1 2 0 0 2 0 0 0) QEWeights 4 (0.5 0.5 0 0 0.25 0.75 0 0 1 0 0 0)",
    "material cloth",
    "texture 0 a.png",
    "texture 2 b.png",
    "texture 2 c.png",
    "texture 3 d.png",
    "color 0 #40201080",
    "color 1 #00ff00ff",
    "material end",
    "target full 6 3 () QEPositions 3 (0 0 1 1 0 1 0 1 1)",
    "pose full blow 1 ms at 0.5 3 at 1 4",
    "end",
    "node flag (0 0 0)",
    "geometry 6 3 (2 0 1 0 0 0) QEPositions 3 (0 0 0 1 0 0 0 1 0)",
    "material plain",
    "material end",
    "end",
    "skeletal roll 2000 ms at 0 ((1 2 3) (0 0 0)) ((0 0 1 0) (0 0 0 1)) ((4 5 6) (1 1 1)) "
    "at 1 ((0 0 0) (1 2 3)) ((0 0 0 1) (0 0 1 0)) ((1 1 1) (4 5 6))",
    "skeleton 0 mast (0 1 0) [2 boom (2 1 0)] [1 gaff (0 1 0)]",
    "node boat (0 0 0)",
    "end",
    "light sun (1 2 3) directional (0 0 -1)",
    "light lamp (2 2 3) point 1 2 3",
    "light spot (1 2 3) spot (0 1 0) 30 5",
    "end",
    "camera eye #336699ff (0 0 5)",
};

TEST(SceneFile, GivesItsEventsInOrderEachTimeItIsRead) {
    SceneEvents events;
    EXPECT_EQ(events.read(wholeScene()), wholeSceneEvents);
    // One byte after the last chunk is too short even for a chunk's two-byte code, and is passed
    // over without an error.
    EXPECT_EQ(events.read(wholeScene() + u8(0)), wholeSceneEvents);
    // The materials of the files before are forgotten.
    EXPECT_EQ(events.read(header() + objects(node("n", {}, meshes(mesh("m", 0, geometry({}, {})))))),
              (Lines{"node n (0 0 0)", "node m (0 0 0)", "geometry 6 3 () QEPositions 3 ()", "end"}));
}

TEST(SceneFile, PassesOverWhatTheListenerDeclines) {
    const struct {
        const char* name;
        int firstMissing, lastMissing;
    } cases[] = {{"ship", 1, 26}, {"sail", 2, 13}, {"cloth", 4, 10}};
    // Both ends of a range are included. Declining "sail" removes 2 to 13, from its geometry to
    // its own end, while "cloth" loses 4 to 10, its textures, colours and end, and the mesh goes
    // on with its pose target.
    for (const auto& [name, first, last] : cases) {
        SceneEvents events;
        events.declined = {name};
        Lines expected = wholeSceneEvents;
        expected.erase(expected.begin() + first, expected.begin() + last + 1);
        EXPECT_EQ(events.read(wholeScene()), expected) << name;
    }
}

// Numbers are little-endian, and each length counts the bytes after its own six-byte header. The
// mesh has 46 bytes, so its list has 46 + 6 = 52. The node has 2 + 3 + 40 + 6 + 52 = 103, for its
// first field, its name, its transform and that list, and the objects have 103 + 6 = 109. A byte
// added to the mesh must be added to all four.
TEST(SceneFile, IsReadFromBytesThatNoWriterMade) {
    // clang-format off
    const Bytes file{
        'S', 'C', 'E', 'N', 'E', '3', 'D', '.', 'b', 'i', 'n', 'a', 'r', 'y', 0,
        9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9,                     // not examined
        1, 0, 0, 0,  0, 0, 0, 0,  0,                                        // version, reserved, right-handed
        9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9,
        0x01, 0x10, 21, 0, 0, 0,                                            // materials
          0x02, 0x10, 15, 0, 0, 0,  1, 0, 'm',  1, 0,
            3, 0, 4, 0, 0, 0,  0x44, 0x33, 0x22, 0x11,                      // a colour of kind 2
        0x03, 0x10, 109, 0, 0, 0,                                           // objects
          0x04, 0x10, 103, 0, 0, 0,  0, 0,  1, 0, 'n',
            0, 0, 0x80, 0x3F,  0, 0, 0, 0x40,  0, 0, 0x40, 0x40,            // at 1, 2, 3
            0, 0, 0, 0,  0, 0, 0, 0,  0, 0, 0x80, 0x3F,  0, 0, 0, 0,        // half a turn about z
            0, 0, 0, 0x40,  0, 0, 0x80, 0x3F,  0, 0, 0x80, 0x3F,            // twice as wide
            0x08, 0x10, 52, 0, 0, 0,                                        // meshes
              0x09, 0x10, 46, 0, 0, 0,  1, 0, 'p',  0, 0,
                0, 1,  1, 0, 0, 0,  0,                                      // points, one index of a byte
                1, 0, 0, 0,  0, 0, 0, 0,  0, 0, 0, 0x3F,  0, 0, 0, 0,       // one vertex
                0, 0, 1,  0, 0, 0, 0,  0, 0, 0, 0,  0, 0, 0x80, 0xBF,       // only a normal
                0, 0, 0,
    };
    // clang-format on
    SceneEvents events;
    EXPECT_EQ(events.read(file), (Lines{"node n (1 2 3)", "node p (0 0 0)",
                                        "geometry 0 1 (0) QEPositions 3 (0 0.5 0) QENormals 3 (0 0 -1)",
                                        "material m", "color 2 #22334411", "material end", "end", "end"}));
    // The quaternion 0 0 1 0, with w last, is half a turn about z, which negates x and y. With the
    // scale 2 1 1 the diagonal starts with -2 and -1.
    EXPECT_EQ(events.nodes.at(0)(0, 0), -2);
    EXPECT_EQ(events.nodes.at(0)(1, 1), -1);
}

TEST(SceneFile, MayBeReadWhileTheSameParserReadsAnother) {
    SceneEvents events;
    // The inner file has the other handedness and another material. If the parser kept either in
    // itself, the outer file would go on with the wrong camera or with the name "other".
    events.files["inner"] =
        SmartPtr<System::Stream>(new MemoryStream(header(true) + materials(material("other"))));
    bool isFirst = true;
    events.whenNodeStarts = [&] {
        // Without this, the second node would ask for "inner" again, get an empty pointer and add
        // an error line.
        if (std::exchange(isFirst, false))
            events.parser.parse("inner");
    };
    EXPECT_EQ(events.read(wholeScene()), wholeSceneEvents);
    // A right-handed projection has -1 here and a left-handed one +1, so the outer file has kept
    // its own handedness.
    EXPECT_EQ(events.cameras.at(0)->getProjection()(3, 2), -1);
}

// The reference for transforms: a point is turned first, then scaled along the parent's axes, then
// moved. The order matters because the scales used differ by axis. The rotations in the test are
// not of unit length and are normalized here; glm takes w first, while the file has it last.
glm::dmat4 toMatrix(const Transform& place) {
    const auto vector = [](const std::vector<float>& v) { return glm::dvec3(v[0], v[1], v[2]); };
    const glm::dquat rotation(place.rotation[3], vector(place.rotation));
    return glm::translate(glm::dmat4(1), vector(place.translation)) *
           glm::scale(glm::dmat4(1), vector(place.scale)) * glm::mat4_cast(glm::normalize(rotation));
}

void expectNear(const Math::Matrix4f& actual, const glm::dmat4& expected) {
    for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(actual[i], expected[i % 4][i / 4], 1e-4) << "element " << i;
}

TEST(SceneFile, PlacesCamerasAndLightsAsDoublePrecisionDoes) {
    const Transform outer{{1, -2, 3}, {0.2, 0.4, -0.6, 1.5}, {2, 0.5, 3}};
    const Transform inner{{-4, 1, 0.5}, {1, -1, 0.3, 0.2}, {0.7, 1.5, 1}};
    const Transform own{{0.5, 2, -1}, {-0.3, 0.1, 0.9, 0.4}, {1, 2, 0.25}};
    const Bytes contents = camera("c", own, 0, {1.2, 0.5, 40, 1.6}) + light("d", own, 1, {1, 2, 3}) +
                           light("s", own, 3, {1, 2, 3, 0, 0});
    const glm::dmat4 world = toMatrix(outer) * toMatrix(inner) * toMatrix(own);
    // The scale is part of the world matrix and so bends the direction too; normalizing comes
    // after that.
    const glm::dvec3 direction = glm::normalize(glm::dmat3(world) * glm::dvec3(1, 2, 3));
    // The file gives the horizontal angle, 1.2, and the aspect ratio, 1.6. The vertical angle
    // follows from the tangents of half the angles and is about 0.81 radians, not 1.2 / 1.6 =
    // 0.75.
    const double fovY = 2 * std::atan(std::tan(0.6) / 1.6);

    for (const bool isLeftHanded : {false, true}) {
        SceneEvents events;
        // The same contents stand in two nested nodes and then in "unturned", whose rotation is
        // all zeros. The second camera must end up at just its own transform, so such a rotation
        // counts as none, and nothing of "o" and "i" carries over.
        events.read(header(isLeftHanded) +
                    objects(node("o", outer, objects(node("i", inner, objects(contents)))) +
                            node("unturned", {.rotation = {0, 0, 0, 0}}, objects(contents))));
        // A node is told with its local transform, without that of "o"; cameras and lights below
        // have the whole chain multiplied in.
        expectNear(events.nodes.at(1), toMatrix(inner));
        expectNear(events.cameras.at(0)->getWorldTransformation(), world);
        expectNear(events.cameras.at(1)->getWorldTransformation(), toMatrix(own));
        // Handedness changes the projection alone: the world matrices are compared with the same
        // values in both rounds.
        expectNear(events.cameras.at(0)->getProjection(), isLeftHanded
                                                              ? glm::perspectiveLH_NO(fovY, 1.6, 0.5, 40.0)
                                                              : glm::perspectiveRH_NO(fovY, 1.6, 0.5, 40.0));
        expectNear(events.lights.at(0)->getWorldTransformation(), world);
        for (const Math::Vector3f& actual :
             {dynamic_cast<EngineModel::DirectionalLightSource&>(*events.lights.at(0)).getDirection(),
              dynamic_cast<EngineModel::SpotLightSource&>(*events.lights.at(1)).getDirection()})
            EXPECT_LT(glm::distance(glm::dvec3(actual.x, actual.y, actual.z), direction), 1e-5);
    }
}

} // namespace
} // namespace Mirath::ModelImporter
