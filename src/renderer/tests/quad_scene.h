/*
 * Draws rectangles through the engine and reads their colours back from the window. A Quad is a
 * unit square that place scales and moves, with a material whose program either fills it with a
 * colour or looks a texture up. QuadScene owns the window, the root node and the cameras; a test
 * adds quads, calls draw or settle, and compares what at returns with the colours below.
 */
#pragma once

// A window and a scene of plain rectangles, placed in pixels from the bottom left.

#include "core/math/transform.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/shader_property.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "testing/engine/render_window.h"
#include "testing/engine/source_program.h"

#include <algorithm>
#include <vector>

namespace zel_testing {

using namespace Mirath::EngineModel;
using Mirath::Math::Vector2f;
using Mirath::Math::Vector3f;
using Mirath::Math::Vector4f;

// Channels of 0 and 255 become exactly 0 and 1 in setColor, so they come back from the window
// without rounding.
constexpr Pixel red{255, 0, 0, 255};
constexpr Pixel green{0, 255, 0, 255};
constexpr Pixel blue{0, 0, 255, 255};
constexpr Pixel white{255, 255, 255, 255};

// To draw into.
inline SmartPtr<Texture2DAttachmentProperty> makeTexture() {
    return SmartPtr<Texture2DAttachmentProperty>(new Texture2DAttachmentProperty(
        false, InternalFormat::RGBA, DataFormat::RGBA, DataType::UnsignedByte, 0, 0, 2, 2));
}

class Quad : public Drawable {
public:
    explicit Quad(const Pixel& color) {
        // The string is a GLSL expression that is pasted into the fragment shader; here it names
        // the uniform that the next line supplies.
        material->setProperty("QEProgram", makeProgram("color"));
        material->setProperty("color", colorProperty);
        setColor(color);
        setGeometry(makeUnitSquare());
        addMaterial(material);
    }

    void place(float x, float y, float width, float height) {
        // Scales first, then moves: with place(10, 20, 30, 40) the corner (1, 1) goes to (30, 40)
        // and ends at (40, 60).
        setWorldTransformation(Mirath::Math::translation({x, y, 0}) *
                               Mirath::Math::scaling({width, height, 1}));
    }
    void setColor(const Pixel& color) {
        // Changes the property that the material already holds, so it works at any time, but after
        // showTexture the shader no longer reads the colour.
        colorProperty->set(Vector4f(color[0], color[1], color[2], color[3]) / 255.F);
    }

    void showTexture(const SmartPtr<Property>& texture, const std::string& sampler = "sampler2D") {
        // As place stays within 0 to 1, the 2.0 is the largest component and the lookup always
        // hits the +Z face. There x from 0 to 1 covers only 0.5 to 0.75 of the face's width.
        const char* const lookup =
            sampler == "samplerCube" ? "textureCube(picture, vec3(place, 2.0))" : "texture2D(picture, place)";
        material->setProperty("QEProgram", makeProgram(lookup, sampler));
        material->setProperty("picture", texture);
    }

    const SmartPtr<Material> material{new Material};

private:
    static SmartPtr<Property> makeProgram(const char* color, const std::string& sampler = "sampler2D") {
        constexpr const char* vertex = "attribute vec2 corner; uniform mat4 QEWorldViewProjection;"
                                       "varying vec2 place; void main() { place = corner;"
                                       "gl_Position = QEWorldViewProjection * vec4(corner, 0.0, 1.0); }";
        // The extension line needs its own line break and must precede the code. With enable, a
        // driver that lacks it only warns, so the plain samplers still compile.
        const std::string fragment =
            "#extension GL_OES_EGL_image_external : enable\n"
            "precision mediump float; varying vec2 place; uniform vec4 color; uniform " +
            sampler + " picture; void main() { gl_FragColor = " + color + "; }";
        return zel_testing::makeSourceProgram(vertex, fragment);
    }

    static SmartPtr<Geometry> makeUnitSquare() {
        // In strip order: bottom left, bottom right, top left, top right. The corners serve as
        // texture coordinates too.
        constexpr float corners[] = {0, 0, 1, 0, 0, 1, 1, 1};
        const SmartPtr<VertexBufferHolder> buffer(
            new VertexBufferHolder(2, BufferDataType::Float, BufferUsage::StaticDraw));
        // Comes before getBuffer, so that there is room for the copy: four vertices of two floats
        // are the eight numbers above.
        buffer->setVertexCount(4);
        std::ranges::copy(corners, static_cast<float*>(buffer->getBuffer()));
        const SmartPtr<GeometryHolder> geometry(new GeometryHolder(PrimitiveType::TriangleStrip));
        geometry->addBuffer("corner", buffer);
        geometry->setBoundingBox({{0, 0, 0}, {1, 1, 0}});
        return geometry;
    }

    const SmartPtr<TypedPropertyHolder<Vector4f>> colorProperty{new TypedPropertyHolder<Vector4f>};
};

class QuadScene {
public:
    static constexpr int width = 256;
    static constexpr int height = 192;

    QuadScene() { cameras.push_back(makeCamera()); }
    ~QuadScene() { cameras.clear(); }

    // White, and as large as the window.
    static SmartPtr<Camera> makeCamera() {
        SmartPtr<Camera> camera(new Camera);
        camera->setViewport({}, {width, height});
        // Maps pixels to clip space: x = 64 becomes 64 * 2 / 256 - 1 = -0.5, and (256, 192)
        // becomes (1, 1).
        camera->setProjection(Mirath::Math::translation({-1, -1, 0}) *
                              Mirath::Math::scaling({2.F / width, 2.F / height, 1}));
        return camera;
    }

    SmartPtr<Quad> addQuad(const Pixel& color, float x, float y, float w, float h) {
        SmartPtr<Quad> quad(new Quad(color));
        quad->place(x, y, w, h);
        root.addChild(quad);
        return quad;
    }

    void draw() { render.draw(root, cameras); }
    // Until nothing that was drawn before counts any more.
    void settle() {
        for (int frame = 0; frame < 4; ++frame)
            draw();
    }

    // The colour that was drawn last, at a place from the bottom left.
    [[nodiscard]] static Pixel at(int x, int y) { return readPixels(width, height).at(x, height - 1 - y); }

    // Keep these members in this order: render refers into window, and root and cameras are
    // destroyed before the window goes.
    RenderWindow window{width, height, false, {.stencilSize = 8}};
    Mirath::GraphicsEngine::RenderOpenGL& render = *window.render;
    Group root;
    std::vector<SmartPtr<Camera>> cameras;
};

} // namespace zel_testing
