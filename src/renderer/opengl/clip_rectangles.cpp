// Simple clipping: drawables that begin a clipping region clip what follows, up to the one that ends it, to
// the rectangle that they cover on the window.

#include "core/math/saturate.h"
#include "renderer/damage/projected_box.h"
#include "renderer/opengl/render_opengl.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"

namespace Mirath::GraphicsEngine {

namespace {

WindowBounds getCoveredArea(const DrawState& state, const DrawItem& item) {
    const EngineModel::Drawable& drawable = *item.drawable;
    const EngineModel::Camera& camera = *state.camera;
    const BoundingBox box =
        projectBox(drawable.hasBoundingBox() ? drawable.getBoundingBox() : BoundingBox::none(),
                   state.getWorldViewProjection(item));
    const Math::Vector2f half = toWholePixels(camera.getViewportSize()) * 0.5F;
    const Math::Vector2f centre = toWholePixels(camera.getViewportPosition()) + half;
    const auto toPixel = [&half, &centre](float position, std::size_t axis) {
        return Math::saturate<std::int32_t>(position * half[axis] + centre[axis] + 0.5F);
    };
    return {.left = toPixel(box.minimum.x, 0),
            .top = toPixel(box.maximum.y, 1),
            .right = toPixel(box.maximum.x, 0),
            .bottom = toPixel(box.minimum.y, 1)};
}

// A region that has nothing in common with the one around it keeps its own area.
WindowBounds clip(const WindowBounds& area, const WindowBounds& outer) {
    const bool isCut = !outer.isEmpty() && !area.isEmpty() && area.overlaps(outer);
    return isCut ? area.intersection(outer) : area;
}

} // namespace

void RenderOpenGL::calculateClipRectangles(DrawState& state) const {
    std::vector<std::int32_t>& open = state.openClipRegions;
    for (DrawItem& item : state.items) {
        if (item.isClipMarker && item.drawable->isSimpleClipStart()) {
            WindowBounds area = getCoveredArea(state, item);
            if (!open.empty())
                area = clip(area, state.clipRectangles[static_cast<std::size_t>(open.back())]);
            open.push_back(static_cast<std::int32_t>(state.clipRectangles.size()));
            state.clipRectangles.push_back(area);
            item.clipIndex = open.back();
        } else if (item.isClipMarker) {
            if (!open.empty())
                open.pop_back();
        } else if (!open.empty()) {
            item.clipIndex = open.back();
        }
    }
}

} // namespace Mirath::GraphicsEngine
