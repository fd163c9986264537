#pragma once

// The table behind the platform's system properties, for tests to change. The engine keeps some values for
// the life of the process, so a test sets them before it first uses the engine. Any thread may call.

#include "platform/include/platform_export.h"

#include <string>

namespace platform {

ZEL_PLATFORM_EXPORT void setSystemProperty(const std::string& name, const std::string& value);
ZEL_PLATFORM_EXPORT void removeSystemProperty(const std::string& name);

} // namespace platform
