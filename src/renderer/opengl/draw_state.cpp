#include "renderer/opengl/draw_state.h"

namespace Mirath::GraphicsEngine {

WindowBounds DrawState::getClip(const DrawItem& item) const {
    return item.clipIndex < 0 ? WindowBounds::everything()
                              : clipRectangles[static_cast<std::size_t>(item.clipIndex)];
}

void DrawState::clear() {
    videoTextures.clear();
    externalRenderTargets.clear();
    items.clear();
    transformationEntries.clear();
    camera = nullptr;
    currentTransformationEntry = 0;
    lights.clear();
    currentItem = 0;
    clipRectangles.clear();
    openClipRegions.clear();
}

} // namespace Mirath::GraphicsEngine
