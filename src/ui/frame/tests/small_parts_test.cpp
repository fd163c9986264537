/*
 * Checks three helpers of widget layers directly, without a surface or a window: the bookkeeping
 * of invalid properties, the buffers of a geometry, and the matrix changes made for a
 * transformation hint. The tests share no state. Each runs several calls on the same objects, so
 * the expected values depend on the order of the calls.
 */
#include "core/math/transform.h"
#include "scene_model/nodes/node.h"
#include "scene_model/properties/property_names.h"
#include "testing/engine/plain_render.h"
#include "testing/engine/refusal.h"
#include "ui/base/exception.h"
#include "ui/frame/geometry/widget_geometry.h"
#include "ui/frame/property_invalidator.h"
#include "ui/frame/transformation_hint.h"
#include "ui/frame/visual_logic.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {

using EngineModel::PROPERTY_NAME_NORMALS;
using EngineModel::PROPERTY_NAME_POSITIONS;
using EngineModel::PROPERTY_NAME_TEXTURE_COORDS;
using System::refusalOf;

namespace {

struct Owner final : PropertyInvalidator, RectInvalidator, ImageInvalidator {
    Owner() {
        // With false, attaching leaves the part valid and calls no hook, so hooks is still empty
        // when the test begins.
        RectInvalidator::attach(this, false);
        ImageInvalidator::attach(this, false);
    }
    void onFirstInvalidation() override { hooks += 'F'; }
    void onRectInvalidated() override { hooks += 'r'; }
    void onImageInvalidated() override { hooks += 'i'; }
    std::string hooks;
};

} // namespace

TEST(PropertyInvalidator, EnlistsOnceUntilItIsCleared) {
    Owner owner;
    EXPECT_TRUE(owner.RectInvalidator::invalidate());
    EXPECT_FALSE(owner.RectInvalidator::invalidate());
    // The rectangle's bit is set already, so the call for both bits returns false, and it leaves
    // the image's bit unset, as the next line shows.
    EXPECT_FALSE(
        owner.PropertyInvalidator::invalidate(RectInvalidator::getBit() | ImageInvalidator::getBit()));
    EXPECT_FALSE(owner.ImageInvalidator::isInvalid());
    EXPECT_TRUE(owner.ImageInvalidator::invalidate());
    owner.setInvalidationMask(0, false);
    // With true, attaching invalidates at once. The mask was just cleared, so this counts as a
    // first invalidation again and adds the last two letters: Fr, i, then Fi.
    owner.ImageInvalidator::attach(&owner, true);
    EXPECT_EQ(owner.hooks, "FriFi");
    EXPECT_EQ(owner.getInvalidationMask(), ImageInvalidator::getBit());
}

TEST(WidgetGeometry, FillsItsSlotsOnDemandAndCopiesWhatTheSourceHas) {
    const SmartPtr<WidgetGeometry> source(new WidgetGeometry);
    EXPECT_EQ(source->getPrimitiveType(), 0U);
    EXPECT_EQ(refusalOf([&] { source->resizeIndexBuffer(3); }),
              "WidgetGeometry::resizeIndexBuffer error - index buffer was not created");
    const Vector3f points[] = {{1, 2, 3}, {4, 5, 6}};
    source->setBufferData(2, points, PROPERTY_NAME_POSITIONS);
    // Null data leaves the buffer as it was: the copy is later found to hold the two points, not
    // five.
    source->setBufferData(5, nullptr, PROPERTY_NAME_POSITIONS);
    source->resizeBuffer(4, "qenormals");
    source->createIndexBuffer(EngineModel::PrimitiveType::TriangleStrip);
    // The second call does not change the primitive type, which the copy still reports as
    // TriangleStrip.
    source->createIndexBuffer(EngineModel::PrimitiveType::Triangles);
    source->resizeIndexBuffer(3);

    WidgetGeometry copy;
    copy.resizeBuffer(4, PROPERTY_NAME_TEXTURE_COORDS);
    copy.copyFrom(source);
    const SmartPtr<ArrayGeometry::Points> positions(copy.getBuffer(PROPERTY_NAME_POSITIONS));
    EXPECT_TRUE(std::ranges::equal(positions->getElements(), points));
    EXPECT_FALSE(copy.getBuffer(PROPERTY_NAME_NORMALS));
    // The source has no texture coordinates, so copyFrom() keeps those the copy had: 4 elements of
    // two floats, 4 * 8 = 32 bytes.
    EXPECT_EQ(SmartPtr<ArrayGeometry::TextureCoords>(copy.getBuffer(2))->getBufferSize(), 32U);
    EXPECT_EQ(copy.getPrimitiveType(), EngineModel::PrimitiveType::TriangleStrip);
    EXPECT_EQ(copy.getIndexBuffer()->getIndexCount(), 3U);
    EXPECT_THROW(copy.copyFrom(nullptr), Exception);
    EXPECT_THROW(copy.copyFrom(VisualLogic::createQuadGeometry(false)), Exception);
}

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
    // Both modifications work on the same matrices, so the values below are their combined result.
    for (const uint32_t hint : {TransformationHint::WidgetCenter, TransformationHint::PixelAlign})
        VisualLogic::createTransformationModification(hint, {})->modify(render, world, drawn, camera,
                                                                        projection);

    // Rounding goes down, not towards zero: 10.7 becomes 10 and -3.2 becomes -4. The depth of 5.5
    // is kept.
    EXPECT_EQ(drawn, Math::translation({10, -4, 5.5F}));
    EXPECT_EQ(camera, Math::translation({100, 25, 9}));
    // Row by row. The frustum gives 2 * 2 / 2 = 2 for both scales, -(6 + 2) / 4 = -2 and -2 * 6 *
    // 2 / 4 = -6. The camera's 100 and 25 pixels are 0.2 and 0.1 of half the viewport, 500 and
    // 250, hence -0.2 and -0.1.
    const float expected[] = {2, 0, -0.2F, 0, 0, 2, -0.1F, 0, 0, 0, -2, -6, 0, 0, -1, 0};
    for (std::size_t i = 0; i < 16; ++i)
        EXPECT_NEAR(projection[i], expected[i], 1e-6) << i;
    EXPECT_FALSE(VisualLogic::createTransformationModification(4, {}));
}

} // namespace Mirath::UIEngine
