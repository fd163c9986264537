#pragma once

// How the engine keeps an application's call-back object that counts its own references. Any thread.

#include "scene_model/fwd.h"

namespace Mirath::EngineModel {

// Takes one reference, which the last copy of the result drops. Empty for null.
template <typename Callback>
[[nodiscard]] SmartPtr<Callback> holdReference(Callback* callback) {
    if (callback == nullptr)
        return {};
    callback->takeReference();
    return {callback, [](Callback* held, void*) { held->dropReference(); }};
}

} // namespace Mirath::EngineModel
