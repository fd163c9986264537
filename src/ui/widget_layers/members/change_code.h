#pragma once

// What happened to a property of a widget layer since its last synchronisation.

#include <cstdint>

namespace Mirath::UIEngine {

enum class ChangeCode : uint32_t {
    Added = 0, // or replaced by another object
    Changed = 1,
    Removed = 2,
};

} // namespace Mirath::UIEngine
