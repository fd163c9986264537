/*
 * Maps priorities to names and back through one array whose indexes are the enum's values, with
 * "NotSet" last.
 */
#include "core/logging/priority.h"

#include <algorithm>
#include <array>

namespace Mirath::Logging {
namespace {

constexpr size_t notSet = static_cast<size_t>(Priority::NotSet);

// Never destroyed: events are still logged while the process exits.
const std::array<std::string, notSet + 1>& getNames() {
    static const auto& names = *new std::array<std::string, notSet + 1>{
#define X(name, shortcut) #name,
        MIRATH_LOG_PRIORITIES(X)
#undef X
            "NotSet"};
    return names;
}

} // namespace

const std::string& getPriorityName(Priority priority) {
    // Number 12 is cut to 8, the index of "NotSet".
    return getNames()[std::min<size_t>(static_cast<size_t>(priority), notSet)];
}

Priority getPriorityByName(const std::string& name) {
    const auto& names = getNames();
    // The search leaves out the last entry, yet a miss returns its position, 8, which is NotSet.
    const auto found = std::find(names.begin(), names.end() - 1, name);
    return static_cast<Priority>(found - names.begin());
}

} // namespace Mirath::Logging
