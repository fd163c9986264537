#pragma once

// The render side of one surface, which owns it: it knows which visual layers wait or animate, turns them
// into the scene of the next frame, and gives them what they share. It has no lock; its callers hold the
// model lock.

#include "core/logging/failure_log.h"
#include "core/system/non_copyable.h"
#include "scene_model/properties/render_side.h"
#include "shader_generation/builtin_programs/program_property_manager.h"
#include "shader_generation/builtin_programs/program_storages.h"
#include "ui/base/layer_queue.h"
#include "ui/frame/picking.h"
#include "ui/frame/screenshot.h"
#include "ui/frame/surface_listeners.h"
#include "ui/visual_layers/materials/shared_states.h"
#include "ui/visual_layers/owed_values.h"

#include <unordered_set>
#include <vector>

namespace Mirath::UIEngine {

class CachedProgramGenerator;
class GlyphAtlasCache;
class Magnifier;
class MagnifierInfo;
class TransitionMaterial;
struct MagnifierConfiguration;

class VisualLogic : private System::NonCopyable {
public:
    using Camera = EngineModel::Camera;
    using AttachmentTexture = EngineModel::Texture2DAttachmentProperty;
    using Lights = std::vector<SmartPtr<EngineModel::LightSource>>;
    using Modification = SmartPtr<EngineModel::TransformationModification>;

    explicit VisualLogic(LayersSurface* surface);
    ~VisualLogic();

    // visual_logic.cpp: from the surface and its glue logic
    [[nodiscard]] LayersSurface* getSurface() const { return surface; }
    [[nodiscard]] EngineModel::RenderSide::Id getRenderSide() const { return renderSide.getId(); }
    void setSingleThreadMode(bool enabled) { singleThreadMode = enabled; }
    // With the new context current.
    void prepareForContext();
    void attachVisualLayer(const SmartPtr<VisualLayer>& layer);
    void addRootLayer(const SmartPtr<VisualLayer>& layer);
    // The partners of the two layers and the size, since the render side may not read the surface's own.
    void setSurfaceLayers(const SmartPtr<VisualLayer>& root, const SmartPtr<VisualLayerCamera>& camera);
    void setSurfaceSize(const Vector2f& size) { surfaceSize = size; }
    [[nodiscard]] const Vector2f& getSurfaceSize() const { return surfaceSize; }
    // Partners of widget layers that have ended; they end on the thread that draws.
    void takeReleasedLayers(const std::vector<SmartPtr<VisualLayer>>& layers);
    // Ends them here and now, since there is no next frame.
    void endReleasedLayers() { layersToRelease.clear(); }
    void takeChangesDrawnCallbacks(const ChangesDrawnCallbacks& callbacks);
    void setCameraLayers(const std::vector<SmartPtr<WidgetLayerCamera>>& layers);
    void syncLights(const Lights& lights);
    void setFpsIndicatorVisible(bool shown) { fpsIndicatorVisible = shown; }
    [[nodiscard]] bool isFpsIndicatorVisible() const { return fpsIndicatorVisible; }
    void setFpsIndicator(const SmartPtr<FPSIndicator>& indicator) { fpsIndicator = indicator; }
    [[nodiscard]] SmartPtr<FPSIndicator> getFpsIndicator() const { return fpsIndicator; }
    void setMagnifierConfiguration(const MagnifierConfiguration& configuration);
    void setMagnifierPosition(const Vector2f& position);
    void setMagnifierVisible(bool shown);

    // visual_logic.cpp: the frame
    void enlistLayer(VisualLayer* layer);
    void addAnimatedLayer(VisualLayer* layer);
    // Forgets a layer that ends, also where it waits for a synchronisation.
    void removeAnimatedLayer(VisualLayer* layer);
    void animate(const Duration& frameTime, const Duration& now, AnimatorList& changed);
    void interruptAnimations(AnimatorList& changed);
    // For good, whatever they ask for on a suspension.
    void endAnimations(AnimatorList& changed);
    void suspendAnimations(AnimatorList& changed);
    void resumeAnimations(AnimatorList& changed);
    // Appends those who want to hear when this frame is drawn.
    void syncVisualAndRenderModels(ChangesDrawnCallbacks& drawnCallbacks);
    // What the frame draws; only the thread that draws changes them.
    [[nodiscard]] const SmartPtr<EngineModel::Group>& getRenderRoot() const { return renderRoot; }
    [[nodiscard]] const std::vector<SmartPtr<Camera>>& getCameras() const { return cameras; }
    [[nodiscard]] static WeakPickHits traceRay(const PickCandidates& candidates, const Ray& ray) {
        return findPickHits(candidates, ray);
    }

    // visual_logic_services.cpp: for visual layers
    [[nodiscard]] Duration getLastUIChangeTime() const;
    [[nodiscard]] bool isSimpleClipping() const { return simpleClipping; }
    // Of the surface's default camera.
    [[nodiscard]] float getViewingDistance() const;
    // Each side from 1 to the largest that a texture may have.
    [[nodiscard]] Vector2i limitToTextureSize(const Vector2f& size) const;
    // The type is a UIProgramPropertyStorage::Kind.
    [[nodiscard]] SmartPtr<UIMaterial> createMaterial(uint32_t type);
    [[nodiscard]] SmartPtr<UIMaterial> createMaterial();
    [[nodiscard]] SharedStates& getSharedStates() { return sharedStates; }
    [[nodiscard]] OwedValues& getOwedValues() { return owedValues; }
    [[nodiscard]] SmartPtr<TransitionMaterial> createTransitionMaterial(uint32_t program);
    [[nodiscard]] SmartPtr<EngineModel::ProgramProperty> getProgram(Material& material,
                                                                    EngineModel::Geometry& geometry);
    [[nodiscard]] SmartPtr<EngineModel::ProgramProperty> getGlyphAtlasProgram(bool luminance);
    [[nodiscard]] GlyphAtlasCache* getGlyphAtlasCache();
    [[nodiscard]] TransitionProgramPropertyStorage& getTransitionProgramStorage() {
        return transitionProgramStorage;
    }
    // Writes no colour.
    [[nodiscard]] static SmartPtr<EngineModel::ColorMaskProperty> createColorMaskProperty();
    [[nodiscard]] static Modification createTransformationModification(uint32_t hint,
                                                                       const Modification& custom);
    // The unit square, which all layers without a shape of their own share.
    [[nodiscard]] const SmartPtr<EngineModel::Geometry>& getDefaultGeometry();
    // From 0 to 1, or centred from -1 to 1.
    [[nodiscard]] static SmartPtr<EngineModel::Geometry> createQuadGeometry(bool centred);

    // visual_logic_screenshots.cpp. A side of `size` below 1 stands for the layer's own. Whether a buffer
    // can take one, the first tells at the call, before the request is queued.
    void requireScreenShotBuffer(const EngineModel::GraphicBuffer& buffer) const;
    void makeScreenShot(VisualLayer* layer, EngineModel::GraphicBuffer* buffer, const Recti& rect,
                        const ScreenShotOptions& options);
    SmartPtr<AttachmentTexture> makeScreenShot(VisualLayer* layer, const Recti& rect, const Vector2i& size,
                                               const ScreenShotOptions& options);
    SmartPtr<AttachmentTexture> renderScreenShot(VisualLayer* layer, const Recti& rect, const Vector2i& size,
                                                 const ScreenShotOptions& options);
    SmartPtr<AttachmentTexture> renderLayerToTexture(VisualLayer* layer, SmartPtr<Camera>* cameraOut,
                                                     int width, int height, bool groupOnly);
    // Draws the layer as if it stood at the origin of the world.
    void renderLayer(VisualLayer* layer, const SmartPtr<Camera>& camera, bool groupOnly);

private:
    class CurrentContext;

    template <typename Visit>
    void forEachAnimatedLayer(Visit visit);
    void announceSynchronizationPhase(bool before);
    void releasePendingLayers();
    void updateCameras();
    void settleOwedValues();
    void synchronizePendingLayers();
    void updateFpsIndicator();
    [[nodiscard]] uint32_t getMaxTextureSize();
    [[nodiscard]] Vector2i getTargetSize(const VisualLayer& layer, const Vector2i& requested) const;
    [[nodiscard]] SmartPtr<Camera> createLayerCamera(const Recti& rect, const Vector2i& targetSize,
                                                     const ScreenShotOptions& options) const;

    const EngineModel::RenderSide renderSide;
    SharedStates sharedStates;
    SmartPtr<EngineModel::Geometry> defaultGeometry;
    uint32_t maxTextureSize = 0;
    LayersSurface* const surface;
    SmartPtr<EngineModel::Group> renderRoot;
    SmartPtr<EngineModel::Group> rootGroup;
    std::unordered_set<VisualLayer*> animatedLayers;
    std::vector<VisualLayer*> steppedLayers; // the animated ones while they are walked
    OwedValues owedValues;
    LayerQueue<VisualLayer> pendingLayers;
    LayerQueue<VisualLayer> synchronizedLayers; // waiting for their `update`
    std::vector<SmartPtr<VisualLayer>> releasedLayers;
    std::vector<SmartPtr<VisualLayer>> rootLayers;
    std::vector<SmartPtr<VisualLayer>> layersToRelease;
    SmartPtr<CachedProgramGenerator> programGenerator;
    SmartPtr<FPSIndicator> fpsIndicator;
    bool fpsIndicatorVisible = false;
    SmartPtr<Magnifier> magnifier;
    SmartPtr<MagnifierInfo> magnifierInfo;
    UIProgramPropertyStorage uiProgramStorage;
    TransitionProgramPropertyStorage transitionProgramStorage;
    ProgramPropertyManager programPropertyManager;
    ChangesDrawnCallbacks changesDrawnCallbacks;
    SmartPtr<EngineModel::Group> fpsNode;
    bool singleThreadMode = false;
    unsigned currentContextDepth = 0;
    bool simpleClipping = false;
    std::vector<SmartPtr<Camera>> cameras;
    std::vector<WeakPtr<VisualLayerCamera>> cameraLayers;
    Lights visualLights;
    Lights renderLights;
    SmartPtr<GlyphAtlasCache> glyphAtlasCache;
    WeakPtr<VisualLayer> surfaceRoot;
    WeakPtr<VisualLayerCamera> defaultCamera;
    Vector2f surfaceSize;
    Logging::FailureLog failures;
};

} // namespace Mirath::UIEngine
