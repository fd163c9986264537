#pragma once

// A log sink. Modules hold it; threads may append through it at the same time once it is configured.

#include "core/logging/filter.h"
#include "core/logging/layout.h"
#include "core/system/smart_ptr.h"

#include <string>

namespace Mirath::Logging {

class Appender {
public:
    // Starts without filters and with a LayoutSimple.
    Appender();

    virtual void write(const Event& event, const std::string& text) = 0;
    virtual ~Appender() = default;
    // The kind of sink.
    virtual const std::string& getName() const = 0;

    // Formats and writes the event unless a filter denies it.
    void doAppend(const Event& event);

    FilterList& getFilterList() { return filterList; }
    const FilterList& getFilterList() const { return filterList; }
    void setFilterList(const FilterList& newFilterList) { filterList = newFilterList; }

    System::SmartPtr<Layout>& getLayout() { return layout; }
    const System::SmartPtr<Layout>& getLayout() const { return layout; }
    void setLayout(Layout* newLayout); // takes ownership; never null

private:
    FilterList filterList;
    System::SmartPtr<Layout> layout;
};

} // namespace Mirath::Logging
