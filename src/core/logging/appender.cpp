/*
 * Asks the filters about an event first, and formats and writes it only when they do not deny it.
 */
#include "core/logging/appender.h"

namespace Mirath::Logging {

Appender::Appender() : layout(new LayoutSimple) {}

void Appender::doAppend(const Event& event) {
    if (filterList.decide(event) != FilterResult::Deny)
        write(event, layout->format(event));
}

void Appender::setLayout(Layout* newLayout) {
    layout = System::SmartPtr<Layout>(newLayout);
}

} // namespace Mirath::Logging
