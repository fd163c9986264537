// Below the root node of a filtered layer stand, in this order: a scene that draws the content into a
// texture, a scene for each pass but the last, which draws one texture into the other, and the last pass,
// which draws where the content would have been.

#include "ui/visual_layers/visual_layer.h"

#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/pass_on.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/members/stencil_test.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using namespace EngineModel;

namespace {

template <typename Kind>
Kind& childOf(const Group& group, std::size_t index) {
    return static_cast<Kind&>(*group.getChild(index));
}

bool hasSize(const SmartPtr<RenderTargetToTexture>& target, const Vector2i& size) {
    return target && int(target->getWidth()) == size.x && int(target->getHeight()) == size.y;
}

bool drawsInto(const SmartPtr<RenderTargetToTexture>& target,
               const SmartPtr<Texture2DAttachmentProperty>& texture) {
    return target && target->getAttachment(ColorAttachment0)->texture == texture.get();
}

uint32_t getOptions(const RenderTarget& target) {
    if (target.getAttachment(DepthStencilAttachment) != nullptr)
        return FilterOptions::DepthAndStencil;
    return target.getAttachment(DepthAttachment) != nullptr ? FilterOptions::Depth : FilterOptions::None;
}

SmartPtr<Texture2DAttachmentProperty> attachDepthTexture(RenderTarget& target, bool withStencil) {
    SmartPtr<Texture2DAttachmentProperty> texture(new Texture2DAttachmentProperty(
        false, withStencil ? InternalFormat::Depth24Stencil8 : InternalFormat::Depth,
        withStencil ? DataFormat::DepthStencil : DataFormat::Depth,
        withStencil ? DataType::Packed24_8 : DataType::UnsignedShort, TextureFilter::Linear,
        TextureFilter::Linear, TextureWrap::ClampToEdge, TextureWrap::ClampToEdge));
    target.attachTexture2D(withStencil ? DepthStencilAttachment : DepthAttachment, texture, 0);
    return texture;
}

} // namespace

void VisualLayer::setFilterPasses(const std::vector<SmartPtr<FilterPass>>& copies) {
    FilterInvalidator::invalidate();
    if (copies == filterPasses)
        return;
    filterPasses = copies;
    filterPassesChanged = true;
    ChildrenInvalidator::invalidate(); // for the stencil levels
}

void VisualLayer::setFilterFrameBufferSize(const Vector2f& newSize) {
    if (newSize == filterFrameBufferSize)
        return;
    filterFrameBufferSize = newSize;
    filtersDirty = true;
    FilterInvalidator::invalidate();
}

void VisualLayer::setFiltersOptions(uint32_t options) {
    // There is no stencil texture without depth.
    const uint32_t mode =
        options == FilterOptions::Stencil ? uint32_t(FilterOptions::DepthAndStencil) : options;
    // The options come with every change of a filter: a new uniform alone must not rebuild the chain.
    filtersDirty |= std::exchange(filterMode, mode) != mode;
    FilterInvalidator::invalidate();
}

void VisualLayer::applyFilterChanges() {
    failures.guard("a value for a layer's filters", [this] { passValuesOn(filterPasses, renderSide); });
    const bool contentChanged = std::exchange(filtersDirty, false) || needsOtherContentPass();
    if (!std::exchange(filterPassesChanged, false) && !contentChanged)
        return;
    if (filterPasses.empty()) {
        releaseFilterChain();
        return;
    }
    if (contentChanged)
        filterContentScene.reset();
    buildFilterChain();
    assignFilterTargets();
}

// Static content is drawn once for each camera, so a new texture needs a new one.
bool VisualLayer::needsOtherContentPass() const {
    if (!filterTexture0 || filterPasses.empty())
        return false;
    const FilterPass& first = *filterPasses.front();
    return first.isMipmapGenerationEnabled() != filterTexture0->isGenerateMipmapsEnabled() ||
           first.isStaticContentEnabled() != childOf<Camera>(*filterContentScene, 0).isRenderOnce();
}

void VisualLayer::releaseFilterChain() {
    if (!filterContentScene)
        return;
    ensureRootNode()->removeAllChildren();
    rootNode->addChild(getGroupNode());
    for (Target* const target : {&filterTarget0, &filterTarget1, &filterTarget2})
        target->reset();
    for (SmartPtr<AttachmentTexture>* const texture : {&filterTexture0, &filterTexture1, &filterDepthTexture})
        texture->reset();
    outputMaterial.reset();
    outputStencil.reset();
    filterContentScene.reset();
}

void VisualLayer::buildFilterChain() {
    ensureRootNode()->removeAllChildren();
    if (!filterContentScene)
        buildContentPass();
    rootNode->addChild(filterContentScene);
    for (std::size_t i = 0; i + 1 < filterPasses.size(); ++i)
        rootNode->addChild(buildPassNode(*filterPasses[i]));
    rootNode->addChild(buildOutputNode(*filterPasses.back()));
}

void VisualLayer::buildContentPass() {
    SmartPtr<Camera> camera(new Camera);
    camera->setRenderOnce(filterPasses.front()->isStaticContentEnabled());
    camera->setClearColor(Image::Color(0));
    Camera::setupScreenProjection(camera, size, toFloats(getFilterTargetSize()), true,
                                  requireVisualLogic()->getViewingDistance());

    // The camera comes first, or a camera layer in the content would take the scene over.
    const SmartPtr<Scene> scene(new Scene);
    scene->addChild(camera);
    scene->addChild(getGroupNode());
    filterContentScene = scene;
}

SmartPtr<Group> VisualLayer::buildPassNode(const FilterPass& pass) {
    const SmartPtr<Drawable> picture = buildPassDrawable(makeDrawnMaterial(pass));
    picture->setLocalTransformation(getContentTransformation());

    SmartPtr<Group> scene(new Scene);
    scene->addChild(picture);
    scene->addChild(Camera::createOrthographic(size, toFloats(getFilterTargetSize())));
    return scene;
}

SmartPtr<Group> VisualLayer::buildOutputNode(const FilterPass& pass) {
    outputMaterial = makeDrawnMaterial(pass);
    applyOutputStencil(outputMaterial);
    const SmartPtr<Drawable> picture = buildPassDrawable(outputMaterial);
    picture->setContentChanged(true); // the renderer cannot know what the textures hold

    SmartPtr<Group> group(new Group);
    group->addChild(picture);
    group->setLocalTransformation(getContentTransformation());
    return group;
}

SmartPtr<Drawable> VisualLayer::buildPassDrawable(const SmartPtr<Material>& pass) {
    SmartPtr<Drawable> picture(new Drawable);
    picture->addMaterial(pass);
    // The clip geometry is the layer's shape at all times, also while nothing is clipped.
    picture->setGeometry(geometryGenerator ? clipGeometry : VisualLayer::getGeometryWithoutGenerator());
    return picture;
}

void VisualLayer::updateOutputStencil() {
    if (!outputMaterial)
        return;
    if (parentStencilLevel != 0) {
        applyOutputStencil(outputMaterial);
    } else if (outputStencil) {
        outputMaterial->removeProperty(PROPERTY_NAME_STENCIL_TEST);
        outputStencil.reset();
    }
}

void VisualLayer::applyOutputStencil(const SmartPtr<Material>& output) {
    const uint32_t reference = parent != nullptr ? parent->stencilLevel : 0;
    if (outputStencil)
        StencilTest::testFor(*outputStencil, reference);
    else
        outputStencil = StencilTest::make(reference);
    output->setProperty(PROPERTY_NAME_STENCIL_TEST, outputStencil);
}

void VisualLayer::setFilterGeometry(const SmartPtr<Geometry>& geometry) {
    if (!filterContentScene)
        return;
    for (std::size_t stage = 1; stage < rootNode->getChildCount(); ++stage)
        childOf<Drawable>(childOf<Group>(*rootNode, stage), 0).setGeometry(geometry);
}

Vector2i VisualLayer::getFilterTargetSize() const {
    return requireVisualLogic()->limitToTextureSize(filterFrameBufferSize);
}

void VisualLayer::prepareContentTarget(const Vector2i& targetSize) {
    const bool mipmaps = filterPasses.front()->isMipmapGenerationEnabled();
    const uint32_t options = std::min<uint32_t>(filterMode, FilterOptions::None);
    if (hasSize(filterTarget0, targetSize) && getOptions(*filterTarget0) == options &&
        filterTexture0->isGenerateMipmapsEnabled() == mipmaps)
        return;
    filterTexture0 = createColorTexture(mipmaps);
    filterTarget0 = createTarget(targetSize, filterTexture0);
    filterDepthTexture = options == FilterOptions::None
                             ? nullptr
                             : attachDepthTexture(*filterTarget0, options == FilterOptions::DepthAndStencil);
}

void VisualLayer::preparePassTargets(const Vector2i& targetSize) {
    if (filterPasses.size() < 2) {
        filterTarget1.reset();
        filterTexture1.reset();
    } else if (!hasSize(filterTarget1, targetSize)) {
        filterTexture1 = createColorTexture(false);
        filterTarget1 = createTarget(targetSize, filterTexture1);
    }
    if (filterPasses.size() < 3)
        filterTarget2.reset();
    else if (!drawsInto(filterTarget2, filterTexture0))
        filterTarget2 = createTarget(targetSize, filterTexture0);
}

void VisualLayer::assignFilterTargets() {
    const Vector2i targetSize = getFilterTargetSize();
    prepareContentTarget(targetSize);
    preparePassTargets(targetSize);

    Camera& contentCamera = childOf<Camera>(*filterContentScene, 0);
    contentCamera.setRenderTarget(filterTarget0);
    // Every second pass draws over the content, unless that is drawn only once.
    SmartPtr<AttachmentTexture> evenTexture = filterTexture0;
    if (filterTarget2 && contentCamera.isRenderOnce()) {
        evenTexture = createColorTexture(false);
        filterTarget2 = createTarget(targetSize, evenTexture);
    }

    SmartPtr<AttachmentTexture> input = filterTexture0;
    for (std::size_t stage = 1; stage <= filterPasses.size(); ++stage) {
        const Group& node = childOf<Group>(*rootNode, stage);
        const bool odd = stage % 2 == 1;
        if (stage < filterPasses.size())
            childOf<Camera>(node, 1).setRenderTarget(odd ? filterTarget1 : filterTarget2);
        Material& pass = **childOf<Drawable>(node, 0).getMaterials().begin();
        pass.setProperty(PROPERTY_NAME_TEXTURE, std::exchange(input, odd ? filterTexture1 : evenTexture));
        if (filterDepthTexture)
            pass.setProperty(PROPERTY_NAME_DEPTH_TEXTURE, filterDepthTexture);
    }
}

} // namespace Mirath::UIEngine
