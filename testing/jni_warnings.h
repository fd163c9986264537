#pragma once

// The warnings in what a Java VM with -Xcheck:jni printed, each with its stack, without those that the JDK's
// own native code earns.

#include <string>
#include <vector>

namespace zel_testing {

[[nodiscard]] std::vector<std::string> jniWarnings(const std::string& printed);

} // namespace zel_testing
