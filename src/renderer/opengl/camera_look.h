#pragma once

// What a camera gives to the whole of its picture. When it differs from the last frame, no drawable tells
// that it has to be drawn again. Part of the renderer; used on its thread.

#include "core/math/matrix.h"
#include "core/system/color.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Mirath::EngineModel {
class Camera;
}

namespace Mirath::GraphicsEngine {

struct DrawState;
struct LightItem;

class CameraLook {
public:
    // Takes over how the state's camera looks now, and answers whether that is new.
    bool follow(const DrawState& state);

private:
    // All that shaders are told of a light.
    struct LightLook {
        std::uint32_t type = 0;
        Math::Vector4f color;
        Math::Matrix4f world;
        std::array<float, 5> factors{}; // attenuations, then exponent and cutoff of a spot

        bool operator==(const LightLook&) const = default;
    };

    [[nodiscard]] static LightLook look(const LightItem& item);
    bool followLights(const std::vector<LightItem>& current);

    const EngineModel::Camera* camera = nullptr; // only compared
    std::string technicName;
    Image::Color clearColor;
    std::uint32_t stencilClearValue = 0;
    bool clearColorEnabled = false; // clears beyond the viewport too
    bool clearDepthEnabled = false;
    bool clearStencilEnabled = false;
    std::optional<Math::Vector4f> scissors; // uncover what the camera has drawn, and cut clearing too
    bool mirrorY = false;                   // turns the faces over that are culled
    bool batchingEnabled = false;           // changes the order of the drawables
    std::vector<LightLook> lights;
};

} // namespace Mirath::GraphicsEngine
