#pragma once

// What gives a layer its shape. The proxy owns it, and its body shares the engine's generator with the layers
// that use it. UI thread only.

#include "api/base/base.h"
#include "api/render/handles.h"
#include "ui/base/fwd.h"
#include "ui/geometry/geometry_generator.h"

namespace Qenx {

class GeometryGenerator : public Base {
public:
    using Native = Mirath::UIEngine::GeometryGenerator;

    [[nodiscard]] const SmartPtr<Native>& getNative() const {
        return static_cast<EngineBody<Native>*>(getBody())->shared;
    }

protected:
    explicit GeometryGenerator(const SmartPtr<Native>& generator) {
        setBody(new EngineBody<Native>(generator));
    }
};

// Empty for null.
[[nodiscard]] inline SmartPtr<GeometryGenerator::Native> toNative(const GeometryGenerator* generator) {
    return generator != nullptr ? generator->getNative()
                                : Mirath::UIEngine::emptyPointer<GeometryGenerator::Native>();
}

} // namespace Qenx
