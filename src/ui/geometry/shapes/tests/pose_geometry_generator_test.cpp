/*
 * Exercises a generator that moves the vertices of a base mesh toward named target meshes, each
 * scaled by a weight. The fixture builds three targets, one of them interleaved, and `blend`
 * passes the weights and reads the resulting positions back as plain floats. The blend is written
 * into the base's own buffer, so the tests also watch that buffer directly: they draw it, resize
 * it after construction and count allocations. The last test needs no mesh and checks how the
 * serializer counts the elements of an interleaved attribute.
 */
#include "ui/geometry/shapes/pose_geometry_generator.h"

#include "core/runtime/exception.h"
#include "scene_model/exception.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/geometry/geometry_holder.h"
#include "testing/engine/allocation_count.h"
#include "testing/engine/geometry_contents.h"
#include "testing/engine/geometry_window.h"
#include "testing/engine/refusal.h"
#include "ui/base/exception.h"
#include "ui/geometry/shapes/vertex_buffer_serializer.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {
namespace {

using namespace EngineModel;
using namespace zel_testing;
using Floats = std::vector<float>;

SmartPtr<VertexBufferHolder> makeBuffer(const Floats& values, std::size_t components = 2) {
    const SmartPtr<VertexBufferHolder> buffer(
        new VertexBufferHolder(components, BufferDataType::Float, BufferUsage::DynamicDraw));
    // Sets the size first, because the copy below writes through a raw pointer and checks no
    // bounds. Six floats with two components make three vertices.
    buffer->setVertexCount(values.size() / components);
    std::ranges::copy(values, static_cast<float*>(buffer->getBuffer()));
    return buffer;
}

SmartPtr<Geometry> makeMesh(const SmartPtr<Buffer>& positions, const std::string& name = "QEPositions") {
    const SmartPtr<GeometryHolder> mesh(new GeometryHolder(PrimitiveType::Triangles));
    mesh->addBuffer(name, positions);
    return mesh;
}

// Behind three other floats in each vertex.
SmartPtr<PartVertexBuffer> interleave(const Floats& positions) {
    // Both parts must have the same number of vertices: six position floats are three vertices and
    // so need nine floats of normals. Part 1 is the positions, the second entry of the list.
    const auto normals = makeBuffer(Floats(positions.size() / 2 * 3, 9), 3);
    return CompositeVertexBufferBuilder::create({{"normals", normals}, {"positions", makeBuffer(positions)}},
                                                BufferUsage::StaticDraw)
        ->getBuffer(1);
}

// An attribute of two scalars at any place in 60 bytes.
struct AnyPart : PartVertexBuffer {
    AnyPart(std::size_t offset, std::size_t stride, uint32_t type)
        : offset(offset), stride(stride), type(type) {}
    uint32_t getDataType() const override { return type; }
    std::size_t getStride() const override { return stride; }
    std::size_t getOffset() const override { return offset; }
    std::size_t getComponentsPerElement() const override { return 2; }
    SmartPtr<CompositeVertexBuffer> getCompositeBuffer() const override {
        // Three vertices of five floats, so 60 bytes, built anew at each call. The offset and
        // stride given to the constructor need not match this layout.
        return interleave(Floats(6))->getCompositeBuffer();
    }

    const std::size_t offset;
    const std::size_t stride;
    const uint32_t type;
};

class Pose : public testing::Test {
protected:
    Floats blend(const GeometryGenerator::Parameters& weights) {
        return getFloats(*generator.generate(0, {}, 0, 0, weights));
    }

    // The members below are initialised from top to bottom, and each uses an earlier one. `base`
    // shares `positions`, so a test that resizes `positions` changes the mesh the generator works
    // on.
    const Floats rest{0, 0, 0.5, 0, 0, 0.5};
    const SmartPtr<VertexBufferHolder> positions = makeBuffer(rest);
    const SmartPtr<Geometry> base = makeMesh(positions);
    PoseGeometryGenerator generator{base,
                                    {{"right", makeMesh(makeBuffer({0.5, 0, 1, 0, 0.5, 0.5}))},
                                     {"down", makeMesh(interleave({0, 0.5, 0.5, 0.5, 0, 1}))},
                                     {"far", makeMesh(makeBuffer(Floats(8, 1e30F)))}}};
};

TEST_F(Pose, PositionsAreTheWeightedSum) {
    // The target lies 0.5 to the right of the rest pose, so a weight of 0.25 moves each x by
    // 0.125.
    EXPECT_EQ(blend({{"right", 0.25}}), (Floats{0.125, 0, 0.625, 0, 0.125, 0.5}));
    const Floats both{0.5, 1, 1, 1, 0.5, 1.5};
    EXPECT_EQ(blend({{"right", 1}, {"down", 2}, {"unknown", 5}}), both);
    // Without weights the last blend stays: this call must give the same positions as the one
    // before.
    EXPECT_EQ(getFloats(*generator.generate(0, {}, 0, 0)), both);
    // Such a tiny weight has to be skipped altogether, as 1e-8 of 1e30 would still throw the
    // vertices far away. At 1e-6 the target counts again. Its fourth vertex has no partner in the
    // base and does no harm.
    EXPECT_EQ(blend({{"far", 1e-8}}), rest);
    EXPECT_NE(blend({{"far", 1e-6}}), rest);
    // An empty set of weights, unlike none at all, leads back to the rest pose. It also shows that
    // blends start from the rest positions and do not add up.
    EXPECT_EQ(blend({}), rest);
    EXPECT_FALSE(generator.isBelongsToGeometry({0.1F, 0.1F}));
}

TEST_F(Pose, TheFrameFollowsAndABlendAllocatesNothing) {
    GeometryWindow window(100, 100);
    EXPECT_EQ(window.draw(base).at(10, 10), GeometryWindow::ink);

    // Built before the count is taken, since the map of weights allocates memory itself.
    const GeometryGenerator::Parameters weights{{"right", 1}, {"down", 1}};
    const std::size_t before = getAllocationCount();
    const SmartPtr<Geometry> blended = generator.generate(0, base, 0, 0, weights);
    EXPECT_EQ(getAllocationCount(), before);
    EXPECT_TRUE(blended == base);

    // Both targets together shift the triangle by (0.5, 0.5), so its corners are (0.5, 0.5), (1,
    // 0.5) and (0.5, 1). Pixel (10, 10) falls outside it and pixel (60, 60) inside.
    const Picture moved = window.draw(base);
    EXPECT_EQ(moved.at(10, 10), GeometryWindow::paper);
    EXPECT_EQ(moved.at(60, 60), GeometryWindow::ink);
}

TEST_F(Pose, AResizedBaseIsBlendedAsFarAsItsCopyGoes) {
    positions->setVertexCount(1);
    EXPECT_EQ(blend({{"right", 1}}), (Floats{0.5, 0}));
    // The generator's copy has three vertices from construction time. They come back in full
    // although the base had shrunk to one, and the fourth vertex stays at zero.
    positions->setVertexCount(4);
    EXPECT_EQ(blend({{"right", 1}}), (Floats{0.5, 0, 1, 0, 0.5, 0.5, 0, 0}));
}

TEST_F(Pose, AnInterleavedBaseStays) {
    const SmartPtr<PartVertexBuffer> part = interleave(rest);
    // Compares the floats of the whole composite, so that a write to the normals would show up as
    // well.
    const Floats before = getElements<float>(*part->getCompositeBuffer());
    (void)PoseGeometryGenerator(makeMesh(part), {{"a", makeMesh(makeBuffer(Floats(6, 1)))}})
        .generate(0, {}, 0, 0, {{"a", 1}});
    EXPECT_EQ(getElements<float>(*part->getCompositeBuffer()), before);
}

TEST_F(Pose, RefusesWhatItCannotBlend) {
    // Builds a generator and drops it without generating, so the exceptions expected below come
    // from the constructor.
    const auto withTarget = [&](const SmartPtr<Geometry>& target) {
        PoseGeometryGenerator(base, {{"a", target}});
    };
    EXPECT_THROW(PoseGeometryGenerator({}, {}), Runtime::NullPointerException);
    EXPECT_THROW(withTarget({}), Runtime::NullPointerException);
    EXPECT_THROW(withTarget(makeMesh(positions, "other")), EngineModel::Exception);
    // Two vertices are too few for the three of the base.
    EXPECT_THROW(withTarget(makeMesh(makeBuffer(Floats(4)))), UIEngine::Exception);
    // A composite as a whole is neither a plain vertex buffer nor one attribute, so the serializer
    // has no result for it.
    EXPECT_THROW(withTarget(makeMesh(interleave(rest)->getCompositeBuffer())), UIEngine::Exception);
    EXPECT_EQ(System::refusalOf([&] { withTarget(makeMesh(SmartPtr<Buffer>(new AnyPart(0, 20, 8)))); }),
              "VertexBufferSerializer. Invalid data type of vertex buffer");
}

TEST(VertexBufferSerializer, CountsOnlyElementsThatLieWhollyInsideTheData) {
    // Each case is offset, stride and expected count, for elements of 8 bytes in 60 bytes of data.
    // From offset 12 they start at 12, 32 and 52, and the last ends exactly at 60. From 13 the
    // third would end at 61, and from 53 not even one fits. A stride of 0 counts as no elements.
    constexpr std::size_t cases[][3] = {{12, 20, 3}, {13, 20, 2}, {52, 20, 1},
                                        {53, 20, 0}, {99, 20, 0}, {0, 0, 0}};
    for (const auto& [offset, stride, count] : cases) {
        AnyPart part(offset, stride, BufferDataType::Float);
        VertexBufferSerializer serializer;
        part.accept(serializer);
        EXPECT_EQ(serializer.getResult()->getVertexCount(), count) << offset;
    }
}

} // namespace
} // namespace Mirath::UIEngine
