#pragma once

// The page transitions by type: the index is the number by which applications choose one.

#include "ui/base/fwd.h"

#include <span>

namespace Mirath::UIEngine {

struct TransitionKind {
    const char* name;
    SmartPtr<Transition> (*create)(unsigned direction, const Duration& duration);
};

[[nodiscard]] std::span<const TransitionKind> getTransitionKinds();

} // namespace Mirath::UIEngine
