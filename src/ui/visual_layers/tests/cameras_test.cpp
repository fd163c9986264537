/*
 * Checks cameras by comparing drawn pixels with what the camera's rays or its clear colour should
 * give, and by reading projections and parameters back. The fixture owns a window, the window's
 * default camera and one marker, and its helper sends a ray through each pixel of a picture. Some
 * tests look at the partner, the visual layer behind the camera's widget layer, and the last one
 * needs no window at all.
 */
#include "core/math/transform.h"
#include "scene_model/nodes/camera.h"
#include "ui/visual_layers/cameras/visual_layer_camera.h"
#include "ui/visual_layers/kinds/tests/picture_stage.h"
#include "ui/widget_layers/tests/layer_kit.h"

#include <cmath>

namespace pictures {
namespace {

// Shows 1080 by 1920 units, with top less than bottom because y grows downwards. In a picture of
// 64 by 64 pixels, each covers about 17 by 30 units.
Matrix4f makeOrthographic() {
    return makeProjection({.left = -540, .right = 540, .top = -960, .bottom = 960, .zNear = 0, .zFar = 32000},
                          Mirath::Math::scaling({1, 1, -1}));
}

class Cameras : public testing::Test {
protected:
    // Each pixel shows the marker exactly if its ray meets it, but for those at its edges.
    void expectRaysToMeet(const Vector3f& corner, const Vector2f& size) {
        marker->setPosition(corner);
        marker->setSize(size);
        marker->setColor(Color(0xFFFF0000));
        const Picture picture = stage.draw();
        int hits = 0;
        for (int y = 0; y < picture.height; ++y) {
            for (int x = 0; x < picture.width; ++x) {
                Ray ray;
                camera->getRay(float(x) + 0.5F, float(y) + 0.5F, ray);
                // Follows the ray to the plane of the marker, where z is corner.z, and takes the
                // point relative to the corner.
                const Vector3f point =
                    ray.origin + ray.direction * ((corner.z - ray.origin.z) / ray.direction.z) - corner;
                // 0 in the marker's middle and 1 at its edge: for a width of 8, x = 4 gives 0 and
                // x = 8 gives 1. The axis that is further out decides.
                const float reach =
                    std::max(std::abs(2 * point.x / size.x - 1), std::abs(2 * point.y / size.y - 1));
                if (std::abs(reach - 1) < 0.05F)
                    continue;
                ASSERT_EQ(picture.at(x, y) == red, reach < 1) << "at " << x << ", " << y;
                hits += reach < 1 ? 1 : 0;
            }
        }
        // With the marker out of sight, neither pixels nor rays would meet it, and the loop alone
        // would pass.
        EXPECT_GT(hits, 20);
    }

    [[nodiscard]] VisualLayerCamera& partner() const {
        return static_cast<VisualLayerCamera&>(*camera->getVisualLayer());
    }

    LayerWindow stage{{.drawing = Drawing::OnTimer}};
    const SmartPtr<WidgetLayerCamera> camera = stage.surface->getDefaultCamera();
    const SmartPtr<WidgetLayerImage> marker = stage.add<WidgetLayerImage>({0, 0}, {1, 1});
};

TEST_F(Cameras, RaysOfTheScreenCameraMeetWhatIsDrawn) {
    expectRaysToMeet({40, 9, 0}, {8, 10});
    expectRaysToMeet({14, 36, 120}, {8, 10});
    camera->setFovY(camera->getFovY() * 1.5F);
    camera->setRotation(Quaternionf(0.01F, 0, 0.2F, 1));
    camera->WidgetLayer::setSize({3, 7}); // it must not stretch the view
    expectRaysToMeet({40, 9, -60}, {12, 14});
}

TEST_F(Cameras, RaysOfAnOffCentreCameraMeetWhatIsDrawn) {
    Matrix4f projection = camera->getProjection();
    // The view is no longer symmetric, so rays made from angle and aspect alone would miss the
    // marker.
    projection[2] = 0.5F;
    projection[6] = -0.25F;
    camera->setProjection(projection);
    expectRaysToMeet({50, 30, 80}, {10, 8});
}

TEST_F(Cameras, RaysOfALargeOrthographicCameraMeetWhatIsDrawn) {
    camera->setProjection(makeOrthographic());
    expectRaysToMeet({200, -600, -3000}, {150, 300});
    camera->setLeft(-100);
    expectRaysToMeet({200, -600, -3000}, {150, 300});
}

TEST_F(Cameras, AViewportWithoutAreaGivesARayThatHitsNothing) {
    camera->setViewport({0, 0}, {64, 0});
    Ray ray;
    camera->getRay(1, 1, ray);
    EXPECT_EQ(ray.objectVisibilityMask, 0U);
}

// An animation moves one property of the partner, and those that are linked to it stand still.
TEST_F(Cameras, FollowAnAnimatedMatrixAndAnAnimatedParameter) {
    stage.waitUntilDrawn();
    const auto animate = [this](const std::string& name, const auto& value) {
        partner().registerPropertyValue(name, makeProperty(value), 0);
        stage.waitUntilDrawn();
        return partner().getCamera()->getProjection();
    };
    const Matrix4f wide = makePerspective(-1, -1, 20, 1000);
    EXPECT_EQ(animate(PROPERTY_NAME_PROJECTION, wide).elements, wide.elements);
    // The angle has to win over the matrix animated before it: element 5 becomes 1 / tan(fovY /
    // 2), here with -0.25.
    EXPECT_FLOAT_EQ(animate(PROPERTY_NAME_FOV_Y, -0.5F)[5], 1 / std::tan(-0.25F));
}

TEST_F(Cameras, MixTheSurfacesAlphaIntoTheClearColour) {
    LayersSurface& surface = *stage.surface;
    camera->setClearColor(Color(0x80FF0000));
    surface.setOpacity(0.5F);
    // Alpha is 128 * 0.5 = 64, and red is premultiplied with it.
    EXPECT_EQ(stage.draw().at(30, 30), (Pixel{64, 0, 0, 64}));
    surface.getBaseRootLayer()->removeLayer(camera);
    // Changed while the camera is on no surface, so it has to take the new opacity up when it is
    // added again: 128 * 0.25 = 32 below.
    surface.setOpacity(0.25F);
    surface.getBaseRootLayer()->addLayer(camera);
    const auto clearsTo = [this](int mode, bool premultiplied) {
        camera->setSurfaceAlphaApplyMode(mode);
        camera->enableClearColorPremultiply(premultiplied);
        return stage.draw().at(30, 30);
    };
    EXPECT_EQ(clearsTo(SurfaceAlphaApplyMode::Multiply, true), (Pixel{32, 0, 0, 32}));
    // Replace drops the colour's own alpha, so 255 * 0.25 = 64 remains; Ignore keeps the 128.
    EXPECT_EQ(clearsTo(SurfaceAlphaApplyMode::Replace, true), (Pixel{64, 0, 0, 64}));
    EXPECT_EQ(clearsTo(SurfaceAlphaApplyMode::Ignore, false), (Pixel{255, 0, 0, 128}));
    // A mode of 5 comes out like Multiply, with an alpha of 32.
    EXPECT_EQ(clearsTo(5, false), (Pixel{255, 0, 0, 32}));
}

TEST_F(Cameras, KeepATranslucentClearColourUntilTheirOpacityChanges) {
    const Pixel faint{128, 0, 0, 128};
    camera->setClearColor(Color(0x80FF0000));
    EXPECT_EQ(stage.draw().at(30, 30), faint);
    camera->setInheritOpacity(true);
    EXPECT_EQ(stage.draw().at(30, 30), faint);
    camera->setOpacity(1);
    EXPECT_EQ(stage.draw().at(30, 30), faint);
    // A changed opacity takes the place of the colour's alpha: 255 * 0.25 = 64, not 128 * 0.25 =
    // 32. Going back to 1 therefore gives full red and not the translucent colour.
    camera->setOpacity(0.25F);
    EXPECT_EQ(stage.draw().at(30, 30), (Pixel{64, 0, 0, 64}));
    camera->setOpacity(1);
    EXPECT_EQ(stage.draw().at(30, 30), red);
    stage.surface->getBaseRootLayer()->setOpacity(0.5F);
    camera->setClearDepth(false);
    EXPECT_EQ(stage.draw().at(30, 30), red) << "only the parent has faded";
}

TEST_F(Cameras, DrawWhatTheirMaskNamesAndKeepTheDepthWhenAskedTo) {
    marker->setSize({20, 20});
    marker->setVisibilityMask(5);
    // 5 and 6 have the bit of value 4 in common, so the marker is drawn; 5 and 2 have none.
    camera->setVisibilityMask(6);
    camera->setClearDepth(false);
    EXPECT_EQ(stage.draw().at(9, 9), white);
    EXPECT_FALSE(partner().getCamera()->isClearDepthEnabled());
    camera->setVisibilityMask(2);
    EXPECT_NE(stage.draw().at(9, 9), white);
}

TEST(CameraLayer, KeepsMatrixAndParametersInStep) {
    const SmartPtr<WidgetLayerCamera> camera(new WidgetLayerCamera);
    camera->setLeft(-1);
    EXPECT_TRUE(std::isnan(camera->getLeft()));
    camera->setFovY(1);
    EXPECT_FLOAT_EQ(camera->getProjection()[5], 1 / std::tan(0.5F));
    EXPECT_FLOAT_EQ(camera->getZFar(), 32263.979F);

    // At a distance of 500, element 0 is 500 / 540 = 0.926, and the angle has the size 2 *
    // atan(960 / 500) = 2.181.
    WidgetLayerCamera::setupScreenCamera(camera, Vector2f(1080, 1920), Vector2f(1080, 1920), 500);
    EXPECT_FLOAT_EQ(camera->getProjection()[0], 0.9259258F);
    EXPECT_FLOAT_EQ(camera->getFovY(), -2.1812427F);
    EXPECT_FLOAT_EQ(camera->getDistance(), 500);

    camera->setProjection(makeOrthographic());
    // An orthographic matrix has no aspect, and the attempt to set one must leave its other
    // parameters as they were.
    camera->setAspect(2);
    EXPECT_TRUE(std::isnan(camera->getAspect()));
    EXPECT_FLOAT_EQ(camera->getTop(), -960);
    EXPECT_FLOAT_EQ(camera->getZFar(), 32000);
}

} // namespace
} // namespace pictures
