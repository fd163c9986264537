/*
 * Keeps the scissor test in step with two cuts: limitTo narrows area for good, clipTo adds a
 * rectangle for a while, and endClipping goes back to area alone.
 */
#include "renderer/opengl/camera_scissor.h"

#include "renderer/gl_loader/gl.h"

namespace Mirath::GraphicsEngine {

CameraScissor::~CameraScissor() {
    disable();
}

void CameraScissor::limitTo(const WindowBounds& limit) {
    area = limited ? area.intersection(limit) : limit;
    limited = true;
    enable(area);
}

void CameraScissor::clipTo(const WindowBounds& rectangle) {
    enable(area.intersection(viewport).intersection(rectangle));
}

void CameraScissor::endClipping() {
    limited ? enable(area) : disable();
}

void CameraScissor::enable(const WindowBounds& bounds) {
    if (!enabled)
        glEnable(GL_SCISSOR_TEST);
    enabled = true;
    // A negative width or height is a GL error that leaves the old box in force, so an empty area
    // is passed as zero size, which lets nothing through.
    if (bounds.isEmpty())
        glScissor(0, 0, 0, 0);
    else
        glScissor(bounds.left, bounds.bottom, bounds.right - bounds.left, bounds.top - bounds.bottom);
}

void CameraScissor::disable() {
    if (enabled)
        glDisable(GL_SCISSOR_TEST);
    enabled = false;
}

} // namespace Mirath::GraphicsEngine
