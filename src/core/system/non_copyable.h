#pragma once

// Base of identity objects: whatever derives from it can be shared or held as a member, never copied.

namespace Mirath::System {

class NonCopyable {
protected:
    NonCopyable() = default;
    ~NonCopyable() = default;

    NonCopyable(const NonCopyable&) = delete;
    NonCopyable& operator=(const NonCopyable&) = delete;
};

} // namespace Mirath::System
