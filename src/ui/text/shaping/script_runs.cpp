/*
 * Reads a directional run into code points with their scripts and positions, then repeatedly
 * splits off the longest front part that fits one script.
 */
#include "ui/text/shaping/script_runs.h"

#include "core/system/unicode.h"

namespace Mirath::UIEngine {

using namespace System::Unicode;

namespace {

// Takes at least one code point, without which findScriptRuns() would not end. Leading marks join
// the first real script: inherited, Latin, inherited, Greek gives a Latin run of three.
ScriptRun findFirstRun(std::span<const CodePoint> codePoints) {
    hb_script_t script = HB_SCRIPT_INHERITED;
    std::size_t length = 0;
    for (const CodePoint& codePoint : codePoints) {
        if (script == HB_SCRIPT_INHERITED)
            script = codePoint.script;
        else if (codePoint.script != script && codePoint.script != HB_SCRIPT_INHERITED)
            break;
        ++length;
    }
    return {codePoints.first(length), script == HB_SCRIPT_INHERITED ? HB_SCRIPT_COMMON : script};
}

} // namespace

std::vector<CodePoint> readCodePoints(std::u16string_view text, const BidiRun& run) {
    const HarfbuzzInterface& hb = *getHarfbuzzInterface();
    hb_unicode_funcs_t* const unicode = hb.hb_icu_get_unicode_funcs();
    std::vector<CodePoint> codePoints;
    codePoints.reserve(run.end - run.begin);
    for (std::size_t next = run.begin; next < run.end;) {
        const std::size_t begin = next;
        uint32_t value = text[next++];
        // The units D83D DE00 at 4 become one code point 0x1F600 from 4 to 6. A pair cut by the
        // run's end counts as unpaired.
        if (isHighSurrogate(value) && next < run.end && isLowSurrogate(text[next]))
            value = joinSurrogates(value, text[next++]);
        else if (isSurrogate(value))
            value = CodePoint::unpairedSurrogate;
        codePoints.push_back({value, hb.hb_unicode_script(unicode, value), uint32_t(begin), uint32_t(next)});
    }
    return codePoints;
}

// The runs are views into the given code points, which must outlive them.
std::vector<ScriptRun> findScriptRuns(std::span<const CodePoint> codePoints) {
    std::vector<ScriptRun> runs;
    while (!codePoints.empty()) {
        runs.push_back(findFirstRun(codePoints));
        codePoints = codePoints.subspan(runs.back().codePoints.size());
    }
    return runs;
}

} // namespace Mirath::UIEngine
