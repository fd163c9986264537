/*
 * Turns uniforms with certain reported names into commands that find their value at each draw.
 * createCameraLightCommand looks the name up in a table whose entries make a command of the
 * matching type. The command keeps just the location, and for lights the array size; when
 * executed, it reads the current item, draw state or viewport from the renderer and sends the
 * result. The program that the location belongs to must be in use at that time.
 */
#include "renderer/commands/camera_light_commands.h"

#include "renderer/caches/programs/render_program_cache.h"
#include "renderer/commands/send_uniform.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/nodes/light_source.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <vector>

namespace Mirath::GraphicsEngine {

namespace {

using EngineModel::PointLightSource;
using EngineModel::SpotLightSource;
using Math::Matrix4f;
using Math::Vector3f;
using Math::Vector4f;

// One value of the current item or camera. `send` finds it and hands it to OpenGL ES.
template <auto send>
class FrameUniform final : public Command<FrameUniform<send>> {
public:
    // Only the location is copied, so the command does not need the ProgramVariable afterwards.
    explicit FrameUniform(const ProgramVariable& uniform) : location(uniform.location) {}

    void execute(RenderOpenGL& render) override { send(location, render); }

private:
    std::int32_t location;
};

// One value for each light, found by `valueOf`. Elements without a light, and lights without that value, are
// `missing`: all zeros, or a whole number.
template <typename Value, auto valueOf, int... number>
class LightUniform final : public Command<LightUniform<Value, valueOf, number...>> {
public:
    explicit LightUniform(const ProgramVariable& uniform) : location(uniform.location), size(uniform.size) {}

    void execute(RenderOpenGL& render) override {
        constexpr Value missing{number...};
        // Kept between draws for its memory, one vector for each thread and each instantiation.
        // Old contents are not sent, since the loop and the fill below together write every
        // element.
        thread_local std::vector<Value> values; // filled anew by each draw
        values.resize(static_cast<std::size_t>(size));
        const std::vector<LightItem>& lights = render.getCurrentDrawState()->lights;
        // With 4 elements and 2 lights, elements 0 and 1 come from lights, and 2 and 3 are
        // `missing`. With 4 elements and 6 lights, the last two lights are left out.
        const std::size_t lit = std::min(values.size(), lights.size());
        for (std::size_t i = 0; i < lit; ++i)
            values[i] = valueOf(lights[i], missing);
        std::fill(values.begin() + static_cast<std::ptrdiff_t>(lit), values.end(), missing);
        sendUniforms(location, static_cast<GLsizei>(values.size()), values.data());
    }

private:
    std::int32_t location;
    std::int32_t size;
};

// The lengths of the first three columns, which are the scales along the axes when a matrix scales
// first and then rotates. A column (0, 3, 4) gives sqrt(0 + 9 + 16) = 5. The sign of a mirroring
// is lost: -2 gives 2.
Vector3f scaleOf(const Matrix4f& m) {
    const auto columnLength = [&m](std::size_t column) {
        float sum = 0;
        for (std::size_t row = 0; row < 3; ++row)
            sum = std::fma(m(row, column), m(row, column), sum);
        return std::sqrt(sum);
    };
    return {columnLength(0), columnLength(1), columnLength(2)};
}

Vector3f withoutW(const Vector4f& v) {
    return {v.x, v.y, v.z};
}

// Every type but Directional is cast to PointLightSource without a check, spot lights included, so
// a new light type must derive from it or be excluded here. With the `missing` values 1, 0 and 0,
// the usual 1 / (c + l * d + q * d * d) is 1 at every distance.
template <auto getter>
constexpr auto ofPointLight = [](const LightItem& item, float missing) {
    return item.type == LightItem::Directional ? missing
                                               : (static_cast<PointLightSource*>(item.light)->*getter)();
};

// Only an item marked as Spot may be cast; for another one the getter would be called on an object
// of a different class.
template <auto getter>
constexpr auto ofSpotLight = [](const LightItem& item, float missing) {
    return item.type != LightItem::Spot ? missing : (static_cast<SpotLightSource*>(item.light)->*getter)();
};

using SetWorldViewProjection = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location,
                render.getCurrentDrawState()->getWorldViewProjection(render.getCurrentItem()).transposed());
}>;
// Not transposed, so the shader receives the inverse's transpose.
using SetWorldInverseTranspose = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, render.getCurrentItem().world.inverted());
}>;
using SetWorldViewInverse = FrameUniform<[](GLint location, RenderOpenGL& render) {
    const DrawItem& item = render.getCurrentItem();
    sendUniform(location, (item.world * render.getCurrentDrawState()->getView(item)).inverted().transposed());
}>;
using SetWorld = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, render.getCurrentItem().world.transposed());
}>;
using SetWorldScale = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, scaleOf(render.getCurrentItem().world));
}>;
using SetView = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, render.getCurrentDrawState()->view.transposed());
}>;
using SetViewport = FrameUniform<[](GLint location, RenderOpenGL& render) {
    const Math::Vector2f size = render.getViewportSize();
    glUniform2f(location, size.x, size.y);
}>;
using SetCameraWorldPosition = FrameUniform<[](GLint location, RenderOpenGL& render) {
    // The camera's place in the world is the translation, which these matrices hold in column 3.
    const Matrix4f& camera = render.getCurrentDrawState()->getCameraWorld(render.getCurrentItem());
    sendUniform(location, Vector3f(camera(0, 3), camera(1, 3), camera(2, 3)));
}>;

using SetLightColor =
    LightUniform<Vector4f, [](const LightItem& item, const Vector4f&) { return item.light->getColor(); }>;
using SetLightPosition = LightUniform<Vector4f, [](const LightItem& item, const Vector4f&) {
    return item.light->getWorldTransformation() * Vector4f(0, 0, 0, 1);
}>;
using SetLightDirection = LightUniform<Vector3f, [](const LightItem& item, const Vector3f&) {
    // With w = 0 the translation drops out, and the light's local -Z axis is only turned and
    // scaled. The position uses w = 1 and so comes out as the translation itself.
    return withoutW(item.light->getWorldTransformation() * Vector4f(0, 0, -1, 0));
}>;
using SetLightType =
    LightUniform<int, [](const LightItem& item, int) { return static_cast<int>(item.type); }>;
using SetConstAttenuation = LightUniform<float, ofPointLight<&PointLightSource::getConstAttenuation>, 1>;
using SetLinearAttenuation = LightUniform<float, ofPointLight<&PointLightSource::getLinearAttenuation>, 0>;
using SetQuadAttenuation = LightUniform<float, ofPointLight<&PointLightSource::getQuadAttenuation>, 0>;
using SetSpotExponent = LightUniform<float, ofSpotLight<&SpotLightSource::getExponent>, 180>;
using SetSpotCutoff = LightUniform<float, ofSpotLight<&SpotLightSource::getCutoff>, 180>;

// Gives all command types the same function signature, so that the table can hold plain pointers.
template <typename Kind>
CommandSlot make(const ProgramVariable& uniform) {
    return CommandSlot(Kind(uniform));
}

// Uniforms as OpenGL ES reports them.
constexpr struct {
    // Compared as a whole. OpenGL ES reports an array with [0] at the end, so the light uniforms
    // match only when the shader declares them as arrays.
    std::string_view name;
    CommandSlot (*make)(const ProgramVariable& uniform);
} commands[] = {
    {"QEWorldViewProjection", make<SetWorldViewProjection>},
    {"QEWorldInverseTranspose", make<SetWorldInverseTranspose>},
    {"QEWorldViewInverse", make<SetWorldViewInverse>},
    {"QEWorld", make<SetWorld>},
    {"QEWorldScale", make<SetWorldScale>},
    {"QEView", make<SetView>},
    {"QEViewport", make<SetViewport>},
    {"QECameraWorldPosition", make<SetCameraWorldPosition>},
    {"DiffuseColor[0]", make<SetLightColor>},
    {"LightPosition[0]", make<SetLightPosition>},
    {"LightDirection[0]", make<SetLightDirection>},
    {"ConstAttenuation[0]", make<SetConstAttenuation>},
    {"LinearAttenuation[0]", make<SetLinearAttenuation>},
    {"QuadAttenuation[0]", make<SetQuadAttenuation>},
    {"LightType[0]", make<SetLightType>},
    {"SpotExponent[0]", make<SetSpotExponent>},
    {"SpotCutoff[0]", make<SetSpotCutoff>},
};

} // namespace

std::optional<CommandSlot> createCameraLightCommand(const ProgramVariable& uniform) {
    for (const auto& command : commands)
        if (command.name == uniform.reportedName)
            return command.make(uniform);
    return std::nullopt;
}

} // namespace Mirath::GraphicsEngine
