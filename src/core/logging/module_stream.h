#pragma once

// Gathers the text of one log message: `module.debug() << "Size: " << width;` logs when the statement ends.
// Belongs to one thread. While debug information is switched off, nothing is gathered or logged.

#include "core/logging/priority.h"
#include "core/system/smart_ptr.h"

#include <sstream>

namespace Mirath::Logging {

class Module;

class ModuleStream {
public:
    ModuleStream(Module* module, Priority priority);
    // Copies gather into the same text.
    ModuleStream(const ModuleStream&) = default;
    ModuleStream& operator=(const ModuleStream&) = default;
    virtual ~ModuleStream();

    template <typename T>
    ModuleStream& operator<<(const T& value) {
        if (std::ostringstream* open = getOpenText())
            *open << value;
        return *this;
    }
    ModuleStream& operator<<(ModuleStream& (*manipulator)(ModuleStream&)) { return manipulator(*this); }

    // Ends the message: logs the text, if there is any, and starts an empty one.
    void flush();

private:
    // Null while debug information is switched off.
    std::ostringstream* getOpenText();

    Module* module; // not owned; modules outlive their streams
    Priority priority;
    System::SmartPtr<std::ostringstream> text;
};

// For more than one message in a statement: `stream << "one" << endMessage << "two"`.
ModuleStream& endMessage(ModuleStream& stream);

} // namespace Mirath::Logging
