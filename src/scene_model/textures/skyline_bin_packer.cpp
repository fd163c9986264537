/*
 * Packs rectangles into a bin and gives their places back to later ones. `insert` tries the free
 * list first and falls back to the skyline; a rectangle laid there raises the skyline and leaves
 * the gaps beneath it in the free list. `remove` returns a rectangle to that list and then joins
 * neighbouring free pieces. The lowest place is the one with the smallest y.
 */
#include "scene_model/textures/skyline_bin_packer.h"

#include "scene_model/exception.h"

#include <algorithm>
#include <limits>
#include <tuple>

namespace Mirath::EngineModel {

namespace {

using Rect = RectanglePacker::Rect;

constexpr int32_t largestSide = std::numeric_limits<int16_t>::max();

uint32_t areaOf(int16_t width, int16_t height) {
    return uint32_t(width) * uint32_t(height);
}

// Joins two free rectangles that share a whole edge.
bool absorb(Rect& a, const Rect& b) {
    // `a` grows, or stays as it was when the result is false. With a at y 0, height 4 and b at y
    // 4, height 6, a ends with height 10.
    if (a.x == b.x && a.width == b.width) {
        if (a.y == b.y + b.height)
            a.y = b.y;
        else if (a.y + a.height != b.y)
            return false;
        a.height = int16_t(a.height + b.height);
        return true;
    }
    if (a.y == b.y && a.height == b.height) {
        if (a.x == b.x + b.width)
            a.x = b.x;
        else if (a.x + a.width != b.x)
            return false;
        a.width = int16_t(a.width + b.width);
        return true;
    }
    return false;
}

} // namespace

SkylineBinPacker::SkylineBinPacker(uint16_t binWidth, uint16_t binHeight)
    : binWidth(binWidth), binHeight(binHeight) {
    // Checked before the narrowing cast below, which would turn 40000 into a negative width.
    if (binWidth > largestSide || binHeight > largestSide)
        throw Exception("SkylineBinPacker, the bin is too large");
    skyline.push_back({0, 0, int16_t(binWidth)});
}

float SkylineBinPacker::getOccupancy() const {
    const uint32_t area = uint32_t(binWidth) * binHeight;
    return area == 0 ? 0 : float(usedArea) / float(area);
}

RectanglePacker::Rect SkylineBinPacker::insert(const Size& size) {
    if (size.width < 0 || size.height < 0)
        return {};
    std::optional<Rect> placed = insertIntoWaste(size);
    if (!placed)
        placed = insertOnSkyline(size);
    if (!placed)
        return {};
    usedArea += areaOf(size.width, size.height);
    return *placed;
}

// Expects a rectangle exactly as `insert` returned it. One that was laid on the skyline is not in
// `wasteUsed`, but its place goes to the free list all the same.
void SkylineBinPacker::remove(const Rect& rect) {
    const auto used = std::find(wasteUsed.begin(), wasteUsed.end(), rect);
    if (used != wasteUsed.end())
        wasteUsed.erase(used);
    wasteFree.push_back({rect});
    mergeWaste();
    usedArea -= areaOf(rect.width, rect.height);
}

void SkylineBinPacker::clear() {
    skyline.assign(1, {0, 0, int16_t(binWidth)});
    wasteUsed.clear();
    wasteFree.clear();
    usedArea = 0;
}

// Takes the free rectangle that the new one fills best along its shorter side.
std::optional<Rect> SkylineBinPacker::insertIntoWaste(const Size& size) {
    if (size.height == 0)
        return std::nullopt;
    int32_t bestScore = std::numeric_limits<int32_t>::max();
    auto best = wasteFree.end();
    for (auto entry = wasteFree.begin(); entry != wasteFree.end(); ++entry) {
        const Rect& free = entry->rect;
        if (free.width == size.width && free.height == size.height) {
            best = entry;
            break;
        }
        if (size.width > free.width || size.height > free.height)
            continue;
        // For 10 by 4, a free 12 by 20 scores min(2, 16) = 2 and a free 15 by 5 scores min(5, 1) =
        // 1, so the second wins.
        const int32_t score = std::min(free.width - size.width, free.height - size.height);
        if (score < bestScore) {
            bestScore = score;
            best = entry;
        }
    }
    if (best == wasteFree.end())
        return std::nullopt;

    const Rect free = best->rect;
    wasteFree.erase(best);
    splitFreeRectangle(free, size);
    return wasteUsed.emplace_back(Rect{free.x, free.y, size.width, size.height});
}

// What remains below and to the right of a rectangle that was put into the corner of a free one.
void SkylineBinPacker::splitFreeRectangle(const Rect& free, const Size& size) {
    const auto restWidth = int16_t(free.width - size.width);
    const auto restHeight = int16_t(free.height - size.height);
    // The corner diagonal to the new rectangle goes to the smaller of the two remaining strips.
    // Putting 5 by 4 into 20 by 10 compares 5 * 6 = 30 below with 15 * 4 = 60 at the right: the
    // lower piece takes the whole width, 20 by 6, and the right one is 15 by 4.
    const bool splitHorizontal = size.width * restHeight <= restWidth * size.height;
    const Rect bottom{free.x, int16_t(free.y + size.height), splitHorizontal ? free.width : size.width,
                      restHeight};
    const Rect right{int16_t(free.x + size.width), free.y, restWidth,
                     splitHorizontal ? size.height : free.height};
    for (const Rect& rest : {bottom, right}) {
        if (rest.width > 0 && rest.height > 0)
            wasteFree.push_back({rest});
    }
}

// Lowest top first; among equals the narrowest node.
std::optional<Rect> SkylineBinPacker::insertOnSkyline(const Size& size) {
    std::tuple<int32_t, int32_t> best{largestSide, largestSide};
    std::size_t bestIndex = skyline.size();
    int32_t bestLevel = 0;
    for (std::size_t i = 0; i < skyline.size(); ++i) {
        const std::optional<int32_t> level = findLevel(i, size);
        if (!level)
            continue;
        const std::tuple<int32_t, int32_t> candidate{*level + size.height, skyline[i].width};
        if (candidate < best) {
            best = candidate;
            bestIndex = i;
            bestLevel = *level;
        }
    }
    if (bestIndex == skyline.size())
        return std::nullopt;

    const Rect placed{skyline[bestIndex].x, int16_t(bestLevel), size.width, size.height};
    addSkylineLevel(bestIndex, placed);
    return placed;
}

// Climbs to the highest node under the rectangle. Over nodes of width 4 at y 0 and width 6 at y 3,
// a rectangle 8 wide starts at level 0, has 4 left after the first node, rises to 3 and is borne
// by the second.
std::optional<int32_t> SkylineBinPacker::findLevel(std::size_t index, const Size& size) const {
    int32_t level = skyline[index].y;
    // This also keeps `++index` below inside the list: the nodes reach the bin's right side, so
    // the remaining width runs out at the last one at the latest.
    if (skyline[index].x + size.width > binWidth)
        return std::nullopt;
    if (size.width == 0)
        return level;
    int32_t remaining = size.width;
    while (level + size.height <= binHeight) {
        remaining -= skyline[index].width;
        if (remaining < 1)
            return level;
        level = std::max<int32_t>(level, skyline[++index].y);
    }
    return std::nullopt;
}

void SkylineBinPacker::addSkylineLevel(std::size_t index, const Rect& rect) {
    // Must come first: it measures the gaps against the nodes that the next steps cut away.
    addWaste(index, rect);
    skyline.insert(skyline.begin() + std::ptrdiff_t(index),
                   {rect.x, int16_t(rect.y + rect.height), rect.width});
    cutCoveredNodes(index);
    mergeSkyline();
}

// The gaps between the skyline and a rectangle that is about to cover it.
void SkylineBinPacker::addWaste(std::size_t index, const Rect& rect) {
    const int32_t left = rect.x;
    const int32_t right = left + rect.width;
    for (; index < skyline.size(); ++index) {
        const Node& node = skyline[index];
        const int32_t end = node.x + node.width;
        if (node.x >= right || end <= left)
            return;
        // The last node may reach past the rectangle, hence the minimum. A node at the rectangle's
        // own level adds an entry of height 0, which `insertIntoWaste` passes over.
        wasteFree.push_back(
            {{node.x, node.y, int16_t(std::min(end, right) - node.x), int16_t(rect.y - node.y)}});
    }
}

void SkylineBinPacker::cutCoveredNodes(std::size_t index) {
    const auto end = int16_t(skyline[index].x + skyline[index].width);
    const std::size_t next = index + 1;
    // `next` stays put, because the erase moves the following node there. Under a new node from 0
    // to 8, a node at 0 of width 4 gets width -4 and goes; one at 4 of width 6 is cut to x 8,
    // width 2, and ends the loop.
    while (next < skyline.size() && skyline[next].x < end) {
        Node& node = skyline[next];
        node.width = int16_t(node.width - (end - node.x));
        node.x = end;
        if (node.width > 0)
            return;
        skyline.erase(skyline.begin() + std::ptrdiff_t(next));
    }
}

void SkylineBinPacker::mergeSkyline() {
    for (std::size_t i = 0; i + 1 < skyline.size();) {
        if (skyline[i].y != skyline[i + 1].y) {
            ++i;
            continue;
        }
        // `i` does not advance, so a run of three equal nodes becomes one.
        skyline[i].width = int16_t(skyline[i].width + skyline[i + 1].width);
        skyline.erase(skyline.begin() + std::ptrdiff_t(i) + 1);
    }
}

// One pass, in which each rectangle takes in the later ones that it can: one that has grown is not held
// against the earlier ones again. Leaving out the pairs of settled rectangles changes no result, and leaves
// one walk of the list for each rectangle that is new or has grown.
void SkylineBinPacker::mergeWaste() {
    unsettled.clear();
    for (std::size_t i = 0; i < wasteFree.size(); ++i) {
        if (!wasteFree[i].settled)
            unsettled.push_back(i);
    }
    for (std::size_t i = 0; i < wasteFree.size(); ++i) {
        FreeRect& growing = wasteFree[i];
        if (growing.absorbed)
            continue;
        // Settled pairs cannot join, so a settled rectangle need not look at anything before its
        // first unsettled partner.
        const std::size_t first = growing.settled ? findUnsettledPartner(i) : i + 1;
        growing.settled = true;
        for (std::size_t k = first; k < wasteFree.size(); ++k) {
            if (wasteFree[k].absorbed || !absorb(growing.rect, wasteFree[k].rect))
                continue;
            // Marked and not erased yet, as an erase would shift the places in `unsettled`. The
            // grown one may now fit an earlier rectangle, so the next merge looks at it again.
            wasteFree[k].absorbed = true;
            growing.settled = false;
        }
    }
    std::erase_if(wasteFree, [](const FreeRect& free) { return free.absorbed; });
}

std::size_t SkylineBinPacker::findUnsettledPartner(std::size_t index) const {
    // `absorb` changes its first argument, so it is tried on a copy; the join itself is left to
    // `mergeWaste`.
    Rect trial = wasteFree[index].rect;
    for (const std::size_t k : unsettled) {
        if (k > index && !wasteFree[k].absorbed && absorb(trial, wasteFree[k].rect))
            return k;
    }
    return wasteFree.size();
}

} // namespace Mirath::EngineModel
