// The walk over the scene: it fills one draw state for the camera it was started with and one for each scene
// on its way. Inner scenes are complete first, since outer ones show their pictures.

#include "core/logging/log_always.h"
#include "core/system/add_once.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/render_drawable_cache.h"
#include "renderer/caches/targets/render_target_external_render_cache.h"
#include "renderer/caches/targets/texture_2d_attachment_cache.h"
#include "renderer/caches/textures/render_texture_2d_video_cache.h"
#include "renderer/opengl/render_opengl.h"
#include "renderer/opengl/render_target_kinds.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "scene_model/nodes/light_source.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/texture_2d_video_property.h"

#include <algorithm>

namespace Mirath::GraphicsEngine {

using System::TraceSection;

namespace {

void visitChildren(const EngineModel::Group& group, EngineModel::Visitor& visitor) {
    for (std::size_t i = 0; i < group.getChildCount(); ++i)
        group.getChild(i)->accept(visitor);
}

// Finds the first camera of the scene that it starts at, outside of the scenes and gate groups within.
class CameraFinder final : public EngineModel::Visitor {
public:
    void onGroup(EngineModel::Group& group) override {
        // Only a scene that is the very first node visited may be entered. From here on, a scene
        // met among the children is passed over, so its camera is not mistaken for that of the
        // outer scene.
        mayEnterScene = false;
        for (std::size_t i = 0; i < group.getChildCount() && found == nullptr; ++i)
            group.getChild(i)->accept(*this);
    }
    // Neither entered nor closed: looking for a camera must not use up the one walk that an open
    // gate allows.
    void onGateGroup(EngineModel::GateGroup&) override {}
    void onScene(EngineModel::Scene& scene) override {
        if (mayEnterScene)
            onGroup(scene);
    }
    void onCamera(EngineModel::Camera& camera) override {
        mayEnterScene = false;
        found = &camera;
    }

    EngineModel::Camera* found = nullptr;

private:
    bool mayEnterScene = true;
};

// Asks for what the walk of the last frame met a little later, and notes this step for the next frame.
template <std::size_t distance, std::size_t nodeSize, std::size_t nextSize>
void followTrail(std::vector<DrawState::Footprint>& trail, std::size_t step, DrawState::Footprint footprint) {
    // The trail still holds the last frame's steps beyond this one. With a distance of 3, step 5
    // asks for entry 8, if there are at least 9. The old addresses may be stale, so they are only
    // passed to prefetch() and not read through.
    if (step + distance < trail.size()) {
        prefetch(trail[step + distance].node, nodeSize);
        prefetch(trail[step + distance].next, nextSize);
        if (const void* const matrices = trail[step + distance].matrices)
            prefetch(matrices, 2 * sizeof(Math::Matrix4f));
    }
    // Steps must count up from 0 without gaps; then a step is at most one past the end, and a
    // single new entry is enough.
    if (step == trail.size())
        trail.emplace_back();
    trail[step] = footprint;
}

void followTrail(DrawState& state, const EngineModel::Drawable& drawable, const RenderDrawableCache& cache) {
    constexpr std::size_t busySize = sizeof(EngineModel::Node) + cacheLineSize;
    // The number of items so far is this drawable's step, so this has to be called before its item
    // is added.
    followTrail<3 * prefetchDistance, busySize, sizeof(cache)>(
        state.trail, state.items.size(), {&drawable, &cache, drawable.getMatricesMemory()});
}

// A layer has three groups above its drawable.
void followTrail(DrawState& state, const EngineModel::Group& group) {
    // Takes the address of the first child's place in the list, which exists only if there is a
    // child.
    const void* const children = group.getChildCount() != 0 ? &group.getChild(0) : nullptr;
    followTrail<6 * prefetchDistance, sizeof(group), 1>(state.groupTrail, state.groupCount++,
                                                        {&group, children, group.getMatricesMemory()});
}

} // namespace

// Starts a walk at the root. Without a camera, the root's own state gathers no drawables and gets
// no final matrices, but scenes on the way still fill states of their own.
void RenderOpenGL::collect(EngineModel::Node& root, EngineModel::Camera* camera) {
    beginCollection(camera);
    {
        const TraceSection section(systrace, "ZEL: collect to current draw state");
        root.accept(*this);
    }
    if (camera != nullptr) {
        const TraceSection section(systrace, "ZEL: calculate final matrices");
        calculateFinalMatrices(*currentDrawState);
    }
    endCollection();
}

void RenderOpenGL::beginCollection(EngineModel::Camera* camera) {
    // Sets the interrupted state aside. When a scene is met while A is being filled, A goes on the
    // stack and a fresh B becomes current; endCollection() brings A back.
    collectingStack.push_back(currentDrawState);
    // The states are held by pointer, so growing this vector does not move those that the stack
    // and collectedStates point to.
    if (usedDrawStates == drawStates.size())
        drawStates.push_back(std::make_unique<DrawState>());
    currentDrawState = drawStates[usedDrawStates++].get();
    currentDrawState->camera = camera;
}

void RenderOpenGL::endCollection() {
    // Without a camera, the walk was only for the scenes on its way.
    if (currentDrawState->camera != nullptr) {
        // Needs the final matrices, which both callers calculate before they end a collection with
        // a camera.
        if (simpleClipping)
            calculateClipRectangles(*currentDrawState);
        // A state is added when its walk ends, so a scene S inside of A gives the order S, A.
        collectedStates.push_back(currentDrawState);
    }
    currentDrawState = collectingStack.back();
    collectingStack.pop_back();
}

// Clears just the states that this frame used. The stack and the current state are reset too,
// since a walk that ended in an exception would leave them set.
void RenderOpenGL::recycleDrawStates() {
    for (std::size_t i = 0; i < usedDrawStates; ++i)
        drawStates[i]->clear();
    usedDrawStates = 0;
    currentDrawState = nullptr;
    collectingStack.clear();
    collectedStates.clear();
}

EngineModel::Camera* RenderOpenGL::findCamera(EngineModel::Node& node) const {
    CameraFinder finder;
    node.accept(finder);
    return finder.found;
}

bool RenderOpenGL::isVisible(const EngineModel::Node& node) const {
    const EngineModel::Camera* const camera = currentDrawState->camera;
    // Without a camera there is nothing to cull against, so the walk goes everywhere to find
    // scenes.
    return camera == nullptr || !camera->isFrustumCullingEnabled() ||
           camera->getFrustum().intersectsBox(node.getWorldBoundingBox());
}

void RenderOpenGL::onGroup(EngineModel::Group& group) {
    if (!isVisible(group))
        return;
    // A modification holds for the group and what is below it. Restoring the outer entry
    // afterwards keeps it from the siblings that follow.
    const std::uint32_t outerEntry = currentDrawState->currentTransformationEntry;
    followTrail(*currentDrawState, group);
    pushTransformationEntry(group);
    visitChildren(group, *this);
    currentDrawState->currentTransformationEntry = outerEntry;
}

void RenderOpenGL::onGateGroup(EngineModel::GateGroup& group) {
    if (!group.isOpen())
        return;
    // Closed before the walk, and even if onGroup() then culls the group. Each opening thus lets
    // one visit through, and another camera that comes later finds it closed unless it was opened
    // again.
    group.close();
    onGroup(group);
}

void RenderOpenGL::onLogGroup(EngineModel::Group& group) {
    onGroup(group);
    Logging::logAlways(Logging::Priority::Information, "Core", "RenderOpenGL::onLogGroup");
}

void RenderOpenGL::onScene(EngineModel::Scene& scene) {
    EngineModel::Camera* const camera = findCamera(scene);
    // A scene without a camera is skipped with all that is in it, inner scenes included. So is one
    // whose camera renders once and has done so.
    if (camera == nullptr || (camera->isRenderOnce() && camera->isRendered()))
        return;
    // Where a scene lies says nothing of where the picture in its target is shown.
    if (!camera->getRenderTarget() && !isVisible(scene))
        return;
    beginCollection(camera);
    pushTransformationEntry(scene);
    visitChildren(scene, *this);
    calculateFinalMatrices(*currentDrawState);
    endCollection();
    // Marked only after the walk has completed, so one that throws leaves a render-once camera to
    // be collected again.
    camera->setRendered();
}

void RenderOpenGL::onDirectionalLightSource(EngineModel::DirectionalLightSource& light) {
    // Lights are not culled, as they may shine on what is visible from outside of the view. They
    // go to the state of the innermost scene being walked, so they do not reach the drawables of
    // an outer one.
    currentDrawState->lights.push_back({LightItem::Directional, &light});
}

void RenderOpenGL::onPointLightSource(EngineModel::PointLightSource& light) {
    currentDrawState->lights.push_back({LightItem::Point, &light});
}

void RenderOpenGL::onSpotLightSource(EngineModel::SpotLightSource& light) {
    currentDrawState->lights.push_back({LightItem::Spot, &light});
}

void RenderOpenGL::onDrawable(EngineModel::Drawable& drawable) {
    const EngineModel::Camera* const camera = currentDrawState->camera;
    // One common bit is enough: masks 0110 and 0100 share a bit and the drawable stays, while 0110
    // and 1000 share none and it is left out.
    if (camera == nullptr || (camera->getObjectVisibilityMask() & drawable.getVisibilityMask()) == 0)
        return;
    // Each drawable is a step of its own, so one that fails is logged and left out while the walk
    // goes on.
    tryStep("A drawable", [&] {
        if (isVisible(drawable))
            collectDrawable(drawable);
    });
}

void RenderOpenGL::collectDrawable(EngineModel::Drawable& drawable) {
    auto& cache = obtainCache(*this, drawable);
    collectTexturesOf(cache); // brings the cache up to date, which counts as a change
    // Damage is recorded only in frames for the window; a picture drawn into a texture must not
    // disturb what is known of it.
    if (drawingWindow && tracksDamage())
        cache.markDamage(windowFrame, currentDrawState->camera->getTechnicName());

    DrawState& state = *currentDrawState;
    followTrail(state, drawable, cache);
    const std::uint32_t outerEntry = state.currentTransformationEntry;
    // Must precede the new item, which stores the index of the innermost modification, the
    // drawable's own if it has one.
    pushTransformationEntry(drawable);
    state.items.push_back({.drawableCache = &cache,
                           .drawable = &drawable,
                           .world = drawable.getWorldTransformation(),
                           .bounds = {},
                           .transformationEntryIndex = state.currentTransformationEntry,
                           .isClipMarker = isClipMarker(cache)});
    state.currentTransformationEntry = outerEntry;
}

void RenderOpenGL::pushTransformationEntry(const EngineModel::Node& node) {
    if (!node.getTransformationModification())
        return;
    std::vector<TransformationEntry>& entries = currentDrawState->transformationEntries;
    entries.emplace_back().node = &node;
    // The index is one more than the position: the first entry, entries[0], gets 1, so 0 stands
    // for none of them. An index also stays valid when the vector grows and moves its entries.
    currentDrawState->currentTransformationEntry = static_cast<std::uint32_t>(entries.size());
}

void RenderOpenGL::collectTexturesOf(RenderDrawableCache& cache) {
    const SampledTextures* const sampled = cache.getSampledTextures(*this);
    if (sampled == nullptr)
        return;
    for (EngineModel::Texture2DAttachmentProperty* const texture : sampled->attachments)
        collectExternalRenderTargets(*texture);
    for (EngineModel::Texture2DVideoProperty* const texture : sampled->videoTextures) {
        // Guarded one by one, so a video texture that fails does not keep the others or the
        // drawable itself from being collected.
        tryStep("A video texture", [&] {
            System::addOnce(currentDrawState->videoTextures, &obtainCache(*this, *texture, std::uint32_t(0)));
        });
    }
}

void RenderOpenGL::collectExternalRenderTargets(EngineModel::Texture2DAttachmentProperty& texture) {
    RenderTargetExternalRenderCache* changedCache = nullptr;
    // Notes every external target for this state but validates none yet, since the lock is held
    // during the loop. If two targets are invalid, the later one is remembered.
    texture.forEachRenderTarget([&](EngineModel::RenderTarget& target) {
        EngineModel::RenderTargetExternalRender* const external = toExternalRenderTarget(target);
        if (external == nullptr)
            return;
        auto& cache = obtainCache(*this, *external);
        System::addOnce(currentDrawState->externalRenderTargets, &cache);
        if (!cache.isValid())
            changedCache = &cache;
    });
    // A new texture gets its size although the application may have nothing to draw. Any other keeps its
    // picture until the application draws again. Validation takes the lock that guards the list.
    if (changedCache != nullptr && !obtainCache(*this, texture).hasStorage())
        tryStep("An external render target", [&] { changedCache->validate(*this); });
}

} // namespace Mirath::GraphicsEngine
