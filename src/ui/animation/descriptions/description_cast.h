#pragma once

// Anybody may set a description's type codes, so they do not prove its class.

#include "ui/animation/descriptions/animation_base.h"
#include "ui/base/exception.h"

namespace Mirath::UIEngine::Animations {

// Throws when the description is no A.
template <typename A>
[[nodiscard]] SmartPtr<A> descriptionCast(const SmartPtr<AnimationBase>& animation) {
    A* const described = dynamic_cast<A*>(animation.get());
    if (described == nullptr)
        throw Exception("The animation is not of the class that its type names");
    return SmartPtr<A>(animation, described);
}

} // namespace Mirath::UIEngine::Animations
