#pragma once

// What one camera draws in one frame: filled while the scene is walked, drawn afterwards, then emptied for
// the next frame. It owns nothing of the scene model. Render thread.

#include "core/math/matrix.h"
#include "renderer/opengl/rectangles.h"

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Mirath::EngineModel {
class Camera;
class LightSource;
class Node;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class RenderDrawableCache;
class RenderTargetExternalRenderCache;
class RenderTexture2DVideoCache;

// One drawable, as one camera sees it. Matrices "for upload" are transposed for the shader.
struct DrawItem {
    RenderDrawableCache* drawableCache = nullptr;
    Math::Matrix4f cameraWorld;
    Math::Matrix4f world;
    Math::Matrix4f view;
    Math::Matrix4f viewForUpload;
    Math::Matrix4f worldViewProjection;
    Math::Matrix4f worldViewProjectionForUpload;
    std::int32_t clipIndex = -1;              // into the state's clip rectangles
    std::size_t transformationEntryIndex = 0; // 1-based; 0 is none
    WindowBounds bounds;                      // what it covers of the window; known with partial update only
    const RenderDrawableCache* leader = nullptr; // whose material it is merged under; null: drawn by itself
    std::uint32_t groupId = 0;                   // of one that is merged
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
    std::size_t currentTransformationEntry = 0; // during the walk
    std::vector<LightItem> lights;
    Math::Matrix4f batchingViewProjection; // for upload
    std::size_t currentItem = 0;           // while drawing
    std::vector<WindowBounds> clipRectangles;
    std::vector<std::int32_t> openClipRegions; // while the clip rectangles are found

    // What simple clipping leaves of the window for an item of this state.
    [[nodiscard]] WindowBounds getClip(const DrawItem& item) const;

    // Keeps the memory for the next frame.
    void clear();
};

} // namespace Mirath::GraphicsEngine
