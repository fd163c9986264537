#pragma once

// Gives a layer its geometry in place of the default quad, and says which points lie on it. Both are in the
// layer's own units, in which it covers the unit square. The application and the layers share a generator.
// Any thread may generate and test points, since each generator locks what it writes; the listeners belong
// to the UI thread.

#include "core/math/vector.h"
#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"
#include "scene_model/geometry/geometry.h"

#include <map>
#include <string>
#include <vector>

namespace Mirath::UIEngine {

using System::SmartPtr;

class GeometryGenerator : private System::NonCopyable {
public:
    using Geometry = EngineModel::Geometry;
    using Parameters = std::map<std::string, float>;

    class GeometryChangedListener {
    public:
        virtual ~GeometryChangedListener() = default;
        virtual void onGeometryChanged(GeometryGenerator* generator) = 0;
    };

    virtual ~GeometryGenerator() = default;

    // `current` is what the layer holds now; it and the result may be empty. Height comes before width.
    [[nodiscard]] virtual SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                                      float height, float width) = 0;
    // Ignores the named parameters unless it is overridden.
    [[nodiscard]] virtual SmartPtr<Geometry> generate(float parameter, const SmartPtr<Geometry>& current,
                                                      float height, float width,
                                                      const Parameters& parameters);
    [[nodiscard]] virtual bool isBelongsToGeometry(const Math::Vector2f& point) = 0;

    // Null and a listener that is there already are ignored. A listener removes itself before it ends.
    virtual void addGeometryChangedListener(GeometryChangedListener* listener);
    virtual void removeGeometryChangedListener(GeometryChangedListener* listener);
    // Tells the listeners, in the order in which they came. They may add and remove listeners meanwhile.
    void notifyGeometryChanged();

protected:
    [[nodiscard]] bool hasListeners() const { return !listeners.empty(); }

private:
    [[nodiscard]] bool hasListener(const GeometryChangedListener* listener) const;

    std::vector<GeometryChangedListener*> listeners;
};

// The edges belong to it.
[[nodiscard]] inline bool isInUnitSquare(const Math::Vector2f& point) {
    return point.x >= 0 && point.x <= 1 && point.y >= 0 && point.y <= 1;
}

} // namespace Mirath::UIEngine
