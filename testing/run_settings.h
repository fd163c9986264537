#pragma once

// How a run of a random test is asked for, in the environment: ZEL_SEED chooses another one, ZEL_SECONDS a
// longer one.

#include <cstdlib>

namespace zel_testing {

[[nodiscard]] inline int readSetting(const char* name, int otherwise) {
    const char* const value = std::getenv(name);
    return value != nullptr ? std::atoi(value) : otherwise;
}

} // namespace zel_testing
