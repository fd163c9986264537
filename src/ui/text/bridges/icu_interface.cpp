/*
 * Fills the table of ICU's bidirectional functions, whose exported names end in the library's
 * major version. The known versions are tried in turn, and the first that has `ubidi_open` must
 * supply the other functions too.
 */
#include "ui/text/bridges/icu_interface.h"

#include "ui/base/exception.h"

namespace Mirath::UIEngine {

IcuInterface loadIcuInterface(const SymbolLookup& lookup) {
    const SymbolLookup reporting = reportMissingSymbols(lookup, "IcuInterface");
    for (const char* suffix : {"51", "53", "55", "56", "58"}) {
        const auto find = [&](const std::string& name, auto& function) {
            return findSymbol(reporting, (name + "_" + suffix).c_str(), function);
        };
        IcuInterface table;
        // `ubidi_open` alone decides the version: if ubidi_open_51 is missing, ubidi_open_53 is
        // next. Once it is found, a gap among the others ends the search with the exception.
        if (!find("ubidi_open", table.open))
            continue;
        bool isComplete = find("ubidi_close", table.close);
        isComplete &= find("ubidi_setPara", table.setPara);
        isComplete &= find("ubidi_getParaLevel", table.getParaLevel);
        isComplete &= find("ubidi_countRuns", table.countRuns);
        isComplete &= find("ubidi_getVisualRun", table.getVisualRun);
        if (isComplete)
            return table;
        break; // the functions of two versions cannot share an object
    }
    throw Exception("Failed to lookup some icu interface functions");
}

const IcuInterface* getIcuInterface() {
    static const IcuInterface table =
        loadIcuInterface(openTextLibrary("libicuuc.so", "Couldn't load icu library"));
    return &table;
}

} // namespace Mirath::UIEngine
