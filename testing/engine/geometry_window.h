/*
 * The constructor sets up one drawable with a fixed black shader and one camera; draw then
 * exchanges the geometry, renders into the window and reads the pixels back. Drawable, root and
 * camera are shared by all calls, so a transformation that was set once holds for the later
 * drawings too.
 */
#pragma once

// Draws geometries as a layer would: the unit square fills the window, with y downwards. Black on white.

#include "core/math/transform.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/shader_property.h"
#include "testing/engine/render_window.h"
#include "testing/engine/source_program.h"

namespace zel_testing {

class GeometryWindow {
public:
    static constexpr Pixel ink{0, 0, 0, 255};
    static constexpr Pixel paper{255, 255, 255, 255};

    GeometryWindow(int width, int height) : width(width), height(height) {
        using namespace Mirath::EngineModel;
        constexpr const char* vertex =
            "attribute vec2 QEPositions; uniform mat4 QEWorldViewProjection; void main() {"
            "gl_Position = QEWorldViewProjection * vec4(QEPositions, 0.0, 1.0); }";
        constexpr const char* fragment = "void main() { gl_FragColor = vec4(0.0, 0.0, 0.0, 1.0); }";
        const SmartPtr<Material> material(new Material);
        material->setProperty("QEProgram", makeSourceProgram(vertex, fragment));
        drawable->addMaterial(material);
        root.addChild(drawable);

        cameras.emplace_back(new Camera);
        cameras[0]->setViewport({}, {float(width), float(height)});
        // Scales first, then shifts: (0, 0) becomes (-1, 1), the top left of clip space, and (1,
        // 1) becomes (1, -1), the bottom right.
        cameras[0]->setProjection(Mirath::Math::translation({-1, 1, 0}) * Mirath::Math::scaling({2, -2, 1}));
    }

    [[nodiscard]] Picture draw(const Mirath::System::SmartPtr<Mirath::EngineModel::Geometry>& geometry) {
        if (!(drawable->getGeometry() == geometry))
            drawable->setGeometry(geometry);
        window.render->draw(root, cameras);
        return readPixels(width, height);
    }

    void setTransformation(const Mirath::Math::Matrix4f& toUnitSquare) {
        drawable->setLocalTransformation(toUnitSquare);
    }

    // Stand before the window, which is built from them: members are initialised in the order of
    // their declaration.
    const int width;
    const int height;

private:
    // Comes before the scene's members, so that its context is current when they are made and is
    // still there when they are destroyed.
    RenderWindow window{width, height};
    const Mirath::System::SmartPtr<Mirath::EngineModel::Drawable> drawable{new Mirath::EngineModel::Drawable};
    Mirath::EngineModel::Group root;
    std::vector<Mirath::System::SmartPtr<Mirath::EngineModel::Camera>> cameras;
};

} // namespace zel_testing
