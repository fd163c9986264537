#pragma once

// How the colour space and pixel format of a graphic buffer become the codes of a texture.

#include <cstdint>
#include <optional>

namespace Mirath::EngineModel {

// Empty for what no texture can hold.
[[nodiscard]] std::optional<uint32_t> toInternalFormat(uint32_t space);
[[nodiscard]] std::optional<uint32_t> toDataFormat(uint32_t space);
[[nodiscard]] std::optional<uint32_t> toDataType(uint32_t pixelFormat);

// The same for textures, which cannot do without: a refusal names the operation.
[[nodiscard]] uint32_t requireInternalFormat(uint32_t space, const char* operation);
[[nodiscard]] uint32_t requireDataFormat(uint32_t space, const char* operation);
[[nodiscard]] uint32_t requireDataType(uint32_t pixelFormat, const char* operation);

} // namespace Mirath::EngineModel
