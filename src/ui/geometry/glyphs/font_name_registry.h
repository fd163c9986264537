#pragma once

// Gives the names of fonts small numbers, for the keys of glyphs. Names are kept in lower case, and ids count
// from 1 and are never taken back. One for the process; any thread may ask.

#include <cstdint>
#include <string>

namespace Mirath::UIEngine {

class FontNameRegistry {
public:
    FontNameRegistry() = delete;

    // Registers a name that is new.
    [[nodiscard]] static int32_t getFontId(const std::string& name);
    // False, with `name` untouched, for an id that was never given.
    [[nodiscard]] static bool getFontName(int32_t id, std::string& name);
};

} // namespace Mirath::UIEngine
