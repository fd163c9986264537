/*
 * Runs both built-in modifications over the same matrices and compares the results with fixed
 * numbers. Each writes matrices that the other leaves alone, so one loop can check both.
 */
#include "core/math/transform.h"
#include "scene_model/nodes/node.h"
#include "testing/engine/plain_render.h"
#include "ui/base/transformation_hint.h"
#include "ui/frame/visual_logic.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {

TEST(TransformationModification, CentresThePerspectiveOrAlignsToPixels) {
    struct Render : PlainRender {
        Vector2f getViewportSize() override { return {1000, 500}; }
        void getFrustum(float& left, float& right, float& top, float& bottom, float& near,
                        float& far) override {
            std::tie(left, right, top, bottom, near, far) = std::tuple(-1, 1, 1, -1, 2, 6);
        }
    } render;
    const Matrix4f world = Math::translation({99.5F, 24.5F, 0});
    Matrix4f drawn = Math::translation({10.7F, -3.2F, 5.5F});
    Matrix4f camera = Math::translation({0, 0, 9});
    Matrix4f projection = Matrix4f::identity();
    for (const uint32_t hint : {TransformationHint::WidgetCenter, TransformationHint::PixelAlign})
        VisualLogic::createTransformationModification(hint, {})->modify(render, world, drawn, camera,
                                                                        projection);

    EXPECT_EQ(drawn, Math::translation({10, -4, 5.5F}));
    EXPECT_EQ(camera, Math::translation({100, 25, 9}));
    // The centre at (100, 25) is 0.1 of the viewport's width and 0.05 of its height from the
    // camera, so the frustum slides from -1 to 1 to -1.2 to 0.8 across and -1.1 to 0.9 upwards;
    // hence the -0.2 and -0.1.
    const float expected[] = {2, 0, -0.2F, 0, 0, 2, -0.1F, 0, 0, 0, -2, -6, 0, 0, -1, 0};
    for (std::size_t i = 0; i < 16; ++i)
        EXPECT_NEAR(projection[i], expected[i], 1e-6) << i;
    EXPECT_FALSE(VisualLogic::createTransformationModification(4, {}));
}

} // namespace Mirath::UIEngine
