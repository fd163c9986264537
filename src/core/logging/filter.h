#pragma once

// Filters decide which events a module or an appender lets pass. They are shared by the lists that hold them
// and only read while threads log.

#include "core/logging/event.h"
#include "core/system/smart_ptr.h"

#include <cstdint>
#include <list>

namespace Mirath::Logging {

// Only Deny stops an event.
enum class FilterResult : int32_t { Deny, Neutral, Accept };

class Filter {
public:
    static constexpr uint32_t priorityType = 0;

    virtual ~Filter() = default;
    virtual FilterResult decide(const Event& event) const = 0;
    // Tells the kinds of filters apart.
    virtual uint32_t getType() const = 0;
};

// Accepts events down to a priority and denies all less severe ones.
class FilterPriority : public Filter {
public:
    explicit FilterPriority(Priority priority = Priority::NotSet) : priority(priority) {}

    FilterResult decide(const Event& event) const override;
    uint32_t getType() const override { return priorityType; }

    Priority getPriority() const { return priority; }
    void setPriority(Priority newPriority) { priority = newPriority; }

private:
    Priority priority;
};

// Copies of a list share its filters.
class FilterList {
public:
    using Filters = std::list<System::SmartPtr<Filter>>;

    virtual ~FilterList() = default;

    void addFilter(Filter* filter); // takes ownership
    void clear() { filters.clear(); }

    // The first answer that is not neutral.
    FilterResult decide(const Event& event) const;

    uint64_t getCount() const { return filters.size(); }
    Filters& getFilters() { return filters; }
    const Filters& getFilters() const { return filters; }

private:
    Filters filters;
};

} // namespace Mirath::Logging
