#pragma once

// Cuts what one camera draws: always to where the camera may draw, and further to the clip rectangle of a
// drawable. A local value while a camera draws; the scissor test is off before and after it.

#include "renderer/opengl/rectangles.h"

namespace Mirath::GraphicsEngine {

class CameraScissor {
public:
    // The viewport cuts by itself; further areas need the scissor test.
    explicit CameraScissor(const WindowBounds& viewport) : viewport(viewport), area(viewport) {}
    ~CameraScissor();
    CameraScissor(const CameraScissor&) = delete;
    CameraScissor& operator=(const CameraScissor&) = delete;

    // For everything that the camera clears and draws. Several areas count together.
    void limitTo(const WindowBounds& limit);

    // For the coming drawables.
    void clipTo(const WindowBounds& rectangle);
    void endClipping();

private:
    void enable(const WindowBounds& bounds);
    void disable();

    const WindowBounds viewport; // wide lines and clearing reach beyond it
    WindowBounds area;
    bool limited = false;
    bool enabled = false;
};

} // namespace Mirath::GraphicsEngine
