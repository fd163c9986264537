/*
 * Checks how a GeometryHolder computes its bounding box, how many elements it draws, how it looks
 * up buffers by name, and whether it can be changed on one thread while drawables use it on
 * another. Small helpers turn plain value lists into vertex buffers, and boxOf() puts such a
 * buffer into a geometry and returns the box. Refused calls are compared by their exact message,
 * so the order in which arguments are checked is part of what is tested.
 */
#include "scene_model/geometry/geometry_holder.h"

#include "core/runtime/exception.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/tests/fakes.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <thread>
#include <vector>

namespace Mirath::EngineModel {
namespace {

using System::refusalOf;

// The size of Scalar has to match the data type, as the values are copied byte for byte. The
// number of values has to be a multiple of the components: six floats with three components make
// two vertices.
template <typename Scalar>
SmartPtr<VertexBuffer> makeVertices(uint32_t dataType, std::size_t components,
                                    const std::vector<Scalar>& values) {
    SmartPtr<VertexBufferHolder> buffer(
        new VertexBufferHolder(components, dataType, BufferUsage::StaticDraw));
    buffer->setVertexCount(values.size() / components);
    // An empty vector may give a null data pointer, which memcpy does not accept even for zero
    // bytes.
    if (!values.empty())
        std::memcpy(buffer->getBuffer(), values.data(), values.size() * sizeof(Scalar));
    return buffer;
}

SmartPtr<VertexBuffer> makeFloats(std::size_t components, const std::vector<float>& values) {
    return makeVertices(BufferDataType::Float, components, values);
}

// The indices themselves are not written, as the tests use only their number and primitive type.
SmartPtr<IndexBufferHolder> makeIndices(std::size_t count) {
    SmartPtr<IndexBufferHolder> indices(
        new IndexBufferHolder(PrimitiveType::Triangles, BufferDataType::UnsignedShort, 0));
    indices->setSize(count);
    return indices;
}

void expectBox(const BoundingBox& box, const Math::Vector3f& minimum, const Math::Vector3f& maximum) {
    EXPECT_EQ(box.minimum, minimum);
    EXPECT_EQ(box.maximum, maximum);
}

BoundingBox boxOf(const SmartPtr<Buffer>& positions) {
    GeometryHolder geometry(PrimitiveType::Triangles);
    geometry.addBuffer("QEPositions", positions);
    EXPECT_TRUE(geometry.hasBoundingBox());
    return geometry.getBoundingBox();
}

TEST(GeometryBoundingBox, EnclosesPositionsOfEveryType) {
    // The vertices are (1, 2, 3) and (-1, 5, 0). Each axis is taken by itself, so the minimum (-1,
    // 2, 0) is a corner that belongs to neither vertex.
    expectBox(boxOf(makeFloats(3, {1, 2, 3, -1, 5, 0})), {-1, 2, 0}, {1, 5, 3});
    // With two components the missing z counts as 0.
    expectBox(boxOf(makeFloats(2, {1, 2, -1, 5})), {-1, 2, 0}, {1, 5, 0});
    expectBox(boxOf(makeVertices<uint8_t>(BufferDataType::UnsignedByte, 2, {200, 1})), {200, 1, 0},
              {200, 1, 0});
    // The same byte 200 as above, now read as signed: 200 - 256 = -56.
    expectBox(boxOf(makeVertices<uint8_t>(BufferDataType::Byte, 2, {200, 1})), {-56, 1, 0}, {-56, 1, 0});
    expectBox(boxOf(makeVertices<int16_t>(BufferDataType::Short, 2, {-300, 1})), {-300, 1, 0}, {-300, 1, 0});
    // 1u << 31 is 2147483648, which a float holds exactly. Read as a signed integer it would come
    // out negative.
    expectBox(boxOf(makeVertices<uint32_t>(BufferDataType::UnsignedInt, 2, {1u << 31, 1})),
              {2147483648.0f, 1, 0}, {2147483648.0f, 1, 0});
    expectBox(boxOf(makeVertices<double>(BufferDataType::Double, 2, {0.5, 1})), {0.5, 1, 0}, {0.5, 1, 0});
    // A buffer without vertices gives a default box and is not refused.
    expectBox(boxOf(makeFloats(3, {})), {}, {});
}

TEST(GeometryBoundingBox, ReadsPartsOfCompositeBuffers) {
    // The positions share their storage with another component, so the box comes out right only if
    // the reader goes by the part's own place in the buffer and does not assume tightly packed
    // floats.
    const auto builder = CompositeVertexBufferBuilder::create(
        {{"odd", makeVertices<uint8_t>(BufferDataType::UnsignedByte, 1, {9, 9})},
         {"QEPositions", makeFloats(3, {1, 2, 3, -1, 5, 0})}},
        BufferUsage::StaticDraw);
    expectBox(boxOf(builder->getBuffer(1)), {-1, 2, 0}, {1, 5, 3});
}

TEST(GeometryBoundingBox, NeedsPositions) {
    GeometryHolder geometry(PrimitiveType::Triangles);
    const std::string missing = "GeometryHolder, getBuffer error - buffer QEPositions was not found";
    EXPECT_EQ(refusalOf([&] { static_cast<void>(geometry.getBoundingBox()); }), missing);
    // Without the named buffer even the question throws. A drawable that holds such a geometry
    // answers false instead.
    EXPECT_EQ(refusalOf([&] { static_cast<void>(geometry.hasBoundingBox()); }), missing);

    // Four components are no usable position: hasBoundingBox() says no, and getBoundingBox()
    // answers with NaN and does not throw. Callers therefore have to ask first.
    geometry.addBuffer("QEPositions", makeFloats(4, {1, 2, 3, 4}));
    EXPECT_FALSE(geometry.hasBoundingBox());
    EXPECT_TRUE(std::isnan(geometry.getBoundingBox().maximum.x));

    geometry.addBuffer("unknown", SmartPtr<Buffer>(new VertexBufferHolder(3, 8, 0)));
    geometry.setBoundingBoxBufferName("unknown");
    EXPECT_EQ(refusalOf([&] { static_cast<void>(geometry.getBoundingBox()); }), "Buffer type is undefined");

    // An explicit box goes before the named buffer, which still cannot be read at this point.
    geometry.setBoundingBox({{1, 1, 1}, {2, 2, 2}});
    expectBox(geometry.getBoundingBox(), {1, 1, 1}, {2, 2, 2});
}

TEST(Geometry, DrawsNoMoreThanItsLimitAndItsBuffers) {
    const auto indices = makeIndices(6);
    GeometryHolder indexed(indices);
    // The limit 10 is above the 6 indices, so it is dropped at once and not kept for later. That
    // is why growing to 12 indices gives 12 and not 10.
    indexed.invalidate(10);
    EXPECT_EQ(indexed.getCount(), 6u);
    indices->setSize(12);
    EXPECT_EQ(indexed.getCount(), 12u) << "a limit beyond the buffers is none";
    // A limit within the buffers is kept, and the count is the smaller of the two: 4 of 12
    // indices, then 2 when only 2 are left.
    indexed.invalidate(4);
    EXPECT_EQ(indexed.getCount(), 4u);
    indices->setSize(2);
    EXPECT_EQ(indexed.getCount(), 2u);
    indices->setSize(6);
    // Without an argument the limit of 4 is lifted, so all 6 indices count again.
    indexed.invalidate();
    EXPECT_EQ(indexed.getCount(), 6u);

    GeometryHolder plain(PrimitiveType::Lines);
    // Without indices the count comes from the first vertex buffer, and here there is none.
    EXPECT_EQ(refusalOf([&] { static_cast<void>(plain.getCount()); }),
              "GeometryHolder, getBuffer - index is out of list size");
    const auto builder = CompositeVertexBufferBuilder::create({{"a", makeFloats(2, {1, 2, 3, 4, 5, 6})}}, 0);
    plain.addBuffer("a", builder->getBuffer(0));
    // Six floats with two components make three vertices.
    EXPECT_EQ(plain.getCount(), 3u);
}

TEST(Geometry, FindsItsBuffersByName) {
    GeometryHolder geometry(PrimitiveType::Lines);
    const auto positions = makeFloats(2, {1, 2});
    geometry.addBuffer("QEPositions", positions);
    EXPECT_EQ(findBuffer(geometry, "QEPositions"), geometry.getBuffer("QEPositions"));
    // findBuffer() answers null for an unknown name, where the geometry's own lookup throws.
    EXPECT_FALSE(findBuffer(geometry, "QENormals"));

    // The buffer is null as well, so the message shows that the name is checked first.
    EXPECT_EQ(refusalOf([&] { geometry.addBuffer("", {}); }),
              "GeometryHolder, addBuffer error - empty buffer name is forbidden");
    // The name is already taken, but the null buffer is refused before the duplicate is noticed.
    EXPECT_THROW(geometry.addBuffer("QEPositions", {}), Runtime::NullPointerException);
    EXPECT_EQ(refusalOf([&] { geometry.addBuffer("QEPositions", positions); }),
              "GeometryHolder, addBuffer error - buffer QEPositions is already in list");
    EXPECT_EQ(refusalOf([&] { static_cast<void>(geometry.getBufferName(1)); }),
              "GeometryHolder, getBufferName - index is out of list size");
    EXPECT_EQ(geometry.getBuffersCount(), 1u);
    // A null index buffer is allowed and leaves the geometry with points. Otherwise the primitive
    // type is that of the indices.
    EXPECT_EQ(GeometryHolder(SmartPtr<IndexBuffer>()).getPrimitiveType(), PrimitiveType::Points);
    EXPECT_EQ(GeometryHolder(makeIndices(0)).getPrimitiveType(), PrimitiveType::Triangles);
}

TEST(GeometryThreads, ApplicationAddsBuffersToWhatIsDrawn) {
    const SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::Triangles));
    const SmartPtr<VertexBufferHolder> positions(new VertexBufferHolder(2, BufferDataType::Float, 0));
    // Added before the thread starts, so that the drawing side finds a box from its first round
    // on.
    geometry->addBuffer("QEPositions", positions);
    std::atomic<bool> done = false;
    std::thread application([&] {
        for (int i = 0; i < 500; ++i) {
            geometry->addBuffer(std::to_string(i), positions);
            // i % 50 is at most 49, which gives the bound that the drawing loop checks for
            // getCount().
            positions->setVertexCount(static_cast<std::size_t>(i % 50));
            geometry->setBoundingBoxBufferName(std::to_string(i));
            geometry->setBoundingBox({{}, {static_cast<float>(i), 0, 0}});
            geometry->invalidate(static_cast<std::size_t>(i % 20));
        }
        done = true;
    });
    while (!done) {
        // A new drawable each round attaches itself to the geometry and leaves it again while the
        // other thread invalidates that geometry.
        Drawable drawable;
        drawable.setCache(SmartPtr<Cache>(new FakeCache));
        drawable.setGeometry(geometry);
        EXPECT_TRUE(drawable.hasBoundingBox());
        EXPECT_EQ(drawable.getBoundingBox().minimum.x, 0.0f);
        EXPECT_LT(geometry->getCount(), 50u);
        EXPECT_FALSE(findBuffer(*geometry, "missing"));
    }
    application.join();
    // 500 numbered names and QEPositions.
    EXPECT_EQ(geometry->getBuffersCount(), 501u);
}

} // namespace
} // namespace Mirath::EngineModel
