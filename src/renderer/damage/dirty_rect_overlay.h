#pragma once

// Lines over the finished frame that show which part of the window was drawn again, and a log of how much
// that was. Made by the renderer when it first has to show it; render thread, context current.

#include "renderer/damage/line_program.h"

#include <array>
#include <cstdint>

namespace Mirath::GraphicsEngine {

class DirtyRectOverlay {
public:
    explicit DirtyRectOverlay(RenderOpenGL& render);
    ~DirtyRectOverlay();
    DirtyRectOverlay(const DirtyRectOverlay&) = delete;
    DirtyRectOverlay& operator=(const DirtyRectOverlay&) = delete;

    void draw(std::int32_t width, std::int32_t height);

private:
    enum MarkKind { FullFrame, EmptyFrame, Rectangle, MarkCount };
    struct Mark;

    void logShare(double surfaceArea);
    void drawMark(MarkKind kind, const Mark& mark);
    void fillBuffer(MarkKind kind, const Mark& mark);

    RenderOpenGL& owner;
    LineProgram lines;
    GLint sizeLocation;
    GLint depthLocation;
    std::array<GLuint, MarkCount> buffers; // each made for the first mark of its kind
    double dirtyAreaSum = 0;               // of all frames so far, in square pixels
    double surfaceAreaSum = 0;
};

} // namespace Mirath::GraphicsEngine
