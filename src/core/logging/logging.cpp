/*
 * Holds the module tree and two static switches, and sets or reads the root's priority filter.
 */
#include "core/logging/logging.h"

#include "core/system/lifetime_policy_at_exit.h"

#include <algorithm>

namespace Mirath::Logging {

Logging& Logging::getInstance() {
    return System::LifetimePolicyAtExit<Logging>::getInstance();
}

// The switches are static and outlive the object, so modules asked to log after this find logging
// off.
Logging::~Logging() {
    debugInfoEnabled = false;
    systraceEnabled = false;
}

void Logging::setPriority(Priority priority) {
    FilterList filters;
    // The list owns the filter, and the root and its children then share this one object.
    filters.addFilter(new FilterPriority(priority));
    root.setFilterList(filters, true);
}

bool Logging::isDebugEnabled() const {
    const auto passesDebug = [](const System::SmartPtr<Filter>& filter) {
        if (filter->getType() != Filter::priorityType)
            return false;
        // Debug is 7, so the limits Debug (7) and NotSet (8) pass and Information (6) does not.
        // The type check above permits the cast.
        return toSigned(static_cast<const FilterPriority&>(*filter).getPriority()) >=
               toSigned(Priority::Debug);
    };
    const FilterList::Filters& filters = root.getFilterList().getFilters();
    return std::any_of(filters.begin(), filters.end(), passesDebug);
}

} // namespace Mirath::Logging
