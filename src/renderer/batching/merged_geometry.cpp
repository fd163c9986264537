/*
 * Copies the triangles of all members one after another into buffers whose size is fixed when they
 * are made. The first member decides which attributes there are. For each member, update compares
 * what was written last with its serial, revision and first vertex, and rewrites only what
 * differs. Without the GPU, positions take two steps: write puts them into `unmoved`, and move
 * transforms them into the buffer, so a new matrix needs no access to the source. With the GPU,
 * they are written unmoved beside a matrix index, and a second buffer takes the results.
 */
#include "renderer/batching/merged_geometry.h"

#include "renderer/opengl/draw_state.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/composite_vertex_buffer_builder.h"
#include "scene_model/geometry/geometry_holder.h"

#include <algorithm>
#include <cstring>
#include <numeric>

namespace Mirath::GraphicsEngine {

using EngineModel::SolidBufferStrategy;
using EngineModel::VertexBufferHolder;
using System::SmartPtr;

namespace {

std::size_t countVertices(std::span<const MergeMember> members) {
    return std::transform_reduce(members.begin(), members.end(), std::size_t(0), std::plus<>(),
                                 [](const MergeMember& member) { return member.outline.vertexCount; });
}

SmartPtr<VertexBufferHolder> makeBuffer(std::size_t components, std::size_t vertexCount) {
    const SmartPtr<VertexBufferHolder> buffer(new VertexBufferHolder(
        components, EngineModel::BufferDataType::Float, EngineModel::BufferUsage::StaticDraw));
    buffer->setVertexCount(vertexCount);
    return buffer;
}

// The vertices of a source that are there.
std::size_t countVertices(const MergeSource::Attribute& source) {
    // `end` is where the attribute of the first vertex stops; each further vertex needs one more
    // stride. With offset 12, 2 components and stride 20, `end` is 20: 100 bytes hold 80 / 20 + 1
    // = 5 vertices, 99 bytes hold 4. The test for a smaller size also keeps the unsigned
    // subtraction from wrapping around.
    const std::size_t end = source.offset + source.components * sizeof(float);
    const std::size_t size = source.block->getBufferSize();
    return size < end ? 0 : (size - end) / source.stride + 1;
}

// A triangle that lacks a vertex shrinks to a point.
template <std::size_t fromComponents, std::size_t toComponents>
void copyTriangles(const MergeSource::Attribute& from, std::span<const std::uint32_t> places,
                   unsigned char* to, std::size_t toStride) {
    // Held until the copy is done, since `data` points straight into the locked buffer.
    const auto lock = from.block->lockData();
    const auto* const data = static_cast<const unsigned char*>(from.block->getBuffer()) + from.offset;
    const std::size_t count = countVertices(from);
    // The number of places has to be a multiple of 3, or the last subspan would reach past the
    // end.
    for (std::size_t vertex = 0; vertex < places.size(); vertex += 3) {
        const auto triangle = places.subspan(vertex, 3);
        // One missing vertex empties the whole triangle: with 4 vertices, the places 1, 2, 4 give
        // three zero values. The count of written vertices stays the same, so the members that
        // follow keep their place.
        const bool isWhole = std::ranges::max(triangle) < count;
        for (const std::size_t place : triangle) {
            // Starts as zeros, so a position with 2 components gets z = 0.
            float value[toComponents] = {};
            if (isWhole)
                std::memcpy(value, data + place * from.stride, fromComponents * sizeof(float));
            std::memcpy(to, value, sizeof(value));
            to += toStride;
        }
    }
}

// With lengths that the compiler knows, copying takes no calls.
auto chooseCopy(std::size_t attribute, std::size_t components) {
    // Positions always come out with 3 components, as move and the buffers expect. Other
    // attributes keep their 2 or 4.
    if (attribute == MergedAttribute::Positions)
        return components == 2 ? copyTriangles<2, 3> : copyTriangles<3, 3>;
    return components == 2 ? copyTriangles<2, 2> : copyTriangles<4, 4>;
}

} // namespace

unsigned char* MergedGeometry::Target::getVertex(std::size_t index) const {
    // Offset and stride are in bytes: with offset 12 and stride 16, vertex 2 is at byte 44.
    return static_cast<unsigned char*>(block->getBuffer()) + offset + index * stride;
}

MergedGeometry::MergedGeometry(std::span<const MergeMember> members, bool movedByGPU)
    : vertexCount(countVertices(members)),
      movedByGPU(movedByGPU),
      model(new EngineModel::GeometryHolder(EngineModel::PrimitiveType::Triangles)) {
    // There has to be at least one member.
    const MergeSource& first = *members.front().source;
    if (movedByGPU)
        addBuffersForGPU(first);
    else
        addBuffersForCopies(first);
}

SmartPtr<SolidBufferStrategy> MergedGeometry::addBuffer(const Part& part) {
    const SmartPtr<VertexBufferHolder> buffer = makeBuffer(part.second, vertexCount);
    model->addBuffer(part.first, buffer);
    return buffer;
}

// Interleaves the parts in one block, which all returned targets share. Callers match the targets
// to `parts` by position, so both must have the same order.
std::vector<MergedGeometry::Target> MergedGeometry::addComposite(std::span<const Part> parts) {
    std::vector<EngineModel::CompositeVertexBufferBuilder::Input> inputs;
    for (const auto& [name, components] : parts)
        inputs.emplace_back(name, makeBuffer(components, vertexCount));
    const auto builder =
        EngineModel::CompositeVertexBufferBuilder::create(inputs, EngineModel::BufferUsage::StaticDraw);

    std::vector<Target> added;
    for (std::size_t i = 0; i < builder->getBuffersCount(); ++i) {
        const auto part = builder->getBuffer(i);
        model->addBuffer(builder->getBufferName(i), part);
        added.push_back({builder->getCompositeVertexBuffer(), part->getOffset(), part->getStride()});
    }
    return added;
}

void MergedGeometry::addBuffersForGPU(const MergeSource& first) {
    const Part read[] = {{unmovedPositions, 3}, {matrixIndexes, 1}};
    const std::vector<Target> input = addComposite(read);
    targets[MergedAttribute::Positions] = input[0];
    matrixIndexTarget = input[1];
    // The targets of this buffer are dropped on purpose. It is the program's output: nothing is
    // copied into it here, and invalidateBuffers, which would have it sent again over the results,
    // doesn't know it.
    const Part written[] = {{mergedAttributes[MergedAttribute::Positions].name, 3}};
    addComposite(written);

    // Positions are already set up above. The rest isn't touched by the program and gets tightly
    // packed buffers of its own.
    for (std::size_t i = MergedAttribute::TextureCoords; i < MergedAttribute::Count; ++i) {
        const auto& [name, components] = mergedAttributes[i];
        if (first.getAttribute(i).block)
            targets[i] = {addBuffer({name, components}), 0, components * sizeof(float)};
    }
}

void MergedGeometry::addBuffersForCopies(const MergeSource& first) {
    unmoved.resize(vertexCount);
    std::vector<Part> parts;
    for (std::size_t i = 0; i < MergedAttribute::Count; ++i)
        if (first.getAttribute(i).block)
            parts.emplace_back(mergedAttributes[i].name, mergedAttributes[i].components);
    const std::vector<Target> added = addComposite(parts);
    // This loop has to skip the same attributes as the one that filled `parts`, or targets would
    // go to the wrong attribute.
    auto next = added.begin();
    for (std::size_t i = 0; i < MergedAttribute::Count; ++i)
        if (first.getAttribute(i).block)
            targets[i] = *next++;
}

bool MergedGeometry::hasRoomFor(std::span<const MergeMember> members) const {
    const MergeSource& first = *members.front().source;
    for (std::size_t i = 0; i < MergedAttribute::Count; ++i)
        if (bool(targets[i].block) != bool(first.getAttribute(i).block))
            return false;
    // The count must be equal, not just small enough, because nothing clears vertices left over at
    // the end.
    return countVertices(members) == vertexCount;
}

bool MergedGeometry::update(std::span<const MergeMember> members) {
    bool isChanged = pieces.size() != members.size();
    pieces.resize(members.size());
    std::size_t firstVertex = 0;
    for (std::size_t i = 0; i < members.size(); ++i) {
        const MergeSource::Outline& outline = members[i].outline;
        const Math::Matrix4f& world = members[i].item->world;
        Piece& piece = pieces[i];
        // Members with 36, 6 and 36 vertices start at 0, 36 and 42. If the first two trade places,
        // the third still starts at 42 and isn't written again. Pieces are compared by index, so a
        // member that moves to another index is seen as new and gets its matrix index rewritten
        // too.
        const bool isOther = piece.source != outline.serial || piece.revision != outline.revision ||
                             piece.firstVertex != firstVertex;
        if (isOther) {
            write(i, *members[i].source, firstVertex);
            piece = {outline.serial, outline.revision, firstVertex, {}}; // last: what fails is written again
            isChanged = true;
        }
        // Freshly written positions always need moving. Otherwise the matrix is compared byte by
        // byte. With the GPU, `piece.world` stays unused, and a changed matrix alone writes
        // nothing here.
        if (!movedByGPU && (isOther || std::memcmp(&piece.world, &world, sizeof(world)) != 0)) {
            move(world, firstVertex, outline.vertexCount);
            piece.world = world;
            isChanged = true;
        }
        firstVertex += outline.vertexCount;
    }
    if (isChanged)
        invalidateBuffers();
    return isChanged;
}

void MergedGeometry::write(std::size_t index, const MergeSource& source, std::size_t firstVertex) {
    // Fills `places`, which writeMatrixIndex also counts on. Their number has to match the
    // outline's vertexCount, by which update advances.
    source.listVertices(places);
    for (std::size_t i = 0; i < MergedAttribute::Count; ++i) {
        if (!targets[i].block)
            continue;
        const MergeSource::Attribute& from = source.getAttribute(i);
        const auto copy = chooseCopy(i, from.components);
        if (i == MergedAttribute::Positions && !movedByGPU)
            copy(from, places, reinterpret_cast<unsigned char*>(&unmoved[firstVertex]),
                 sizeof(Math::Vector3f));
        else
            copy(from, places, targets[i].getVertex(firstVertex), targets[i].stride);
    }
    if (matrixIndexTarget.block)
        writeMatrixIndex(index, firstVertex);
}

void MergedGeometry::writeMatrixIndex(std::size_t index, std::size_t firstVertex) {
    unsigned char* to = matrixIndexTarget.getVertex(firstVertex);
    // A float, like the buffer's other components; it holds whole numbers exactly up to
    // 16,777,216.
    const auto value = static_cast<float>(index);
    for (std::size_t vertex = 0; vertex < places.size(); ++vertex, to += matrixIndexTarget.stride)
        std::memcpy(to, &value, sizeof(value));
}

// `world` is a copy: the compiler would read the original again after each byte written.
void MergedGeometry::move(Math::Matrix4f world, std::size_t firstVertex, std::size_t count) {
    const std::size_t stride = targets[MergedAttribute::Positions].stride;
    unsigned char* to = targets[MergedAttribute::Positions].getVertex(firstVertex);
    for (const Math::Vector3f& position : std::span(unmoved).subspan(firstVertex, count)) {
        const Math::Vector3f moved = world.transformPoint(position);
        std::memcpy(to, &moved, sizeof(moved));
        to += stride;
    }
}

void MergedGeometry::invalidateBuffers() {
    // The target of the matrix index needs no turn of its own, since it shares its block with the
    // positions.
    for (const Target& target : targets)
        if (target.block)
            target.block->invalidate();
}

} // namespace Mirath::GraphicsEngine
