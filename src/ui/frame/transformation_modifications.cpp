/*
 * Changes a layer's matrices in place, either to centre the perspective on the layer or to put it
 * on whole pixels; translations are read and written at indices 3 and 7.
 */
#include "ui/frame/transformation_modifications.h"

#include "renderer/opengl/render.h"

#include <cmath>

namespace Mirath::UIEngine {

// The camera moves in front of the layer's centre, and the frustum back by as much.
bool WidgetCenterTransformationModification::modify(GraphicsEngine::Render& render, const Matrix4f& world,
                                                    Matrix4f& /*drawn*/, Matrix4f& camera,
                                                    Matrix4f& projection) {
    const Vector3f centre = world.transformPoint({0.5F, 0.5F, 0});
    const Vector2f viewport = render.getViewportSize();
    // Measured from where the camera still stands, so both come before it is moved; neither side
    // of the viewport may be zero.
    const float dx = (centre.x - camera[3]) / viewport.x;
    const float dy = (centre.y - camera[7]) / viewport.y;
    camera[3] = centre.x;
    camera[7] = centre.y;

    float left = 0, right = 0, top = 0, bottom = 0, near = 0, far = 0;
    render.getFrustum(left, right, top, bottom, near, far);
    // The absolute values add up to the frustum's width as long as left and right lie on either
    // side of zero.
    const float shiftX = (std::abs(left) + std::abs(right)) * dx;
    const float shiftY = (std::abs(top) + std::abs(bottom)) * dy;
    left -= shiftX;
    right -= shiftX;
    top -= shiftY;
    bottom -= shiftY;

    projection = Matrix4f();
    projection[0] = 2 * near / (right - left);
    projection[2] = (right + left) / (right - left);
    projection[5] = 2 * near / (top - bottom);
    projection[6] = (top + bottom) / (top - bottom);
    projection[10] = (near + far) / (near - far);
    projection[11] = 2 * near * far / (near - far);
    projection[14] = -1;
    return true;
}

bool PixelAlignTransformationModification::modify(GraphicsEngine::Render& /*render*/,
                                                  const Matrix4f& /*world*/, Matrix4f& drawn,
                                                  Matrix4f& /*camera*/, Matrix4f& /*projection*/) {
    // Rounds down below zero too, so -3.2 becomes -4; the depth at index 11 stays.
    drawn[3] = std::floor(drawn[3]);
    drawn[7] = std::floor(drawn[7]);
    return true;
}

} // namespace Mirath::UIEngine
