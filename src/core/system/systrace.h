#pragma once

// Marks named sections of work in the kernel's trace, where the platform's tracing tools show them on a
// timeline. One object for each thread that marks its steps. Without a writable trace nothing happens.

#include "core/system/non_copyable.h"

namespace Mirath::System {

class Systrace : private NonCopyable {
public:
    // Opens the trace only when tracing is switched on by now.
    explicit Systrace(const char* markerFile = "/sys/kernel/debug/tracing/trace_marker");
    virtual ~Systrace();

    void beginSection(const char* name);
    void endSection();

private:
    void write(const char* record, int length);

    int descriptor = -1;
};

// Marks the scope it lives in.
class TraceSection : private NonCopyable {
public:
    [[nodiscard]] TraceSection(Systrace& systrace, const char* name) : systrace(systrace) {
        systrace.beginSection(name);
    }
    ~TraceSection() { systrace.endSection(); }

private:
    Systrace& systrace;
};

} // namespace Mirath::System
