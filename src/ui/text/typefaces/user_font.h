#pragma once

// Where the font lies that the user chose in the system's settings. Any thread may ask.

#include <cstdint>
#include <string>

namespace Mirath::UIEngine {

// 0, the owner, where the platform does not tell. Throws without a Java VM.
[[nodiscard]] int32_t getCurrentUserId();

// Empty when the user keeps the platform's font. The files of the settings are looked for below `root`.
[[nodiscard]] std::string findUserFontFolder(uint32_t version, int32_t user, const std::string& root = "");

} // namespace Mirath::UIEngine
