#pragma once

// The triangles of many drawables in one geometry without indices. Keeps what it holds of each of them and
// writes only what has changed since. Render thread.

#include "core/math/matrix.h"
#include "core/system/smart_ptr.h"
#include "renderer/batching/merge_source.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::EngineModel {
class GeometryHolder;
}

namespace Mirath::GraphicsEngine {

struct DrawItem;

// A draw item that is to be merged with the others of its group.
struct MergeMember {
    std::uint32_t groupId = 0;
    DrawItem* item = nullptr;
    const MergeSource* source = nullptr;
    MergeSource::Outline outline;

    // Whether a drawable with the material and the attributes of `leader` can show this one as well.
    [[nodiscard]] bool fits(const MergeMember& leader) const {
        const bool hasTextures = outline.isTextured || leader.outline.isTextured;
        return outline.attributeSet == leader.outline.attributeSet &&
               (!hasTextures || source->hasTexturesOf(*leader.source));
    }
};

class MergedGeometry {
public:
    // Where the GPU moves the vertices to world space, it reads them with the index of their drawable and
    // writes them under the name of positions. Else they are moved while they are copied.
    static inline const std::string unmovedPositions = "QEInPositions";
    static inline const std::string matrixIndexes = "QEMatrixIndexes";

    MergedGeometry(std::span<const MergeMember> members, bool movedByGPU);

    // Whether these take the same room.
    [[nodiscard]] bool hasRoomFor(std::span<const MergeMember> members) const;
    // Whether anything had to be written.
    bool update(std::span<const MergeMember> members);

    [[nodiscard]] const System::SmartPtr<EngineModel::GeometryHolder>& getModel() const { return model; }

private:
    // Where an attribute of the first vertex is.
    struct Target {
        System::SmartPtr<EngineModel::SolidBufferStrategy> block; // empty: merged without it
        std::size_t offset = 0;
        std::size_t stride = 0;

        [[nodiscard]] unsigned char* getVertex(std::size_t index) const;
    };
    // One drawable, as it was written last.
    struct Piece {
        std::uint64_t source = 0;
        std::uint64_t revision = 0;
        std::size_t firstVertex = 0;
        Math::Matrix4f world; // unless the GPU moves the vertices
    };
    using Part = std::pair<std::string, std::size_t>; // name and components

    [[nodiscard]] System::SmartPtr<EngineModel::SolidBufferStrategy> addBuffer(const Part& part);
    std::vector<Target> addComposite(std::span<const Part> parts);
    void addBuffersForGPU(const MergeSource& first);
    void addBuffersForCopies(const MergeSource& first);
    void write(std::size_t index, const MergeSource& source, std::size_t firstVertex);
    void writeMatrixIndex(std::size_t index, std::size_t firstVertex);
    void move(Math::Matrix4f world, std::size_t firstVertex, std::size_t count);
    void invalidateBuffers();

    const std::size_t vertexCount;
    const bool movedByGPU;
    const System::SmartPtr<EngineModel::GeometryHolder> model;
    Target targets[MergedAttribute::Count];
    Target matrixIndexTarget;
    std::vector<Piece> pieces;
    std::vector<Math::Vector3f> unmoved; // all positions, unless the GPU moves them
    std::vector<std::uint32_t> places;   // of the vertices being copied
};

} // namespace Mirath::GraphicsEngine
