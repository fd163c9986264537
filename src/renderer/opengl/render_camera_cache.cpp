/*
 * Finds the area of a camera's viewport that has changed since its last pass. beginPass() comes
 * first, then processDrawable() for each drawable in drawing order, then endPass(). A record for
 * each drawable keeps its place, group and order from pass to pass; when one of them or its look
 * differs, both its former and its new area go into dirtyRect. Records that a pass didn't reach
 * are dropped at its end, and their areas are drawn again too.
 */
#include "renderer/opengl/render_camera_cache.h"

#include "core/logging/logging.h"
#include "core/math/saturate.h"
#include "renderer/caches/render_drawable_cache.h"
#include "renderer/damage/projected_box.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/geometry/geometry.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/render_state_properties.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <limits>
#include <utility>

namespace Mirath::GraphicsEngine {

namespace {

// Every frame asks for every drawable: a module is only looked up when it logs.
template <typename... Arguments>
void log(Arguments... arguments) {
    if (Logging::Logging::isDebugInfoEnabled())
        Logging::getModule("RenderCameraCache").log(Logging::Priority::Debug, arguments...);
}

// The drawable keeps its box, so asking costs nothing while its geometry stays.
BoundingBox getBounds(const EngineModel::Drawable& drawable) {
    try {
        return drawable.getBoundingBox();
    } catch (const std::exception&) {
        return BoundingBox::none(); // it has no positions
    }
}

// In most frames most drawables stay where they are, to the last bit.
template <typename Floats>
bool isIdentical(const Floats& a, const Floats& b) {
    // Compares bits, so NaN equals itself, while 0 and -0 differ; a false alarm only costs the
    // slower comparison or another projection.
    return std::memcmp(&a, &b, sizeof(a)) == 0;
}

// Boxes may be infinite or undefined: then they are the same all the same.
bool isSame(const BoundingBox& a, const BoundingBox& b) {
    const auto isSameValue = [](float x, float y) {
        // The first test is for equal infinities, whose difference is NaN, and the last for two
        // undefined values.
        return x == y || Math::nearlyEqual(x, y) || (x != x && y != y);
    };
    for (std::size_t axis = 0; axis < 3; ++axis)
        if (!isSameValue(a.minimum[axis], b.minimum[axis]) || !isSameValue(a.maximum[axis], b.maximum[axis]))
            return false;
    return true;
}

// Lines and points have no extent in some direction, but pixels.
void widen(float& low, float& high) {
    // A vertical line from x 10 to 10 becomes 9.5 to 10.5. Without this its rectangle would be
    // empty and could get lost among the damage.
    if (high - low >= 1)
        return;
    low -= 0.5F;
    high += 0.5F;
}

bool isSame(const Math::Matrix4f& a, const Math::Matrix4f& b) {
    // The bits also match where a matrix holds NaN, which would otherwise count as moved in every
    // pass.
    return a == b || isIdentical(a, b);
}

bool isSkinned(const EngineModel::Drawable& drawable) {
    static const std::string bones = "QEMatrixes";
    return std::ranges::any_of(drawable.getMaterials(),
                               [](const auto& material) { return bool(material->getProperty(bones)); });
}

// How far in pixels a shape reaches beyond its geometry's box. Points are as large as their shader says, and
// bones take a mesh anywhere.
float getReach(const EngineModel::Drawable& drawable) {
    using EngineModel::PrimitiveType;
    const auto geometry = drawable.getGeometry();
    const std::uint32_t type = geometry ? geometry->getPrimitiveType() : PrimitiveType::Triangles;
    // An infinite reach makes the rectangle cover everything, so each change of such a drawable
    // draws the whole viewport again.
    if (type == PrimitiveType::Points || isSkinned(drawable))
        return std::numeric_limits<float>::infinity();
    if (type != PrimitiveType::Lines && type != PrimitiveType::LineStrip && type != PrimitiveType::LineLoop)
        return 0;
    // Half of the width lies on either side: a line of width 6 reaches 3 pixels, and one without a
    // width property half a pixel.
    float widest = 1;
    for (const auto& material : drawable.getMaterials())
        for (const auto& [name, property] : *material)
            if (const auto* const lines =
                    property ? EngineModel::propertyCast<EngineModel::LineWidthProperty>(*property) : nullptr)
                widest = std::max(widest, lines->getWidth());
    return widest / 2;
}

DirtyRect widened(const DirtyRect& rect, float reach) {
    return {.x0 = rect.x0 - reach, .y0 = rect.y0 - reach, .x1 = rect.x1 + reach, .y1 = rect.y1 + reach};
}

// Shared edges count, and a comparison with NaN fails.
bool touches(const DirtyRect& a, const DirtyRect& b) {
    return a.x0 <= b.x1 && a.x1 >= b.x0 && a.y0 <= b.y1 && a.y1 >= b.y0;
}

// Edges are rounded as the damage history rounds them, from the top of the surface.
WindowBounds toWindowBounds(const DirtyRect& rect, std::int32_t surfaceHeight) {
    const auto round = [](float position) { return Math::saturate<std::int32_t>(position + 0.5F); };
    // Halves round the other way than from the bottom: at a height of 100, y 10.5 is 89.5 from the
    // top, which rounds to 90 and gives 10, not 11. The difference is taken in 64 bits, since a
    // saturated distance could overflow 32.
    const auto roundFromTop = [&](float position) {
        const std::int64_t fromTop = round(static_cast<float>(surfaceHeight) - position);
        return Math::saturate<std::int32_t>(static_cast<double>(surfaceHeight - fromTop));
    };
    return {.left = round(rect.x0),
            .top = roundFromTop(rect.y1),
            .right = round(rect.x1),
            .bottom = roundFromTop(rect.y0)};
}

} // namespace

void RenderCameraCache::beginPass(const EngineModel::Camera& camera,
                                  const Math::Matrix4f& newViewProjection) {
    const bool firstPass = ++pass == 1;
    // Has to be compared before the new matrix is stored in the next line.
    cameraMoved = !isIdentical(viewProjection, newViewProjection);
    viewProjection = newViewProjection;
    const DirtyRect formerViewport = getViewport();
    viewportChanged = followViewport(camera);

    dirtyRect = {};
    // The former viewport is included because what was drawn there must vanish. In the first pass
    // every drawable is new and brings its own area.
    if (!firstPass && viewportChanged)
        dirtyRect = formerViewport.united(getViewport());
    orderChanged = false;
    passCount = 0;
    lastOrder = 0;
    log("beginPass(%s)[end]: %.0f,%.0f-%.0f,%.0f", camera.getTechnicName().c_str(), dirtyRect.x0,
        dirtyRect.y0, dirtyRect.x1, dirtyRect.y1);
}

bool RenderCameraCache::followViewport(const EngineModel::Camera& camera) {
    const Math::Vector2f position = toWholePixels(camera.getViewportPosition());
    const Math::Vector2f size = toWholePixels(camera.getViewportSize());
    if (position == viewportPosition && size == viewportSize)
        return false;
    viewportPosition = position;
    viewportSize = size;
    // project() works with these two, so they must be current before the first drawable of the
    // pass is processed.
    viewportHalfSize = size * 0.5F;
    viewportCentre = position + viewportHalfSize;
    return true;
}

void RenderCameraCache::processDrawable(const RenderOpenGL& render, const DrawState& state, DrawItem& item) {
    DrawableRecord& record = obtainRecord(*item.drawableCache);
    // Read before followOrder(), which stores the current pass in the record.
    const bool isNew = record.pass == 0;
    const bool isMoved = followPlace(record, state, item);
    const bool isDirty = isNew || render.isDrawableDirty(*item.drawableCache);
    // Its group decides its place in the order, and the group's leader how it looks.
    const bool isRegrouped =
        followGroup(record, item) || (item.leader != nullptr && render.isDrawableDirty(*item.leader));
    followOrder(record);

    if (isMoved || isDirty || isRegrouped) {
        // The area it leaves has to be drawn again too, so it is added before the record gets the
        // new one.
        if (!isNew)
            addDirty(record.rect);
        // Looked up only when the drawable itself is dirty, as it walks through the materials. A
        // new one counts as dirty, so the reach is set before its first use.
        if (isDirty)
            record.reach = getReach(*item.drawable);
        record.rect = widened(record.projected, record.reach);
        record.pixels = toWindowBounds(record.rect, render.surfaceHeight);
        addDirty(record.rect);
    }
    // Set in every pass, also when nothing changed, from what the record kept.
    item.bounds = record.pixels;
    if (Logging::Logging::isDebugInfoEnabled())
        logDrawable(isNew ? "new" : isMoved ? "transform" : "dirty", record);
}

// Drawables mostly come in the order of the last pass, and are found without a search.
RenderCameraCache::DrawableRecord& RenderCameraCache::obtainRecord(const RenderDrawableCache& cache) {
    const bool hasLast = lastIndex < records.size();
    // `lastIndex` survives the end of a pass: after A, B, C the record of C points to A, so the
    // first drawable is found without a search as well.
    std::size_t index = hasLast ? records[lastIndex].next : 0;
    // `next` is only a guess. It may be out of range or lead to another drawable after records
    // were dropped, hence both tests.
    if (index >= records.size() || records[index].serial != cache.serial) {
        const auto [entry, isNew] = indexes.try_emplace(cache.serial, records.size());
        index = entry->second;
        if (isNew) {
            records.emplace_back().serial = cache.serial;
            records.back().cache = &cache;
        }
        // Goes by index, since emplace_back() may have moved the records.
        if (hasLast)
            records[lastIndex].next = index;
    }
    lastIndex = index;
    return records[index];
}

void RenderCameraCache::followOrder(DrawableRecord& record) {
    if (record.pass != 0) {
        // Compares places of the last pass: if A, B, C had 0, 1, 2 and now come as A, C, B, then B
        // has 1 after 2 and the order has changed. New drawables don't take part, and dropped ones
        // leave a harmless gap.
        orderChanged = orderChanged || record.order < lastOrder;
        lastOrder = record.order;
    }
    record.pass = pass;
    record.order = passCount++;
}

bool RenderCameraCache::followPlace(DrawableRecord& record, const DrawState& state,
                                    const DrawItem& item) const {
    const BoundingBox bounds = getBounds(*item.drawable);
    const WindowBounds clip = item.isClipMarker ? WindowBounds() : state.getClip(item);
    const bool isModified = item.transformationEntryIndex != 0;
    // The former state counts too: when a modification ends, the matrix may change although the
    // world matrix stays.
    const bool wasModified = std::exchange(record.modified, isModified);
    // False for a new record, so its place is always computed. A changed viewport moves the pixels
    // even under an equal matrix.
    const bool isInSameFrame = record.pass != 0 && !viewportChanged && clip == record.clip;
    // Spares most resting drawables the matrix product; only exact equality may do so.
    if (isInSameFrame && !cameraMoved && !isModified && !wasModified &&
        isIdentical(item.world, record.world) && isIdentical(bounds, record.bounds))
        return false;

    const Math::Matrix4f matrix = state.getWorldViewProjection(item);
    // Nothing is stored when the values are nearly equal. Slow movement is thus measured against
    // the last recorded place and shows once its small steps add up.
    if (isInSameFrame && isSame(item.world, record.world) && isSame(matrix, record.matrix) &&
        isSame(bounds, record.bounds))
        return false;
    record.bounds = bounds;
    record.matrix = matrix;
    record.world = item.world;
    record.clip = clip;
    record.projected = project(bounds, matrix);
    return true;
}

bool RenderCameraCache::followGroup(DrawableRecord& record, const DrawItem& item) {
    const std::uint64_t leader = item.leader != nullptr ? item.leader->serial : 0;
    const bool isOther = leader != record.leader || item.groupId != record.groupId;
    record.leader = leader;
    // Both values are stored on each call, so a change is reported once.
    record.groupId = item.groupId;
    return isOther;
}

// The last record takes the place of a dropped one.
void RenderCameraCache::dropUnseenRecords() {
    // The index stays after a drop, because the record moved into the gap has yet to be looked at.
    for (std::size_t index = 0; index < records.size();) {
        DrawableRecord& record = records[index];
        if (record.pass == pass) {
            ++index;
            continue;
        }
        addDirty(record.rect);
        log("-drawable %p: [untouched] (%.0f,%.0f)-(%.0f,%.0f) -> (%.0f,%.0f)-(%.0f,%.0f)",
            static_cast<const void*>(record.cache), record.rect.x0, record.rect.y0, record.rect.x1,
            record.rect.y1, dirtyRect.x0, dirtyRect.y0, dirtyRect.x1, dirtyRect.y1);
        // Before the erase: when the dropped record is itself the last one, the other order would
        // bring its entry back.
        indexes[records.back().serial] = index;
        indexes.erase(record.serial);
        record = records.back();
        records.pop_back();
    }
}

void RenderCameraCache::endPass(const EngineModel::Camera& camera) {
    // Matching counts mean that each record was reached, provided that a drawable comes once in a
    // pass; then the search is spared.
    if (passCount != records.size())
        dropUnseenRecords();
    // Comes after the drop, so that the areas of dropped drawables are cut as well.
    if (camera.isScissorsEnabled())
        cutToScissor(camera);
    log("endPass: %.0f,%.0f-%.0f,%.0f", dirtyRect.x0, dirtyRect.y0, dirtyRect.x1, dirtyRect.y1);
}

// A camera with a scissor rectangle always draws at least that again.
void RenderCameraCache::cutToScissor(const EngineModel::Camera& camera) {
    const Math::Vector2f& start = camera.getScissorsPosition();
    const Math::Vector2f end = start + camera.getScissorsSize();
    const DirtyRect scissorRect{.x0 = start.x, .y0 = start.y, .x1 = end.x, .y1 = end.y};
    const bool overlaps = !scissorRect.isEmpty() && !dirtyRect.isEmpty() && scissorRect.x0 < dirtyRect.x1 &&
                          scissorRect.x1 > dirtyRect.x0 && scissorRect.y0 < dirtyRect.y1 &&
                          scissorRect.y1 > dirtyRect.y0;
    // With a scissor rectangle from 0,0 to 100,100, damage from 50,50 to 200,200 leaves 50,50 to
    // 100,100. Damage that is empty or lies outside gives the whole scissor rectangle.
    dirtyRect = !overlaps ? scissorRect
                          : DirtyRect{.x0 = std::max(scissorRect.x0, dirtyRect.x0),
                                      .y0 = std::max(scissorRect.y0, dirtyRect.y0),
                                      .x1 = std::min(scissorRect.x1, dirtyRect.x1),
                                      .y1 = std::min(scissorRect.y1, dirtyRect.y1)};
}

void RenderCameraCache::addDirty(const DirtyRect& rect) {
    if (!touches(rect, getViewport()))
        return; // nobody sees it
    // An empty rectangle is replaced, not united: it starts at 0,0, so a first area from 50,50 to
    // 60,60 would grow to the origin.
    dirtyRect = dirtyRect.isEmpty() ? rect : dirtyRect.united(rect);
}

DirtyRect RenderCameraCache::project(const BoundingBox& box, const Math::Matrix4f& matrix) const {
    const BoundingBox projected = projectBox(box, matrix);
    const auto toWindow = [this](const Math::Vector3f& point) {
        // Maps -1 to 1 onto the viewport: at position 100 and size 200 the half size is 100 and
        // the centre 200, so -1 becomes 100 and 1 becomes 300.
        return Math::Vector2f(point.x, point.y) * viewportHalfSize + viewportCentre;
    };
    const Math::Vector2f low = toWindow(projected.minimum);
    const Math::Vector2f high = toWindow(projected.maximum);
    DirtyRect rect{.x0 = low.x, .y0 = low.y, .x1 = high.x, .y1 = high.y};
    widen(rect.x0, rect.x1);
    widen(rect.y0, rect.y1);
    return rect;
}

void RenderCameraCache::logDrawable(const char* what, const DrawableRecord& record) const {
    const auto& [x0, y0, x1, y1] = record.rect;
    const auto& [minimum, maximum] = record.bounds;
    log("+drawable %p: [%s] (%.0f,%.0f)-(%.0f,%.0f) -> (%.0f,%.0f)-(%.0f,%.0f) "
        "aabb: (%.2f,%.2f,%.2f)-(%.2f,%.2f,%.2f)",
        static_cast<const void*>(record.cache), what, x0, y0, x1, y1, dirtyRect.x0, dirtyRect.y0,
        dirtyRect.x1, dirtyRect.y1, minimum.x, minimum.y, minimum.z, maximum.x, maximum.y, maximum.z);
}

} // namespace Mirath::GraphicsEngine
