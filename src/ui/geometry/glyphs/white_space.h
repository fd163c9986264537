#pragma once

// What counts as white space in a label. A plain function for any thread.

#include <algorithm>
#include <cstdint>
#include <utility>

namespace Mirath::UIEngine {

// Not `iswspace`, which follows the locale that the Java VM sets.
[[nodiscard]] inline bool isWhiteSpace(uint32_t code) {
    constexpr std::pair<uint32_t, uint32_t> ranges[] = {{0x0009, 0x000D}, {0x0020, 0x0020}, {0x1680, 0x1680},
                                                        {0x2000, 0x2006}, {0x2008, 0x200A}, {0x2028, 0x2029},
                                                        {0x205F, 0x205F}, {0x3000, 0x3000}};
    return std::ranges::any_of(
        ranges, [code](const auto& range) { return range.first <= code && code <= range.second; });
}

} // namespace Mirath::UIEngine
