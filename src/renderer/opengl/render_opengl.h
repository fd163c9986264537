#pragma once

// The renderer: walks a scene model once for each camera, finds what changed since the last frame, and draws
// that through GPU caches and their prepared commands. One for each layers surface. Everything runs on the
// render thread with the context current.

#include "core/logging/failure_log.h"
#include "core/system/smart_ptr.h"
#include "core/system/systrace.h"
#include "renderer/batching/batcher.h"
#include "renderer/caches/fill_turn.h"
#include "renderer/caches/shared_caches.h"
#include "renderer/gl_loader/multisample_support.h"
#include "renderer/gl_state/gl_bindings.h"
#include "renderer/gl_state/gl_state_tracker.h"
#include "renderer/opengl/camera_look.h"
#include "renderer/opengl/draw_state.h"
#include "renderer/opengl/render.h"
#include "scene_model/nodes/visitor.h"

#include <memory>
#include <vector>

namespace Mirath::GraphicsEngine {

class CameraScissor;
class DirtyRectOverlay;
class RenderDataProvider;

// The extents of the current camera's projection.
struct FrustumExtents {
    float left = 0;
    float right = 0;
    float top = 0;
    float bottom = 0;
    float near = 0;
    float far = 0;
};

class RenderOpenGL : public Render,
                     public EngineModel::Visitor,
                     public EngineModel::RenderTargetVisitor,
                     public GLBindings {
public:
    explicit RenderOpenGL(const System::SmartPtr<RenderDataProvider>& provider);
    ~RenderOpenGL() override;

    // Render.
    bool isFeatureSupported(unsigned feature) override;
    void initInContext() override;
    void resetDamageState() override { historyValid = false; }
    void draw(EngineModel::Node& root, EngineModel::Camera* camera) override;
    void draw(EngineModel::Node& root, const CameraList& cameras) override;
    void getFrameBuffer(EngineModel::GraphicBuffer& buffer) override { getFrameBuffer(0, 0, buffer); }
    void getFrameBuffer(int x, int y, EngineModel::GraphicBuffer& buffer) override;
    Math::Vector2f getViewportSize() override { return viewportSize; }
    void getFrustum(float& left, float& right, float& top, float& bottom, float& near, float& far) override;
    DedicatedRenderCacheBuilder* createDedicatedCacheBuilder() override;

    // The walk over the scene.
    void onGroup(EngineModel::Group& group) override;
    void onGateGroup(EngineModel::GateGroup& group) override;
    void onScene(EngineModel::Scene& scene) override;
    void onDrawable(EngineModel::Drawable& drawable) override;
    void onDirectionalLightSource(EngineModel::DirectionalLightSource& light) override;
    void onPointLightSource(EngineModel::PointLightSource& light) override;
    void onSpotLightSource(EngineModel::SpotLightSource& light) override;
    void onLogGroup(EngineModel::Group& group) override;

    // The target that the current camera draws into.
    void onRenderTargetExternalRender(EngineModel::RenderTargetExternalRender& target) override;
    void onRenderTargetToTexture(EngineModel::RenderTargetToTexture& target) override;
    void onScreenRenderTarget(EngineModel::RenderTarget& target) override;

    // For GPU caches and commands.
    // Of what OpenGL ES does not share or holds this renderer's state: programs, targets, drawables.
    [[nodiscard]] const System::SmartPtr<CacheRegistry>& getOwnCaches() const { return ownCaches; }
    [[nodiscard]] const System::SmartPtr<CacheRegistry>& getSharedCaches() const {
        return sharedCaches.getRegistry();
    }
    // Destroys what model objects have let go of. Each frame begins with it.
    void killDeadCaches();
    [[nodiscard]] GLStateTracker& getStateTracker() { return stateTracker; }
    [[nodiscard]] const MultisampleSupport& getMultisampleSupport() const { return multisampleSupport; }
    [[nodiscard]] const System::SmartPtr<RenderDataProvider>& getRenderDataProvider() const {
        return renderDataProvider;
    }
    [[nodiscard]] bool areProgramBinariesEnabled() const { return programBinariesEnabled; }
    [[nodiscard]] bool hasExtension(const std::string& name) const {
        return glConnectionInfo.extensions.contains(name);
    }
    [[nodiscard]] bool isCompressedFormatSupported(std::uint32_t format) const;
    // For what another surface is uploading. Who asks for a picture gets a whole one, on any thread.
    [[nodiscard]] bool mayWaitForOthers() const { return waitsForOthers || !drawingWindow; }
    // The GPU has to finish this frame before it ends: others read what it draws.
    void requestFence() { fenceRequested = true; }

    // What is being drawn.
    [[nodiscard]] const DrawState* getCurrentDrawState() const { return currentDrawState; }
    [[nodiscard]] EngineModel::Camera* getCurrentCamera() const {
        return currentDrawState ? currentDrawState->camera : nullptr;
    }
    [[nodiscard]] const DrawItem& getCurrentItem() const {
        return currentDrawState->items[currentDrawState->currentItem];
    }
    [[nodiscard]] const LightItem& getLightSource(std::size_t index) const;
    [[nodiscard]] bool isFrontFaceInverted() const;
    [[nodiscard]] bool isDrawableDirty(const RenderDrawableCache& cache) const;
    [[nodiscard]] std::uint64_t getWindowFrame() const { return windowFrame; }

protected:
    DrawState* currentDrawState = nullptr;   // being collected, later being drawn
    std::vector<DrawState*> collectedStates; // in drawing order

    // The phases of a frame, one after the other. `forWindow` is false for a picture of something that is
    // drawn into a texture: it leaves alone what is known of the window's damage.
    void prepareFrame(bool forWindow);
    void collect(EngineModel::Node& root, EngineModel::Camera* camera);
    void drawFrame();
    void dropUndamagedItems();

private:
    friend class Batcher;

    // The steps of drawFrame.
    void updateDamage();
    void calculateDirtyRect();
    void drawCollectedStates(); // leaves it to drawFrame to recycle them
    void visualizeDirtyRect();
    // Where the state is drawn again.
    [[nodiscard]] WindowBounds getDrawnArea(const DrawState& state) const;
    [[nodiscard]] bool tracksDamage() const { return partialUpdateEnabled || dirtyRectVisualization; }

    // The walk.
    void beginCollection(EngineModel::Camera* camera);
    void endCollection();
    void recycleDrawStates();
    [[nodiscard]] EngineModel::Camera* findCamera(EngineModel::Node& node) const;
    [[nodiscard]] bool isVisible(const EngineModel::Node& node) const;
    void collectDrawable(EngineModel::Drawable& drawable);
    void pushTransformationEntry(const EngineModel::Node& node);
    void collectTexturesOf(RenderDrawableCache& cache);
    void collectExternalRenderTargets(EngineModel::Texture2DAttachmentProperty& texture);

    // What completes a draw state.
    void calculateFinalMatrices(DrawState& state);
    void prepareModification(TransformationEntry& entry, const Math::Matrix4f& cameraWorld,
                             const Math::Matrix4f& projection);
    [[nodiscard]] ModifiedView findModifiedView(const DrawState& state, const DrawItem& item);
    void modify(const EngineModel::Node& node, Math::Matrix4f& world, Math::Matrix4f& cameraWorld,
                Math::Matrix4f& projection);
    void calculateClipRectangles(DrawState& state) const;

    // The parts of calculateDirtyRect.
    [[nodiscard]] DirtyRect findChangedArea(DrawState& state);
    void recordDamage(const DirtyRect& changed);

    // One step of the frame: a failure is logged, and what another surface is uploading is drawn later. False
    // when the step was not completed.
    template <typename Step>
    bool tryStep(const char* what, Step step) {
        bool isComplete = true;
        const auto tryIt = [&] {
            try {
                step();
            } catch (const FillTurn::Taken&) {
                isComplete = false;
                leftOutForOthers = true;
            }
        };
        return failures.guard(what, tryIt) && isComplete;
    }

    // The drawing of one state.
    void drawState(DrawState& state);
    void refreshVideoTextures(DrawState& state);
    void refreshExternalRenderTargets(DrawState& state);
    void leaveForeignCode();
    void setupCamera(const EngineModel::Camera& camera, CameraScissor& scissor);
    void bindTargetOf(const EngineModel::Camera& camera);
    void drawItems(DrawState& state, CameraScissor& scissor);
    // Simple clipping takes only the place of such a drawable.
    [[nodiscard]] bool isClipMarker(const RenderDrawableCache& cache) const;
    void setSwapBehavior(bool preserve);

    std::vector<DrawState*> collectingStack; // interrupted by a nested scene
    // Kept from frame to frame with their memory, in the order in which a frame begins them.
    std::vector<std::unique_ptr<DrawState>> drawStates;
    std::size_t usedDrawStates = 0;
    std::uint64_t windowFrame = 0;        // counts the frames drawn for the window
    bool drawingWindow = false;           // this frame is for the window
    std::vector<CameraLook> shownCameras; // on the window in the last frame that tracked damage, in order

    std::vector<std::int32_t> compressedTextureFormats;
    GLStateTracker stateTracker;
    MultisampleSupport multisampleSupport;
    System::SmartPtr<RenderDataProvider> renderDataProvider;
    bool programBinariesEnabled = false; // as the provider said
    bool initialized = false;
    bool fenceRequested = false;
    bool offscreenTargetBound = false;

    FrustumExtents frustum;
    Math::Vector2f viewportSize;

    Batcher batcher;
    Logging::FailureLog failures;
    System::Systrace systrace;
    System::SmartPtr<DirtyRectOverlay> dirtyRectOverlay; // made when it is first shown
    const System::SmartPtr<CacheRegistry> ownCaches{new CacheRegistry};
    SharedCaches sharedCaches;
};

} // namespace Mirath::GraphicsEngine
