// The phases of a frame, in their order.

#include "renderer/opengl/render_opengl.h"
#include "renderer/opengl/render_target_kinds.h"
#include "scene_model/nodes/camera.h"

#include <algorithm>

namespace Mirath::GraphicsEngine {

using System::TraceSection;

void RenderOpenGL::draw(EngineModel::Node& root, EngineModel::Camera* camera) {
    prepareFrame(camera != nullptr && drawsOnScreen(*camera));
    collect(root, camera);
    drawFrame();
}

void RenderOpenGL::draw(EngineModel::Node& root, const CameraList& cameras) {
    prepareFrame(true);
    for (const System::SmartPtr<EngineModel::Camera>& camera : cameras)
        collect(root, camera.get());
    drawFrame();
}

void RenderOpenGL::prepareFrame(bool forWindow) {
    const TraceSection section(systrace, "ZEL: prepare to draw");
    leftOutForOthers = false;
    recycleDrawStates(); // of a frame that failed: they point to caches that may die now
    const bool isSharing = getSharedCaches()->beginFrame(*this);
    killDeadCaches();
    if (isSharing) {
        // The names that are bound here may be those of other objects by now.
        forgetTextureBindings();
        forgetBufferBindings();
        forgetVertexAttributes();
    }
    drawingWindow = forWindow;
    if (drawingWindow)
        ++windowFrame;
}

void RenderOpenGL::drawFrame() {
    batcher.findGroups(collectedStates);
    updateDamage();
    {
        const TraceSection section(systrace, "ZEL: batching");
        batcher.batch(*this);
    }
    dropUndamagedItems();
    drawCollectedStates();
    if (drawingWindow && dirtyRectVisualization) {
        const TraceSection section(systrace, "ZEL: visualize dirty rect");
        visualizeDirtyRect();
    }
    if (drawingWindow)
        drawStates.resize(usedDrawStates); // those of scenes that have gone
    recycleDrawStates();
    getSharedCaches()->endFrame(*this);
}

void RenderOpenGL::updateDamage() {
    const TraceSection section(systrace, "ZEL: calculate dirty rect");
    if (!drawingWindow) {
        // A picture for somebody else changes nothing on the window, unless a scene within draws there.
        if (std::ranges::any_of(collectedStates,
                                [](const DrawState* state) { return drawsOnScreen(*state->camera); }))
            historyValid = false;
        return;
    }
    if (!tracksDamage()) {
        dirtyRectValid = false;
        historyValid = false; // what this frame changes is not recorded
        return;
    }
    calculateDirtyRect();
}

WindowBounds RenderOpenGL::getDrawnArea(const DrawState& state) const {
    if (!drawingWindow || !partialUpdateEnabled || !drawsOnScreen(*state.camera))
        return WindowBounds::everything();
    return toWindowBounds(scissorRect);
}

void RenderOpenGL::dropUndamagedItems() {
    for (DrawState* const state : collectedStates) {
        const WindowBounds area = getDrawnArea(*state);
        if (area != WindowBounds::everything())
            std::erase_if(state->items, [&area](const DrawItem& item) { return !item.bounds.touches(area); });
    }
}

} // namespace Mirath::GraphicsEngine
