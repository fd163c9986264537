/*
 * Checks the camera's matrices, view frustum, notifications, sorting and the copy it gives to the
 * renderer. Where points are tested against a projection or a frustum, their expected place is
 * worked out in plain double arithmetic, apart from the projection code. The frustum is read
 * before and after moves of the camera and its parent, because it must follow both. Listeners that
 * count their calls show which setters notify, and whether repeating a value does.
 */
#include "scene_model/nodes/camera.h"

#include "core/math/transform.h"
#include "scene_model/exception.h"
#include "scene_model/nodes/group.h"
#include "scene_model/tests/fakes.h"
#include "scene_model/textures/render_target.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <functional>
#include <random>

namespace Mirath::EngineModel {

namespace {

using Math::Matrix4f;
using Math::Vector2f;
using Math::Vector3f;

// Comparing bit patterns pins a float to its last bit, so a different order of rounding shows up.
uint32_t bitsOf(float value) {
    return std::bit_cast<uint32_t>(value);
}

struct Point {
    double x;
    double y;
    double z;
};

// The point in the space of a camera that stands unscaled at `world`: along its axes, seen from its position.
Point seenFrom(const Matrix4f& world, const Point& p) {
    // Elements 3, 7 and 11 hold the position, and the columns hold the axes. Dot products with
    // axes of length 1 undo the rotation, so no matrix has to be inverted and the result stays in
    // double.
    const double offset[] = {p.x - world[3], p.y - world[7], p.z - world[11]};
    const auto along = [&](size_t axis) {
        return offset[0] * world(0, axis) + offset[1] * world(1, axis) + offset[2] * world(2, axis);
    };
    return {along(0), along(1), along(2)};
}

} // namespace

TEST(Camera, ProjectionsAreRoundedOnce) {
    const Camera camera;
    // 2.4142134 is about 1 / tan(22.5°), a view of 45 degrees both ways. Elements 14 and 15 make w
    // equal to -z, so points ahead, at negative z, get a positive w.
    const Matrix4f& perspective = camera.getProjection();
    EXPECT_EQ(perspective[0], 2.4142134F);
    EXPECT_EQ(perspective[5], 2.4142134F);
    EXPECT_EQ(bitsOf(perspective[10]), 0xBF800034);
    EXPECT_EQ(bitsOf(perspective[11]), 0xBE4CCCF7);
    EXPECT_EQ(perspective[14], -1);
    EXPECT_EQ(perspective[15], 0);

    const SmartPtr<Camera> flat = Camera::createOrthographic({2, 2}, {640, 480});
    const Matrix4f& orthographic = flat->getProjection();
    // An area 2 wide and 2 high gives the scale 2 / 2 = 1 and the offset -1, so x and y from 0 to
    // 2 land on -1 to 1.
    EXPECT_EQ(orthographic.elements,
              (Matrix4f{1, 0, 0, -1, 0, 1, 0, -1, 0, 0, std::bit_cast<float>(0xB8831289),
                        std::bit_cast<float>(0xBF800034), 0, 0, 0, 1})
                  .elements);
    EXPECT_EQ(flat->getWorldTransformation().elements, Math::translation({0, 0, 1}).elements);
    EXPECT_EQ(flat->getClearColor(), Image::Color(0));
    EXPECT_EQ(flat->getViewportSize(), Vector2f(640, 480));
}

TEST(Camera, ScreenProjectionShowsExactlyTheScreen) {
    const Math::Rectangle screen{100, 50, 900, 650};
    constexpr double viewingDistance = 1000;
    for (const bool mirrorY : {false, true}) {
        SmartPtr<Camera> camera(new Camera);
        Camera::setupScreenProjection(camera, screen, {10, 20, 410, 320}, mirrorY, viewingDistance);
        const Matrix4f& projection = camera->getProjection();
        EXPECT_EQ(bitsOf(projection[10]), 0xBF8028FC);
        EXPECT_EQ(bitsOf(projection[11]), 0xC220199E);
        EXPECT_EQ(camera->isMirrorY(), mirrorY);
        EXPECT_EQ(camera->getViewportPosition(), Vector2f(10, 20));
        EXPECT_EQ(camera->getViewportSize(), Vector2f(400, 300));
        // The camera stands over the middle of the screen, at (100 + 900) / 2 = 500 and (50 + 650)
        // / 2 = 350.
        EXPECT_EQ(camera->getWorldTransformation(), Math::translation({500, 350, 1000}));

        for (const Vector3f& p : {Vector3f(100, 50, 0), Vector3f(900, 650, 0), Vector3f(300, 500, 200),
                                  Vector3f(700, 80, -3000)}) {
            const Math::Vector4f clip =
                projection * (camera->getWorldTransformation().inverted() * Math::Vector4f(p, 1));
            // What lies before or behind the screen grows or shrinks around its centre.
            const double zoom = viewingDistance / (viewingDistance - p.z);
            // For the point (300, 500, 200) the zoom is 1000 / 800 = 1.25, so x becomes -200 *
            // 1.25 / 400 = -0.625 and `down` is 150 * 1.25 / 300 = 0.625.
            const double down = (p.y - 350.0) * zoom / 300;
            EXPECT_NEAR(clip.x / clip.w, (p.x - 500.0) * zoom / 400, 1e-5);
            // Screen y grows downwards and clip y upwards, so the sign turns unless the camera
            // mirrors.
            EXPECT_NEAR(clip.y / clip.w, mirrorY ? down : -down, 1e-5);
        }
    }
}

TEST(Camera, FrustumHoldsWhatThePinholeSees) {
    std::mt19937 random(11);
    std::uniform_real_distribution<double> coordinate(-60, 60);
    std::uniform_real_distribution<float> turn(-1, 1);
    for (int round = 0; round < 40; ++round) {
        const SmartPtr<Group> group(new Group);
        SmartPtr<Camera> camera(new Camera);
        // A screen of 80 by 60 at distance 100 gives the slopes 40 / 100 = 0.4 and 30 / 100 = 0.3
        // that the expectation below uses.
        Camera::setupScreenProjection(camera, Vector2f(80, 60), Vector2f(80, 60), round % 2 == 0, 100);
        group->addChild(camera);
        // Moving the parent or the camera makes the planes stale; each comes last in half of the rounds.
        for (const int step : {0, 1}) {
            // Reads the frustum before each move, so that planes of the old place exist. A move
            // that failed to outdate them would show in the samples.
            ASSERT_FALSE(camera->getFrustum().containsPoint({1e6F, 0, 0}));
            // Rounds 0 and 1 move the group first, rounds 2 and 3 the camera, and so on, so both
            // orders meet both values of the mirror flag.
            if (step == round / 2 % 2)
                group->setLocalTransformation(Math::rotation({turn(random), turn(random), turn(random), 1}));
            else
                camera->setLocalTransformation(Math::translation({turn(random) * 20, turn(random) * 20, 30}));
        }
        const Frustum& frustum = camera->getFrustum();

        for (int sample = 0; sample < 200; ++sample) {
            const Point p{coordinate(random), coordinate(random), coordinate(random)};
            const Point seen = seenFrom(camera->getWorldTransformation(), p);
            // The camera looks along its negative z axis.
            const double depth = -seen.z;
            // How far the point lies inside the nearest of the five planes that the samples can reach.
            const double inside =
                std::min({depth * 0.4 - std::fabs(seen.x), depth * 0.3 - std::fabs(seen.y), depth - 20});
            // This close to a plane, rounding to float may decide either way.
            if (std::fabs(inside) < 0.01)
                continue;
            const Vector3f point(static_cast<float>(p.x), static_cast<float>(p.y), static_cast<float>(p.z));
            EXPECT_EQ(frustum.containsPoint(point), inside > 0) << "inside by " << inside;
            if (inside > 0) {
                // The point is a corner of this box, so a visible point obliges the box to
                // intersect.
                EXPECT_TRUE(frustum.intersectsBox({point - Vector3f(9, 9, 9), point}));
            }
        }
        // Five degrees beyond the edge of the picture.
        const Matrix4f& world = camera->getWorldTransformation();
        // At depth 50 the picture ends at 50 * 0.4 = 20, and this point lies at about 25.2. It is
        // well past the near plane, so a side plane has to refuse it.
        const Vector3f beside = world.transformPoint({50 * std::tan(0.4665F), 0, -50});
        EXPECT_FALSE(frustum.intersectsBox({beside, beside}));
    }
}

TEST(Camera, FrustumPlanesAndBoxesAtTheLimits) {
    const SmartPtr<Camera> camera = Camera::createOrthographic({2, 2}, {2, 2});
    const Frustum& frustum = camera->getFrustum();
    // The plane's normal points into the view, along negative z; that of plane 5 points back
    // towards the camera.
    const Math::Vector4f near = frustum.getPlane(Frustum::Near);
    EXPECT_EQ(Vector3f(near.x, near.y, near.z), Vector3f(0, 0, -1));
    EXPECT_EQ(frustum.getPlane(5).z, 1);
    // The nearest indices outside the valid 0 to 5. The exception is caught by hand because its
    // text is checked too.
    for (const int index : {-1, 6}) {
        try {
            (void)frustum.getPlane(index);
            FAIL() << "plane " << index;
        } catch (const Exception& exception) {
            EXPECT_EQ(exception.getAdditionalInformation(), "Illegal plane is requested");
        }
    }
    constexpr float big = 1e6F;
    // No corner of this box lies in the view, yet the box encloses all of it, so testing corners
    // alone would give the wrong answer.
    EXPECT_TRUE(frustum.intersectsBox({{-big, -big, -big}, {big, big, big}}));
    EXPECT_FALSE(frustum.intersectsBox({{0, 0, 2}, {2, 2, 3}})) << "behind the camera";
    EXPECT_FALSE(frustum.intersectsBox({{0, 0, 0}, {1, BoundingBox::none().maximum.y, 1}}));
    // The camera stands at z = 1 and the near plane 0.1 ahead of it, at 0.9, which is 9.9 from -9.
    // The 5s do not count, as the normal has no part in x or y.
    EXPECT_NEAR(Frustum::planeDistance(near, {5, 5, -9}), 9.9F, 0.01F);
}

TEST(Camera, NotifiesOnlyOfChanges) {
    const SmartPtr<RenderTarget> target(new RenderTarget);
    const Matrix4f moved = Math::translation({1, 2, 3});
    struct Case {
        const char* name;
        std::function<void(Camera&)> set;
        // Total after setting the same value twice on a new camera: 1 when the repeat is
        // recognised, 2 when both calls notify, 0 when neither does.
        int notificationsOfTwo;
    };
    // Priority and mask use bit 40, which a comparison cut to 32 bits would take for zero.
    const Case cases[] = {
        {"clear colour", [](Camera& c) { c.setClearColor(Image::Color(0)); }, 1},
        {"stencil value", [](Camera& c) { c.setStencilClearValue(3); }, 1},
        {"viewport",
         [](Camera& c) {
             c.setViewport({0, 0}, {0, 1});
         },
         1},
        {"scissors",
         [](Camera& c) {
             c.setScissorsRect({0, 1}, {0, 0});
         },
         1},
        {"projection", [](Camera& c) { c.setProjection(Matrix4f::identity()); }, 1},
        {"clear colour off", [](Camera& c) { c.setClearColorEnabled(false); }, 1},
        {"clear depth off", [](Camera& c) { c.setClearDepth(false); }, 1},
        {"clear stencil off", [](Camera& c) { c.setClearStencil(false); }, 1},
        {"scissor test", [](Camera& c) { c.setScissors(true); }, 1},
        {"priority", [](Camera& c) { c.setPriority(uint64_t(1) << 40); }, 1},
        {"mask", [](Camera& c) { c.setObjectVisibilityMask(uint64_t(1) << 40); }, 1},
        {"target", [&](Camera& c) { c.setRenderTarget(target); }, 1},
        {"local", [&](Camera& c) { c.setLocalTransformation(moved); }, 1},
        {"world", [&](Camera& c) { c.setWorldTransformation(moved); }, 1},
        {"technic name", [](Camera& c) { c.setTechnicName("default"); }, 2},
        {"culling", [](Camera& c) { c.setFrustumCulling(false); }, 2},
        {"mirror", [](Camera& c) { c.setMirrorY(true); }, 0},
        {"batching", [](Camera& c) { c.setBatchingEnabled(true); }, 0},
    };
    for (const Case& expected : cases) {
        Camera camera;
        CountingListener<Camera> listener;
        camera.addListener(&listener);
        expected.set(camera);
        // Asked between the two calls: the first one must outdate the camera exactly when it
        // notifies.
        EXPECT_EQ(camera.isUpToDate(), expected.notificationsOfTwo == 0) << expected.name;
        expected.set(camera);
        EXPECT_EQ(listener.count, expected.notificationsOfTwo) << expected.name;
    }

    Camera camera;
    CountingListener<Camera> listener;
    camera.addListener(&listener);
    Matrix4f projection = camera.getProjection();
    projection[3] += Math::epsilon;
    camera.setProjection(projection);
    EXPECT_EQ(listener.count, 0) << "within the tolerance";
}

TEST(Camera, FollowsPositionAndRotation) {
    class Target : public MovableObject, public RotatableObject {
    public:
        void setPosition(const Vector3f& value) override {
            position = value;
            // Both bases have a `notifyListeners`, so the call has to name the one whose listeners
            // are meant.
            MovableObject::notifyListeners(this);
        }
        Vector3f getPosition() const override { return position; }
        void setRotation(const Math::Quaternionf& value) override {
            rotation = value;
            RotatableObject::notifyListeners(this);
        }
        Math::Quaternionf getRotation() const override { return rotation; }

    private:
        Vector3f position;
        Math::Quaternionf rotation;
    };
    Target target;
    Camera camera;
    CountingListener<Camera> listener;
    target.MovableObject::addListener(&camera);
    target.RotatableObject::addListener(&camera);
    camera.addListener(&listener);

    const Math::Quaternionf turned{1, 2, 3, 4};
    target.setPosition({4, 5, 6});
    EXPECT_EQ(listener.count, 2); // one for the transformation, one for the movement
    target.setRotation(turned);
    target.setPosition({7, 8, 9});
    // The rotation set earlier survives the later move. It turns the camera in place, since the
    // translation is applied last.
    EXPECT_EQ(camera.getWorldTransformation(), Math::translation({7, 8, 9}) * Math::rotation(turned));
    listener.count = 0;
    target.setPosition({7, 8, 9});
    // The same position leaves the transformation as it is, so only the notification of the
    // movement remains.
    EXPECT_EQ(listener.count, 1);
}

TEST(Camera, DistanceIsThatFromTheScreen) {
    SmartPtr<Camera> camera(new Camera);
    for (const float distance : {30.0F, 1000.0F}) {
        Camera::setupScreenProjection(camera, Vector2f(800, 600), Vector2f(800, 600), false, distance);
        // The tolerance grows with the distance: 0.0003 at 30 and 0.01 at 1000.
        EXPECT_NEAR(camera->getDistance(), distance, distance * 1e-5F);
    }
}

TEST(Camera, SortsByPriorityWithEmptyPointersLast) {
    const SmartPtr<Camera> low(new Camera);
    const SmartPtr<Camera> high(new Camera);
    low->setPriority(5);
    // In a signed comparison the top bit would read as negative and put this camera behind `low`.
    high->setPriority(uint64_t(1) << 63);
    const SmartPtr<Camera> none;
    // Used twice, because std::sort needs a strict weak ordering: neither of two empty pointers
    // may come before the other.
    std::vector<SmartPtr<Camera>> cameras{none, low, none, high};
    std::sort(cameras.begin(), cameras.end(), &Camera::comparePriority);
    EXPECT_EQ(cameras, (std::vector<SmartPtr<Camera>>{high, low, none, none}));
}

TEST(Camera, RenderCopyIsKeptAndBroughtUpToDate) {
    const SmartPtr<Group> group(new Group);
    const SmartPtr<Camera> camera(new Camera);
    group->addChild(camera);
    group->setLocalTransformation(Math::translation({100, 0, 0}));
    camera->setCache(SmartPtr<Camera::Cache>(new Camera::Cache));
    camera->setBatchingEnabled(true);
    camera->setTechnicName("shadow");
    // A new copy takes over the technic name but not batching, cache or parent, though the camera
    // has all of them.
    const SmartPtr<Camera> copy = camera->getRenderCopy();
    EXPECT_EQ(copy->getTechnicName(), "shadow");
    EXPECT_FALSE(copy->isBatchingEnabled());
    EXPECT_FALSE(copy->getCache());
    EXPECT_EQ(copy->getParent(), nullptr);
    EXPECT_TRUE(copy->isUpToDate());

    CountingListener<Camera> listener;
    copy->addListener(&listener);
    // Set on the copy itself and still on after the update below. Neither this call nor the update
    // may reach the listener.
    copy->setBatchingEnabled(true);
    camera->setLocalTransformation(Math::translation({1, 2, 3}));
    camera->setViewport({1, 2}, {3, 4});
    EXPECT_EQ(copy->getViewportSize(), Vector2f(0, 0)) << "the copy changes only when it is handed over";
    EXPECT_EQ(camera->getRenderCopy(), copy);
    EXPECT_EQ(copy->getViewportSize(), Vector2f(3, 4));
    // The copy has no parent, so the local transformation it took over is also its world one; the
    // group's 100 does not enter.
    EXPECT_EQ(copy->getWorldTransformation(), Math::translation({1, 2, 3}));
    EXPECT_TRUE(copy->isBatchingEnabled());
    EXPECT_EQ(listener.count, 0);
}

} // namespace Mirath::EngineModel
