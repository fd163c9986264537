/*
 * Builds the scene nodes of a layer and keeps them in order. The root node holds the group node,
 * which holds the content node with the drawable and then the children's node; they are made when
 * first asked for. A rebuild of the group node sets the stencil levels first and then adds the
 * clip mask, content, children and unmask in drawing order. While a transition is shown, these
 * nodes wait in the transition page instead. The remaining methods choose transformation hints,
 * prefetch memory for a move and ask the visual logic to render the layer.
 */
#include "ui/visual_layers/visual_layer.h"

#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "ui/frame/visual_logic.h"
#include "ui/transitions/transition.h"
#include "ui/visual_layers/materials/ui_material.h"
#include "ui/visual_layers/members/stencil_test.h"

#include <utility>

namespace Mirath::UIEngine {

using EngineModel::Node;

SmartPtr<VisualLayer::Group>& VisualLayer::ensureRootNode() {
    if (!rootNode) {
        const SmartPtr<Group> made = SmartPtr<Group>::make();
        // The member is set only after this call, so if the group node cannot be made the root
        // stays null and the next call starts afresh.
        made->addChild(getGroupNode());
        rootNode = made;
    }
    return rootNode;
}

SmartPtr<Node> VisualLayer::getRootNode(bool groupOnly) {
    return groupOnly ? getGroupNode() : ensureRootNode();
}

SmartPtr<VisualLayer::Group>& VisualLayer::getGroupNode() {
    if (groupNode)
        return groupNode;
    // Only the requirement matters here, not the result. It comes before the node is made, so a
    // failure leaves no half-built group.
    static_cast<void>(requireVisualLogic());
    groupNode = SmartPtr<Group>::make();
    groupNode->addChild(getContentNode());
    return groupNode;
}

SmartPtr<VisualLayer::Group>& VisualLayer::getContentNode() {
    if (!contentNode)
        contentNode = SmartPtr<Group>::make();
    return contentNode;
}

SmartPtr<VisualLayer::Drawable>& VisualLayer::getDrawable() {
    if (!drawable) {
        static_cast<void>(requireVisualLogic());
        drawable = SmartPtr<Drawable>::make();
        // A new drawable gets its geometry at once, provided that the layer is already on a
        // surface.
        rebuildGeometry();
    }
    return drawable;
}

void VisualLayer::showDrawable() {
    getDrawable()->addMaterial(material);
    // Levels worked out before there was a drawable have not reached the material, so the test is
    // applied here.
    applyContentStencil(*material);
    getContentNode()->addChild(drawable);
}

void VisualLayer::prepareSynchronization() {
    if (childrenNode && ChildrenInvalidator::isInvalid())
        childrenNode->removeAllChildren();
}

void VisualLayer::rebuildGroupNode() {
    // This comes first because both the decision to clip and the clip passes depend on the level.
    updateStencilLevels();
    if (isTransitionShown())
        transitionPage->dropWaiting();
    else
        groupNode->removeAllChildren();

    // A clipping layer without a parent is at level 0, so it gets a mask only under simple
    // clipping.
    const bool clips = clipChildren && (stencilLevel != 0 || usesSimpleClipping());
    if (clips)
        showInGroupNode(getClipPasses().getMask());
    showInGroupNode(getContentNode());
    rebuildChildrenNode();
    if (!children.empty())
        showInGroupNode(childrenNode);
    // The unmask closes what the mask opened, so it must follow the content and the children. The
    // passes exist by now, since the mask was taken from them.
    if (clips)
        showInGroupNode(clipPasses->getUnmask());
}

void VisualLayer::rebuildChildrenNode() {
    if (childrenNode)
        childrenNode->removeAllChildren();
    else if (!children.empty())
        childrenNode = SmartPtr<Group>::make();
    for (const SmartPtr<VisualLayer>& child : children) {
        if (child->visible)
            failures.guard("a layer's child", [&] { childrenNode->addChild(child->ensureRootNode()); });
    }
}

// At once, or when the transition that stands in its place has ended.
void VisualLayer::showInGroupNode(const SmartPtr<Node>& node) {
    if (isTransitionShown())
        transitionPage->addWaiting(node);
    else
        groupNode->addChild(node);
}

TransitionPage& VisualLayer::getTransitionPage() {
    if (!transitionPage)
        transitionPage = std::make_unique<TransitionPage>();
    return *transitionPage;
}

SmartPtr<Transition> VisualLayer::getTransition() const {
    return transitionPage ? transitionPage->own : nullptr;
}

void VisualLayer::setTransition(const SmartPtr<Transition>& newTransition) {
    // The first transition stays until releaseNode() drops the page; a later one is ignored before
    // that.
    if (getTransition())
        return;
    if (newTransition) {
        getTransitionPage().own = newTransition;
        if (TransitionProgramPropertyStorage* const storage = getTransitionProgramStorage())
            newTransition->setProgramStorage(storage);
    }
    TransitionInvalidator::invalidate();
}

void VisualLayer::buildNodeGraph() {
    if (const SmartPtr<Transition> own = getTransition())
        showTransition(*own);
}

void VisualLayer::attachTo(Transition* shown) {
    if (shown == nullptr)
        return;
    // The transition is not stored as this layer's own. Its stencil property is kept, so that
    // updateTransitionStencil() can follow later changes of level.
    getTransitionPage().stencil = shown->getStencilProperty();
    showTransition(*shown);
}

void VisualLayer::showTransition(Transition& shown) {
    // This makes the group node that is dereferenced below. The page exists already: one caller
    // has found a transition in it and the other has just created it.
    ensureRootNode();
    transitionPage->show(shown, *groupNode, VisualLayer::getContentTransformation());
    updateTransitionStencil();
}

void VisualLayer::updateTransitionStencil() {
    if (!transitionPage || !transitionPage->stencil || !hasTransitionAnimator())
        return;
    // The test is switched by the layer's own level but compares with the parent's. At level 0, as
    // with filter passes, it is off even inside a clipping parent.
    StencilTest::enable(*transitionPage->stencil, stencilLevel > 0);
    StencilTest::testFor(*transitionPage->stencil, parentStencilLevel);
}

void VisualLayer::releaseNode() {
    // The group node is given back before the page is destroyed, and the invalidation below leads
    // to its being filled again.
    if (isTransitionShown())
        transitionPage->hide(*groupNode);
    transitionPage.reset();
    ChildrenInvalidator::invalidate();
}

// A new place is made known from the root node down to the drawable.
void VisualLayer::prefetchForMove(std::size_t stage) const {
    using GraphicsEngine::prefetch;
    using GraphicsEngine::prefetchRange;
    // Each stage reads only what the one before has fetched: stage 0 the layer's memory with its
    // node pointers, stage 1 the nodes, stage 2 their first children and matrices.
    if (stage == 0) {
        prefetchRange(this, &childrenNode); // the invalidators and the nodes
        return prefetchRange(&visualLogic, this + 1);
    }
    for (const Group* const node : {rootNode.get(), groupNode.get(), contentNode.get()}) {
        if (node == nullptr)
            continue;
        if (stage == 1)
            prefetch(node, sizeof(Group));
        else if (node->getChildCount() != 0)
            prefetch(&node->getChild(0), 1);
        if (stage == 2 && node->getMatricesMemory() != nullptr)
            prefetch(node->getMatricesMemory(), sizeof(Matrix4f));
    }
    if (stage == 1 && drawable)
        prefetch(drawable.get(), sizeof(Node));
}

void VisualLayer::setTransformationHint(uint32_t hint) {
    // A custom hint needs a modification to go with it, so setting a null modification ends as
    // None.
    if (hint == TransformationHint::Custom && !transformationModification)
        hint = TransformationHint::None;
    if (std::exchange(transformationHint, hint) != hint)
        TransformationHintInvalidator::invalidate();
}

void VisualLayer::setTransformationModification(
    const SmartPtr<EngineModel::TransformationModification>& modification) {
    // Another modification under the same hint is a change too.
    if (modification != transformationModification)
        TransformationHintInvalidator::invalidate();
    // Stored before the hint is set, because setTransformationHint() looks at it.
    transformationModification = modification;
    setTransformationHint(TransformationHint::Custom);
}

void VisualLayer::applyTransformationHint() {
    const auto modification =
        VisualLogic::createTransformationModification(transformationHint, transformationModification);
    // The group node must exist by now; only the drawable is optional.
    groupNode->setTransformationModification(modification);
    if (drawable)
        drawable->setTransformationModification(modification);
}

SmartPtr<VisualLayer::AttachmentTexture>
VisualLayer::renderToTexture(SmartPtr<EngineModel::Camera>* cameraOut, int width, int height,
                             bool groupOnly) {
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    return logic ? logic->renderLayerToTexture(this, cameraOut, width, height, groupOnly) : nullptr;
}

void VisualLayer::renderWithCamera(const SmartPtr<EngineModel::Camera>& camera, bool groupOnly) {
    if (const SmartPtr<VisualLogic> logic = visualLogic.lock())
        logic->renderLayer(this, camera, groupOnly);
}

} // namespace Mirath::UIEngine
