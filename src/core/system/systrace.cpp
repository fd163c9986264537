#include "core/system/systrace.h"

#include "core/logging/logging.h"

#include <algorithm>
#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

namespace Mirath::System {

Systrace::Systrace(const char* markerFile) {
    if (Logging::Logging::isSystraceEnabled())
        descriptor = open(markerFile, O_WRONLY | O_CLOEXEC);
}

Systrace::~Systrace() {
    if (descriptor >= 0)
        close(descriptor);
}

void Systrace::beginSection(const char* name) {
    if (!Logging::Logging::isSystraceEnabled())
        return;
    char record[256];
    const int length = std::snprintf(record, sizeof record, "B|%d|%s", getpid(), name);
    write(record, std::clamp<int>(length, 0, sizeof record - 1));
}

void Systrace::endSection() {
    if (Logging::Logging::isSystraceEnabled())
        write("E", 1);
}

void Systrace::write(const char* record, int length) {
    // The kernel takes a whole record or none; a lost one only leaves a gap in the timeline.
    [[maybe_unused]] const ssize_t written = ::write(descriptor, record, length);
}

} // namespace Mirath::System
