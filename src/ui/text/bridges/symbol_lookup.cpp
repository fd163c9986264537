/*
 * Gives the text bridges their look-up by name: one function opens a system library and binds its
 * handle into a closure over dlsym, the other wraps any look-up with logging.
 */
#include "ui/text/bridges/symbol_lookup.h"

#include "core/logging/logging.h"
#include "core/runtime/dynamic_library.h"
#include "ui/base/exception.h"

#include <dlfcn.h>
#include <utility>

namespace Mirath::UIEngine {

SymbolLookup openTextLibrary(const char* filename, const char* failure) {
    void* const library = Runtime::openSystemLibrary(filename, RTLD_LAZY);
    if (library == nullptr)
        throw Exception(failure);
    // The closure holds only the raw handle, so copies of it may outlive this call.
    return [library](const char* name) { return dlsym(library, name); };
}

SymbolLookup reportMissingSymbols(SymbolLookup lookup, std::string moduleName) {
    return [lookup = std::move(lookup), moduleName = std::move(moduleName)](const char* name) {
        void* const address = lookup(name);
        if (address == nullptr)
            Logging::getModule(moduleName).debug("Couldn't find symbol '%s'", name);
        return address;
    };
}

} // namespace Mirath::UIEngine
