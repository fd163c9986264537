// Draws what was collected: each state in turn, first what its drawables sample, then its camera's picture.

#include "core/logging/log_always.h"
#include "core/math/saturate.h"
#include "renderer/caches/render_drawable_cache.h"
#include "renderer/caches/targets/render_target_external_render_cache.h"
#include "renderer/caches/textures/render_texture_2d_video_cache.h"
#include "renderer/context/gles_library.h"
#include "renderer/exception.h"
#include "renderer/gl_state/saved_gl_state.h"
#include "renderer/opengl/camera_scissor.h"
#include "renderer/opengl/gpu_fence.h"
#include "renderer/opengl/render_opengl.h"
#include "renderer/opengl/render_target_kinds.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/textures/render_target.h"

#include <algorithm>
#include <cmath>

namespace Mirath::GraphicsEngine {

using System::TraceSection;

namespace {

// Position and size are cut to whole pixels each for itself.
WindowBounds toWindowBounds(const Math::Vector2f& position, const Math::Vector2f& size) {
    static constexpr float farthest =
        1e9F; // no window reaches there, and the difference of two fits an integer
    // The fraction goes before the clamp, toward zero, so -0.5 becomes 0 and not -1. Edges at
    // opposite limits lie 2000000000 apart, below the 2147483647 that the subtractions in
    // setupCamera() can hold.
    const auto toPixel = [](float value) {
        return Math::saturate<std::int32_t>(std::clamp(std::trunc(value), -farthest, farthest));
    };
    // Top is the larger y, as OpenGL counts rows from below. With each part cut alone, the size
    // does not depend on where the rectangle begins: x 10.6 and width 100.7 give left 10 and right
    // 110, while cutting the sum 111.3 would make it 101 wide.
    return {.left = toPixel(position.x),
            .top = toPixel(std::trunc(position.y) + std::trunc(size.y)),
            .right = toPixel(std::trunc(position.x) + std::trunc(size.x)),
            .bottom = toPixel(position.y)};
}

// Sets the values to clear with and answers which buffers the camera clears.
GLbitfield prepareClear(const EngineModel::Camera& camera) {
    // Stays 0 for a camera that keeps what its target holds; setupCamera() then leaves out
    // glClear().
    GLbitfield buffers = 0;
    if (camera.isClearColorEnabled()) {
        const Math::Vector4f color = camera.getClearColor().toVector4f();
        glClearColor(color.x, color.y, color.z, color.w);
        buffers |= GL_COLOR_BUFFER_BIT;
    }
    // No depth is set here, so the clear uses the value the context holds.
    if (camera.isClearDepthEnabled())
        buffers |= GL_DEPTH_BUFFER_BIT;
    if (camera.isClearStencilEnabled()) {
        glClearStencil(static_cast<GLint>(camera.getStencilClearValue()));
        buffers |= GL_STENCIL_BUFFER_BIT;
    }
    return buffers;
}

// From a cache to its lists, to their commands, to what these read: each step needs the answer to the one
// before.
[[gnu::always_inline]] inline void prefetchForDrawing(const DrawState& state) {
    // Item 10 has its cache fetched in round 6, its command lists in round 7, their commands in
    // round 8 and what those refer to in round 9, before round 10 draws it. Every stage but the
    // first reads what the one before asked for, so leaving one out brings the wait back.
    const auto cacheAhead = [&state](std::size_t stages) {
        return state.lookAhead(state.currentItem, stages).drawableCache;
    };
    prefetch(cacheAhead(4), sizeof(RenderDrawableCache));
    prefetch(cacheAhead(3)->getCommandLists().data(), cacheLineSize);
    for (const CommandList& list : cacheAhead(2)->getCommandLists())
        list.prefetchCommands();
    for (const CommandList& list : cacheAhead(1)->getCommandLists())
        list.prefetchSubjects();
}

} // namespace

void RenderOpenGL::drawCollectedStates() {
    if (!collectingStack.empty())
        throw Exception(Exception::IllegalState, "drawCollectedStates() should not be called from within "
                                                 "draw states collecting");
    // A camera that fails does not end the loop: the answer of tryStep() only decides about its
    // rendered mark.
    for (DrawState* const state : collectedStates) {
        currentDrawState = state;
        // One that draws only once tries again.
        if (!tryStep("A camera", [this, state] { drawState(*state); }) || leftOutForOthers)
            state->camera->setRendered(false);
    }
    currentDrawState = nullptr;
    // One wait serves all cameras, after the last has issued its commands. The request is dropped
    // whatever the answer, so a later frame has to ask anew.
    if (fenceRequested && waitForGPU(*this))
        Logging::logAlways(Logging::Priority::Information, "Core", "Synchronization: - sync by ClientWait");
    fenceRequested = false;
}

void RenderOpenGL::drawState(DrawState& state) {
    // What the drawables sample is refreshed before the camera's target is bound, because external
    // targets draw with bindings of their own. The scissor outlives the setup: setupCamera()
    // narrows it before clearing, and drawItems() clips with the same object.
    refreshVideoTextures(state);
    refreshExternalRenderTargets(state);
    const EngineModel::Camera& camera = *state.camera;
    CameraScissor scissor(toWindowBounds(camera.getViewportPosition(), camera.getViewportSize()));
    setupCamera(camera, scissor);
    drawItems(state, scissor);
}

void RenderOpenGL::refreshVideoTextures(DrawState& state) {
    const TraceSection section(systrace, "ZEL: refresh video textures");
    // Each texture is a step of its own and the answer is not looked at, so one that fails holds
    // up neither the others nor the camera.
    for (RenderTexture2DVideoCache* const texture : state.videoTextures)
        tryStep("A video texture", [&] { texture->refresh(*this, 0); });
}

void RenderOpenGL::refreshExternalRenderTargets(DrawState& state) {
    const TraceSection section(systrace, "ZEL: refresh extenral render targets");
    if (state.externalRenderTargets.empty())
        return;
    const SavedGLState savedState;
    resetGLBindings();
    bool isFramebufferBound = false;
    for (RenderTargetExternalRenderCache* const target : state.externalRenderTargets) {
        bool hasDrawn = true; // one that fails may have begun
        tryStep("An external render target", [&] { hasDrawn = target->drawExternal(*this); });
        // One target that drew is enough for the whole list. If drawExternal() throws, its
        // assignment is skipped and the true set beforehand counts.
        isFramebufferBound = isFramebufferBound || hasDrawn;
        // Done after each target and not once at the end, so that none starts with what another
        // left behind.
        leaveForeignCode();
    }
    savedState.restore(isFramebufferBound);
}

// The application's own code may leave anything behind.
void RenderOpenGL::leaveForeignCode() {
    // The vertex array goes first, because the element array buffer binding belongs to whichever
    // one is bound. With the application's still in place, a reset of that binding would change
    // the application's object.
    if (getLoadedVersion() == GLESVersion3)
        glBindVertexArray(0);
    else if (hasExtension("GL_OES_vertex_array_object"))
        glBindVertexArrayOES(0);
    resetGLBindings();
    glDisable(GL_SCISSOR_TEST);
    stateTracker.reapply<GLState::LineWidth>();
    stateTracker.reapply<GLState::Dithering>();
}

void RenderOpenGL::setupCamera(const EngineModel::Camera& camera, CameraScissor& scissor) {
    const TraceSection section(systrace, "ZEL: setup camera");
    // Has to come before the clear, which works on the framebuffer bound at that moment.
    bindTargetOf(camera);
    // Clearing obeys the masks, which drawables of the camera before may have changed.
    stateTracker.restoreUnrequested();
    glStencilMask(0xFF);
    const GLbitfield clearedBuffers = prepareClear(camera);
    setSwapBehavior(bufferPreserved);

    // The scissor gets all its limits before glClear(), which obeys the scissor test but not the
    // viewport. Otherwise a partial update would wipe parts of the window that it does not draw
    // again.
    if (drawingWindow && partialUpdateEnabled && drawsOnScreen(camera)) {
        scissor.limitTo(toWindowBounds(scissorRect));
        // A frame that may have to be drawn again could not take its region back.
        if (waitsForOthers || !getSharedCaches()->isShared())
            callDamageRegionCallback(scissorRect.x, scissorRect.y, scissorRect.width, scissorRect.height);
    }
    if (camera.isScissorsEnabled())
        scissor.limitTo(toWindowBounds(camera.getScissorsPosition(), camera.getScissorsSize()));
    if (clearedBuffers != 0)
        glClear(clearedBuffers);

    // The member keeps the size with its fractions; only the viewport gets whole pixels.
    viewportSize = camera.getViewportSize();
    const WindowBounds viewport = toWindowBounds(camera.getViewportPosition(), viewportSize);
    glViewport(viewport.left, viewport.bottom, viewport.right - viewport.left,
               viewport.top - viewport.bottom);
}

void RenderOpenGL::bindTargetOf(const EngineModel::Camera& camera) {
    const System::SmartPtr<EngineModel::RenderTarget>& target = camera.getRenderTarget();
    offscreenTargetBound = target.get() != nullptr;
    if (target)
        target->accept(*this);
    else
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void RenderOpenGL::drawItems(DrawState& state, CameraScissor& scissor) {
    const TraceSection section(systrace, "ZEL: draw drawables");
    // A picture for somebody else leaves the marks of what changed for the window.
    const bool marksDamage = drawingWindow && partialUpdateEnabled;
    const bool showsDamage = drawingWindow && dirtyRectVisualization;
    std::int32_t clipIndex = -1;
    for (state.currentItem = 0; state.currentItem < state.items.size(); ++state.currentItem) {
        prefetchForDrawing(state);
        const DrawItem& item = state.items[state.currentItem];
        // Markers are skipped after the prefetch, so that no later item misses a stage, and before
        // the clip is compared, so that a marker never switches the scissor.
        if (item.isClipMarker)
            continue;
        // Neighbours with the same clip share one change. Indices -1, -1, 0, 0, -1 touch the
        // scissor twice: clipTo() at the third item and endClipping() at the fifth.
        if (item.clipIndex != clipIndex) {
            clipIndex = item.clipIndex;
            if (clipIndex < 0)
                scissor.endClipping();
            else
                scissor.clipTo(state.clipRectangles[static_cast<std::size_t>(clipIndex)]);
        }
        tryStep("A drawable", [&] { item.drawableCache->draw(*this, marksDamage, showsDamage); });
    }
}

bool RenderOpenGL::isClipMarker(const RenderDrawableCache& cache) const {
    const EngineModel::Drawable* const drawable = cache.getDrawable();
    // With simpleClipping off the answer is false, whatever the drawable is marked as. A cache
    // without a drawable is no marker either.
    return simpleClipping && drawable != nullptr &&
           (drawable->isSimpleClipStart() || drawable->isSimpleClipEnd());
}

} // namespace Mirath::GraphicsEngine
