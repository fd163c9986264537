/*
 * Draws a layer, or the scene a camera layer shows, into a texture of its own, and reads the
 * pixels back when a buffer is given. Both makeScreenShot overloads pass through renderScreenShot,
 * which picks the target size, builds a camera for the rectangle and draws; renderLayerToTexture
 * does the like for a whole layer. Plain layers end up in renderLayer, which moves the layer's
 * node for the draw and puts it back. CurrentContext guards nest along these paths and share one
 * depth counter, so the context stays current until the outermost guard ends.
 */
#include "ui/frame/visual_logic.h"

#include "core/system/scope_exit.h"
#include "renderer/opengl/frame_read_back.h"
#include "renderer/opengl/gpu_fence.h"
#include "renderer/opengl/render.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/group.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/visual_layers/cameras/visual_layer_camera.h"

#include <cmath>

namespace Mirath::UIEngine {

using EngineModel::Camera;

namespace {

// In floats, where the difference of two sides cannot overflow.
Math::Rectangle toFloats(const Recti& rect) {
    return {float(rect.left), float(rect.top), float(rect.right), float(rect.bottom)};
}

Vector2i getSizeOf(const EngineModel::GraphicBuffer& buffer) {
    return {int(buffer.getWidth()), int(buffer.getHeight())};
}

// Only a side of zero length counts. A rectangle with swapped edges, such as left 10 and right 5,
// is not empty, which is why createCroppedCamera takes absolute sizes.
bool isEmpty(const Recti& rect) {
    return rect.left == rect.right || rect.top == rect.bottom;
}

// A camera like `shown` in whose target only `crop` of its viewport appears.
SmartPtr<Camera> createCroppedCamera(const Camera& shown, const Math::Rectangle& crop,
                                     const Vector2i& targetSize) {
    SmartPtr<Camera> camera(new Camera(shown));
    camera->setWorldTransformation(shown.getWorldTransformation());
    // An entry 14 of -1 marks a perspective projection, where w comes from -z. Entries 2 and 6
    // then shift x and y with depth; zeroing them puts the vanishing point back in the middle of
    // the viewport, as the crop is made by the viewport alone.
    Matrix4f projection = shown.getProjection();
    if (projection[14] == -1) {
        projection[2] = projection[6] = 0;
        camera->setProjection(projection);
    }
    const Vector2f whole = shown.getViewportSize();
    const float cropHeight = std::abs(crop.height());
    // The crop must not be empty, since its sides are divisors here; renderScreenShot replaces an
    // empty one with a unit square.
    const float scaleX = float(targetSize.x) / std::abs(crop.width());
    const float scaleY = float(targetSize.y) / cropHeight;
    // The whole viewport is enlarged and moved until the crop fills the target. `crop.top` counts
    // from above but the viewport from below, hence the subtraction of the full height. With a
    // 200x100 viewport, a crop of left 50, top 20, right 150, bottom 70 and a 200x100 target, both
    // scales are 2: the origin is (-100, -60) and the size 400x200.
    camera->setViewport({-crop.left * scaleX, (crop.top + cropHeight - whole.y) * scaleY},
                        {whole.x * scaleX, whole.y * scaleY});
    return camera;
}

} // namespace

// In timer mode the UI thread has the context only while it draws: a window whose context is current
// somewhere cannot be replaced.
class VisualLogic::CurrentContext : private System::NonCopyable {
public:
    explicit CurrentContext(VisualLogic& logic) : logic(logic) {
        // The depth is raised only after this call: if it throws, the destructor does not run and
        // the count is still right.
        logic.surface->makeContextCurrent(logic.singleThreadMode && logic.currentContextDepth == 0);
        ++logic.currentContextDepth;
    }
    ~CurrentContext() {
        // The decrement has to stand first in the condition, or it would be skipped outside timer
        // mode. An exception that left a destructor would end the process, so the release runs
        // under a guard.
        if (--logic.currentContextDepth == 0 && logic.singleThreadMode)
            logic.failures.guard("giving the context back", [this] { logic.surface->releaseContext(); });
    }

private:
    VisualLogic& logic;
};

// Each side is chosen by itself: a request of {0, 256} for a layer of 300x100 gives 300x256,
// before the limits apply.
Vector2i VisualLogic::getTargetSize(const VisualLayer& layer, const Vector2i& requested) const {
    const Vector2f& own = layer.getSize();
    return limitToTextureSize(
        {requested.x >= 1 ? float(requested.x) : own.x, requested.y >= 1 ? float(requested.y) : own.y});
}

void VisualLogic::requireScreenShotBuffer(const EngineModel::GraphicBuffer& buffer) const {
    GraphicsEngine::requireReadBackLayout(buffer);
    const Vector2i size = getSizeOf(buffer);
    // The check asks whether the limits would shrink a target of this size. A buffer of 8192x8192
    // exceeds the pixel limit, is cut to 8192x4096 and so is refused.
    const Vector2i targetSize = limitToTextureSize(UIEngine::toFloats(size));
    if (targetSize.x < size.x || targetSize.y < size.y) // it would be read beyond its edges
        throw Exception("The buffer is too large for a screenshot");
}

void VisualLogic::makeScreenShot(VisualLayer* layer, EngineModel::GraphicBuffer* buffer, const Recti& rect,
                                 const ScreenShotOptions& options) {
    // This outer guard keeps the context between drawing and reading. Without it, timer mode would
    // give the context back as soon as renderScreenShot returned.
    const CurrentContext context(*this);
    const auto picture = renderScreenShot(layer, rect, getSizeOf(*buffer), options);
    surface->getRender()->getFrameBuffer(*buffer);
}

// Any surface may show the texture at once, and this one may have nothing more to draw.
SmartPtr<VisualLogic::AttachmentTexture> VisualLogic::makeScreenShot(VisualLayer* layer, const Recti& rect,
                                                                     const Vector2i& size,
                                                                     const ScreenShotOptions& options) {
    const CurrentContext context(*this);
    const auto picture = renderScreenShot(layer, rect, size, options);
    GraphicsEngine::waitForGPU(*surface->getRender());
    return picture;
}

SmartPtr<VisualLogic::AttachmentTexture> VisualLogic::renderScreenShot(VisualLayer* layer, const Recti& rect,
                                                                       const Vector2i& size,
                                                                       const ScreenShotOptions& options) {
    const CurrentContext context(*this);
    GraphicsEngine::Render& render = *surface->getRender();
    const Vector2i targetSize = getTargetSize(*layer, size);
    SmartPtr<AttachmentTexture> picture = createColorTexture(false);
    const auto target = createTarget(targetSize, picture);
    attachRenderBuffers(*target, {options.depth, options.stencil,
                                  render.isFeatureSupported(GraphicsEngine::PackedDepthStencil)});

    // An empty rectangle shows nothing, but its camera still clears.
    const Recti shown = isEmpty(rect) ? Recti{0, 0, 1, 1} : rect;
    // A camera layer is pictured by drawing the surface's tree through a copy of its camera; any
    // other layer is drawn by itself with a flat screen projection.
    const auto* const cameraLayer = dynamic_cast<VisualLayerCamera*>(layer);
    const SmartPtr<Camera> camera =
        cameraLayer != nullptr ? createCroppedCamera(*cameraLayer->getCamera(), toFloats(shown), targetSize)
                               : createLayerCamera(shown, targetSize, options);
    camera->setRenderTarget(target);
    if (isEmpty(rect)) {
        // The copied camera may bring its own scissors or have clearing switched off, so both are
        // set here for the clear to reach the whole target.
        EngineModel::Group nothing;
        camera->setViewport({}, UIEngine::toFloats(targetSize));
        camera->setScissors(false);
        camera->setClearColorEnabled(true);
        render.draw(nothing, camera.get());
    } else if (cameraLayer != nullptr) {
        render.draw(*SmartPtr<VisualLayer>(surfaceRoot)->getRootNode(false), camera.get());
    } else {
        renderLayer(layer, camera, false);
    }
    return picture;
}

SmartPtr<Camera> VisualLogic::createLayerCamera(const Recti& rect, const Vector2i& targetSize,
                                                const ScreenShotOptions& options) const {
    SmartPtr<Camera> camera(new Camera);
    Camera::setupScreenProjection(camera, toFloats(rect), toFloats(Recti{0, 0, targetSize.x, targetSize.y}),
                                  true, getViewingDistance());
    camera->setClearColor(options.useSurfaceClearColor
                              ? SmartPtr<VisualLayerCamera>(defaultCamera)->getClearColor()
                              : Image::Color(0));
    return camera;
}

SmartPtr<VisualLogic::AttachmentTexture> VisualLogic::renderLayerToTexture(VisualLayer* layer,
                                                                           SmartPtr<Camera>* cameraOut,
                                                                           int width, int height,
                                                                           bool groupOnly) {
    const CurrentContext context(*this);
    const Vector2i targetSize = getTargetSize(*layer, {width, height});
    SmartPtr<AttachmentTexture> picture = createColorTexture(false);
    const auto target = createTarget(targetSize, picture);
    attachRenderBuffers(
        *target, {true, true, surface->getRender()->isFeatureSupported(GraphicsEngine::PackedDepthStencil)});

    SmartPtr<Camera> camera(new Camera);
    Camera::setupScreenProjection(camera, layer->getSize(), UIEngine::toFloats(targetSize), true,
                                  getViewingDistance());
    camera->setRenderTarget(target);
    camera->setClearColor(Image::Color(0x00010101));
    camera->setClearColorEnabled(true);
    renderLayer(layer, camera, groupOnly);
    // Handed out only after the draw, so the caller's pointer is unchanged if rendering throws.
    if (cameraOut != nullptr)
        *cameraOut = camera;
    return picture;
}

void VisualLogic::renderLayer(VisualLayer* layer, const SmartPtr<Camera>& camera, bool groupOnly) {
    const SmartPtr<EngineModel::Node> node = layer->getRootNode(groupOnly);
    // Nothing above the layer is drawn here, so the stencil buffer starts at the layer's own
    // reference value.
    camera->setStencilClearValue(layer->getStencilReference(groupOnly));
    // The local transformation is saved when this guard is built, so it must come before the node
    // is moved. It is restored even if drawing throws.
    const System::ScopeExit putBack(
        [&node, local = node->getLocalTransformation()] { node->setLocalTransformation(local); });
    node->setWorldTransformation(Matrix4f::identity());
    const CurrentContext context(*this);
    surface->getRender()->draw(*node, camera.get());
}

} // namespace Mirath::UIEngine
