/*
 * Collects what changes on a surface between frames and turns it into the scene that the next
 * frame draws. Layers wait as plain pointers, entered through enlistLayer and addAnimatedLayer,
 * and removeAnimatedLayer must take them out before they end. While animate steps the animated
 * ones, syncVisualAndRenderModels lets go of released layers, rebuilds cameras and lights and
 * works the queue until it is empty. What is handed over in the meantime is kept in lists for that
 * synchronisation.
 */
#include "ui/frame/visual_logic.h"

#include "renderer/context/context.h"
#include "renderer/opengl/render.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/group.h"
#include "scene_model/nodes/light_source.h"
#include "shader_generation/generated_programs/cached_program_generator.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/text/atlas/glyph_atlas_cache.h"
#include "ui/visual_layers/cameras/visual_layer_camera.h"
#include "ui/visual_layers/cameras/widget_layer_camera.h"
#include "ui/visual_layers/magnifier/magnifier.h"

#include <algorithm>

namespace Mirath::UIEngine {

using EngineModel::Group;

namespace {

// No light is shared between the two sides.
void copyLights(const VisualLogic::Lights& source, VisualLogic::Lights& copies) {
    copies.clear();
    for (const SmartPtr<EngineModel::LightSource>& light : source) {
        copies.push_back(light->clone());
        // The news of a change is handed on with the copy and cleared at the source. It travels in
        // two steps, into visualLights through syncLights and into renderLights with the next
        // synchronisation.
        if (!light->isUpToDate()) {
            light->setUpToDate();
            copies.back()->markChanged();
        }
    }
}

template <typename T>
void append(std::vector<T>& list, const std::vector<T>& more) {
    list.insert(list.end(), more.begin(), more.end());
}

} // namespace

VisualLogic::VisualLogic(LayersSurface* surface)
    : surface(surface),
      rootGroup(new Group),
      magnifier(new Magnifier(MagnifierConfiguration())),
      magnifierInfo(new MagnifierInfo) {}

// Members end in reverse order of declaration, so without these calls the program storages and the
// glyph atlas, which are declared after the layer lists, would be gone before the layers.
VisualLogic::~VisualLogic() {
    // Before what their nodes use.
    releasedLayers.clear();
    rootLayers.clear();
    layersToRelease.clear();
}

void VisualLogic::prepareForContext() {
    simpleClipping = surface->getContext()->getConfiguration().simpleClipping;
    if (!programGenerator)
        programGenerator.reset(new CachedProgramGenerator(
            GraphicsEngine::GLConnectionInfo(surface->getRender()->glConnectionInfo)));
}

void VisualLogic::attachVisualLayer(const SmartPtr<VisualLayer>& layer) {
    if (!layer->getVisualLogic().lock())
        layer->registerInVisualLogic(surface->getVisualLogic());
}

void VisualLogic::addRootLayer(const SmartPtr<VisualLayer>& layer) {
    // Keeps list and scene in step: releasePendingLayers takes a root layer's node out once, so it
    // may be added only once.
    if (std::ranges::count(rootLayers, layer) != 0)
        return;
    rootLayers.push_back(layer);
    rootGroup->addChild(layer->getRootNode(false));
}

void VisualLogic::setSurfaceLayers(const SmartPtr<VisualLayer>& root,
                                   const SmartPtr<VisualLayerCamera>& camera) {
    surfaceRoot = root;
    defaultCamera = camera;
}

void VisualLogic::takeReleasedLayers(const std::vector<SmartPtr<VisualLayer>>& layers) {
    append(layersToRelease, layers);
}

void VisualLogic::takeChangesDrawnCallbacks(const ChangesDrawnCallbacks& callbacks) {
    append(changesDrawnCallbacks, callbacks);
    surface->requestRedraw();
}

void VisualLogic::setCameraLayers(const std::vector<SmartPtr<WidgetLayerCamera>>& layers) {
    cameraLayers.clear();
    for (const SmartPtr<WidgetLayerCamera>& layer : layers)
        cameraLayers.emplace_back(SmartPtr<VisualLayerCamera>(layer->getVisualLayer()));
}

void VisualLogic::syncLights(const Lights& lights) {
    copyLights(lights, visualLights);
}

void VisualLogic::setMagnifierConfiguration(const MagnifierConfiguration& configuration) {
    magnifierInfo->setConfiguration(configuration);
    surface->requestRedraw();
}

void VisualLogic::setMagnifierPosition(const Vector2f& position) {
    magnifierInfo->setPosition(position);
    surface->requestRedraw();
}

void VisualLogic::setMagnifierVisible(bool shown) {
    magnifierInfo->setVisible(shown);
    surface->requestRedraw();
}

void VisualLogic::enlistLayer(VisualLayer* layer) {
    if (layer != nullptr)
        pendingLayers.add(layer, layer->pendingTicket, layer);
    surface->requestRedraw();
}

void VisualLogic::addAnimatedLayer(VisualLayer* layer) {
    animatedLayers.insert(layer);
    surface->requestRedraw();
}

// All three hold plain pointers. A walk in progress needs no word of its own, as it asks
// animatedLayers before each visit.
void VisualLogic::removeAnimatedLayer(VisualLayer* layer) {
    animatedLayers.erase(layer);
    pendingLayers.remove(layer, layer->pendingTicket);
    synchronizedLayers.remove(layer, layer->synchronizedTicket);
}

// A visit runs the application's code, which may make layers come and go. It answers whether the layer stays.
template <typename Visit>
void VisualLogic::forEachAnimatedLayer(Visit visit) {
    // Taking the buffer leaves the member empty, so a walk started from within a visit fills a
    // list of its own. The copy is needed because a visit that adds or removes layers could
    // invalidate the set's iterators. Layers added meanwhile wait for the next walk.
    std::vector<VisualLayer*> layers = std::move(steppedLayers);
    layers.assign(animatedLayers.begin(), animatedLayers.end());
    for (VisualLayer* const layer : layers) {
        // Membership comes first: an earlier visit may have ended this layer, and then the pointer
        // may not be followed.
        if (animatedLayers.contains(layer) && !visit(*layer))
            animatedLayers.erase(layer);
    }
    steppedLayers = std::move(layers); // for its capacity
}

void VisualLogic::animate(const Duration& frameTime, const Duration& now, AnimatorList& changed) {
    bool anotherFrame = false;
    bool transitionRuns = false;
    forEachAnimatedLayer([&](VisualLayer& layer) {
        const auto result = layer.animate(frameTime, now, changed);
        // The two answers are independent: a last step that applied a value but leaves nothing
        // active takes the layer out of the set and still asks for one more frame.
        anotherFrame |= result.applied;
        // A transition moves its own scene, of which no layer hears.
        transitionRuns |= result.active && layer.isVisible() && layer.hasTransitionAnimator();
        return result.active;
    });
    if (anotherFrame)
        surface->requestAnimationFrame();
    if (transitionRuns)
        surface->requestRedraw();
}

void VisualLogic::interruptAnimations(AnimatorList& changed) {
    // The answer is turned round: a layer that returns true here leaves the set.
    forEachAnimatedLayer([&](VisualLayer& layer) { return !layer.interruptAnimations(changed); });
}

void VisualLogic::endAnimations(AnimatorList& changed) {
    forEachAnimatedLayer([&](VisualLayer& layer) {
        failures.guard("the end of a layer's animations", [&] {
            layer.settleImplicitAnimations();
            layer.removeAllAnimations();
            layer.interruptAnimations(changed);
        });
        return false;
    });
    settleOwedValues();
}

// The animation that was to bring one may have ended without a word to its layer.
void VisualLogic::settleOwedValues() {
    if (owedValues.settle(animatedLayers, getRenderSide()))
        surface->requestRedraw();
}

void VisualLogic::suspendAnimations(AnimatorList& changed) {
    forEachAnimatedLayer([&](VisualLayer& layer) {
        layer.suspendAnimations(changed);
        return true;
    });
}

void VisualLogic::resumeAnimations(AnimatorList& changed) {
    forEachAnimatedLayer([&](VisualLayer& layer) {
        layer.resumeAnimations(changed);
        return true;
    });
}

void VisualLogic::syncVisualAndRenderModels(ChangesDrawnCallbacks& drawnCallbacks) {
    // Taken over first, so that a callback handed in while this synchronisation runs waits for the
    // next one.
    append(drawnCallbacks, changesDrawnCallbacks);
    changesDrawnCallbacks.clear();
    releasePendingLayers();
    announceSynchronizationPhase(true);
    // getRenderRoot gives null until the first synchronisation has passed here; root layers may
    // have joined rootGroup before.
    if (!renderRoot) {
        renderRoot.reset(new Group);
        renderRoot->addChild(rootGroup);
    }
    updateCameras();
    copyLights(visualLights, renderLights);
    // Gives up what releasePendingLayers moved here, after the transitions have heard of the old
    // page and before the waiting layers are synchronised.
    releasedLayers.clear();
    settleOwedValues();
    synchronizePendingLayers();
    if (glyphAtlasCache) // no text layer may be left to evict the glyphs of those that have ended
        failures.guard("the glyph atlas", [this] { glyphAtlasCache->validate(); });
    failures.guard("the frame-rate indicator", [this] { updateFpsIndicator(); });
    announceSynchronizationPhase(false);
    failures.guard("the magnifier", [this] {
        syncMagnifier(*magnifier, *magnifierInfo, *this, surfaceRoot.lock().get(), *rootGroup);
    });
}

// A transition takes the picture of the old page before the changes are applied, and of the new one after.
void VisualLogic::announceSynchronizationPhase(bool before) {
    forEachAnimatedLayer([&](VisualLayer& layer) {
        if (layer.hasTransitionAnimator())
            failures.guard("a layer's transition", [&] { layer.onSynchronizationPhase(before); });
        return true;
    });
}

void VisualLogic::releasePendingLayers() {
    for (const SmartPtr<VisualLayer>& layer : layersToRelease) {
        // The queue would otherwise keep a plain pointer to a layer that may end during this
        // synchronisation.
        if (layer)
            pendingLayers.remove(layer.get(), layer->pendingTicket);
        if (std::erase(rootLayers, layer) != 0)
            rootGroup->removeChild(layer->getRootNode(false));
    }
    append(releasedLayers, layersToRelease);
    layersToRelease.clear();
}

void VisualLogic::updateCameras() {
    cameras.clear();
    for (const WeakPtr<VisualLayerCamera>& weak : cameraLayers) {
        // Ended and hidden camera layers are passed over, so of three with the second hidden two
        // cameras remain, in the order given. The list holds strong references until the next
        // rebuild.
        const SmartPtr<VisualLayerCamera> layer = weak.lock();
        if (layer && layer->isVisible())
            cameras.push_back(layer->getCamera());
    }
}

// A layer's synchronisation may enlist others, its parent above all.
void VisualLogic::synchronizePendingLayers() {
    pendingLayers.forEach([](VisualLayer* layer) { layer->prepareSynchronization(); });
    const auto lookAhead = [](const void* /*address*/, const VisualLayer* layer, std::size_t stage) {
        layer->prefetchForMove(stage);
    };
    // Repeats until no synchronisation enlists anything more; layers that kept enlisting each
    // other would never let the frame go on.
    while (!pendingLayers.isEmpty()) {
        pendingLayers.takeEach<VisualLayer::prefetchStages>(lookAhead, [this](VisualLayer* layer) {
            if (!failures.guard("a layer", [layer] { layer->synchronize(); }))
                layer->finishSynchronization();
            if (layer->materialDirty) // a plain move changes no program
                synchronizedLayers.add(layer, layer->synchronizedTicket, layer);
        });
    }
    // Programs come once the whole queue is done, so an update does not run while other layers
    // still wait to be synchronised.
    synchronizedLayers.takeEach(
        [this](VisualLayer* layer) { failures.guard("a layer's program", [layer] { layer->update(); }); });
}

void VisualLogic::updateFpsIndicator() {
    const SmartPtr<FPSIndicator> indicator = fpsIndicator; // it may take itself off the surface
    const SmartPtr<Group> node =
        fpsIndicatorVisible && indicator
            ? indicator->updateNode(surface->getFpsInformation(), toPixels(surfaceSize))
            : nullptr;
    // Equal means the same node as before, or none before and none now. Otherwise the old one
    // leaves before the new one joins, and fpsNode records which child rootGroup holds.
    if (node == fpsNode)
        return;
    if (fpsNode)
        rootGroup->removeChild(fpsNode);
    if (node)
        rootGroup->addChild(node);
    fpsNode = node;
}

} // namespace Mirath::UIEngine
