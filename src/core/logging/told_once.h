#pragma once

// Remembers what was logged, so that a failure which comes back with every frame is told once. One thread at
// a time.

#include <memory>
#include <string>
#include <unordered_set>

namespace Mirath::Logging {

class ToldOnce {
public:
    // After a thousand texts nothing is new: they may hold numbers that change with every frame.
    [[nodiscard]] bool isNew(const std::string& text) {
        constexpr std::size_t mostTexts = 1000;
        if (!told)
            told = std::make_unique<std::unordered_set<std::string>>();
        return told->size() < mostTexts && told->insert(text).second;
    }

private:
    std::unique_ptr<std::unordered_set<std::string>> told; // most have nothing to tell
};

} // namespace Mirath::Logging
