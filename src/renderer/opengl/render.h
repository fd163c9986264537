#pragma once

// The renderer as the rest of the engine sees it: it draws a scene model into the context that is current.
// One for each layers surface, which owns it; used on the surface's render thread.

#include "core/math/vector.h"
#include "renderer/damage/damage_history.h"
#include "shader_generation/gl_connection_info.h"

#include "core/system/smart_ptr.h"

#include <functional>
#include <vector>

namespace Mirath::EngineModel {
class Camera;
class GraphicBuffer;
class Node;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class DedicatedRenderCacheBuilder;

// What a device may or may not do; any other number counts as supported.
enum RenderFeature : unsigned {
    PackedDepthStencil = 0,
    MultisampledRenderToTexture = 1,
    NonPowerOfTwoTextures = 2,
    ProgramBinary = 3,
    EglImage = 4,
    FenceSync = 5
};

class Render {
public:
    using GLConnectionInfo = GraphicsEngine::GLConnectionInfo;
    using CameraList = std::vector<System::SmartPtr<EngineModel::Camera>>;
    // Takes x, y, width and height; answers whether the platform took the region.
    using DamageRegionCallback = std::function<bool(int, int, int, int)>;
    using BufferAgeCallback = std::function<bool(int&)>;

    virtual ~Render() = default;

    virtual bool isFeatureSupported(unsigned feature) = 0;
    virtual void initInContext() = 0;
    virtual void resetDamageState() = 0; // the next frame draws the whole surface

    virtual void draw(EngineModel::Node& root, EngineModel::Camera* camera) = 0;
    virtual void draw(EngineModel::Node& root, const CameraList& cameras) = 0;

    // Reads back what was drawn last.
    virtual void getFrameBuffer(EngineModel::GraphicBuffer& buffer) = 0;
    virtual void getFrameBuffer(int x, int y, EngineModel::GraphicBuffer& buffer) = 0;

    virtual Math::Vector2f getViewportSize() = 0;
    virtual void getFrustum(float& left, float& right, float& top, float& bottom, float& near,
                            float& far) = 0;

    // The caller owns the builder.
    virtual DedicatedRenderCacheBuilder* createDedicatedCacheBuilder();

    void initDamageHistory(std::int32_t size, std::int32_t alignment);
    // Takes this frame's changed area (origin at the top left) and finds the area to draw again.
    bool updateDirtyRegion(bool full, const DirtyRect& rect);

    void setDamageRegionCallback(DamageRegionCallback callback) {
        damageRegionCallback = std::move(callback);
    }
    void setBufferAgeCallback(BufferAgeCallback callback) { bufferAgeCallback = std::move(callback); }
    bool callDamageRegionCallback(int x, int y, int width, int height);
    bool callBufferAgeCallback(int& age);

    GLConnectionInfo glConnectionInfo;
    std::int32_t surfaceWidth = 0;
    std::int32_t surfaceHeight = 0;

    // Written by the draw controller before each frame.
    bool partialUpdateEnabled = false;   // draw only what changed
    bool dirtyRectVisualization = false; // show what was drawn again
    bool bufferPreserved = false;        // the back buffer survives each swap
    bool simpleClipping = false;         // clip by scissor rectangles instead of the stencil

    // False on the application's thread: frames of its window leave out what another surface is uploading.
    bool waitsForOthers = true;
    bool leftOutForOthers = false; // in the last frame, which has to be drawn again

    // This frame's damage.
    bool dirtyRectValid = false;
    bool dirtyRectFull = false;
    DirtyRect dirtyRect; // origin at the top left
    bool historyValid = false;
    ScissorRect scissorRect; // the area drawn again

private:
    void redrawWholeSurface();
    void redrawMissedBy(int bufferAge);
    void redrawAllRecorded();

protected:
    DamageHistory damageHistory;
    DamageRegionCallback damageRegionCallback;
    BufferAgeCallback bufferAgeCallback;
};

} // namespace Mirath::GraphicsEngine
