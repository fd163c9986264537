#pragma once

// The GLSL ES 1.00 sources of the shaders that the engine brings along. Built-in programs and applications
// refer to them by name. Constant, so any thread may read them.

#include <span>
#include <string_view>

namespace Mirath::EngineModel {

class BuiltinShaderSources {
public:
    struct Entry {
        std::string_view name; // ends in ".vert" or ".frag"
        std::string_view source;
    };

    // In the order of their names.
    [[nodiscard]] static std::span<const Entry> getEntries();

    // Empty when there is no shader of exactly this name.
    [[nodiscard]] static std::string_view find(std::string_view name);
};

} // namespace Mirath::EngineModel
