/*
 * Keeps a copy of the camera's settings and lights from the last call, compares it with the
 * current ones and takes over what differs. follow does this for the camera's own values and hands
 * the lights to followLights, which reduces each to a LightLook and compares by index, so two
 * unlike lights that swap places count as a change.
 */
#include "renderer/opengl/camera_look.h"

#include "renderer/opengl/draw_state.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/light_source.h"

#include <algorithm>
#include <functional>

namespace Mirath::GraphicsEngine {

namespace {

// Whether it was another one. Storing an equal text or list again might allocate.
template <typename T>
bool replace(T& stored, const T& current) {
    if (stored == current)
        return false;
    stored = current;
    return true;
}

// Empty while scissors are off, so turning them on or off counts as a change even if the rectangle
// stays the same.
std::optional<Math::Vector4f> getScissors(const EngineModel::Camera& camera) {
    if (!camera.isScissorsEnabled())
        return {};
    const Math::Vector2f& position = camera.getScissorsPosition();
    const Math::Vector2f& size = camera.getScissorsSize();
    return Math::Vector4f(position.x, position.y, size.x, size.y);
}

} // namespace

bool CameraLook::follow(const DrawState& state) {
    const EngineModel::Camera& now = *state.camera;
    // An array and not a chain of ||, so that each replace runs: a value skipped after the first
    // change would be stored a call later and report a change again.
    const bool changes[] = {replace(camera, &now),
                            replace(technicName, now.getTechnicName()),
                            replace(clearColor, now.getClearColor()),
                            replace(stencilClearValue, now.getStencilClearValue()),
                            replace(clearColorEnabled, now.isClearColorEnabled()),
                            replace(clearDepthEnabled, now.isClearDepthEnabled()),
                            replace(clearStencilEnabled, now.isClearStencilEnabled()),
                            replace(scissors, getScissors(now)),
                            replace(mirrorY, now.isMirrorY()),
                            replace(batchingEnabled, now.isBatchingEnabled()),
                            followLights(state.lights)};
    return std::ranges::any_of(changes, std::identity());
}

CameraLook::LightLook CameraLook::look(const LightItem& item) {
    LightLook look{
        .type = item.type, .color = item.light->getColor(), .world = item.light->getWorldTransformation()};
    // Factors that a type doesn't have stay 0, so they never make two looks differ.
    if (item.type != LightItem::Directional) {
        const auto& point = static_cast<const EngineModel::PointLightSource&>(*item.light);
        look.factors = {point.getConstAttenuation(), point.getLinearAttenuation(),
                        point.getQuadAttenuation()};
    }
    if (item.type == LightItem::Spot) {
        const auto& spot = static_cast<const EngineModel::SpotLightSource&>(*item.light);
        look.factors[3] = spot.getExponent();
        look.factors[4] = spot.getCutoff();
    }
    return look;
}

bool CameraLook::followLights(const std::vector<LightItem>& current) {
    // Compared before resize, which makes both sizes equal.
    bool changed = lights.size() != current.size();
    lights.resize(current.size());
    // replace stands before || so that it runs for each light, even after a change was found.
    for (std::size_t i = 0; i < current.size(); ++i)
        changed = replace(lights[i], look(current[i])) || changed;
    return changed;
}

} // namespace Mirath::GraphicsEngine
