#pragma once

// A property's name as holders keep it: one word, since the text is kept once for all of them. Any thread.

#include <atomic>
#include <cstddef>
#include <string>
#include <utility>

namespace Mirath::EngineModel {

class PropertyName {
public:
    // NOLINTNEXTLINE(google-explicit-constructor): both stand for the same text
    PropertyName(const std::string& text) : kept(&keep(text)) {}
    PropertyName(const PropertyName& other) noexcept : kept(other.kept) { ++kept->second; }
    ~PropertyName() { letGo(*kept); }

    PropertyName& operator=(const PropertyName& other) noexcept {
        PropertyName copy(other);
        std::swap(kept, copy.kept);
        return *this;
    }

    [[nodiscard]] const std::string& get() const noexcept { return kept->first; }
    operator const std::string&() const noexcept { return get(); }
    // Without a look at the text.
    [[nodiscard]] bool operator==(const PropertyName& other) const noexcept { return kept == other.kept; }

private:
    using Kept = std::pair<const std::string, std::atomic<std::size_t>>; // with the number of its users

    [[nodiscard]] static Kept& keep(const std::string& text);
    static void letGo(Kept& kept) noexcept;

    Kept* kept;
};

[[nodiscard]] inline bool operator==(const PropertyName& name, const std::string& text) {
    return name.get() == text;
}

} // namespace Mirath::EngineModel
