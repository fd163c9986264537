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
                                 [](const MergeMember& member) { return member.source->getVertexCount(); });
}

SmartPtr<VertexBufferHolder> makeBuffer(std::size_t components, std::size_t vertexCount) {
    const SmartPtr<VertexBufferHolder> buffer(new VertexBufferHolder(
        components, EngineModel::BufferDataType::Float, EngineModel::BufferUsage::StaticDraw));
    buffer->setVertexCount(vertexCount);
    return buffer;
}

// The vertices of a source that are there.
std::size_t countVertices(const MergeSource::Attribute& source) {
    const std::size_t end = source.offset + source.components * sizeof(float);
    const std::size_t size = source.block->getBufferSize();
    return size < end ? 0 : (size - end) / source.stride + 1;
}

} // namespace

bool MergedGeometry::Piece::isSame(const Piece& other) const {
    return source == other.source && revision == other.revision && firstVertex == other.firstVertex &&
           world.elements == other.world.elements;
}

MergedGeometry::MergedGeometry(std::span<const MergeMember> members, bool movedByGPU)
    : vertexCount(countVertices(members)),
      movedByGPU(movedByGPU),
      model(new EngineModel::GeometryHolder(EngineModel::PrimitiveType::Triangles)) {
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
    const Part written[] = {{mergedAttributes[MergedAttribute::Positions].name, 3}};
    addComposite(written);

    for (std::size_t i = MergedAttribute::TextureCoords; i < MergedAttribute::Count; ++i) {
        const auto& [name, components] = mergedAttributes[i];
        if (first.getAttribute(i).block)
            targets[i] = {addBuffer({name, components}), 0, components * sizeof(float)};
    }
}

void MergedGeometry::addBuffersForCopies(const MergeSource& first) {
    std::vector<Part> parts;
    for (std::size_t i = 0; i < MergedAttribute::Count; ++i)
        if (first.getAttribute(i).block)
            parts.emplace_back(mergedAttributes[i].name, mergedAttributes[i].components);
    const std::vector<Target> added = addComposite(parts);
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
    return countVertices(members) == vertexCount;
}

bool MergedGeometry::update(std::span<const MergeMember> members) {
    bool isChanged = pieces.size() != members.size();
    pieces.resize(members.size());
    std::size_t firstVertex = 0;
    for (std::size_t i = 0; i < members.size(); ++i) {
        const MergeSource& source = *members[i].source;
        const Piece piece{.source = source.serial,
                          .revision = source.getRevision(),
                          .firstVertex = firstVertex,
                          .world = movedByGPU ? Math::Matrix4f() : members[i].item->world};
        firstVertex += source.getVertexCount();
        if (pieces[i].isSame(piece))
            continue;
        write(i, source, piece);
        pieces[i] = piece; // last: what fails is written again
        isChanged = true;
    }
    if (isChanged)
        invalidateBuffers();
    return isChanged;
}

void MergedGeometry::write(std::size_t index, const MergeSource& source, const Piece& piece) {
    source.listVertices(places);
    for (std::size_t i = 0; i < MergedAttribute::Count; ++i)
        if (targets[i].block)
            copy(i, source, piece);
    if (matrixIndexTarget.block)
        writeMatrixIndex(index, piece);
}

void MergedGeometry::copy(std::size_t attribute, const MergeSource& source, const Piece& piece) {
    const bool isMoved = attribute == MergedAttribute::Positions && !movedByGPU;
    const std::size_t targetSize = mergedAttributes[attribute].components * sizeof(float);
    const Target& target = targets[attribute];
    auto* to = static_cast<unsigned char*>(target.block->getBuffer()) + target.offset +
               piece.firstVertex * target.stride;

    const MergeSource::Attribute& from = source.getAttribute(attribute);
    const auto lock = from.block->lockData();
    const auto* const data = static_cast<const unsigned char*>(from.block->getBuffer()) + from.offset;
    const std::size_t count = countVertices(from);
    for (std::size_t vertex = 0; vertex < places.size(); vertex += 3) {
        // One that lacks a vertex shrinks to a point.
        const auto triangle = std::span(places).subspan(vertex, 3);
        const bool isWhole =
            std::ranges::all_of(triangle, [count](std::size_t place) { return place < count; });
        for (const std::size_t place : triangle) {
            float value[4] = {};
            if (isWhole)
                std::memcpy(value, data + place * from.stride, from.components * sizeof(float));
            if (isMoved) {
                const Math::Vector3f moved = piece.world.transformPoint({value[0], value[1], value[2]});
                std::memcpy(value, &moved, sizeof(moved));
            }
            std::memcpy(to, value, targetSize);
            to += target.stride;
        }
    }
}

void MergedGeometry::writeMatrixIndex(std::size_t index, const Piece& piece) {
    const Target& target = matrixIndexTarget;
    auto* to = static_cast<unsigned char*>(target.block->getBuffer()) + target.offset +
               piece.firstVertex * target.stride;
    const auto value = static_cast<float>(index);
    for (std::size_t vertex = 0; vertex < places.size(); ++vertex, to += target.stride)
        std::memcpy(to, &value, sizeof(value));
}

void MergedGeometry::invalidateBuffers() {
    for (const Target& target : targets)
        if (target.block)
            target.block->invalidate();
}

} // namespace Mirath::GraphicsEngine
