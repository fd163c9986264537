/*
 * Hands out ids from one counter and keeps those of living sides in a set, both behind one mutex,
 * so an id has ended once its RenderSide is destroyed.
 */
#include "scene_model/properties/render_side.h"

#include "core/runtime/fast_mutex.h"

#include <set>

namespace Mirath::EngineModel {

namespace {

struct Sides {
    Runtime::FastMutex mutex;
    std::set<RenderSide::Id> living;
    uint32_t last = 0;
};

// Never destroyed: surfaces may end while the process exits.
Sides& getSides() {
    static Sides& sides = *new Sides;
    return sides;
}

RenderSide::Id begin() {
    Sides& sides = getSides();
    const Runtime::LockGuard lock(sides.mutex);
    // Increments before use, so the first id is 1 and None keeps 0.
    return *sides.living.insert(RenderSide::Id(++sides.last)).first;
}

} // namespace

RenderSide::RenderSide() : id(begin()) {}

RenderSide::~RenderSide() {
    Sides& sides = getSides();
    const Runtime::LockGuard lock(sides.mutex);
    sides.living.erase(id);
}

// Also true for an id that was never given, None included.
bool RenderSide::hasEnded(Id side) {
    Sides& sides = getSides();
    const Runtime::LockGuard lock(sides.mutex);
    return !sides.living.contains(side);
}

} // namespace Mirath::EngineModel
