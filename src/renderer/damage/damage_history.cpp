/*
 * Remembers the changed areas of recent frames and derives from them the scissor rect for a buffer
 * of a given age. The nodes form a ring: cursor is the place of the next entry, and the newest
 * lies just before it. push() fills that place and moves on, so a full ring overwrites its oldest
 * entry. The readers walk back from the newest and stop at a node that was not filled yet.
 * alignRect() then turns y over and widens the result to tiles.
 */
#include "renderer/damage/damage_history.h"

#include "core/logging/log_always.h"
#include "core/math/saturate.h"

namespace Mirath::GraphicsEngine {

namespace {

std::int64_t roundToPixel(float coordinate) {
    // Saturated to 32 bits but returned in 64, so that the sums and differences in alignRect()
    // can't overflow.
    return Math::saturate<std::int32_t>(coordinate + 0.5F);
}

std::int32_t clampTo(std::int64_t limit, std::int64_t value) {
    return value > 0 ? static_cast<std::int32_t>(std::min(value, limit)) : 0;
}

} // namespace

void DamageHistory::init(std::int32_t size, std::int32_t tileSize) {
    enabled = true;
    alignment = tileSize;
    // size must be at least 1, since push() writes through cursor. The links point into this
    // vector, so whatever moves its elements has to link them anew.
    nodes.assign(static_cast<std::size_t>(size), {});
    cursor = nodes.data();
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        // With 3 nodes, node 0 leads back to node 2, and node 2 leads on to node 0.
        nodes[i].previous = &nodes[i == 0 ? nodes.size() - 1 : i - 1];
        nodes[i].next = &nodes[i + 1 == nodes.size() ? 0 : i + 1];
    }
}

void DamageHistory::push(const DirtyRect& rect) {
    if (!enabled)
        return;
    cursor->rect = rect;
    cursor->valid = true;
    cursor = cursor->next;
}

DirtyRect DamageHistory::pushEmpty(const DirtyRect& rect) {
    if (!enabled)
        return rect;
    // A frame without changes still takes an entry, so that ages keep counting frames. It becomes
    // a point at the newest corner: after (10, 20, 50, 60) the entry is (10, 20, 10, 20).
    const DamageHistoryNode& newest = *cursor->previous;
    const DirtyRect corner = newest.valid
                                 ? DirtyRect{newest.rect.x0, newest.rect.y0, newest.rect.x0, newest.rect.y0}
                                 : DirtyRect{};
    push(corner);
    return corner;
}

DirtyRect DamageHistory::unitedWithNewest(const DirtyRect& rect, std::size_t count) const {
    DirtyRect area = rect;
    const DamageHistoryNode* node = cursor->previous;
    // The limit keeps the walk to one turn of the ring, so that no node is visited twice.
    for (std::size_t i = 0; i < std::min(count, nodes.size()) && node->valid; ++i, node = node->previous)
        area = area.united(node->rect);
    return area;
}

bool DamageHistory::scissorOfAll(std::int32_t width, std::int32_t height, ScissorRect& out) const {
    if (!enabled) {
        out = {.y = 0, .x = 0, .width = width, .height = height};
        return true;
    }
    if (!cursor->previous->valid)
        return false;
    out = alignRect(width, height, unitedWithNewest(cursor->previous->rect, nodes.size()));
    return true;
}

bool DamageHistory::scissorWithAge(const DirtyRect& rect, unsigned age, std::int32_t width,
                                   std::int32_t height, ScissorRect& out) {
    if (!enabled || !cursor->previous->valid)
        return false;
    // The newest recorded frame always counts, also for a buffer that has not missed it.
    out = alignRect(width, height, unitedWithNewest(rect, std::max(age, 1U)));
    // Pushed after the union, which already holds rect. Pushed earlier, it would take the place of
    // an older entry in the count.
    push(rect);
    return true;
}

ScissorRect DamageHistory::alignRect(std::int32_t width, std::int32_t height, const DirtyRect& rect) const {
    // The far edges move up by a whole tile, also from a tile's border.
    const auto alignNear = [this](std::int64_t edge) { return edge / alignment * alignment; };
    // With tiles of 16, a near edge of 35 becomes 32, and far edges of 35 and 32 both become 48.
    const auto alignFar = [&](std::int64_t edge) { return alignNear(edge) + alignment; };

    const std::int32_t left = clampTo(width, alignNear(roundToPixel(rect.x0)));
    const std::int32_t right = clampTo(width, alignFar(roundToPixel(rect.x1)));
    // y is turned over here: for height 100, tiles of 16, y0 = 10 and y1 = 30, bottom is 70
    // aligned to 64, and top is 90 aligned to 80 plus 16, so 96. The rect then has y = 64 and
    // height 32.
    const std::int32_t bottom = clampTo(height, alignNear(height - roundToPixel(rect.y1)));
    const std::int32_t top = clampTo(height, alignFar(height - roundToPixel(rect.y0)));
    return {.y = bottom, .x = left, .width = right - left, .height = top - bottom};
}

void DamageHistory::dump() const {
    if (!enabled)
        return;
    // Entry 0 in the log is the newest frame, and higher numbers are older.
    const DamageHistoryNode* node = cursor->previous;
    for (std::size_t i = 0; i < nodes.size() && node->valid; ++i, node = node->previous)
        Logging::logAlways(Logging::Priority::Information, "Core", "Queue %llu : (%f, %f, %f, %f)",
                           static_cast<unsigned long long>(i), node->rect.x0, node->rect.y0, node->rect.x1,
                           node->rect.y1);
}

} // namespace Mirath::GraphicsEngine
