#pragma once

// The two generations of the platform's search for a font that has a character, behind the one signature of
// the Skia table.

#include "ui/text/bridges/skia_interface.h"

namespace Mirath::UIEngine::Skia {

// Empty when neither generation is complete. The adapter keeps a copy of `skia`, whose typefaces and strings
// it uses.
[[nodiscard]] decltype(SkiaInterface::createTypefaceForScript)
adaptScriptFontSearch(const SkiaInterface& skia, const SymbolLookup& lookup, uint32_t version);

} // namespace Mirath::UIEngine::Skia
