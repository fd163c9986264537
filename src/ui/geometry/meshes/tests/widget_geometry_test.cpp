/*
 * Follows one mesh from empty to filled and then copies it into another that already has texture
 * coordinates. The source is given positions and indices but no normals, so the copy shows what is
 * taken over, what stays and what is never made. Sources that are empty or of another class must
 * be refused.
 */
#include "ui/geometry/meshes/widget_geometry.h"

#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/properties/property_names.h"
#include "testing/engine/refusal.h"
#include "ui/base/exception.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {

using EngineModel::PROPERTY_NAME_NORMALS;
using EngineModel::PROPERTY_NAME_POSITIONS;
using EngineModel::PROPERTY_NAME_TEXTURE_COORDS;
using System::refusalOf;

TEST(WidgetGeometry, FillsItsSlotsOnDemandAndCopiesWhatTheSourceHas) {
    const SmartPtr<WidgetGeometry> source(new WidgetGeometry);
    EXPECT_EQ(source->getPrimitiveType(), 0U);
    EXPECT_EQ(refusalOf([&] { source->resizeIndexBuffer(3); }),
              "WidgetGeometry::resizeIndexBuffer error - index buffer was not created");
    const Vector3f points[] = {{1, 2, 3}, {4, 5, 6}};
    source->setBufferData(2, points, PROPERTY_NAME_POSITIONS);
    // Null data is ignored whatever the count, so the two points survive.
    source->setBufferData(5, nullptr, PROPERTY_NAME_POSITIONS);
    // This is not the name of the normals, so no buffer is made, as the copy's missing normals
    // confirm below.
    source->resizeBuffer(4, "qenormals");
    source->createIndexBuffer(EngineModel::PrimitiveType::TriangleStrip);
    // The strip from the first call must win.
    source->createIndexBuffer(EngineModel::PrimitiveType::Triangles);
    source->resizeIndexBuffer(3);

    WidgetGeometry copy;
    copy.resizeBuffer(4, PROPERTY_NAME_TEXTURE_COORDS);
    copy.copyFrom(source);
    const SmartPtr<ArrayGeometry::Points> positions(copy.getBuffer(PROPERTY_NAME_POSITIONS));
    EXPECT_TRUE(std::ranges::equal(positions->getElements(), points));
    EXPECT_FALSE(copy.getBuffer(PROPERTY_NAME_NORMALS));
    // The source has no texture coordinates, so the copy keeps its own four, of two 4-byte floats
    // each: 32 bytes.
    EXPECT_EQ(SmartPtr<ArrayGeometry::TextureCoords>(copy.getBuffer(2))->getBufferSize(), 32U);
    EXPECT_EQ(copy.getPrimitiveType(), EngineModel::PrimitiveType::TriangleStrip);
    EXPECT_EQ(copy.getIndexBuffer()->getIndexCount(), 3U);
    EXPECT_THROW(copy.copyFrom(nullptr), Exception);
    const SmartPtr<EngineModel::Geometry> other(
        new EngineModel::GeometryHolder(EngineModel::PrimitiveType::Triangles));
    EXPECT_THROW(copy.copyFrom(other), Exception);
}

} // namespace Mirath::UIEngine
