// Java's calculations against glm in double precision.

#include "jni/java_lookup.h"
#include "jni/java_wrapper.h"
#include "testing/java_vm.h"

#include <algorithm>
#include <functional>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>
#include <gtest/gtest.h>
#include <numbers>
#include <random>

namespace {

using namespace Qenx::JavaWrapper;
using Matrix = glm::dmat4; // indexed by column first
using Quaternion = glm::dquat;
using Vector3 = glm::dvec3;
using Vector4 = glm::dvec4;

// Indexed by 0 to 2, or by a letter less 'X'.
constexpr Vector3 axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
constexpr double pi = std::numbers::pi;

struct Box {
    Vector3 minimum;
    Vector3 maximum;
};

// Values as the row of numbers that Java has for them, with a letter for the kind of each.
struct Numbers {
    // Not explicit, so a test can pass a single value or a list in braces. The fold adds them from
    // left to right, which is the order of Java's parameters: {m, v, order} becomes "m3i" and 16 +
    // 3 + 1 = 20 numbers.
    template <typename... Values>
    Numbers(const Values&... values) {
        (add(values), ...);
    }

    void add(char kind, std::initializer_list<double> more) {
        kinds += kind;
        all.insert(all.end(), more);
    }
    void add(double f) { add('f', {f}); }
    // An int gets a kind of its own, so literals matter: 1.0 is sent as f, 1 would be sent as i.
    void add(int i) { add('i', {double(i)}); }
    void add(const Vector3& v) { add('3', {v.x, v.y, v.z}); }
    void add(const Vector4& v) { add('4', {v.x, v.y, v.z, v.w}); }
    void add(const Quaternion& q) { add('q', {q.x, q.y, q.z, q.w}); }
    void add(const Box& b) {
        add('b', {b.minimum.x, b.minimum.y, b.minimum.z, b.maximum.x, b.maximum.y, b.maximum.z});
    }
    void add(const Matrix& m) {
        kinds += 'm';
        // Goes row by row, although glm stores columns: i = 3 takes m[3][0], the x of the
        // translation, as the fourth number.
        for (int i = 0; i < 16; ++i)
            all.push_back(m[i % 4][i / 4]);
    }

    std::string kinds;
    std::vector<double> all;
};

// The first letter turns first, because each later turn is multiplied from the left: XYZ gives Z *
// Y * X.
Quaternion euler(const Vector3& angles, int order) {
    const std::string names[] = {"XYZ", "XZY", "YXZ", "YZX", "ZXY", "ZYX"};
    Quaternion q(1, 0, 0, 0);
    for (const char name : order >= 0 && order < 6 ? names[order] : "")
        q = glm::angleAxis(angles[name - 'X'], axes[name - 'X']) * q;
    return q;
}

// Replaces the upper left 3x3 and keeps the translation column and the bottom row, here the w of
// each column.
Matrix withBlock(Matrix m, const glm::dmat3& block) {
    for (int column = 0; column < 3; ++column)
        m[column] = Vector4(block[column], m[column].w);
    return m;
}

class Mathematics : public testing::Test {
protected:
    std::vector<float> call(const std::string& operation, const Numbers& arguments) {
        static constinit JavaClass type("Mathematics");
        static constinit JavaStaticMethod method(type, "call", "(Ljava/lang/String;Ljava/lang/String;[F)[F");
        JNIEnv* const env = vm.env();
        // The strings, arrays and answers are local references. The tests make thousands of calls
        // without returning to Java, so each call's references are freed by the matching pop,
        // after the answer has been read.
        env->PushLocalFrame(8);
        const jobject answer = env->CallStaticObjectMethod(
            type.get(env), method.get(env), createString(env, operation), createString(env, arguments.kinds),
            createValue(env, std::vector<float>(arguments.all.begin(), arguments.all.end())));
        // Taken before the answer is read, as most JNI functions must not be called while an
        // exception is pending. It can't be an ASSERT, which needs a function returning void.
        EXPECT_EQ(vm.takeException(), "") << operation;
        std::vector<float> result;
        readValue(env, static_cast<jfloatArray>(answer), result);
        env->PopLocalFrame(nullptr);
        return result;
    }

    // Within 1e-5 of the size of the values.
    void expect(const std::string& operation, const Numbers& arguments, const Numbers& expected) {
        const std::vector<float> actual = call(operation, arguments);
        ASSERT_EQ(actual.size(), expected.all.size()) << operation;
        // Starting at 1 keeps the tolerance at 1e-5 or more when all expected values are small or
        // 0; if the largest is 250, it is 0.0025.
        double size = 1;
        for (const double number : expected.all)
            size = std::max(size, std::abs(number));
        for (std::size_t i = 0; i < actual.size(); ++i)
            ASSERT_NEAR(actual[i], expected.all[i], 1e-5 * size)
                << operation << '(' << arguments.kinds << ") " << i;
    }

    // Such that a float holds it exactly.
    double number(double low = -2, double high = 2) {
        return std::uniform_real_distribution<float>(float(low), float(high))(random);
    }
    Vector3 vector() { return {number(), number(), number()}; }
    Quaternion rotation() { return glm::normalize(Quaternion{number(), number(), number(), number()}); }
    // Far from singular, and without a zero.
    Matrix matrix() {
        // A rotation times 2 stretches all directions by 2. Sixteen changes of up to 0.3 can take
        // away at most 0.3 * 4 = 1.2 of that, so at least 0.8 is left and the inverse stays well
        // defined. The bottom row is changed too, so the matrix isn't affine.
        Matrix m = glm::mat4_cast(rotation()) * 2.0;
        for (int i = 0; i < 16; ++i)
            m[i / 4][i % 4] += number(-0.3, 0.3);
        return m;
    }

    const zel_testing::JavaVm vm;
    std::mt19937 random{1};
};

TEST_F(Mathematics, MatricesAndVectors) {
    for (int round = 0; round < 100 && !HasFailure(); ++round) {
        const Matrix m = matrix(), other = matrix();
        const glm::dmat3 block(m);
        const Vector3 v = vector(), u = vector(), offset(m[3]);
        const Vector4 w(v, number());
        const double t = number();
        expect("Matrix4f.transpose", m, glm::transpose(m));
        expect("Matrix4f.getDeterminant", m, glm::determinant(m));
        expect("Matrix4f.inverse", m, glm::inverse(m));
        expect("Matrix4f.multiply", {m, other}, m * other);
        expect("Matrix4f.multiplyByElements", {m, other}, glm::matrixCompMult(m, other));
        expect("Matrix4f.interpolateLineary", {m, other, t}, m * (1 - t) + other * t);
        // The fourth component is dropped, not divided by.
        expect("Matrix4f.transformVector", {m, v}, Vector3(m * Vector4(v, 1)));
        expect("Matrix4f.transformVector", {m, w}, m * w);
        expect("Matrix4f.rotateVector", {m, v}, block * v);
        expect("Matrix4f.rotateVector", {m, w}, Vector4(block * v, w.w));
        expect("Matrix4f.translateVector", {m, v}, v + offset);
        // Adds the bottom row of m times w, where the overload for three components adds the
        // translation column. As matrix() fills both with different numbers, mixing them up would
        // show.
        expect("Matrix4f.translateVector", {m, w}, Vector4(v + Vector3(glm::transpose(m)[3]) * w.w, w.w));
        expect("Matrix4f.getTranslation", m, offset);
        expect("Matrix4f.getFullTranslation", m, m[3]);
        expect("Matrix4f.translate", {m, v}, Matrix(m[0], m[1], m[2], m[3] + Vector4(v, 0)));
        // The scale is multiplied from the left, so it scales rows of the block; the translation
        // stays as it was.
        expect("Matrix4f.scale", {m, v}, withBlock(m, glm::dmat3(glm::scale(Matrix(1), v)) * block));
        // The box is given by v and u as they come, unsorted. Expected is the box around these two
        // points after the transformation, sorted by component.
        const Vector3 a = block * v + offset, b = block * u + offset;
        expect("Box3f.createTransformed", {Box{v, u}, m}, Box{glm::min(a, b), glm::max(a, b)});
    }
}

TEST_F(Mathematics, Rotations) {
    for (int round = 0; round < 100 && !HasFailure(); ++round) {
        const Matrix m = matrix();
        const Quaternion q = rotation();
        const Vector3 v = vector();
        // More than a full turn either way, so angles beyond pi are covered too.
        const double angle = number(-7, 7);
        // Turning a matrix puts the new rotation before its 3x3 block from the left and leaves the
        // translation alone.
        const auto turned = [&](const Quaternion& by) {
            return withBlock(m, glm::mat3_cast(by) * glm::dmat3(m));
        };
        for (int axis = 0; axis < 3; ++axis) {
            const std::string name(1, char('X' + axis));
            const Quaternion turn = glm::angleAxis(angle, axes[axis]);
            expect("Matrix4f.createRotation" + name, angle, glm::mat4_cast(turn));
            expect("Matrix4f.rotate" + name, {m, angle}, turned(turn));
            expect("Quaternion.createRotation" + name, angle, turn);
            expect("Quaternion.rotate" + name, {q, angle}, turn * q);
        }
        // Goes one beyond the six orders at both ends.
        for (int order = -1; order <= 6; ++order) {
            const Quaternion turn = euler(v, order);
            expect("Matrix4f.createRotation", {v, order}, glm::mat4_cast(turn));
            expect("Matrix4f.rotate", {m, v, order}, turned(turn));
            expect("Quaternion.createRotationEuler", {v, order}, turn);
            expect("Quaternion.createRotationEuler", {v.x, v.y, v.z, order}, turn);
            expect("Quaternion.rotateEuler", {q, v, order}, turn * q);
            expect("Quaternion.rotateEuler", {q, v.x, v.y, v.z, order}, turn * q);
        }
        // Matrices normalise an axis and a quaternion; quaternions take them as they are.
        expect("Matrix4f.createRotationAxis", {v, angle}, glm::rotate(Matrix(1), angle, v));
        // A zero axis can't be normalised. What remains of the axis formula is the cosine on the
        // diagonal, with 1 in the last corner, and no NaN.
        expect("Matrix4f.createRotationAxis", {Vector3(0), angle}, Matrix(glm::dmat3(std::cos(angle))));
        expect("Matrix4f.rotateAxis", {m, v, angle}, turned(glm::angleAxis(angle, glm::normalize(v))));
        expect("Matrix4f.createRotation", q * 3.0, glm::mat4_cast(q));
        expect("Matrix4f.rotate", {m, q * 3.0}, turned(q));
        expect("Quaternion.createRotationAxis", {v, angle}, glm::angleAxis(angle, v));
        expect("Quaternion.createRotationAxis", {v.x, v.y, v.z, angle}, glm::angleAxis(angle, v));
        expect("Quaternion.rotateAxis", {q, v, angle}, glm::angleAxis(angle, v) * q);
        expect("Quaternion.rotateAxis", {q, v.x, v.y, v.z, angle}, glm::angleAxis(angle, v) * q);
        // The vector is multiplied by the quaternion on both sides, so the length counts twice: 2
        // * 2 = 4.
        expect("Quaternion.transformVector", {q * 2.0, v}, 4.0 * (q * v));
    }
}

TEST_F(Mathematics, QuaternionsOfMatricesAndInterpolation) {
    for (int round = 0; round < 200 && !HasFailure(); ++round) {
        const Quaternion a = rotation(), b = rotation();
        // Pure rotations in the block, since a scaled or skewed one has no exact quaternion to
        // compare with.
        const Matrix m = withBlock(matrix(), glm::mat3_cast(a)),
                     other = withBlock(matrix(), glm::mat3_cast(b));
        // Reaches beyond 0 and 1, so extrapolation is checked as well.
        const double t = number(-0.5, 1.5);
        // The scalar part is positive where it is large; otherwise the largest of the rest is.
        const double lead = std::abs(a.w) > 0.5
                                ? a.w
                                : std::max({a.x, a.y, a.z}, [](double x, double y) { return x * x < y * y; });
        expect("Matrix4f.getQuaternion", m, lead > 0 ? a : -a);
        expect("Matrix4f.rotateQuaternion", {m, b}, (lead > 0 ? a : -a) * b);

        // The rotation goes along the arc and the last column along a line, while the first three
        // numbers of the bottom row stay those of m.
        Matrix between = withBlock(m, glm::mat3_cast(glm::slerp(a, b, t)));
        between[3] = glm::mix(m[3], other[3], t);
        expect("Matrix4f.interpolateSpherically", {m, other, t}, between);

        // Flipped where needed, so that the way to b is the shorter one.
        const Quaternion from = glm::dot(a, b) < 0 ? -a : a;
        // At right angles to from: the products of the components cancel in pairs.
        const Quaternion across(from.z, -from.y, from.x, -from.w);
        // The last argument chooses the formula: the arc, a straight line that isn't normalised,
        // or a half turn by way of across. The last starts at from for t = 0, is at across for 0.5
        // and at -from for 1, whatever b is.
        expect("Quaternion.interpolateSpherically", {a, b, t, 1e-4}, glm::slerp(from, b, t));
        expect("Quaternion.interpolateSpherically", {a, b, t, 1.0}, from * (1 - t) + b * t);
        expect("Quaternion.interpolateSpherically", {a, b, t, 2.0},
               from * std::sin((0.5 - t) * pi) + across * std::sin(t * pi));
    }
    const Quaternion same(1, 0, 0, 0);
    // The angle between equal quaternions is 0, and the arc's formula would divide by its sine.
    expect("Quaternion.interpolateSpherically", {same, same, 0.25, 0.0}, same);
}

TEST_F(Mathematics, ProjectionsAndViews) {
    for (int round = 0; round < 100 && !HasFailure(); ++round) {
        // The ranges keep left below right, bottom below top and near below far, so no volume is
        // empty. Java takes the top before the bottom, glm the other way round.
        const double l = number(-3, -1), r = number(0, 2), t = number(1, 3), b = number(-2, 0);
        const double n = number(0.1, 1), f = number(2, 100), fov = number(0.2, 2.5);
        expect("Matrix4f.createOrthoRH", {l, r, t, b, n, f}, glm::orthoRH_NO(l, r, b, t, n, f));
        expect("Matrix4f.createOrthoLH", {l, r, t, b, n, f}, glm::orthoLH_NO(l, r, b, t, n, f));
        // The shorter form takes width and height around the centre: l = -2 gives a width of 4,
        // from -2 to 2.
        expect("Matrix4f.createOrthoRH", {-2 * l, 2 * t, n, f}, glm::orthoRH_NO(l, -l, -t, t, n, f));
        expect("Matrix4f.createOrthoLH", {-2 * l, 2 * t, n, f}, glm::orthoLH_NO(l, -l, -t, t, n, f));
        Matrix frustum = glm::frustumRH_NO(l, r, b, t, n, f);
        expect("Matrix4f.createPerspectiveRH", {l, r, t, b, n, f}, frustum);
        frustum[2] *= Vector4(1, 1, -1, -1); // the off-centre terms keep their signs
        expect("Matrix4f.createPerspectiveLH", {l, r, t, b, n, f}, frustum);
        expect("Matrix4f.createPerspectiveRH", {-2 * l, 2 * t, n, f}, glm::frustumRH_NO(l, -l, -t, t, n, f));
        // Around the centre the off-centre terms are 0, so glm's own left-handed function can be
        // compared with directly.
        expect("Matrix4f.createPerspectiveLH", {-2 * l, 2 * t, n, f}, glm::frustumLH_NO(l, -l, -t, t, n, f));
        expect("Matrix4f.createPerspectiveFovRH", {fov, t, n, f}, glm::perspectiveRH_NO(fov, t, n, f));
        expect("Matrix4f.createPerspectiveFovLH", {fov, t, n, f}, glm::perspectiveLH_NO(fov, t, n, f));
        const Vector3 eye = vector(), target = vector(), up = vector();
        expect("Matrix4f.createLookAtRH", {eye, target, up}, glm::lookAtRH(eye, target, up));
        expect("Matrix4f.createLookAtLH", {eye, target, up}, glm::lookAtLH(eye, target, up));
    }
}

// With y within 1.3, short of a quarter turn, and x and z within 3, short of a half, the angles
// are unique and must come back themselves.
TEST_F(Mathematics, AnglesReadBackGiveTheSameRotation) {
    for (int round = 0; round < 500 && !HasFailure(); ++round) {
        const Vector3 angles(number(-3, 3), number(-1.3, 1.3), number(-3, 3));
        expect("Quaternion.getEulerAnglesXYZ", euler(angles, 0), angles);
        // At a quarter turn about Y the other two axes coincide, and many pairs of x and z give
        // one rotation. There, and within 0.004 of it, the rotations are compared instead of the
        // angles.
        for (const double aboutY : {pi / 2, -pi / 2, pi / 2 - number(0, 0.004), number(0, 0.004) - pi / 2}) {
            const Quaternion q = euler({angles.x, aboutY, angles.z}, 0);
            const std::vector<float> back = call("Quaternion.getEulerAnglesXYZ", q);
            // The absolute value treats q and -q alike. Rounding can lift it just above 1, where
            // acos gives NaN, hence the min below.
            const double cosine = std::abs(glm::dot(q, euler({back[0], back[1], back[2]}, 0)));
            ASSERT_LT(glm::degrees(2 * std::acos(std::min(cosine, 1.0))), 0.2) << aboutY;
        }
    }
}

ZEL_JAVA_TEST(MathematicsInJava, Mathematics, limitsAreInclusive)
ZEL_JAVA_TEST(MathematicsInJava, Mathematics, badValuesChangeNothing)

} // namespace
