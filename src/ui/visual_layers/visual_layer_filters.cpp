/*
 * Keeps a layer's filter chain in step with its filter passes, buffer size and options. The
 * setters only note what changed and invalidate; applyFilterChanges() later passes new values on
 * and rebuilds the chain if the passes or the content pass need it. With no passes left, the chain
 * is released and the group node hangs directly under the root node again.
 */
#include "ui/visual_layers/visual_layer.h"

#include "ui/base/pass_on.h"
#include "ui/frame/visual_logic.h"

#include <utility>

namespace Mirath::UIEngine {

void VisualLayer::setFilterPasses(const std::vector<SmartPtr<FilterPass>>& copies) {
    // This precedes the comparison because the same passes may hold new values, which still have
    // to be passed on.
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
    const bool contentChanged =
        std::exchange(filtersDirty, false) ||
        (filterChain && !filterPasses.empty() && filterChain->needsOtherContentPass(*filterPasses.front()));
    // The exchange stands first so that the flag is cleared even when the content has changed too.
    // Behind a short circuit it would stay set and cause a second rebuild.
    if (!std::exchange(filterPassesChanged, false) && !contentChanged)
        return;
    if (filterPasses.empty())
        return releaseFilterChain();
    if (!filterChain)
        filterChain = std::make_unique<FilterChain>();
    if (contentChanged)
        filterChain->dropContentPass();
    buildFilterChain();
}

void VisualLayer::buildFilterChain() {
    FilterChain::Materials drawn;
    // There is one drawn material for each pass, in the same order, as the chain gets both lists
    // side by side.
    for (const SmartPtr<FilterPass>& pass : filterPasses)
        drawn.push_back(makeDrawnMaterial(*pass));
    const SmartPtr<VisualLogic> logic = requireVisualLogic();
    filterChain->build(filterPasses, drawn,
                       {
                           .rootNode = *ensureRootNode(),
                           .groupNode = getGroupNode(),
                           .shape = getFilterShape(),
                           .contentTransformation = getContentTransformation(),
                           .size = size,
                           .targetSize = logic->limitToTextureSize(filterFrameBufferSize),
                           .options = filterMode,
                           .viewingDistance = logic->getViewingDistance(),
                       });
    // The build can leave the chain with another output material, which has no stencil test yet.
    applyOutputStencil();
}

void VisualLayer::releaseFilterChain() {
    if (!filterChain)
        return;
    ensureRootNode()->removeAllChildren();
    rootNode->addChild(getGroupNode());
    filterChain.reset();
}

} // namespace Mirath::UIEngine
