#include "log_filter.h"

#include <algorithm>
#include <android/log.h>
#include <sstream>
#include <string_view>

namespace platform {

LogFilter::LogFilter(const char* text) {
    constexpr std::string_view kLetters = "VDIWEFS";
    std::istringstream words(text ? text : "");
    for (std::string word; words >> word;) {
        const size_t colon = word.rfind(':');
        const std::string level = colon == std::string::npos ? "" : word.substr(colon + 1);
        // A tag alone asks for all of its records.
        const size_t letter = level.empty() ? 0 : kLetters.find(level[0]);
        if (letter != std::string_view::npos) {
            levels[word.substr(0, colon)] = ANDROID_LOG_VERBOSE + static_cast<int>(letter);
        }
    }
}

bool LogFilter::passes(const std::string& tag, int priority) const {
    auto level = levels.find(tag);
    if (level == levels.end()) {
        level = levels.find("*");
    }
    // Records without a level of their own rank as the lowest.
    return level == levels.end() || std::max<int>(priority, ANDROID_LOG_VERBOSE) >= level->second;
}

} // namespace platform
