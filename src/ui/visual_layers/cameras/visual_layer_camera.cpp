/*
 * Copies the layer's properties into a camera node of the scene model each time the layer is
 * synchronised. Waiting properties are applied by name: simple ones go straight to the camera,
 * while those that feed the projection or the clear colour only raise a flag. The flagged results
 * are computed once after the loop, when the new values have been seen. The render target and
 * technic name are not properties and follow the invalidation flag instead. The base class
 * synchronises last.
 */
#include "ui/visual_layers/cameras/visual_layer_camera.h"

#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/group.h"

#include <utility>

namespace Mirath::UIEngine {

using EngineModel::Camera;

VisualLayerCamera::VisualLayerCamera() : VisualLayer(false), camera(new Camera) {
    CameraInvalidator::attach(this, true);
}

SmartPtr<VisualLayer::Group>& VisualLayerCamera::getGroupNode() {
    // A missing group marks the first use, so the camera is not added again once the group exists.
    if (!groupNode)
        getContentNode()->addChild(camera);
    return VisualLayer::getGroupNode();
}

void VisualLayerCamera::applyCameraVisibilityMask() {
    VisualLayer::applyCameraVisibilityMask();
    // The camera is a node of its own and needs the mask as well as what the base sets.
    camera->setObjectVisibilityMask(cameraVisibilityMask);
}

void VisualLayerCamera::synchronize() {
    // Called for its effect: it hangs the camera into the content node before the camera is
    // updated.
    getGroupNode();
    if (transformChanged)
        onTransformationChanged();
    failures.guard("a camera layer", [this] { updateModelData(); });
    VisualLayer::synchronize();
}

void VisualLayerCamera::updateModelData() {
    if (CameraInvalidator::isInvalid()) {
        camera->setTechnicName(getTechnicName());
        camera->setRenderTarget(getRenderTarget());
    }
    customProperties.forEachWaiting([this](const auto& entry) { applyCameraProperty(entry.name); });
    // Runs after the loop, so changed parameters have the last word over a matrix from the same
    // pass, whatever their order. The flag falls only after success, so an exception leaves the
    // work to be done again.
    if (projectionDirty) {
        updateProjection();
        projectionDirty = false;
    }
    // Called on its own and not inside the condition, where a raised clearColorDirty would skip it
    // and leave clearedOpacity behind.
    const bool faded = hasFaded();
    // A colour setting that has just been written keeps its own alpha; only a fade alone replaces
    // the alpha by the effective opacity.
    if (clearColorDirty || faded) {
        if (!clearColorDirty)
            setClearAlpha(getEffectiveOpacity());
        // Has to precede updateClearColor, which asks the camera whether clearing is enabled.
        camera->setClearColorEnabled(isClearColorEnabled());
        updateClearColor();
        clearColorDirty = false;
    }
}

void VisualLayerCamera::applyCameraProperty(const std::string& name) {
    using Layer = VisualLayerCamera;
    using Action = void (*)(Layer&, Camera&);
    // Position and size are two properties but one call on the camera, so a change of either sends
    // both.
    const Action viewport = [](Layer& from, Camera& to) {
        to.setViewport(from.getViewportPosition(), from.getViewportSize());
    };
    const Action scissors = [](Layer& from, Camera& to) {
        to.setScissorsRect(from.getScissorsPosition(), from.getScissorsSize());
    };
    const Action clearColor = [](Layer& from, Camera&) { from.clearColorDirty = true; };
    // Never destroyed: a render thread may still synchronise while the process ends.
    static const auto& actions = *new std::unordered_map<std::string, Action>{
        {PROPERTY_NAME_STENCIL_CLEAR_VALUE,
         [](Layer& from, Camera& to) { to.setStencilClearValue(uint32_t(from.getClearStencilValue())); }},
        {PROPERTY_NAME_ENABLE_CLEAR_DEPTH,
         [](Layer& from, Camera& to) { to.setClearDepth(from.isClearDepthEnabled()); }},
        {PROPERTY_NAME_ENABLE_CLEAR_STENCIL,
         [](Layer& from, Camera& to) { to.setClearStencil(from.isClearStencilEnabled()); }},
        {PROPERTY_NAME_ENABLE_SCISSOR_TEST,
         [](Layer& from, Camera& to) { to.setScissors(from.isScissorsEnabled()); }},
        {PROPERTY_NAME_PRIORITY, [](Layer& from, Camera& to) { to.setPriority(from.getPriority()); }},
        {PROPERTY_NAME_BATCHING_ENABLED,
         [](Layer& from, Camera& to) {
             to.setBatchingEnabled(from.LayerCameraBase::readValue<bool>(PROPERTY_NAME_BATCHING_ENABLED));
         }},
        {PROPERTY_NAME_ENABLE_FRUSTUM_CULLING,
         [](Layer& from, Camera& to) { to.setFrustumCulling(from.isFrustumCullingEnabled()); }},
        {PROPERTY_NAME_PROJECTION, [](Layer& from, Camera& to) { to.setProjection(from.getProjection()); }},
        {PROPERTY_NAME_VIEWPORT_POSITION, viewport},
        {PROPERTY_NAME_VIEWPORT_SIZE, viewport},
        {PROPERTY_NAME_SCISSOR_POSITION, scissors},
        {PROPERTY_NAME_SCISSOR_SIZE, scissors},
        {PROPERTY_NAME_CLEAR_COLOR, clearColor},
        {PROPERTY_NAME_ENABLE_CLEAR_COLOR, clearColor},
        {PROPERTY_NAME_ENABLE_CLEAR_COLOR_PREMULTIPLY, clearColor},
        {PROPERTY_NAME_SURFACE_ALPHA, clearColor},
        {PROPERTY_NAME_SURFACE_ALPHA_APPLY_MODE, clearColor},
    };
    // Names that are neither a projection parameter nor in the table are passed over.
    if (isProjectionParameter(name))
        projectionDirty = true;
    else if (const auto action = actions.find(name); action != actions.end())
        action->second(*this, *camera);
}

// The parameters know nothing of an off-centre projection, so they count only where they say something else
// than the matrix, as while one is animated.
void VisualLayerCamera::updateProjection() {
    const Matrix4f& matrix = getProjection();
    const ProjectionParameters parameters = readProjectionParameters();
    // The comparison is exact, and it can be, since the widget side derives its parameters with
    // this same function. If fovY is then animated from 1 to 0.8, the sets differ and a new matrix
    // is built.
    camera->setProjection(parameters == getProjectionParameters(matrix) ? matrix
                                                                        : makeProjection(parameters, matrix));
}

// The opacity may have been written again as it was.
bool VisualLayerCamera::hasFaded() {
    // Going from 1 to 0.5 returns true and stores 0.5; writing 0.5 again returns false. Without
    // opacityChanged the stored value is compared with itself.
    const float effective = opacityChanged ? getEffectiveOpacity() : clearedOpacity;
    return std::exchange(clearedOpacity, effective) != effective;
}

void VisualLayerCamera::updateClearColor() {
    if (!camera->isClearColorEnabled())
        return;
    const Vector4f color = getClearColor().toVector4f();
    const int mode = getSurfaceAlphaApplyMode();
    float alpha = color.w;
    if (mode != SurfaceAlphaApplyMode::Ignore)
        alpha = mode == SurfaceAlphaApplyMode::Replace ? getSurfaceAlpha() : getSurfaceAlpha() * alpha;
    // Uses the final alpha: colour (1, 0.5, 0, 0.8) with a surface alpha of 0.5 in Multiply mode
    // gives alpha 0.4 and, premultiplied, (0.4, 0.2, 0, 0.4).
    const float factor = isClearColorPremultiply() ? alpha : 1;
    camera->setClearColor(
        Image::Color(Vector4f(color.x * factor, color.y * factor, color.z * factor, alpha)));
}

} // namespace Mirath::UIEngine
