/*
 * Checks the matrices that a draw item ends up with when a scene is collected: world, view and the
 * product that takes points to the screen. The fixture places a camera, a group and a drawable;
 * the expected positions come from trigonometry and similar triangles, not from matrix products.
 * Modifications on the group or the drawable must show in the projection but not in the item's
 * world or the state's view matrix.
 */
#include "renderer/tests/scene_collection.h"

#include <cmath>
#include <stdexcept>

using namespace zel_testing;
using Mirath::Math::Matrix4f;
using Mirath::Math::Vector2f;
using Mirath::Math::Vector3f;
using Mirath::Math::Vector4f;

namespace {

// Places a point in the world: scaled, turned around z, moved.
struct Placement {
    Vector3f scale;
    float angle;
    Vector3f position;

    [[nodiscard]] Vector3f operator()(const Vector3f& p) const {
        const Vector3f s = p * scale;
        return Vector3f(std::cos(angle) * s.x - std::sin(angle) * s.y,
                        std::sin(angle) * s.x + std::cos(angle) * s.y, s.z) +
               position;
    }
    // For a placement without scale.
    [[nodiscard]] Vector3f inverse(const Vector3f& p) const {
        // Undoes operator() backwards: the move first, then the turn by the opposite angle. Scale
        // is not divided out, so the camera's placement keeps a scale of 1.
        const Vector3f moved = p - position;
        return {std::cos(angle) * moved.x + std::sin(angle) * moved.y,
                -std::sin(angle) * moved.x + std::cos(angle) * moved.y, moved.z};
    }
    [[nodiscard]] Matrix4f matrix() const {
        Matrix4f result = Matrix4f::identity();
        const Vector3f origin = (*this)({0, 0, 0});
        // The image of a unit vector less the image of the origin is what scale and turn do to
        // that axis, and the origin's image is the translation. The bottom row stays that of the
        // identity.
        for (std::size_t axis = 0; axis < 3; ++axis) {
            Vector3f unit;
            unit[axis] = 1;
            const Vector3f image = (*this)(unit)-origin;
            for (std::size_t row = 0; row < 3; ++row)
                result(row, axis) = image[row];
            result(axis, 3) = origin[axis];
        }
        return result;
    }
};

// Opposite sides lie at different distances from the axis, so a wrong sign or a swapped side shows
// in the result.
constexpr FrustumExtents extents{.left = -1, .right = 3, .top = 2, .bottom = -1, .near = 2, .far = 50};

// Where the near plane's extents put a point that the camera sees at `p`.
Vector2f project(const Vector3f& p) {
    // Moves the point onto the near plane; the camera looks along -z, so -p.z is its distance.
    // Then left to right and bottom to top become -1 to 1: {2, 1, -4} meets the plane at x = 1, y
    // = 0.5 and gives {0, 0}.
    const float x = p.x * extents.near / -p.z;
    const float y = p.y * extents.near / -p.z;
    return {2 * (x - extents.left) / (extents.right - extents.left) - 1,
            2 * (y - extents.bottom) / (extents.top - extents.bottom) - 1};
}

struct TestModification : TransformationModification {
    explicit TestModification(bool late) : late(late) {}

    bool modify(Render& context, const Matrix4f& world, Matrix4f& modifiedWorld, Matrix4f& cameraWorld,
                Matrix4f&) override {
        nodeX.push_back(world(0, 3));
        viewport = context.getViewportSize();
        FrustumExtents f;
        context.getFrustum(f.left, f.right, f.top, f.bottom, f.near, f.far);
        frustum = f;
        // Thrown after the recording but before the matrices are touched, so a failed call leaves
        // nothing half changed.
        if (fails)
            throw std::runtime_error("no");
        modifiedWorld(1, 3) += worldStep;
        cameraWorld(0, 3) += cameraStep;
        return true;
    }
    [[nodiscard]] bool isAppliedLate() const override { return late; }

    const bool late;
    bool fails = false;
    float worldStep = 0;
    float cameraStep = 0;
    std::vector<float> nodeX;
    Vector2f viewport;
    FrustumExtents frustum;
};

class FinalMatrices : public SceneCollection {
protected:
    FinalMatrices() {
        camera->setWorldTransformation(eye.matrix());
        camera->setProjection(perspective(extents));
        camera->setViewport({10, 20}, {300, 200});
        group->setLocalTransformation(Placement{{1, 1, 1}, 0, {5, 0, 0}}.matrix());
        drawable->setWorldTransformation(place.matrix());
    }

    const DrawItem& collectItem() { return collect(*group, {camera.get()})[0]->items.at(0); }

    // Whether the item puts its points where the placements say.
    void expectSeen(const DrawItem& item, const Placement& from, const Placement& at) {
        // The arguments are the placements that count for the projection, modifications included.
        // World and view are compared with the unmodified place and eye instead.
        const DrawState& state = *render.collectedStates[0];
        for (const Vector3f point : {Vector3f{0, 0, 0}, Vector3f{1, 2, 3}, Vector3f{-4, 1, -2}}) {
            const Vector4f clip = state.getWorldViewProjection(item) * Vector4f(point, 1);
            const Vector2f expected = project(from.inverse(at(point)));
            EXPECT_NEAR(clip.x / clip.w, expected.x, 1e-4);
            EXPECT_NEAR(clip.y / clip.w, expected.y, 1e-4);
        }
        EXPECT_EQ(item.world, place.matrix());
        const Vector4f seen = state.view * Vector4f(1, 2, 3, 1);
        const Vector3f expected = eye.inverse({1, 2, 3});
        EXPECT_NEAR(seen.x, expected.x, 1e-4);
        EXPECT_NEAR(seen.y, expected.y, 1e-4);
    }

    const Placement eye{{1, 1, 1}, 0.4F, {3, -2, 30}};
    const Placement place{{2, 0.5F, 3}, 0.9F, {4, 1, 5}};
    SmartPtr<Drawable> drawable = makeDrawable();
    SmartPtr<Group> group = makeGroup({drawable});
};

} // namespace

TEST_F(FinalMatrices, endAModificationWithItsGroup) {
    const SmartPtr<TestModification> modification(new TestModification(false));
    modification->cameraStep = 2;
    group->setTransformationModification(modification);
    const SmartPtr<Drawable> beside = makeDrawable();
    beside->setWorldTransformation(place.matrix());
    const SmartPtr<Group> both = makeGroup({group, beside});
    // Item 0 is the drawable inside the group, item 1 the one beside it. With the group's camera
    // step of 2 still in force, the latter would be seen from x = 5 instead of 3.
    expectSeen(collect(*both, {camera.get()})[0]->items.at(1), eye, place);
}

TEST_F(FinalMatrices, placeDrawablesWhereTheCameraSeesThem) {
    expectSeen(collectItem(), eye, place);
}

// Modifications move the camera and the drawable only for the projection: lighting stays as it is.
TEST_F(FinalMatrices, followModifications) {
    for (const bool late : {false, true}) {
        SCOPED_TRACE(late);
        const SmartPtr<TestModification> modification(new TestModification(late));
        modification->cameraStep = 2;
        Placement movedEye = eye;
        movedEye.position.x += 2;

        group->setTransformationModification(modification);
        expectSeen(collectItem(), movedEye, place);
        // A single entry means a single call, with the group's world matrix and not the
        // drawable's, whose x is 4.
        EXPECT_EQ(modification->nodeX, std::vector<float>{5});
        EXPECT_EQ(modification->viewport, Vector2f(300, 200));
        EXPECT_NEAR(modification->frustum.left, extents.left, 1e-4);
        EXPECT_NEAR(modification->frustum.right, extents.right, 1e-4);
        EXPECT_NEAR(modification->frustum.top, extents.top, 1e-4);
        EXPECT_NEAR(modification->frustum.bottom, extents.bottom, 1e-4);
        EXPECT_NEAR(modification->frustum.near, extents.near, 1e-4);
        EXPECT_NEAR(modification->frustum.far, extents.far, 1e-2);

        // The drawable's own one takes the place of the group's.
        const SmartPtr<TestModification> own(new TestModification(late));
        // Its camera step is 0, so expecting the plain eye also shows that the group's step of 2
        // is not applied.
        own->worldStep = 3;
        Placement movedPlace = place;
        movedPlace.position.y += 3;
        drawable->setTransformationModification(own);
        expectSeen(collectItem(), eye, movedPlace);

        // A modification that throws does not cost the item: it keeps its unmodified matrices, and
        // the group's modification does not step in.
        own->fails = true;
        expectSeen(collectItem(), eye, place);
        // The next round expects the group's modification to work, which one left on the drawable
        // would displace.
        drawable->setTransformationModification({});
    }
}
