#pragma once

// Stands for an exception of another language, on its way through native code.

#include <exception>

namespace Mirath::System {

class ForeignException : public std::exception {
public:
    // For the log: the other exception's class as well, where `what` is its message alone.
    [[nodiscard]] virtual const char* describe() const noexcept = 0;
};

} // namespace Mirath::System
