#pragma once

// How the tables of the platform's text libraries find their functions: by name, in whatever they are given.

#include <functional>
#include <string>

namespace Mirath::UIEngine {

// The address of a symbol, or null.
using SymbolLookup = std::function<void*(const char* name)>;

// Looks into a library of the platform, which is never closed. Throws `failure` when there is none.
[[nodiscard]] SymbolLookup openTextLibrary(const char* filename, const char* failure);

// The same look-up, which also reports each missing name to a log module.
[[nodiscard]] SymbolLookup reportMissingSymbols(SymbolLookup lookup, std::string moduleName);

// Stores what the look-up finds, and tells whether that is anything.
template <typename Function>
bool findSymbol(const SymbolLookup& lookup, const char* name, Function*& function) {
    function = reinterpret_cast<Function*>(lookup(name));
    return function != nullptr;
}

} // namespace Mirath::UIEngine
