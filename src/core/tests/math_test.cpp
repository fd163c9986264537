/*
 * Checks matrices, quaternions, the view transform and the conversion of floats to integers. Most
 * results are compared with values worked out by hand or with a second way to the same result,
 * such as a quaternion product against the product of matrices. Rounded results get a small
 * tolerance, while those expected to be exact are compared directly.
 */
#include "core/math/saturate.h"
#include "core/math/transform.h"

#include <gtest/gtest.h>

#include <cstdint>

namespace Mirath::Math {

namespace {

void expectNear(const Vector3f& actual, const Vector3f& expected) {
    for (size_t i = 0; i < 3; ++i)
        EXPECT_NEAR(actual[i], expected[i], 1e-5F) << "component " << i;
}

} // namespace

TEST(Matrix, InverseUndoesEverySize) {
    const Matrix4f m{2, 1, 0, 5, -1, 3, 4, 6, 0, 2, 7, 7, 1, 0, 1, 3};
    const Matrix3f block{2, 1, 0, -1, 3, 4, 0, 2, 7};
    // The determinant is 2 * 3 + 1 * 1 = 7. The product with the inverse must still come out
    // exact.
    const Matrix2f small{2, 1, -1, 3};
    for (size_t i = 0; i < 16; ++i)
        EXPECT_NEAR((m * m.inverted())[i], Matrix4f::identity()[i], 1e-5F);
    for (size_t i = 0; i < 9; ++i)
        EXPECT_NEAR((block.inverted() * block)[i], Matrix3f::identity()[i], 1e-5F);
    EXPECT_EQ(small * small.inverted(), Matrix2f::identity());
}

TEST(Matrix, SingularMatrixKeepsItsValue) {
    const Matrix4f tiny = scaling({1e-3F, 1e-3F, 1e-3F}); // determinant 1e-9
    // A determinant this small counts as zero, and the matrix is returned unchanged instead of a
    // scaling by 1000.
    EXPECT_EQ(tiny.inverted().elements, tiny.elements);
}

TEST(Matrix, ProductAppliesTheRightFactorFirst) {
    const Quaternionf quarterTurnAboutZ{0, 0, 0.70710678F, 0.70710678F};
    // Read from right to left: {1, 0, 3} is scaled to {2, 0, 6}, turned to {0, 2, 6} and moved to
    // {10, 2, 6}. Directions skip the move.
    const Matrix4f m = translation({10, 0, 0}) * rotation(quarterTurnAboutZ) * scaling({2, 2, 2});
    expectNear(m.transformPoint({1, 0, 3}), {10, 2, 6});
    expectNear(m.transformDirection({1, 0, 3}), {0, 2, 6});
    EXPECT_EQ(m * Vector4f(0, 0, 0, 1), Vector4f(10, 0, 0, 1));
}

TEST(Quaternion, SurvivesTheWayThroughAMatrix) {
    // One for each diagonal element that can be the largest.
    for (const Quaternionf& q : {Quaternionf{0.1F, 0.2F, 0.3F, 0.9F}, Quaternionf{0.9F, 0.2F, 0.3F, 0.1F},
                                 Quaternionf{0.2F, 0.9F, 0.3F, 0.1F}, Quaternionf{0.2F, 0.3F, 0.9F, 0.1F}}) {
        // The values above are not of unit length; the squares of the first sum up to 0.95.
        const Quaternionf unit = normalized(q);
        // A quaternion and its negative are the same rotation, so either sign may come back.
        EXPECT_NEAR(std::fabs(dot(rotationOf(rotation(q)), unit)), 1, 1e-6F);
    }
}

TEST(Quaternion, ProductAndInterpolationMatchTheMatrices) {
    // x * x is a quarter turn, so halfway from the identity lies x itself. Starting from the
    // negated identity the dot product is negative, and slerp must flip a sign or it would go the
    // long way round.
    const Quaternionf x{0.38268343F, 0, 0, 0.92387953F}; // an eighth of a turn
    const Quaternionf z{0, 0, 0.70710678F, 0.70710678F};
    const Vector3f point{1, 2, 3};
    expectNear(rotation(x * z).transformPoint(point), (rotation(x) * rotation(z)).transformPoint(point));
    // The shorter arc, whatever the sign.
    for (const Quaternionf& from : {Quaternionf::identity(), -Quaternionf::identity()})
        expectNear(rotation(slerp(from, x * x, 0.5F)).transformPoint(point),
                   rotation(x).transformPoint(point));
}

TEST(Transform, ViewLooksDownItsNegativeZAxis) {
    // The eye looks along negative x. The origin is therefore 5 ahead, at z = -5, and world z = -2
    // lies 2 to the right.
    const Matrix4f view = lookAt({5, 0, 0}, {0, 0, 0}, {0, 1, 0});
    expectNear(view.transformPoint({0, 0, 0}), {0, 0, -5});
    expectNear(view.transformPoint({5, 1, -2}), {2, 1, 0});
}

TEST(Saturate, StopsAtTheLimits) {
    EXPECT_EQ(saturate<uint8_t>(-0.3F), 0);
    EXPECT_EQ(saturate<uint8_t>(255.9F), 255);
    EXPECT_EQ(saturate<uint8_t>(1e9F), 255);
    // Fractions are cut towards zero, not rounded down to -3.
    EXPECT_EQ(saturate<int32_t>(-2.9F), -2);
    // This is 2^31, one more than INT32_MAX. Limits must be tested before the cast, as casting a
    // float that doesn't fit is undefined.
    EXPECT_EQ(saturate<int32_t>(2147483648.0F), INT32_MAX);
    EXPECT_EQ(saturate<int32_t>(-2147483648.0F), INT32_MIN);
    EXPECT_EQ(saturate<uint64_t>(INFINITY), UINT64_MAX);
    EXPECT_EQ(saturate<int64_t>(-INFINITY), INT64_MIN);
    // NaN lies on neither side of a limit and needs a case of its own.
    EXPECT_EQ(saturate<int32_t>(NAN), 0);
}

} // namespace Mirath::Math
