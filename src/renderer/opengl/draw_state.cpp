/*
 * Empties what a camera collected in one frame but leaves both trails, since the next walk looks
 * for its items where the last one found them.
 */
#include "renderer/opengl/draw_state.h"

namespace Mirath::GraphicsEngine {

void DrawState::clear() {
    videoTextures.clear();
    externalRenderTargets.clear();
    items.clear();
    groupCount = 0;
    transformationEntries.clear();
    modifiedViews.clear();
    camera = nullptr;
    currentTransformationEntry = 0;
    lights.clear();
    currentItem = 0;
    clipRectangles.clear();
    openClipRegions.clear();
}

} // namespace Mirath::GraphicsEngine
