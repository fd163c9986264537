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
class FrameUniform final : public RenderCommand {
public:
    explicit FrameUniform(const ProgramVariable& uniform) : location(uniform.location) {}

    void execute(RenderOpenGL& render) override { send(location, render); }

private:
    std::int32_t location;
};

// One value for each light, found by `valueOf`. Elements without a light, and lights without that value, are
// `missing`: all zeros, or a whole number.
template <typename Value, auto valueOf, int... number>
class LightUniform final : public RenderCommand {
public:
    explicit LightUniform(const ProgramVariable& uniform)
        : location(uniform.location), values(uniform.size) {}

    void execute(RenderOpenGL& render) override {
        constexpr Value missing{number...};
        const std::vector<LightItem>& lights = render.getCurrentDrawState()->lights;
        const std::size_t lit = std::min(values.size(), lights.size());
        for (std::size_t i = 0; i < lit; ++i)
            values[i] = valueOf(lights[i], missing);
        std::fill(values.begin() + static_cast<std::ptrdiff_t>(lit), values.end(), missing);
        sendUniforms(location, static_cast<GLsizei>(values.size()), values.data());
    }

private:
    std::int32_t location;
    std::vector<std::remove_cv_t<Value>> values; // filled anew by each draw
};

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

template <auto getter>
constexpr auto ofPointLight = [](const LightItem& item, float missing) {
    return item.type == LightItem::Directional ? missing
                                               : (static_cast<PointLightSource*>(item.light)->*getter)();
};

template <auto getter>
constexpr auto ofSpotLight = [](const LightItem& item, float missing) {
    return item.type != LightItem::Spot ? missing : (static_cast<SpotLightSource*>(item.light)->*getter)();
};

using SetWorldViewProjection = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, render.getCurrentItem().worldViewProjectionForUpload);
}>;
// Not transposed, so the shader receives the inverse's transpose.
using SetWorldInverseTranspose = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, render.getCurrentItem().world.inverted());
}>;
using SetWorldViewInverse = FrameUniform<[](GLint location, RenderOpenGL& render) {
    const DrawItem& item = render.getCurrentItem();
    sendUniform(location, (item.world * item.view).inverted().transposed());
}>;
using SetWorld = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, render.getCurrentItem().world.transposed());
}>;
using SetWorldScale = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, scaleOf(render.getCurrentItem().world));
}>;
using SetView = FrameUniform<[](GLint location, RenderOpenGL& render) {
    sendUniform(location, render.getCurrentItem().viewForUpload);
}>;
using SetViewport = FrameUniform<[](GLint location, RenderOpenGL& render) {
    const Math::Vector2f size = render.getViewportSize();
    glUniform2f(location, size.x, size.y);
}>;
using SetCameraWorldPosition = FrameUniform<[](GLint location, RenderOpenGL& render) {
    const Matrix4f& camera = render.getCurrentItem().cameraWorld;
    sendUniform(location, Vector3f(camera(0, 3), camera(1, 3), camera(2, 3)));
}>;

using SetLightColor =
    LightUniform<Vector4f, [](const LightItem& item, const Vector4f&) { return item.light->getColor(); }>;
using SetLightPosition = LightUniform<Vector4f, [](const LightItem& item, const Vector4f&) {
    return item.light->getWorldTransformation() * Vector4f(0, 0, 0, 1);
}>;
using SetLightDirection = LightUniform<Vector3f, [](const LightItem& item, const Vector3f&) {
    return withoutW(item.light->getWorldTransformation() * Vector4f(0, 0, -1, 0));
}>;
using SetLightType =
    LightUniform<int, [](const LightItem& item, int) { return static_cast<int>(item.type); }>;
using SetConstAttenuation = LightUniform<float, ofPointLight<&PointLightSource::getConstAttenuation>, 1>;
using SetLinearAttenuation = LightUniform<float, ofPointLight<&PointLightSource::getLinearAttenuation>, 0>;
using SetQuadAttenuation = LightUniform<float, ofPointLight<&PointLightSource::getQuadAttenuation>, 0>;
using SetSpotExponent = LightUniform<float, ofSpotLight<&SpotLightSource::getExponent>, 180>;
using SetSpotCutoff = LightUniform<float, ofSpotLight<&SpotLightSource::getCutoff>, 180>;

template <typename Command>
std::unique_ptr<RenderCommand> make(const ProgramVariable& uniform) {
    return std::make_unique<Command>(uniform);
}

// Uniforms as OpenGL ES reports them.
constexpr struct {
    std::string_view name;
    std::unique_ptr<RenderCommand> (*make)(const ProgramVariable& uniform);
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

std::unique_ptr<RenderCommand> createCameraLightCommand(const ProgramVariable& uniform) {
    for (const auto& command : commands)
        if (command.name == uniform.reportedName)
            return command.make(uniform);
    return nullptr;
}

} // namespace Mirath::GraphicsEngine
