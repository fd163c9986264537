/*
 * Joins the fields of an event into one line without a line break at its end.
 */
#include "core/logging/layout.h"

#include <iomanip>
#include <sstream>

namespace Mirath::Logging {

std::string LayoutSimple::format(const Event& event) const {
    const Timestamp& time = event.getTimestamp();
    std::ostringstream line;
    // The padding turns 7 milliseconds into ".007"; setw holds for one value only, so the module
    // name is not padded.
    line << getPriorityName(event.getPriority()) << " (" << event.getThreadId() << ") " << time.getSeconds()
         << '.' << std::setfill('0') << std::setw(3) << time.getMilliseconds() << ' ' << event.getModule()
         << " - " << event.getMessage();
    return line.str();
}

std::string LayoutAndroid::format(const Event& event) const {
    return "ThreadId(" + event.getThreadId() + ") " + event.getMessage();
}

} // namespace Mirath::Logging
