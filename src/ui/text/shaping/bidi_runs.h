#pragma once

// The directions of a line of text, as ICU finds them: the first strong letter decides that of the whole.
// Any thread may ask.

#include <cstddef>
#include <string_view>
#include <vector>

namespace Mirath::UIEngine {

// In UTF-16 units.
struct BidiRun {
    std::size_t begin = 0;
    std::size_t end = 0;
    bool rightToLeft = false;
};

// From left to right. Where the analysis fails the whole text is one run; where it cannot begin, none.
[[nodiscard]] std::vector<BidiRun> findBidiRuns(std::u16string_view text);
[[nodiscard]] bool isRightToLeft(std::u16string_view text);

} // namespace Mirath::UIEngine
