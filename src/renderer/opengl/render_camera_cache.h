#pragma once

// What a camera that draws on the window showed in the last frame. Comparing it with the coming frame gives
// the area that has to be drawn again. Its camera owns it; used on the render thread.

#include "core/math/matrix.h"
#include "core/math/vector.h"
#include "core/system/bounding_box.h"
#include "renderer/opengl/rectangles.h"
#include "scene_model/nodes/camera.h"

#include <cstdint>
#include <unordered_map>

namespace Mirath::GraphicsEngine {

class RenderDrawableCache;
class RenderOpenGL;
struct DrawItem;

class RenderCameraCache final : public EngineModel::Camera::Cache {
public:
    // One pass for each frame: begin, every drawable in drawing order, end. Then getDirtyRect() is the
    // changed area in window pixels, origin at the bottom left.
    void beginPass(const EngineModel::Camera& camera);
    // Also notes in the item what it covers of the window.
    void processDrawable(const RenderOpenGL& render, DrawItem& item, const WindowBounds& clip);
    void endPass();

    [[nodiscard]] const DirtyRect& getDirtyRect() const { return dirtyRect; }
    // Whether the drawables that were there before are now drawn in another order.
    [[nodiscard]] bool hasOrderChanged() const { return orderChanged; }

private:
    struct DrawableRecord {
        const RenderDrawableCache* cache = nullptr; // for the log; it may be gone
        bool touched = false;                       // seen in this pass
        BoundingBox bounds = BoundingBox::none();
        Math::Matrix4f matrix; // to the viewport
        Math::Matrix4f world;  // lights shine on it there
        WindowBounds clip;
        std::uint64_t leader = 0; // its serial number
        std::uint32_t groupId = 0;
        DirtyRect rect;
        std::size_t order = 0; // its place in the pass
    };

    [[nodiscard]] DirtyRect getViewport() const {
        return {.x0 = viewportPosition.x,
                .y0 = viewportPosition.y,
                .x1 = viewportPosition.x + viewportSize.x,
                .y1 = viewportPosition.y + viewportSize.y};
    }
    // Whether it is another one.
    bool followViewport(const EngineModel::Camera& camera);
    void followFlags(const EngineModel::Camera& camera);
    void followOrder(DrawableRecord& record);
    void cutToScissor();
    void addDirty(const DirtyRect& rect);
    [[nodiscard]] DirtyRect project(const BoundingBox& box, const Math::Matrix4f& matrix) const;
    void logDrawable(const char* what, const DrawableRecord& record) const;

    Math::Vector2f viewportPosition;
    Math::Vector2f viewportCentre;
    Math::Vector2f viewportSize;
    Math::Vector2f viewportHalfSize;
    bool clearColorEnabled = false;
    DirtyRect scissorRect;
    bool scissorEnabled = false;
    DirtyRect dirtyRect;
    bool firstPass = true;
    bool viewportChanged = false; // in this pass
    bool orderChanged = false;
    std::size_t passCount = 0; // drawables seen in this pass
    std::size_t lastOrder = 0; // the former place of the last known drawable in this pass
    std::unordered_map<std::uint64_t, DrawableRecord> records; // by the drawable cache's serial number
};

} // namespace Mirath::GraphicsEngine
