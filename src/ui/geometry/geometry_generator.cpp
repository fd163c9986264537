/*
 * Keeps the list of listeners of a generator, each at most once, and lets the `generate` with
 * named parameters fall back on the one without.
 */
#include "ui/geometry/geometry_generator.h"

#include <algorithm>

namespace Mirath::UIEngine {

SmartPtr<EngineModel::Geometry> GeometryGenerator::generate(float parameter,
                                                            const SmartPtr<Geometry>& current, float height,
                                                            float width, const Parameters&) {
    return generate(parameter, current, height, width);
}

void GeometryGenerator::addGeometryChangedListener(GeometryChangedListener* listener) {
    if (listener != nullptr && !hasListener(listener))
        listeners.push_back(listener);
}

void GeometryGenerator::removeGeometryChangedListener(GeometryChangedListener* listener) {
    std::erase(listeners, listener);
}

void GeometryGenerator::notifyGeometryChanged() {
    // Walks over a copy, since a callback may change the list. The second look skips listeners
    // removed during this round, without touching them; those added meanwhile wait for the next
    // one.
    for (GeometryChangedListener* listener : std::vector(listeners)) {
        if (hasListener(listener))
            listener->onGeometryChanged(this);
    }
}

bool GeometryGenerator::hasListener(const GeometryChangedListener* listener) const {
    return std::find(listeners.begin(), listeners.end(), listener) != listeners.end();
}

} // namespace Mirath::UIEngine
