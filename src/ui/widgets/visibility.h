#pragma once

// Whether a widget is shown. Only visible ones are touched, hovered or given the focus.

#include <cstdint>
#include <iosfwd>

namespace Mirath::UIEngine {

enum class Visibility : uint32_t { Visible = 0, Invisible = 1, Gone = 2 };

// By name. What has none fails the stream, and is read as `Visible`.
std::ostream& operator<<(std::ostream& stream, Visibility visibility);
std::istream& operator>>(std::istream& stream, Visibility& visibility);

} // namespace Mirath::UIEngine
