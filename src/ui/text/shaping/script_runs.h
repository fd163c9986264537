#pragma once

// Cuts text of one direction into runs of one script each. Any thread may call.

#include "ui/text/bridges/harfbuzz_interface.h"
#include "ui/text/shaping/bidi_runs.h"

#include <cstdint>
#include <span>

namespace Mirath::UIEngine {

struct CodePoint {
    static constexpr uint32_t unpairedSurrogate = 0xFFFFFFFF;

    uint32_t value = 0;
    hb_script_t script = HB_SCRIPT_INVALID;
    uint32_t begin = 0; // in UTF-16 units of the whole text
    uint32_t end = 0;
};

struct ScriptRun {
    std::span<const CodePoint> codePoints; // never empty
    hb_script_t script = HB_SCRIPT_COMMON;
};

[[nodiscard]] std::vector<CodePoint> readCodePoints(std::u16string_view text, const BidiRun& run);
// In reading order. Marks and joiners, which inherit their script, stay with what stands before them.
[[nodiscard]] std::vector<ScriptRun> findScriptRuns(std::span<const CodePoint> codePoints);

} // namespace Mirath::UIEngine
