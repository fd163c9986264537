/*
 * Checks BoundingBox with small boxes whose results can be worked out by hand: which rays hit,
 * what a perspective matrix makes of a box, how an undefined value spreads, and in which order the
 * corners are numbered.
 */
#include "core/math/transform.h"
#include "core/system/bounding_box.h"

#include <gtest/gtest.h>

namespace Mirath {

namespace {

const BoundingBox cube{{-1, -1, -1}, {1, 1, 1}};

} // namespace

// A ray that runs exactly in a face misses, one just inside it hits. The diagonal from x = -3
// reaches x = -1 at y = 2, above the box; the one from (-2.5, -1) gets there at y = 0.5.
TEST(BoundingBox, RayMeetsBoxInFrontOfItsOrigin) {
    const struct {
        const char* name;
        Ray ray;
        bool meets;
    } cases[] = {
        {"towards", {{0, 0, -5}, {0, 0, 1}}, true},
        {"away", {{0, 0, -5}, {0, 0, -1}}, false},
        {"from inside", {{0.5F, 0, 0}, {1, 2, 3}}, true},
        {"parallel on a face", {{-5, 1, 0}, {1, 0, 0}}, false},
        {"parallel inside the faces", {{-5, 0.99F, 0}, {1, 0, 0}}, true},
        {"diagonal past an edge", {{-3, 0, 0}, {1, 1, 0}}, false},
        {"diagonal through an edge's inside", {{-2.5F, -1, 0}, {1, 1, 0}}, true},
    };
    for (const auto& [name, ray, meets] : cases)
        EXPECT_EQ(cube.intersects(ray), meets) << name;
}

TEST(BoundingBox, TransformsWithPerspective) {
    // w = -z: what lies further away shrinks.
    const Math::Matrix4f m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, -1, 0};
    // Here w runs from 2 to 4. The nearer end gives the extremes, 1 / 2 = 0.5 and 2 / 2 = 1, and z
    // / w is -1 throughout, so the result is flat.
    const BoundingBox box = BoundingBox{{-1, 0, -4}, {1, 2, -2}}.transformed(m);
    EXPECT_EQ(box.minimum, Math::Vector3f(-0.5F, 0, -1));
    EXPECT_EQ(box.maximum, Math::Vector3f(0.5F, 1, -1));
}

TEST(BoundingBox, OneUndefinedValueMakesTheWholeBoxUndefined) {
    BoundingBox box = cube;
    box.maximum.y = BoundingBox::none().maximum.y;
    // This ray hits the intact cube in the first test. The translation below must likewise leave
    // the minimum where it was.
    EXPECT_FALSE(box.intersects({{0, 0, -5}, {0, 0, 1}}));
    EXPECT_EQ(box.transformed(Math::translation({5, 5, 5})).minimum, cube.minimum);
}

TEST(BoundingBox, CornersGoAroundBothFaces) {
    // Three different side lengths, so that swapped axes show. Index 8, one past the last corner,
    // is expected to give the minimum corner.
    const BoundingBox box{{0, 0, 0}, {1, 2, 4}};
    const Math::Vector3f corners[] = {{0, 0, 4}, {0, 2, 4}, {1, 2, 4}, {1, 0, 4}, {0, 0, 0},
                                      {0, 2, 0}, {1, 2, 0}, {1, 0, 0}, {0, 0, 0}};
    for (unsigned i = 0; i < std::size(corners); ++i)
        EXPECT_EQ(box.getCorner(i), corners[i]) << i;
}

} // namespace Mirath
