/*
 * Fills the table of HarfBuzz functions by name, from any lookup or, once for the process, from
 * the platform's library.
 */
#include "ui/text/bridges/harfbuzz_interface.h"

#include "ui/base/exception.h"

namespace Mirath::UIEngine {

HarfbuzzInterface loadHarfbuzzInterface(const SymbolLookup& lookup) {
    HarfbuzzInterface table;
    bool isComplete = true;
// `&=` does not short-circuit, so the names after a missing one are still looked up.
#define X(name) isComplete &= findSymbol(lookup, #name, table.name);
    MIRATH_HARFBUZZ_FUNCTIONS(X)
#undef X
    if (!isComplete)
        throw Exception("Failed to lookup some Harfbuzz interface functions");
    return table;
}

const HarfbuzzInterface* getHarfbuzzInterface() {
    static const HarfbuzzInterface table =
        loadHarfbuzzInterface(openTextLibrary("libharfbuzz_ng.so", "Couldn't load Harfbuzz library"));
    return &table;
}

} // namespace Mirath::UIEngine
