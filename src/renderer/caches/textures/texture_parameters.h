#pragma once

// The parameters of the texture that is bound to a target, from the scene model's codes. Part of the texture
// caches.

#include <cstdint>

namespace Mirath::EngineModel {
class TextureProperty;
}

namespace Mirath::GraphicsEngine {

class RenderOpenGL;

// A texture whose filter asks for levels that it doesn't have is black. This says which level is the last.
void setLastLevel(RenderOpenGL& render, std::uint32_t target, std::int32_t level);
// Makes all lower levels from level 0.
void generateMipmaps(RenderOpenGL& render, std::uint32_t target);

// `hasMipmaps`: every level is there. Otherwise drivers that can't be told the last level get a filter that
// needs level 0 only.
void setFilters(RenderOpenGL& render, std::uint32_t target, const EngineModel::TextureProperty& property,
                bool hasMipmaps);
void setWrapModes(std::uint32_t target, std::uint32_t wrapS, std::uint32_t wrapT);
// Whether the device repeats and mirrors textures of that kind.
[[nodiscard]] bool canRepeat(RenderOpenGL& render, bool isPowerOfTwo);

} // namespace Mirath::GraphicsEngine
