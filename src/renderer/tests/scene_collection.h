/*
 * Builds small scene graphs and runs only the collecting part of a frame on them. The fixture
 * prepares a frame, walks the scene once for each camera, and hands out the renderer's own list of
 * draw states. That list is a reference, so the next collection changes what it shows, and a test
 * has to read or copy what it needs before. States and items refer to cameras and drawables by
 * plain pointers, which the test's smart pointers keep alive.
 */
#pragma once

// A renderer that stops after the collection, to show what it would draw, and small scenes for it.

#include "renderer/caches/render_drawable_cache.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "testing/engine/render_window.h"

#include <gtest/gtest.h>

#include <initializer_list>
#include <ostream>

namespace Mirath::GraphicsEngine {

// For readable failures.
inline void PrintTo(const WindowBounds& bounds, std::ostream* out) {
    *out << '{' << bounds.left << ' ' << bounds.top << ' ' << bounds.right << ' ' << bounds.bottom << '}';
}

} // namespace Mirath::GraphicsEngine

namespace zel_testing {

using namespace Mirath::EngineModel;
using namespace Mirath::GraphicsEngine;
using Mirath::BoundingBox;
using Mirath::System::SmartPtr;

constexpr BoundingBox unitBox{{-1, -1, 0}, {1, 1, 0}};

// Stops after the collection, to show what would be drawn.
struct CollectingRender : RenderOpenGL {
    using RenderOpenGL::collect;
    using RenderOpenGL::collectedStates;
    using RenderOpenGL::dropUndamagedItems;
    using RenderOpenGL::prepareFrame;
    using RenderOpenGL::RenderOpenGL;
};

inline SmartPtr<Camera> makeCamera() {
    SmartPtr<Camera> camera(new Camera);
    camera->setViewport({}, {100, 100});
    return camera;
}

// Four vertices under the name "position".
inline SmartPtr<GeometryHolder> makeGeometry() {
    const SmartPtr<VertexBufferHolder> positions(
        new VertexBufferHolder(3, BufferDataType::Float, BufferUsage::StaticDraw));
    // Only the count is set and no coordinates are written, which is enough for a scene that is
    // collected and not drawn.
    positions->setVertexCount(4);
    SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::TriangleStrip));
    geometry->addBuffer("position", positions);
    return geometry;
}

inline SmartPtr<Drawable> makeDrawable(const BoundingBox& box = unitBox) {
    const SmartPtr<GeometryHolder> geometry = makeGeometry();
    // The box is given outright, since the vertices hold nothing from which it could be worked
    // out.
    geometry->setBoundingBox(box);
    SmartPtr<Drawable> drawable(new Drawable);
    drawable->setGeometry(geometry);
    return drawable;
}

template <typename Kind = Group>
SmartPtr<Kind> makeGroup(std::initializer_list<SmartPtr<Node>> children) {
    SmartPtr<Kind> group(new Kind);
    for (const SmartPtr<Node>& child : children)
        group->addChild(child);
    return group;
}

// Elements are numbered row by row, for column vectors. With left and bottom -1, right and top 1,
// near 1 and far 3, p[10] is -2 and p[11] is -3: z = -1 gives -1 / 1 = -1, and z = -3 gives 3 / 3
// = 1. Opposite planes must differ, or a division by zero follows.
inline Mirath::Math::Matrix4f perspective(const FrustumExtents& f) {
    Mirath::Math::Matrix4f p;
    p[0] = 2 * f.near / (f.right - f.left);
    p[2] = (f.right + f.left) / (f.right - f.left);
    p[5] = 2 * f.near / (f.top - f.bottom);
    p[6] = (f.top + f.bottom) / (f.top - f.bottom);
    p[10] = -(f.far + f.near) / (f.far - f.near);
    p[11] = -2 * f.far * f.near / (f.far - f.near);
    p[14] = -1;
    return p;
}

class SceneCollection : public ::testing::Test {
protected:
    SceneCollection() { render.initInContext(); }

    const std::vector<DrawState*>& collect(Node& root, std::initializer_list<Camera*> cameras,
                                           bool forWindow = true) {
        render.prepareFrame(forWindow);
        // A null camera is passed on as it is, since one test needs just that.
        for (Camera* const camera : cameras)
            render.collect(root, camera);
        return render.collectedStates;
    }

    // The cameras of the collected states, in drawing order.
    std::vector<Camera*> camerasOf(Node& root, std::initializer_list<Camera*> cameras) {
        std::vector<Camera*> order;
        for (const DrawState* const state : collect(root, cameras))
            order.push_back(state->camera);
        return order;
    }

    // What one state draws.
    static std::vector<Drawable*> drawablesOf(const DrawState& state) {
        std::vector<Drawable*> drawables;
        for (const DrawItem& item : state.items)
            drawables.push_back(item.drawableCache->getDrawable());
        return drawables;
    }

    // The renderer takes its provider from the window, so the window has to be declared first and
    // outlive it.
    RenderWindow window;
    CollectingRender render{window.provider};
    SmartPtr<Camera> camera = makeCamera();
};

} // namespace zel_testing
