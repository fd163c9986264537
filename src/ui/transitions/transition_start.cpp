/*
 * Starts a transition by making its scene draw into a texture and putting that texture on a quad
 * in the output group. The first start builds the target, the camera, the stencil test and the
 * quad; a later start of a reusable transition skips this and goes on with what is there. Both
 * ways then pass the aspect ratio to the elements, call setUp and run the commands that waited.
 * Target, camera and quad have to agree on one texture scale, so buildOutput works it out once and
 * hands it on.
 */
#include "ui/transitions/transition.h"

#include "core/runtime/exception.h"
#include "renderer/opengl/render.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "ui/base/exception.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/layers_surface.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/frame/visual_logic.h"
#include "ui/transitions/transition_element.h"
#include "ui/visual_layers/materials/ui_material.h"
#include "ui/visual_layers/visual_layer.h"
#include "ui/widget_layers/transition_command.h"

#include <algorithm>
#include <cmath>

namespace Mirath::UIEngine {

using namespace EngineModel;

namespace {

// The page is drawn only while its distance from the camera lies between these two.
constexpr float nearPlane = 0.1F;
constexpr float farPlane = 32000;

// Upside down. The winding of the elements' faces and the output material, which inverts v, both count on
// that.
Matrix4f flippedPerspective(float cotangent, float aspectRatio) {
    // With w = -z, a point at z = -nearPlane gets depth -1 and one at z = -farPlane gets depth 1.
    Matrix4f projection;
    projection(0, 0) = cotangent / aspectRatio;
    projection(1, 1) = -cotangent;
    projection(2, 2) = (farPlane + nearPlane) / (nearPlane - farPlane);
    projection(2, 3) = 2 * farPlane * nearPlane / (nearPlane - farPlane);
    projection(3, 2) = -1;
    return projection;
}

bool packsDepthAndStencil(const VisualLogic& logic) {
    GraphicsEngine::Render* const render = logic.getSurface()->getRender();
    return render != nullptr && render->isFeatureSupported(GraphicsEngine::PackedDepthStencil);
}

SmartPtr<StencilProperty> createStencilTest(uint32_t reference) {
    const SmartPtr<StencilProperty> test(new StencilProperty);
    test->setStencilPropertyEnabled(true);
    test->setFunction(StencilFunction::LessOrEqual, reference, 0xFFFFFFFF);
    return test;
}

} // namespace

void Transition::start(VisualLayer* layer, const Duration& startTime) {
    if (running)
        throw UIEngine::Exception("try to start transition which running");
    if (started) {
        running = true;
        if (!reusable)
            throw UIEngine::Exception("try to start transition twice");
    } else {
        // Locked before the flags change, so that a dead logic throws and leaves the transition
        // neither running nor started.
        const SmartPtr<VisualLogic> logic = layer->getVisualLogic().lock();
        if (!logic)
            throw Runtime::NullPointerException("Visual Logic is dead");
        running = true;
        started = true;
        buildOutput(*layer, *logic);
    }

    // Has to follow buildOutput, because a first start computes aspectRatio there. A restart does
    // not compute it again here.
    if (aspectCorrect) {
        for (const auto& element : elements)
            element->setAspectRatio(aspectRatio);
    }
    setUp(layer, startTime);
    prepared = true;
    runPendingCommands();
}

void Transition::buildOutput(const VisualLayer& layer, VisualLogic& logic) {
    const Vector2f wanted = getTextureScale();
    // The texture may reach beyond the layer but is not made smaller by the scale. A layer of 1000
    // by 500 with a wanted scale of (1.5, 0.5) uses (1.5, 1) and gets a target of 1500 by 500,
    // unless a limit cuts it.
    const Vector2f scale(std::max(1.0F, wanted.x), std::max(1.0F, wanted.y));
    const Vector2i size =
        logic.limitToTextureSize(toFloats(logic.limitToTextureSize(layer.getSize())) * scale);

    const SmartPtr<Texture2DAttachmentProperty> picture = createColorTexture(false);
    const SmartPtr<RenderTargetToTexture> target = createTarget(size, picture);
    if (needsDepthBuffer()) {
        const bool stencil = needsStencilBuffer();
        attachRenderBuffers(*target, {true, stencil, stencil && packsDepthAndStencil(logic)});
    }

    scene->setWorldTransformation(Matrix4f::identity());
    outputGroup->addChild(scene);
    setUpCamera(target, toFloats(size), scale.y);
    // Made before the quad, whose material takes this same object. A layer at level 3 is tested
    // against 2.
    stencilProperty = createStencilTest(layer.getStencilLevel() - 1);
    addOutputQuad(logic, picture, scale);
}

// Over the middle of the page, and so far away that it sees just the page.
void Transition::setUpCamera(const SmartPtr<RenderTarget>& target, const Vector2f& size, float heightScale) {
    aspectRatio = aspectCorrect ? size.x / size.y : 1;
    // The shorter side of the page is 1: a ratio of 3 gives a page of (3, 1), a ratio of 0.5 one
    // of (1, 2).
    const Vector2f page = aspectRatio >= 1 ? Vector2f(aspectRatio, 1) : Vector2f(1, 1 / aspectRatio);
    const double tangent = std::tan(double(getFieldOfView()) / 2);

    camera->setRenderTarget(target);
    setClearColor(0);
    camera->setViewport({0, 0}, size);
    camera->setProjection(flippedPerspective(float(1 / tangent), aspectRatio));
    // From a distance d the camera sees a height of 2 * d * tangent, here heightScale * page.y.
    // With a field of 90 degrees, a page height of 1 and a scale of 1.5 the distance is 0.75.
    camera->setLocalTransformation(
        Math::translation({page / 2.0F, float(heightScale * page.y / (2 * tangent))}));
    scene->addChild(camera);
}

void Transition::addOutputQuad(VisualLogic& logic, const SmartPtr<Texture2DAttachmentProperty>& picture,
                               const Vector2f& scale) {
    const SmartPtr<UIMaterial> material =
        logic.createMaterial(UIProgramPropertyStorage::OpaqueInvertedTexture);
    material->setAlphaBlendingEnabled(true);
    // The source factor One expects a picture whose colours are already multiplied by their alpha.
    material->setBlendFunction(BlendFactor::One, BlendFactor::OneMinusSourceAlpha);
    material->setTexture(picture);
    material->setTextureRect({0, 0, 1, 1});
    material->setProperty(PROPERTY_NAME_STENCIL_TEST, stencilProperty);

    const SmartPtr<Drawable> quad(new Drawable);
    // Grows the quad about the middle of the page: with a scale of 1.5 the range 0 to 1 becomes
    // -0.25 to 1.25, and 0.5 stays where it is.
    quad->setLocalTransformation(Math::translation({(Vector2f(1, 1) - scale) / 2.0F, 0}) *
                                 Math::scaling({scale, 1}));
    quad->addMaterial(material);
    quad->setGeometry(logic.getDefaultGeometry());
    // Nothing else tells partial redraw that the picture moves.
    quad->setContentChanged(true);
    outputGroup->addChild(quad);
}

void Transition::runPendingCommands() {
    std::vector<SmartPtr<TransitionCommand>> commands;
    // Emptied before the loop, so a command queued by a running task goes to the member list and
    // cannot disturb the iteration.
    commands.swap(pendingCommands);
    for (const auto& command : commands) {
        if (Runtime::Runnable* const task = command->createTask())
            task->run();
    }
}

} // namespace Mirath::UIEngine
