/*
 * Shows what the application's own renderer draws by sending it to an off-screen target and using
 * that target's texture as the layer's picture. The setters only store values and mark an aspect;
 * `synchronize` builds the nodes if need be, hands the marked values to target and material, and
 * then lets the base class run. A renderer's reference moves from `renderer` to `targetRenderer`
 * when the target takes it over. Nodes and material may be replaced by a new start, but the target
 * lives on.
 */
#include "ui/visual_layers/kinds/visual_layer_ogl.h"

#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/hold_reference.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/pass_on.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

namespace Mirath::UIEngine {

using namespace EngineModel;

VisualLayerOGL::VisualLayerOGL(uint32_t targetFormat) : VisualLayer(false), targetFormat(targetFormat) {
    AlphaBlendInvalidator::attach(this, false);
    ExternalRenderInvalidator::attach(this, false);
}

VisualLayerOGL::~VisualLayerOGL() {
    // Somebody else may still hold the target, and its plain pointer would outlive the reference
    // in `targetRenderer`.
    if (renderTarget)
        renderTarget->setExternalRenderInterface(nullptr);
}

void VisualLayerOGL::setRenderer(Renderer* newRenderer) {
    // No renderer waits after a hand-over, so null is never known to be no change.
    if (newRenderer != nullptr && newRenderer == renderer.get())
        return;
    renderer = holdReference(newRenderer);
    ExternalRenderInvalidator::invalidate();
}

bool VisualLayerOGL::onDefaultPropertyChange(const std::string& name, const SmartPtr<Property>& value) {
    if (name != PROPERTY_NAME_ALPHA_BLEND)
        return VisualLayer::onDefaultPropertyChange(name, value);
    // Kept here as well as marked, so that `synchronize` can give it to the material. The base
    // class does not see this property.
    alphaBlend = passOn(value, renderSide);
    AlphaBlendInvalidator::invalidate();
    return true;
}

void VisualLayerOGL::createMaterial() {
    material = requireVisualLogic()->createMaterial(UIProgramPropertyStorage::InvertedTexture);
}

// The target stays: the application draws into it only when it has something new.
void VisualLayerOGL::startAnew() {
    // After a hand-over `renderer` is null, and applying it again would take the target's renderer
    // away, so the one in use is put back. While the aspect is invalid a newer choice is still
    // waiting, perhaps null, and must not be overwritten.
    if (!ExternalRenderInvalidator::isInvalid())
        renderer = targetRenderer;
    if (alphaBlend)
        alphaBlend = alphaBlend->clone(); // other layers may take the twin to other surfaces
    VisualLayer::startAnew();
}

SmartPtr<Group>& VisualLayerOGL::getGroupNode() {
    if (groupNode)
        return groupNode;
    showDrawable();
    drawable->setContentChanged(true); // only the application knows when it draws something else
    if (!renderTarget)
        createTarget();
    material->setTextureRect({0, 0, 1, 1});
    material->setOpacity(1);
    // Set for each new group node, not in `createTarget`, which is skipped when the target is
    // older than the nodes.
    material->setTexture(targetTexture);
    return VisualLayer::getGroupNode();
}

void VisualLayerOGL::createTarget() {
    const bool hasAlpha = targetFormat == 0;
    targetTexture.reset(new AttachmentTexture(
        false, hasAlpha ? InternalFormat::RGBA : InternalFormat::RGB,
        hasAlpha ? DataFormat::RGBA : DataFormat::RGB, DataType::UnsignedByte, TextureFilter::Linear,
        TextureFilter::Linear, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));
    renderTarget.reset(new RenderTargetExternalRender);
    applyTargetSize();
    // Leaves `renderer` filled. If its aspect is invalid, `synchronize` hands it over once more
    // and only then clears it; clearing it here would make that second hand-over pass null.
    applyRenderer();
    renderTarget->attachTexture2D(ColorAttachment0, targetTexture, 0);
    renderTarget->attachRenderBuffer(
        DepthAttachment, SmartPtr<TextureAttachment>(new StubAttachment(InternalFormat::Depth16)));
}

void VisualLayerOGL::synchronize() {
    // First, because the steps below use the target and the material without a check.
    getGroupNode();
    if (ExternalRenderInvalidator::isInvalid()) {
        applyRenderer();
        renderer = nullptr;
    }
    if (AlphaBlendInvalidator::isInvalid())
        material->setAlphaBlendProperty(SmartPtr<AlphaBlendProperty>(passOn(alphaBlend, renderSide)));
    // The flag is not reset in this class, and is read before the base class has its turn.
    if (sizeChanged)
        applyTargetSize();
    VisualLayer::synchronize();
}

void VisualLayerOGL::applyRenderer() {
    // The target gets the new pointer before the old reference goes. The other way round it could
    // point to a destroyed renderer for a moment.
    renderTarget->setExternalRenderInterface(renderer.get());
    targetRenderer = renderer;
}

void VisualLayerOGL::applyTargetSize() {
    // The result may differ from the layer's size; the texture rectangle from 0 to 1 still shows
    // the whole target.
    const Vector2i pixels = requireVisualLogic()->limitToTextureSize(size);
    renderTarget->setSize(uint32_t(pixels.x), uint32_t(pixels.y));
}

} // namespace Mirath::UIEngine
