/*
 * Records a drawable's materials and geometry as command lists and replays those of the current
 * camera's technic. validate() passes quickly while the recording epoch stands still; otherwise
 * check() holds the lists against the model and build() makes them anew if they are stale. Beside
 * this runs the damage tracking: markDamage() settles before drawing whether the drawable changed
 * in a frame, and markDrawn() clears afterwards what was shown.
 */
#include "renderer/caches/render_drawable_cache.h"

#include "renderer/commands/bounds_overlay.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/geometry/buffer.h"
#include "scene_model/geometry/geometry.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/properties/material.h"

#include <algorithm>
#include <utility>

namespace Mirath::GraphicsEngine {

namespace {

// Vertex buffers in order, then the index buffer; a part counts through its composite. Null and
// other kinds of buffers add nothing. The pointers serve only to compare one list with a later
// one.
std::vector<const EngineModel::Cache*> getBufferCaches(const EngineModel::Geometry& geometry) {
    std::vector<const EngineModel::Cache*> caches;
    const auto add = [&caches](const EngineModel::Buffer* buffer) {
        if (const auto* const solid = dynamic_cast<const EngineModel::SolidBufferStrategy*>(buffer))
            caches.push_back(solid->getCache().get());
        else if (const auto* const part = dynamic_cast<const EngineModel::PartVertexBuffer*>(buffer))
            if (const auto composite = part->getCompositeBuffer())
                caches.push_back(composite->getCache().get());
    };
    for (std::size_t i = 0; i < geometry.getBuffersCount(); ++i)
        add(geometry.getBuffer(i).get());
    add(geometry.getIndexBuffer().get());
    return caches;
}

} // namespace

RenderDrawableCache::RenderDrawableCache(RenderOpenGL& render, EngineModel::Drawable& drawable)
    : ModelCache(render, drawable) {}

RenderDrawableCache::~RenderDrawableCache() = default;

void RenderDrawableCache::check(RenderOpenGL& render) {
    const std::uint64_t epoch = EngineModel::RecordingEpoch::get();
    if (!isUpToDate() || haveBuffersTradedCaches())
        invalidate();
    // Set only after isUpToDate(), which takes an equal epoch as proof and would skip the lists.
    // The value was read at the start, so an advance in the meantime, as by a program cache's
    // invalidate(), brings the next validate() here again.
    checkedEpoch = epoch;
    if (render.getCurrentCamera() != nullptr)
        validateWith(render, [this, &render] { build(render); });
}

void RenderDrawableCache::build(RenderOpenGL& render) {
    discardLists();
    rebuilt = true;
    // Noted before the buffers are read: a swap during the build then makes the count differ, and
    // the next check compares the caches.
    swapCount = EngineModel::SolidBufferStrategy::getSwapCount();
    const EngineModel::SmartPtr<EngineModel::Geometry> geometry = model->getGeometry();
    if (!geometry)
        return;
    SampledTextures found;
    // An empty geometry gets no lists, but its buffer caches are still noted below.
    if (geometry->getCount() != 0) {
        for (const auto& material : model->getMaterials())
            addList(CommandList(render, *material, *geometry, found));
    }
    if (!found.attachments.empty() || !found.videoTextures.empty())
        sampled = std::make_unique<const SampledTextures>(std::move(found));
    bufferCaches = getBufferCaches(*geometry);
}

// Buffers are swapped rarely, and then mostly those of others.
bool RenderDrawableCache::haveBuffersTradedCaches() {
    const std::uint64_t count = EngineModel::SolidBufferStrategy::getSwapCount();
    // With 7 noted and 7 now, nothing was swapped anywhere. With 9 now, 9 is noted and the caches
    // are compared, once for both swaps.
    if (std::exchange(swapCount, count) == count)
        return false;
    const auto geometry = model->getGeometry();
    return geometry && getBufferCaches(*geometry) != bufferCaches;
}

// A list that fills a buffer comes before those that draw with it.
void RenderDrawableCache::addList(CommandList list) {
    // Keeps the order within both groups: with two filling lists and one drawing list, a third
    // filling list goes to index 2, and a drawing list to the end.
    const auto place = list.hasTransformFeedback()
                           ? std::ranges::find_if_not(commandLists, &CommandList::hasTransformFeedback)
                           : commandLists.end();
    commandLists.insert(place, std::move(list));
}

void RenderDrawableCache::discardLists() {
    commandLists.clear();
    // Ends the references that getMergeSource() gave out.
    mergeSources.clear();
    sampled.reset();
}

// In a later epoch each list is asked. If none is stale, check() notes the new epoch and the lists
// are kept.
bool RenderDrawableCache::isUpToDate() const {
    return isValid() && model != nullptr &&
           (checkedEpoch == EngineModel::RecordingEpoch::get() ||
            std::ranges::all_of(commandLists, &CommandList::isUpToDate));
}

void RenderDrawableCache::forgetObjects() {
    discardLists();
    boundsOverlay.reset();
    invalidate();
}

void RenderDrawableCache::release(RenderOpenGL& render) {
    // The model object is forgotten first; a later draw() then finds no model and returns.
    ModelCache::release(render);
    forgetObjects();
}

void RenderDrawableCache::draw(RenderOpenGL& render, bool dirtyTracking, bool showDirtyBoxes) {
    validate(render);
    if (model == nullptr)
        return;
    // Needs a current camera, although validate() does without one.
    const std::string& technicName = render.getCurrentCamera()->getTechnicName();
    replay(render, technicName);

    // In a frame that is not for the window the changes stay noted, for the window has yet to show
    // them.
    if (!dirtyTracking && !showDirtyBoxes)
        return;
    // Before markDrawn(), which would clear the changed technic that the overlay is told about.
    if (showDirtyBoxes)
        drawBounds(render);
    markDrawn(technicName);
}

void RenderDrawableCache::markDrawn(const std::string& technicName) {
    std::erase(changedTechnics, technicName);
    // The application may have changed it since the frame's damage was found: then it counts in the next one.
    rebuilt = rebuilt && !changedInFrame;
}

const MergeSource& RenderDrawableCache::getMergeSource(const std::string& technicName) {
    const auto known = std::ranges::find(mergeSources, technicName, &MergeSource::getTechnicName);
    // Adding to a forward_list leaves references to its other elements intact. The newest stands
    // in front, where getLastMergeSource() takes it.
    return known != mergeSources.end() ? *known : mergeSources.emplace_front(*model, technicName);
}

void RenderDrawableCache::replay(RenderOpenGL& render, const std::string& technicName) const {
    try {
        for (const CommandList& list : commandLists) {
            if (list.getTechnicName() == technicName)
                list.execute(render);
        }
    } catch (...) {
        // The states that it asked for are not for the next draw.
        render.getStateTracker().dropRequests();
        throw;
    }
}

void RenderDrawableCache::drawBounds(RenderOpenGL& render) {
    if (!model->hasBoundingBox())
        return;
    if (!boundsOverlay)
        boundsOverlay = std::make_unique<BoundsOverlay>(render);
    boundsOverlay->draw(model->getBoundingBox(), hasChanged());
}

bool RenderDrawableCache::hasNewContent() const {
    return !isUpToDate() || (model != nullptr && model->isContentChanged());
}

void RenderDrawableCache::markDamage(std::uint64_t frame, const std::string& technicName) {
    if (model != nullptr && model->hasChangedTechnics())
        model->takeChangedTechnics(changedTechnics);
    const bool changed = rebuilt || hasNewContent() ||
                         std::ranges::find(changedTechnics, technicName) != changedTechnics.end();
    // Several cameras may draw it in one frame.
    changedInFrame = changed || (damageFrame == frame && changedInFrame);
    // Set last, since the line above needs the earlier frame. If one camera finds a change in
    // frame 5, a second camera whose technic is unchanged keeps it true; in frame 6 the old result
    // no longer counts.
    damageFrame = frame;
}

} // namespace Mirath::GraphicsEngine
