/*
 * Builds the scenes that draw a layer's content into a texture and pass it through its filter
 * materials. build() makes one picture for each material, then prepares the targets and lastly
 * connects them, with each pass reading what the one before it wrote. Two textures are enough for
 * any number of passes, since they take turns as input and output. The content scene, the textures
 * and the targets outlive a rebuild where they still fit.
 */
#include "ui/visual_layers/members/filter_chain.h"

#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/visual_layers/filter.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using namespace EngineModel;

namespace {

bool hasSize(const SmartPtr<RenderTargetToTexture>& target, const Vector2i& size) {
    return target && int(target->getWidth()) == size.x && int(target->getHeight()) == size.y;
}

// Tells whether a target still belongs to the present texture, which may have been replaced since.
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

// Without a texture nothing has been built yet, and build() makes the content pass anyway. When
// this is true, the content pass has to be dropped before build(), which otherwise keeps the old
// camera.
bool FilterChain::needsOtherContentPass(const FilterPass& first) const {
    return texture0 && (first.isMipmapGenerationEnabled() != texture0->isGenerateMipmapsEnabled() ||
                        first.isStaticContentEnabled() != contentCamera->isRenderOnce());
}

// `passes` must not be empty. Each pass needs a material of its own, because its input texture is
// stored in the material.
void FilterChain::build(const Passes& passes, const Materials& drawn, const Layer& layer) {
    layer.rootNode.removeAllChildren();
    // A content scene from an earlier build is only put back below the root, so static content
    // need not be drawn again.
    if (!contentScene)
        buildContentPass(*passes.front(), layer);
    layer.rootNode.addChild(contentScene);
    pictures.clear();
    cameras.clear();
    for (const SmartPtr<Material>& pass : drawn) {
        pictures.emplace_back(new EngineModel::Drawable);
        pictures.back()->addMaterial(pass);
        pictures.back()->setGeometry(layer.shape);
        if (pictures.size() < drawn.size())
            buildPass(layer);
        else
            buildOutput(pass, layer);
    }
    // The order matters: the pass targets are checked against the content texture, and assigning
    // needs all of them.
    prepareContentTarget(*passes.front(), layer);
    preparePassTargets(layer.targetSize);
    assignTargets(layer.targetSize);
}

void FilterChain::buildContentPass(const FilterPass& first, const Layer& layer) {
    contentCamera.reset(new EngineModel::Camera);
    contentCamera->setRenderOnce(first.isStaticContentEnabled());
    contentCamera->setClearColor(Image::Color(0));
    EngineModel::Camera::setupScreenProjection(contentCamera, layer.size, toFloats(layer.targetSize), true,
                                               layer.viewingDistance);

    // The camera comes first, or a camera layer in the content would take the scene over.
    contentScene.reset(new Scene);
    contentScene->addChild(contentCamera);
    contentScene->addChild(layer.groupNode);
}

// A pass in between gets a scene with its own camera, as it draws into a target of its own. The
// last pass is a plain group and is drawn by whatever camera draws the layer.
void FilterChain::buildPass(const Layer& layer) {
    pictures.back()->setLocalTransformation(layer.contentTransformation);
    cameras.push_back(EngineModel::Camera::createOrthographic(layer.size, toFloats(layer.targetSize)));

    const SmartPtr<Scene> scene(new Scene);
    scene->addChild(pictures.back());
    scene->addChild(cameras.back());
    layer.rootNode.addChild(scene);
}

void FilterChain::buildOutput(const SmartPtr<Material>& pass, const Layer& layer) {
    outputMaterial = pass;
    pictures.back()->setContentChanged(true); // the renderer cannot know what the textures hold

    const SmartPtr<Group> group(new Group);
    group->addChild(pictures.back());
    group->setLocalTransformation(layer.contentTransformation);
    layer.rootNode.addChild(group);
}

void FilterChain::setShape(const SmartPtr<Geometry>& shape) {
    for (const Drawable& picture : pictures)
        picture->setGeometry(shape);
}

void FilterChain::prepareContentTarget(const FilterPass& first, const Layer& layer) {
    const bool mipmaps = first.isMipmapGenerationEnabled();
    const uint32_t options = std::min<uint32_t>(layer.options, FilterOptions::None);
    // A target that still fits is kept, and with it what static content has drawn into it.
    if (hasSize(target0, layer.targetSize) && getOptions(*target0) == options &&
        texture0->isGenerateMipmapsEnabled() == mipmaps)
        return;
    texture0 = createColorTexture(mipmaps);
    target0 = createTarget(layer.targetSize, texture0);
    depthTexture = options == FilterOptions::None
                       ? nullptr
                       : attachDepthTexture(*target0, options == FilterOptions::DepthAndStencil);
}

// One pass reads the content and needs no further target. Two need target 1 in between, and from
// three on target 2 is needed as well.
void FilterChain::preparePassTargets(const Vector2i& size) {
    if (pictures.size() < 2) {
        target1.reset();
        texture1.reset();
    } else if (!hasSize(target1, size)) {
        texture1 = createColorTexture(false);
        target1 = createTarget(size, texture1);
    }
    if (pictures.size() < 3)
        target2.reset();
    else if (!drawsInto(target2, texture0))
        target2 = createTarget(size, texture0);
}

void FilterChain::assignTargets(const Vector2i& size) {
    contentCamera->setRenderTarget(target0);
    // Every second pass draws over the content, unless that is drawn only once.
    Texture evenTexture = texture0;
    // Static content is not drawn again in the next frame, so a pass that drew over it would
    // destroy it for good. The even texture is then a separate one.
    if (target2 && contentCamera->isRenderOnce()) {
        evenTexture = createColorTexture(false);
        target2 = createTarget(size, evenTexture);
    }

    Texture input = texture0;
    // With four passes, the first reads texture 0 and draws into texture 1, the second reads 1 and
    // draws into the even texture, the third reads that and draws into 1 again, and the last reads
    // 1. The last has no camera here, so it gets no target.
    for (std::size_t pass = 0; pass < pictures.size(); ++pass) {
        const bool even = pass % 2 == 0;
        if (pass < cameras.size())
            cameras[pass]->setRenderTarget(even ? target1 : target2);
        Material& material = **pictures[pass]->getMaterials().begin();
        // The exchange hands this pass the texture written before it and leaves its own output as
        // the input of the next.
        material.setProperty(PROPERTY_NAME_TEXTURE, std::exchange(input, even ? texture1 : evenTexture));
        if (depthTexture)
            material.setProperty(PROPERTY_NAME_DEPTH_TEXTURE, depthTexture);
    }
}

} // namespace Mirath::UIEngine
