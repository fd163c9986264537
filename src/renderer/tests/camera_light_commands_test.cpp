/*
 * Checks what shaders receive from the commands that feed camera, item and light uniforms. The
 * fixture links a real program, asks for a command for each of its uniforms and keeps those it
 * gets. A test then fills the render state, executes the commands and reads the uniforms back from
 * GL, so the expected values are those a shader would see. Executing has to come before reading,
 * because it also makes the program current.
 */
#include "renderer/commands/camera_light_commands.h"

#include "renderer/caches/cache_creation.h"
#include "renderer/caches/programs/render_program_cache.h"
#include "renderer/tests/drawing_render.h"
#include "scene_model/nodes/light_source.h"
#include "testing/engine/render_window.h"

#include <gtest/gtest.h>

using namespace Mirath::GraphicsEngine;
using namespace Mirath::EngineModel;
using Mirath::Math::Matrix4f;
using Mirath::System::SmartPtr;

namespace {

using Values = std::vector<float>;

// Each uniform feeds gl_Position, since a compiler may drop unused ones and they would then be
// missing from the program's list. The lower-case qeworld is there to show that names are matched
// by case.
const char* const vertexSource = R"(#version 300 es
uniform mat4 QEWorldViewProjection, QEWorldInverseTranspose, QEWorldViewInverse, QEWorld, QEView, qeworld;
uniform vec3 QEWorldScale, QECameraWorldPosition;
uniform vec2 QEViewport;
uniform int LightType[4];
uniform vec4 DiffuseColor[4], LightPosition[4];
uniform vec3 LightDirection[4];
uniform float ConstAttenuation[4], LinearAttenuation[4], QuadAttenuation[4], SpotExponent[4], SpotCutoff[4];
void main() {
    gl_Position = (QEWorldViewProjection + QEWorldInverseTranspose + QEWorldViewInverse + QEWorld + QEView +
                   qeworld) * vec4(QEWorldScale + QECameraWorldPosition, QEViewport.x + QEViewport.y);
    for (int i = 0; i < 4; ++i)
        gl_Position += DiffuseColor[i] + LightPosition[i] + vec4(LightDirection[i], LightType[i]) +
                       ConstAttenuation[i] + LinearAttenuation[i] + QuadAttenuation[i] + SpotExponent[i] +
                       SpotCutoff[i];
})";

class CameraLightCommands : public testing::Test {
protected:
    CameraLightCommands() {
        // The context must be initialized before the program is compiled by creating its cache.
        render.initInContext();
        cache = &createCache(render, static_cast<ProgramProperty&>(program));
        for (std::size_t i = 0; i < cache->getUniformCount(); ++i) {
            auto command = createCameraLightCommand(cache->getUniform(i));
            EXPECT_EQ(!command, cache->getUniform(i).name == "qeworld") << i;
            if (command)
                commands.push_back(*command);
        }
        // The shader declares 18 uniforms, each array counting once, and qeworld gets no command,
        // which leaves 17.
        EXPECT_EQ(commands.size(), 17U);
    }

    void execute() {
        // Uniform calls act on the current program, and the getters below ask GL for that same
        // program.
        cache->use(render);
        for (const auto& command : commands)
            command->execute(render);
    }

    // What the shader finds in a uniform, all elements of an array in a row.
    Values get(const std::string& name, std::size_t components, std::size_t elements = 4) {
        GLint current = 0;
        glGetIntegerv(GL_CURRENT_PROGRAM, &current);
        const auto id = static_cast<GLuint>(current);
        Values values;
        for (std::size_t i = 0; i < elements; ++i) {
            // Array elements are looked up one at a time, as LightType[0], LightType[1] and so on,
            // because glGetUniformfv returns a single element. It also converts integers, so
            // LightType can be compared as floats.
            const std::string element = elements > 1 ? name + "[" + std::to_string(i) + "]" : name;
            Values one(components);
            glGetUniformfv(id, glGetUniformLocation(id, element.c_str()), one.data());
            values.insert(values.end(), one.begin(), one.end());
        }
        return values;
    }

    // OpenGL ES keeps the columns one after the other.
    Matrix4f getMatrix(const std::string& name) {
        const Values values = get(name, 16, 1);
        Matrix4f m;
        std::ranges::copy(values, m.data());
        // Matrix4f is written in rows here, so copying GL's columns straight into it gives the
        // transpose, which is turned back.
        return m.transposed();
    }

    RenderWindow window;
    // Uses the window's provider, so it must be declared after the window and is destroyed before
    // it.
    DrawingRender render{window.provider};
    ShaderHolderProgramProperty program{
        SmartPtr<ShaderProperty>(new StringShaderProperty(ShaderType::Vertex, vertexSource)),
        SmartPtr<ShaderProperty>(
            new StringShaderProperty(ShaderType::Fragment, "#version 300 es\nvoid main() {}"))};
    RenderProgramCache* cache = nullptr;
    std::vector<CommandSlot> commands;
};

// A quarter turn about z, unequally scaled along the axes that it came from, and moved.
const Matrix4f turned{{0, -3, 0, 5,  //
                       2, 0, 0, 6,   //
                       0, 0, 4, 7,   //
                       0, 0, 0, 1}}; //

// The tolerance allows for the rounding of inverted and multiplied matrices.
void expectNear(const Matrix4f& a, const Matrix4f& b) {
    for (std::size_t i = 0; i < Matrix4f::size(); ++i)
        EXPECT_NEAR(a[i], b[i], 1e-5) << i;
}

} // namespace

TEST_F(CameraLightCommands, giveShadersTheMatricesOfTheItem) {
    DrawItem& item = render.state.items[0];
    item.world = turned;
    const Matrix4f view{{1, 0, 0, 8, 0, 0, 1, 0, 0, -1, 0, 9, 0, 0, 0, 1}};
    // With the view standing in for view and projection, the expected product needs no projection
    // matrix.
    render.state.view = view;
    render.state.viewProjection = view;
    render.state.cameraWorld = turned;
    execute();

    expectNear(getMatrix("QEWorldViewProjection"), view * item.world);
    expectNear(getMatrix("QEWorld"), item.world);
    expectNear(getMatrix("QEView"), view);
    // The inverse transpose, transposed back, is the inverse, so multiplying it by the world
    // matrix must give the identity. This avoids computing an inverse in the test.
    expectNear(getMatrix("QEWorldInverseTranspose").transposed() * item.world, Matrix4f::identity());
    // The inverted product is world times view in this order. The two matrices do not commute, so
    // the other order would not give the identity.
    expectNear(getMatrix("QEWorldViewInverse") * (item.world * view), Matrix4f::identity());
    // Scales are the lengths of the columns of the world matrix: (0, 2, 0), (-3, 0, 0) and (0, 0,
    // 4) give 2, 3 and 4. The sign of -3 is lost.
    EXPECT_EQ(get("QEWorldScale", 3, 1), (Values{2, 3, 4}));
    EXPECT_EQ(get("QECameraWorldPosition", 3, 1), (Values{5, 6, 7}));
    EXPECT_EQ(get("QEViewport", 2, 1), (Values{320, 200}));
}

TEST_F(CameraLightCommands, giveShadersTheLights) {
    DirectionalLightSource sun;
    sun.setColor({1, 2, 3, 4});
    SpotLightSource lamp;
    lamp.setColor({5, 6, 7, 8});
    lamp.setWorldTransformation(turned);
    lamp.setConstAttenuation(0.5F);
    lamp.setLinearAttenuation(0.25F);
    lamp.setQuadAttenuation(0.125F);
    lamp.setExponent(2);
    lamp.setCutoff(30);
    // The items hold plain pointers, so the lights must live until the commands have run.
    render.state.lights = {{LightItem::Directional, &sun}, {LightItem::Spot, &lamp}};
    execute();

    // Slots without a light read 0, so a shader can tell them from directional (1), point (2) and
    // spot (3).
    EXPECT_EQ(get("LightType", 1), (Values{1, 3, 0, 0}));
    EXPECT_EQ(get("DiffuseColor", 4), (Values{1, 2, 3, 4, 5, 6, 7, 8, 0, 0, 0, 0, 0, 0, 0, 0}));
    EXPECT_EQ(get("LightPosition", 4), (Values{0, 0, 0, 1, 5, 6, 7, 1, 0, 0, 0, 0, 0, 0, 0, 0}));
    // The direction is the negated third column of the light's world matrix, not normalized: the
    // lamp's (0, 0, 4) becomes (0, 0, -4). The sun was never moved and keeps (0, 0, -1).
    EXPECT_EQ(get("LightDirection", 3), (Values{0, 0, -1, 0, 0, -4, 0, 0, 0, 0, 0, 0}));
    EXPECT_EQ(get("ConstAttenuation", 1), (Values{1, 0.5F, 1, 1}));
    EXPECT_EQ(get("LinearAttenuation", 1), (Values{0, 0.25F, 0, 0}));
    EXPECT_EQ(get("QuadAttenuation", 1), (Values{0, 0.125F, 0, 0}));
    // 180 fills the slots without a spot light, the sun's included.
    EXPECT_EQ(get("SpotExponent", 1), (Values{180, 2, 180, 180}));
    EXPECT_EQ(get("SpotCutoff", 1), (Values{180, 30, 180, 180}));

    // More than the shader has room for, then none.
    PointLightSource point;
    // Six lights meet arrays of four elements, so the last two must be left out without writing
    // past the end.
    render.state.lights.assign(6, {LightItem::Point, &point});
    execute();
    EXPECT_EQ(get("LightType", 1), (Values{2, 2, 2, 2}));
    // These zeros are the point light's own constant attenuation; a slot without a light would
    // read 1.
    EXPECT_EQ(get("ConstAttenuation", 1), (Values{0, 0, 0, 0}));
    EXPECT_EQ(get("SpotCutoff", 1), (Values{180, 180, 180, 180}));
    // All slots must be written again even with no lights, or the values of the four point lights
    // would remain.
    render.state.lights.clear();
    execute();
    EXPECT_EQ(get("LightType", 1), (Values{0, 0, 0, 0}));
    EXPECT_EQ(get("ConstAttenuation", 1), (Values{1, 1, 1, 1}));
}
