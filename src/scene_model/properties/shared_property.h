#pragma once

// A property that many materials hold and nobody writes: none of them watches it, and one that wants another
// value takes a property of its own. Whoever makes it sets its value before it is shared. Any thread.

#include "scene_model/properties/property.h"

namespace Mirath::EngineModel {

template <typename Kind>
class SharedProperty final : public Kind {
public:
    using Kind::Kind;

    [[nodiscard]] bool isCopyable() const override { return false; }
};

} // namespace Mirath::EngineModel
