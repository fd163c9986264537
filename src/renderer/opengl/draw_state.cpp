#include "renderer/opengl/draw_state.h"

#include <limits>

namespace Mirath::GraphicsEngine {

WindowBounds DrawState::getClip(const DrawItem& item) const {
    using Limits = std::numeric_limits<std::int32_t>;
    constexpr WindowBounds everything{
        .left = Limits::min(), .top = Limits::max(), .right = Limits::max(), .bottom = Limits::min()};
    return item.clipIndex < 0 ? everything : clipRectangles[static_cast<std::size_t>(item.clipIndex)];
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
