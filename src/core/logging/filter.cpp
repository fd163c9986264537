/*
 * Filters answer in the order they were added, and one FilterPriority settles the matter, as it
 * never answers Neutral.
 */
#include "core/logging/filter.h"

namespace Mirath::Logging {

FilterResult FilterPriority::decide(const Event& event) const {
    // With the limit Warning (4), Error (3) is accepted and Debug (7) denied.
    return toSigned(event.getPriority()) <= toSigned(priority) ? FilterResult::Accept : FilterResult::Deny;
}

void FilterList::addFilter(Filter* filter) {
    filters.push_back(System::SmartPtr<Filter>(filter));
}

FilterResult FilterList::decide(const Event& event) const {
    for (const System::SmartPtr<Filter>& filter : filters) {
        const FilterResult result = filter->decide(event);
        if (result != FilterResult::Neutral)
            return result;
    }
    return FilterResult::Neutral;
}

} // namespace Mirath::Logging
