/*
 * Goes through the printed text line by line: a line that begins with WARNING opens an entry, the
 * lines after it join until an empty one, and at the end isFromJdk drops the entries whose first
 * stack frame names a java. module.
 */
#include "testing/jni_warnings.h"

#include <sstream>

namespace zel_testing {

namespace {

bool isFromJdk(const std::string& warning) {
    // Without a stack, first is npos and the clamp yields an empty line, so the warning stays.
    const size_t first = warning.find("\tat ");
    const std::string line = warning.substr(std::min(first, warning.size()));
    return line.substr(0, line.find('\n')).find("(java.") != std::string::npos;
}

} // namespace

std::vector<std::string> jniWarnings(const std::string& printed) {
    std::vector<std::string> warnings;
    std::istringstream lines(printed);
    bool inWarning = false;
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with("WARNING")) {
            warnings.emplace_back();
            inWarning = true;
        }
        // The stack follows without a gap.
        inWarning = inWarning && !line.empty();
        if (inWarning) {
            warnings.back() += line + '\n';
        }
    }
    std::erase_if(warnings, isFromJdk);
    return warnings;
}

} // namespace zel_testing
