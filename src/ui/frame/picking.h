#pragma once

// Which layers a ray passes through. The UI thread lists the candidates and receives the hits; the thread
// that draws tests them under the model lock, and touches no widget layer.

#include "core/system/bounding_box.h"
#include "ui/base/fwd.h"

#include <cstdint>
#include <vector>

namespace Mirath::UIEngine {

// In world coordinates.
struct Ray : Mirath::Ray {
    uint64_t objectVisibilityMask = ~uint64_t(0); // a layer's mask must share a bit with it
    bool isGeometryIntersect = false;             // a triangle must be met, not only the box
};

using PickHits = std::vector<SmartPtr<WidgetLayer>>;

class OnPickListener {
public:
    virtual ~OnPickListener() = default;
    // Parents before their children; not sorted by distance.
    virtual void onPick(const PickHits& hits) = 0;
};

struct PickCandidate {
    SmartPtr<VisualLayer> visual;
    WeakPtr<WidgetLayer> layer;
};
using PickCandidates = std::vector<PickCandidate>;
using WeakPickHits = std::vector<WeakPtr<WidgetLayer>>;

// The visible layers of a subtree; none when an ancestor is hidden.
[[nodiscard]] PickCandidates collectPickCandidates(WidgetLayer& root);
[[nodiscard]] WeakPickHits findPickHits(const PickCandidates& candidates, const Ray& ray);
// Leaves out the layers that have ended meanwhile.
void appendLiveHits(const WeakPickHits& found, PickHits& hits);

} // namespace Mirath::UIEngine
