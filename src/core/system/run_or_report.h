#pragma once

// For steps that no exception may leave, where all that can be done about one is to tell of it. Any thread.

#include "core/system/foreign_exception.h"

namespace Mirath::System {

// False when the step threw. `report` then gets the exception's text, or `unknown` for one that has none.
template <typename Step, typename Report>
bool runOrReport(Step&& step, const char* unknown, Report&& report) {
    try {
        step();
        return true;
    } catch (const ForeignException& failure) {
        report(failure.describe());
    } catch (const std::exception& failure) {
        report(failure.what());
    } catch (...) {
        report(unknown);
    }
    return false;
}

} // namespace Mirath::System
