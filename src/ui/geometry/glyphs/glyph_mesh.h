#pragma once

// The triangles of one glyph, or of one step of a morph, in the units of its patches but with y downwards.
// Copies share the buffers, which nobody changes once they are filled.

#include "core/system/smart_ptr.h"
#include "scene_model/geometry/buffer.h"
#include "ui/geometry/nurbs/nurbs_surface.h"

#include <cstdint>
#include <span>

namespace Mirath::UIEngine {

// All three are there, or none.
struct GlyphMeshBuffers {
    System::SmartPtr<EngineModel::VertexBuffer> positions;     // two floats each
    System::SmartPtr<EngineModel::VertexBuffer> textureCoords; // as many, all zero
    System::SmartPtr<EngineModel::IndexBuffer> indices;        // of 16 bits

    // The same objects, not equal contents.
    bool operator==(const GlyphMeshBuffers&) const = default;
};

struct GlyphMesh {
    GlyphMeshBuffers buffers;
    Morphing::ControlBounds<2> bounds; // of the control points, so it may be wider than the triangles

    [[nodiscard]] std::span<const Math::Vector2f> getPositions() const;
    [[nodiscard]] std::span<const uint16_t> getIndices() const;

    bool operator==(const GlyphMesh& other) const {
        return buffers == other.buffers && bounds.min == other.bounds.min && bounds.max == other.bounds.max;
    }
};

// Cuts the way from one control point to the next into 1 to 8 steps. A surface that 16-bit indices no longer
// reach gets vertices, but no triangles.
[[nodiscard]] GlyphMesh tessellateGlyphSurfaces(const Morphing::SurfaceList& surfaces, unsigned stepsU,
                                                unsigned stepsV);

} // namespace Mirath::UIEngine
