// Finds the part of the window that has to be drawn again, and shows it to whoever asks for that.

#include "renderer/caches/render_drawable_cache.h"
#include "renderer/damage/dirty_rect_overlay.h"
#include "renderer/exception.h"
#include "renderer/opengl/render_camera_cache.h"
#include "renderer/opengl/render_opengl.h"
#include "renderer/opengl/render_target_kinds.h"

#include <algorithm>
#include <cmath>

namespace Mirath::GraphicsEngine {

// Unites the changed areas of the passes that draw on the screen and hands the result to
// recordDamage(). Where the comparison with the former frame can't be relied on, historyValid is
// cleared, which makes recordDamage() take the whole window.
void RenderOpenGL::calculateDirtyRect() {
    DirtyRect changed;
    std::size_t shown = 0;
    for (DrawState* const state : collectedStates) {
        if (!drawsOnScreen(*state->camera))
            continue;
        const DirtyRect rect = findChangedArea(*state);
        if (changed.isEmpty())
            changed = rect;
        else if (!rect.isEmpty())
            changed = changed.united(rect);

        // The n-th pass on the screen uses the n-th entry, so entries are matched by place and not
        // by camera.
        if (shown == shownCameras.size())
            shownCameras.emplace_back();
        if (shownCameras[shown++].follow(*state))
            historyValid = false;
    }
    // Fewer passes than before: with three entries and two passes, shown ends at 2. What the
    // missing pass drew has to be painted over, so the history is given up.
    if (shown != shownCameras.size()) {
        shownCameras.resize(shown);
        historyValid = false;
    }
    recordDamage(changed);
}

DirtyRect RenderOpenGL::findChangedArea(DrawState& state) {
    EngineModel::Camera& camera = *state.camera;
    // A camera without a cache has no former frame to compare with.
    if (!camera.getCache()) {
        camera.setCache(System::SmartPtr<EngineModel::Camera::Cache>(new RenderCameraCache()));
        historyValid = false;
    }
    auto& cache = static_cast<RenderCameraCache&>(*camera.getCache());
    cache.beginPass(camera, state.viewProjection);
    for (std::size_t i = 0; i < state.items.size(); ++i) {
        // Asks for the data of an item three places on, so that it is on its way to the
        // processor's cache when the loop gets there.
        const DrawItem& ahead = state.lookAhead(i, 3);
        prefetch(ahead.drawableCache, sizeof(RenderDrawableCache));
        prefetch(ahead.drawable, sizeof(EngineModel::Node));
        cache.processDrawable(*this, state, state.items[i]);
    }
    cache.endPass(camera);
    // Where drawables overlap, a new order can change pixels though none of the drawables changed
    // itself.
    if (cache.hasOrderChanged())
        historyValid = false;
    return cache.getDirtyRect();
}

// Takes an area with its origin at the bottom left.
void RenderOpenGL::recordDamage(const DirtyRect& changed) {
    const auto width = static_cast<float>(surfaceWidth);
    const auto height = static_cast<float>(surfaceHeight);
    // With several samples a pixel shows what covers only a part of it. Less is an error of rounding.
    constexpr float part = 1.0F / 64;
    // Grows the area to whole pixels but forgives 1/64 of a pixel: x0 = 10.99 gives floor(11.006)
    // = 11 while 10.5 gives 10, and x1 = 20.01 gives ceil(19.994) = 20.
    const DirtyRect pixels{.x0 = std::floor(changed.x0 + part),
                           .y0 = std::floor(changed.y0 + part),
                           .x1 = std::ceil(changed.x1 - part),
                           .y1 = std::ceil(changed.y1 - part)};
    const bool full = pixels.x0 <= 0 && pixels.y0 <= 0 && std::abs(pixels.x1 - pixels.x0) >= width &&
                      std::abs(pixels.y1 - pixels.y0) >= height;
    // Keeps the area within the window and turns y over. In a window 100 high, y0 = 10 and y1 = 30
    // become 70 and 90; the edges swap roles so that y0 stays the smaller.
    const DirtyRect fromTop{.x0 = std::clamp(pixels.x0, 0.0F, width),
                            .y0 = height - std::clamp(pixels.y1, 0.0F, height),
                            .x1 = std::clamp(pixels.x1, 0.0F, width),
                            .y1 = height - std::clamp(pixels.y0, 0.0F, height)};
    try {
        if (historyValid)
            updateDirtyRegion(full, fromTop);
    } catch (const Exception&) {
        historyValid = false; // the buffer is older than what is known of former frames
    }
    // Reached with a history that was broken before or by the exception above; either way the
    // whole window counts as changed.
    if (!historyValid)
        updateDirtyRegion(true, {.x0 = 0, .y0 = 0, .x1 = width, .y1 = height});
}

void RenderOpenGL::visualizeDirtyRect() {
    // The overlay belongs in the window, which is framebuffer 0, also when an offscreen target is
    // still bound.
    if (offscreenTargetBound)
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    if (!dirtyRectOverlay)
        dirtyRectOverlay.reset(new DirtyRectOverlay(*this));
    dirtyRectOverlay->draw(surfaceWidth, surfaceHeight);
}

} // namespace Mirath::GraphicsEngine
