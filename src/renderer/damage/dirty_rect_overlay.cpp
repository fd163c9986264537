/*
 * Draws one line mark over the finished frame and logs how much of the surface was dirty. draw()
 * clips to the owner's scissor rectangle under partial update, logs the share and then picks one
 * of three marks from the owner's dirty rectangle. drawMark() uploads the points before it starts
 * the line program, because the program takes its positions from the array buffer bound at that
 * moment. Each kind of mark has its own buffer, made at its first use.
 */
#include "renderer/damage/dirty_rect_overlay.h"

#include "core/logging/logging.h"
#include "renderer/opengl/render_opengl.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace Mirath::GraphicsEngine {

// Pairs of points, in units of `size` from the bottom left of the viewport.
struct DirtyRectOverlay::Mark {
    // Only a view: the array behind it must live until drawMark() returns.
    std::span<const Math::Vector2f> points;
    Math::Vector2f size;
    LineProgram::Color color;
    float lineWidth;
    GLenum usage;
};

namespace {

using Point = Math::Vector2f;

// Maps 0 to `size` onto -1 to 1: with a size of 800, x = 200 becomes (0.25 - 0.5) * 2 = -0.5.
constexpr const char* vertexShader = R"(
attribute vec2 positions;
uniform vec2 size;
uniform float z;
void main() {
    vec2 p = (positions / size - vec2(0.5, 0.5)) * 2.0;
    gl_Position = vec4(p, z, 1.0);
}
)";

// The edges and both diagonals.
constexpr std::array<Point, 12> crossedBox(float x0, float y0, float x1, float y1) {
    return {Point(x0, y0), {x1, y0}, {x1, y0}, {x1, y1}, {x1, y1}, {x0, y1},
            {x0, y1},      {x0, y0}, {x0, y0}, {x1, y1}, {x0, y1}, {x1, y0}};
}

constexpr std::array<Point, 12> fullFrame = crossedBox(0, 0, 1, 1);

// A small box with a bar.
constexpr std::array<Point, 10> emptyFrame = {Point(0.4F, 0.4F), {0.6F, 0.4F}, {0.6F, 0.4F}, {0.6F, 0.6F},
                                              {0.6F, 0.6F},      {0.4F, 0.6F}, {0.4F, 0.6F}, {0.4F, 0.4F},
                                              {0.42F, 0.5F},     {0.58F, 0.5F}};

constexpr LineProgram::Color red = {1, 0, 0, 1};
constexpr LineProgram::Color green = {0, 1, 0, 1};
constexpr LineProgram::Color magenta = {1, 0, 1, 1};

} // namespace

// Members are built in the order of the class, so the program is linked before its uniforms are
// looked up.
DirtyRectOverlay::DirtyRectOverlay(RenderOpenGL& render)
    : owner(render),
      lines(render, vertexShader),
      sizeLocation(lines.findUniform("size")),
      depthLocation(lines.findUniform("z")) {
    buffers.fill(unknownGLName);
}

DirtyRectOverlay::~DirtyRectOverlay() {
    // Moves the names in use to the front, because deletion takes one run of names: {unknown, 7,
    // unknown} leaves a run of one, the 7.
    const auto end = std::remove(buffers.begin(), buffers.end(), unknownGLName);
    if (end != buffers.begin())
        owner.deleteBuffers(static_cast<std::int32_t>(end - buffers.begin()), buffers.data());
}

void DirtyRectOverlay::draw(std::int32_t width, std::int32_t height) {
    if (owner.partialUpdateEnabled) {
        const ScissorRect& area = owner.scissorRect;
        glEnable(GL_SCISSOR_TEST);
        glScissor(area.x, area.y, area.width, area.height);
    }
    logShare(static_cast<double>(width) * height);

    owner.getStateTracker().restoreUnrequested(); // the last drawable may have left masks and tests
    const auto surfaceWidth = static_cast<float>(width);
    const auto surfaceHeight = static_cast<float>(height);
    const DirtyRect& rect = owner.dirtyRect;
    // The rectangle mark is given in surface pixels, so it lands right only if the viewport covers
    // the surface.
    if (!owner.dirtyRectFull)
        glViewport(0, 0, width, height);
    if (owner.dirtyRectFull) {
        drawMark(FullFrame, {fullFrame, {1, 1}, red, 2, GL_STATIC_DRAW});
    } else if (rect.isEmpty()) {
        drawMark(EmptyFrame, {emptyFrame, {1, 1}, green, 2, GL_STATIC_DRAW});
    } else {
        // Turns y over, as the rectangle counts from the top and the mark from the bottom: at a
        // height of 600, y from 100 to 250 becomes 350 to 500.
        const auto box = crossedBox(rect.x0, surfaceHeight - rect.y1, rect.x1, surfaceHeight - rect.y0);
        drawMark(Rectangle, {box, {surfaceWidth, surfaceHeight}, magenta, 1, GL_DYNAMIC_DRAW});
    }

    if (owner.partialUpdateEnabled)
        glDisable(GL_SCISSOR_TEST);
}

void DirtyRectOverlay::logShare(double surfaceArea) {
    const DirtyRect& rect = owner.dirtyRect;
    const double area = std::abs(rect.x1 - rect.x0) * std::abs(rect.y1 - rect.y0);
    // The average is a quotient of two sums, so larger surfaces weigh more. With 100 and then 300
    // dirty pixels on surfaces of 1000, the second frame logs 30% now and 20% on average.
    dirtyAreaSum += area;
    surfaceAreaSum += surfaceArea;

    Logging::Module& log = Logging::getModule("Render");
    if (rect.isEmpty()) {
        log.debug("Dirty rect: empty");
    } else {
        log.debug() << "Dirty rect: " << rect.x0 << "," << rect.y0 << "-" << rect.x1 << "," << rect.y1;
        if (owner.dirtyRectFull)
            log.debug(" [FULL]");
    }
    log.debug() << "(now: " << area / surfaceArea * 100 << "% avg:" << dirtyAreaSum / surfaceAreaSum * 100
                << "%) \n";
}

void DirtyRectOverlay::drawMark(MarkKind kind, const Mark& mark) {
    fillBuffer(kind, mark);
    lines.begin(2, mark.color, mark.lineWidth);
    glUniform2f(sizeLocation, mark.size.x, mark.size.y);
    glUniform1f(depthLocation, -1); // in front of everything
    glDrawArrays(GL_LINES, 0, static_cast<GLsizei>(mark.points.size()));
    lines.end();
}

// The first mark of a kind fixes the buffer's size, and later ones overwrite it in place. Marks of
// one kind must therefore keep their number of points; a larger one would not fit.
void DirtyRectOverlay::fillBuffer(MarkKind kind, const Mark& mark) {
    const auto size = static_cast<GLsizeiptr>(mark.points.size_bytes());
    if (buffers[kind] != unknownGLName) {
        owner.bindArrayBuffer(buffers[kind]);
        glBufferSubData(GL_ARRAY_BUFFER, 0, size, mark.points.data());
        return;
    }
    glGenBuffers(1, &buffers[kind]);
    owner.bindArrayBuffer(buffers[kind]);
    glBufferData(GL_ARRAY_BUFFER, size, mark.points.data(), mark.usage);
}

} // namespace Mirath::GraphicsEngine
