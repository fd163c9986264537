#pragma once

// What a camera that draws on the window showed in the last frame. Comparing it with the coming frame gives
// the area that has to be drawn again. Its camera owns it; used on the render thread.

#include "core/math/matrix.h"
#include "core/math/vector.h"
#include "core/system/bounding_box.h"
#include "renderer/opengl/rectangles.h"
#include "scene_model/nodes/camera.h"

#include <cstddef>
#include <cstdint>
#include <unordered_map>
#include <vector>

namespace Mirath::GraphicsEngine {

class RenderDrawableCache;
class RenderOpenGL;
struct DrawItem;
struct DrawState;

class RenderCameraCache final : public EngineModel::Camera::Cache {
public:
    // One pass for each frame: begin, every drawable in drawing order, end. Then getDirtyRect() is the
    // changed area in window pixels, origin at the bottom left.
    void beginPass(const EngineModel::Camera& camera, const Math::Matrix4f& viewProjection);
    // Also notes in the item what it covers of the window.
    void processDrawable(const RenderOpenGL& render, const DrawState& state, DrawItem& item);
    void endPass(const EngineModel::Camera& camera);

    [[nodiscard]] const DirtyRect& getDirtyRect() const { return dirtyRect; }
    // Whether the drawables that were there before are now drawn in another order.
    [[nodiscard]] bool hasOrderChanged() const { return orderChanged; }

private:
    struct DrawableRecord {
        std::uint64_t serial = 0; // of the drawable's cache
        std::uint64_t pass = 0;   // the last one that saw it; 0 for a new record
        std::size_t order = 0;    // its place in that pass
        std::size_t next = 0;     // where the record that followed it then was
        std::uint64_t leader = 0; // its serial number
        std::uint32_t groupId = 0;
        bool modified = false; // drawn with other matrices than the camera's
        Math::Matrix4f world;  // lights shine on it there
        BoundingBox bounds = BoundingBox::none();
        WindowBounds clip;
        WindowBounds pixels; // `rect`, rounded

        Math::Matrix4f matrix; // to the viewport
        DirtyRect projected;   // the box on the window
        float reach = 0;       // of the shape beyond that
        DirtyRect rect;
        const RenderDrawableCache* cache = nullptr; // for the log; it may be gone
    };

    [[nodiscard]] DirtyRect getViewport() const {
        return {.x0 = viewportPosition.x,
                .y0 = viewportPosition.y,
                .x1 = viewportPosition.x + viewportSize.x,
                .y1 = viewportPosition.y + viewportSize.y};
    }
    // Whether it is another one.
    bool followViewport(const EngineModel::Camera& camera);
    [[nodiscard]] DrawableRecord& obtainRecord(const RenderDrawableCache& cache);
    void followOrder(DrawableRecord& record);
    // Whether these are others than in the last pass.
    bool followPlace(DrawableRecord& record, const DrawState& state, const DrawItem& item) const;
    static bool followGroup(DrawableRecord& record, const DrawItem& item);
    void dropUnseenRecords();
    void cutToScissor(const EngineModel::Camera& camera);
    void addDirty(const DirtyRect& rect);
    [[nodiscard]] DirtyRect project(const BoundingBox& box, const Math::Matrix4f& matrix) const;
    void logDrawable(const char* what, const DrawableRecord& record) const;

    Math::Vector2f viewportPosition;
    Math::Vector2f viewportCentre;
    Math::Vector2f viewportSize;
    Math::Vector2f viewportHalfSize;
    DirtyRect dirtyRect;
    Math::Matrix4f viewProjection;
    std::uint64_t pass = 0;       // counts them
    bool viewportChanged = false; // in this pass
    bool cameraMoved = false;
    bool orderChanged = false;
    std::size_t passCount = 0; // drawables seen in this pass
    std::size_t lastOrder = 0; // the former place of the last known drawable in this pass
    std::size_t lastIndex = 0; // of the record that was seen last
    std::vector<DrawableRecord> records;
    std::unordered_map<std::uint64_t, std::size_t> indexes; // of the records, by their serial numbers
};

} // namespace Mirath::GraphicsEngine
