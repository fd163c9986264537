#pragma once

// Draws the edges of a drawable's bounding box over it, to show which drawables change. Render thread,
// context current.

#include "core/system/bounding_box.h"
#include "renderer/damage/line_program.h"

#include <array>

namespace Mirath::GraphicsEngine {

class BoundsOverlay {
public:
    explicit BoundsOverlay(RenderOpenGL& render);
    ~BoundsOverlay();
    BoundsOverlay(const BoundsOverlay&) = delete;
    BoundsOverlay& operator=(const BoundsOverlay&) = delete;

    // With the matrix of the current item. Red for a drawable that has changed, else green.
    void draw(const BoundingBox& box, bool changed);

private:
    enum BufferName { Corners, Edges };

    RenderOpenGL& render;
    LineProgram lines;
    GLint wvpLocation;
    std::array<GLuint, 2> buffers{};
};

} // namespace Mirath::GraphicsEngine
