#pragma once

// How urgent a log event is: the smaller the number, the more severe.

#include <cstdint>
#include <string>

// Every priority that code can log at, with the name of its shortcut in Module.
#define MIRATH_LOG_PRIORITIES(X)                                                                             \
    X(Fatal, fatal)                                                                                          \
    X(Alert, alert)                                                                                          \
    X(Critical, critical)                                                                                    \
    X(Error, error)                                                                                          \
    X(Warning, warning)                                                                                      \
    X(Notice, notice)                                                                                        \
    X(Information, information)                                                                              \
    X(Debug, debug)

namespace Mirath::Logging {

enum class Priority : uint32_t {
#define X(name, shortcut) name,
    MIRATH_LOG_PRIORITIES(X)
#undef X
        NotSet
};

// "NotSet" for every number that has no name.
const std::string& getPriorityName(Priority priority);
// The exact name decides; NotSet for any other text.
Priority getPriorityByName(const std::string& name);

// As a signed number: a priority with the top bit set counts as more severe than all others.
constexpr int32_t toSigned(Priority priority) {
    return static_cast<int32_t>(priority);
}

} // namespace Mirath::Logging
