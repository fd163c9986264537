#pragma once

// The bidirectional analysis of the platform's ICU, which the engine finds at run time and does not link. One
// table for the process; any thread may read it.

#include "ui/text/bridges/symbol_lookup.h"

#include <unicode/ubidi.h>

namespace Mirath::UIEngine {

struct IcuInterface {
    decltype(&ubidi_open) open = nullptr;
    decltype(&ubidi_close) close = nullptr;
    decltype(&ubidi_setPara) setPara = nullptr;
    decltype(&ubidi_getParaLevel) getParaLevel = nullptr;
    decltype(&ubidi_countRuns) countRuns = nullptr;
    decltype(&ubidi_getVisualRun) getVisualRun = nullptr;
};

// Throws unless every function is found, all of one known version.
[[nodiscard]] IcuInterface loadIcuInterface(const SymbolLookup& lookup);
// Loaded by the first call that does not throw.
[[nodiscard]] const IcuInterface* getIcuInterface();

} // namespace Mirath::UIEngine
