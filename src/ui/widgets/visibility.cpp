/*
 * Writes a `Visibility` as a word and reads it back, both through one table.
 */
#include "ui/widgets/visibility.h"

#include <algorithm>
#include <array>
#include <istream>
#include <ostream>
#include <string>
#include <string_view>

namespace Mirath::UIEngine {

namespace {

// The index is the value of the enum, so the order must match: `Gone` is 2.
constexpr std::array<std::string_view, 3> names{"Visible", "Invisible", "Gone"};

} // namespace

std::ostream& operator<<(std::ostream& stream, Visibility visibility) {
    if (std::size_t(visibility) < names.size())
        return stream << names[std::size_t(visibility)];
    stream.setstate(std::ios::failbit);
    return stream;
}

std::istream& operator>>(std::istream& stream, Visibility& visibility) {
    std::string word;
    stream >> word;
    // The match is exact: `gone` in small letters is not found.
    const auto name = std::ranges::find(names, word);
    visibility = name != names.end() ? Visibility(name - names.begin()) : Visibility::Visible;
    if (name == names.end())
        stream.setstate(std::ios::failbit);
    return stream;
}

} // namespace Mirath::UIEngine
