#pragma once

// What one camera draws in one frame: filled while the scene is walked, drawn afterwards, then emptied for
// the next frame. It owns nothing of the scene model. Render thread.

#include "core/math/matrix.h"
#include "renderer/opengl/rectangles.h"
#include "renderer/prefetch.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace Mirath::EngineModel {
class Camera;
class Drawable;
class LightSource;
class Node;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class RenderDrawableCache;
class RenderTargetExternalRenderCache;
class RenderTexture2DVideoCache;

// One drawable, as one camera sees it. Most are not drawn by themselves in a frame: the matrices that depend
// on the camera are asked of the state by whoever needs them.
struct DrawItem {
    RenderDrawableCache* drawableCache = nullptr;
    const EngineModel::Drawable* drawable = nullptr;
    Math::Matrix4f world;
    WindowBounds bounds; // what it covers of the window; known with partial update only
    const RenderDrawableCache* leader = nullptr; // whose material it is merged under; null: drawn by itself
    std::uint32_t groupId = 0;                   // of one that is merged
    std::int32_t clipIndex = -1;                 // into the state's clip rectangles
    std::uint32_t transformationEntryIndex = 0;  // 1-based; 0 is none
    std::uint32_t modifiedViewIndex = 0;         // of one with such an entry: into the state's modified views
    bool isClipMarker = false;                   // simple clipping takes only its place
};

// How the camera sees an item below a transformation modification.
struct ModifiedView {
    Math::Matrix4f cameraWorld;
    Math::Matrix4f view;
    Math::Matrix4f worldViewProjection;
};

// A node whose transformation modification changes the camera's matrices for what is below it.
struct TransformationEntry {
    const EngineModel::Node* node = nullptr;
    bool applied = false; // once for all drawables; otherwise each drawable applies it for itself
    Math::Matrix4f world; // the node's own, as modified: the node itself is drawn with it
    Math::Matrix4f view;
    Math::Matrix4f cameraWorld;
    Math::Matrix4f projection;
};

struct LightItem {
    enum Type : std::uint32_t { Directional = 1, Point = 2, Spot = 3 };

    Type type = Directional;
    EngineModel::LightSource* light = nullptr;
};

struct DrawState {
    std::vector<RenderTexture2DVideoCache*> videoTextures; // to refresh before drawing, each once
    std::vector<RenderTargetExternalRenderCache*> externalRenderTargets; // the same
    std::vector<DrawItem> items;
    std::vector<TransformationEntry> transformationEntries;
    EngineModel::Camera* camera = nullptr;
    std::uint32_t currentTransformationEntry = 0; // during the walk
    std::vector<LightItem> lights;
    Math::Matrix4f cameraWorld;
    Math::Matrix4f view;
    Math::Matrix4f viewProjection;
    std::vector<ModifiedView> modifiedViews;
    std::size_t currentItem = 0; // while drawing
    std::vector<WindowBounds> clipRectangles;
    std::vector<std::int32_t> openClipRegions; // while the clip rectangles are found

    // Where the walk of the last frame found its items; they may be gone. The next one mostly meets the same.
    struct Footprint {
        const void* node = nullptr;
        const void* next = nullptr;     // a drawable's cache, a group's list of children
        const void* matrices = nullptr; // of a node that has its own
    };
    std::vector<Footprint> trail;
    std::vector<Footprint> groupTrail; // the same for the groups on its way
    std::size_t groupCount = 0;        // met in this frame

    [[nodiscard]] Math::Matrix4f getWorldViewProjection(const DrawItem& item) const {
        return item.transformationEntryIndex == 0 ? viewProjection * item.world
                                                  : modifiedViews[item.modifiedViewIndex].worldViewProjection;
    }
    [[nodiscard]] const Math::Matrix4f& getView(const DrawItem& item) const {
        return item.transformationEntryIndex == 0 ? view : modifiedViews[item.modifiedViewIndex].view;
    }
    [[nodiscard]] const Math::Matrix4f& getCameraWorld(const DrawItem& item) const {
        return item.transformationEntryIndex == 0 ? cameraWorld
                                                  : modifiedViews[item.modifiedViewIndex].cameraWorld;
    }

    // The item that a loop at `index` reaches after `stages` answers from memory, or the last one.
    [[nodiscard]] const DrawItem& lookAhead(std::size_t index, std::size_t stages) const {
        return items[std::min(index + stages * prefetchDistance, items.size() - 1)];
    }

    // What simple clipping leaves of the window for an item of this state.
    [[nodiscard]] WindowBounds getClip(const DrawItem& item) const {
        return item.clipIndex < 0 ? WindowBounds::everything()
                                  : clipRectangles[static_cast<std::size_t>(item.clipIndex)];
    }

    // Keeps the memory for the next frame.
    void clear();
};

} // namespace Mirath::GraphicsEngine
