/*
 * Collects streamed values in a shared text and hands it to the module on flush, at the latest in
 * the destructor.
 */
#include "core/logging/module_stream.h"

#include "core/logging/logging.h"

namespace Mirath::Logging {

ModuleStream::ModuleStream(Module* module, Priority priority) : module(module), priority(priority) {
    // Creates the text before any copy is made; otherwise each copy would start its own.
    getOpenText();
}

ModuleStream::~ModuleStream() {
    try {
        flush();
    } catch (...) {
        // A statement that only wanted to log must not end the process.
    }
}

std::ostringstream* ModuleStream::getOpenText() {
    if (!Logging::isDebugInfoEnabled())
        return nullptr;
    if (!text)
        text.reset(new std::ostringstream);
    return text.get();
}

void ModuleStream::flush() {
    std::ostringstream* open = getOpenText();
    if (!open)
        return;
    // Taken and emptied before logging, so a copy that flushes later does not log it again.
    const std::string message = open->str();
    // Resets the error state, which str() leaves as it is.
    open->clear();
    open->str("");
    if (!message.empty())
        module->log(priority, message);
}

ModuleStream& endMessage(ModuleStream& stream) {
    stream.flush();
    return stream;
}

} // namespace Mirath::Logging
