#pragma once

// Layouts turn an event into the line that an appender writes. They keep nothing: any thread may format.

#include "core/logging/event.h"

#include <cstdint>
#include <string>

namespace Mirath::Logging {

class Layout {
public:
    virtual ~Layout() = default;
    virtual std::string format(const Event& event) const = 0;
    // Tells the kinds of layouts apart.
    virtual uint32_t getType() const = 0;
};

// Everything in one line: "Debug (812) 977.056 libZel.Surface - hello".
class LayoutSimple : public Layout {
public:
    std::string format(const Event& event) const override;
    uint32_t getType() const override { return 1; }
};

// Leaves out what the Android log shows by itself: "ThreadId(812) hello".
class LayoutAndroid : public Layout {
public:
    std::string format(const Event& event) const override;
    uint32_t getType() const override { return 2; }
};

} // namespace Mirath::Logging
