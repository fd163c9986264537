#pragma once

// What the library's exported functions do: the driver's own functions, some of them replaced by what the
// device has and the driver lacks, or by what a test's settings ask for.

#include "platform/egl/mesa.h"

namespace platform {

// All null without a driver.
const GlFunctions& glFunctions();

} // namespace platform
