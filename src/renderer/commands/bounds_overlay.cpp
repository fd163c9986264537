/*
 * Draws a box as twelve lines with a small shader program of its own. The constructor makes two
 * buffers: the edge indices are filled once there, while the corners only get their space and are
 * written anew by each draw. A draw fills and binds the buffers first, then begins the line
 * program, sends the matrix, draws and ends the program.
 */
#include "renderer/commands/bounds_overlay.h"

#include "renderer/commands/send_uniform.h"
#include "renderer/opengl/render_opengl.h"

#include <cstdint>

namespace Mirath::GraphicsEngine {

namespace {

// In front of everything, wherever the box is.
constexpr const char* vertexShader = R"(
attribute vec3 positions;
uniform mat4 wvp;
void main() {
    gl_Position = wvp * vec4(positions, 1.0);
    gl_Position.z = -1.0;
}
)";

// Pairs of corners as BoundingBox numbers them.
constexpr std::array<std::uint16_t, 24> edges = {0, 1, 1, 2, 2, 3, 3, 0, 4, 5, 5, 6,
                                                 6, 7, 7, 4, 0, 4, 1, 5, 2, 6, 3, 7};

using CornerPositions = std::array<Math::Vector3f, 8>;
// The corners go to OpenGL ES as raw bytes, so the vectors must be three floats without padding:
// 96 bytes in all with four-byte floats.
static_assert(sizeof(CornerPositions) == 8 * 3 * sizeof(float));

constexpr LineProgram::Color red = {0.6F, 0, 0, 1};
constexpr LineProgram::Color green = {0, 0.5F, 0, 1};

} // namespace

BoundsOverlay::BoundsOverlay(RenderOpenGL& render)
    : render(render), lines(render, vertexShader), wvpLocation(lines.findUniform("wvp")) {
    glGenBuffers(2, buffers.data());
    render.bindArrayBuffer(buffers[Corners]);
    glBufferData(GL_ARRAY_BUFFER, sizeof(CornerPositions), nullptr, GL_STATIC_DRAW);
    render.bindElementArrayBuffer(buffers[Edges]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, sizeof(edges), edges.data(), GL_STATIC_DRAW);
}

BoundsOverlay::~BoundsOverlay() {
    render.deleteBuffers(2, buffers.data());
}

void BoundsOverlay::draw(const BoundingBox& box, bool changed) {
    CornerPositions corners;
    for (unsigned i = 0; i < corners.size(); ++i)
        corners[i] = box.getCorner(i);
    render.bindArrayBuffer(buffers[Corners]);
    glBufferSubData(GL_ARRAY_BUFFER, 0, sizeof(corners), corners.data());
    render.bindElementArrayBuffer(buffers[Edges]);

    lines.begin(3, changed ? red : green, 2.0F);
    sendUniform(wvpLocation,
                render.getCurrentDrawState()->getWorldViewProjection(render.getCurrentItem()).transposed());
    // The null pointer is an offset of 0 into the element buffer bound above; 24 indices make 12
    // lines.
    glDrawElements(GL_LINES, edges.size(), GL_UNSIGNED_SHORT, nullptr);
    lines.end();
}

} // namespace Mirath::GraphicsEngine
