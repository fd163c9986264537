/*
 * Passes a tree of bones and a listener for their parameters on to the partner. The layer listens
 * to the tree, and each change raises the data aspect, so that the next synchronisation hands the
 * tree over again. A new listener waits for that too, but an old one is silenced at once.
 */
#include "ui/widget_layers/kinds/widget_layer_skeleton.h"

#include "scene_model/textures/hold_reference.h"
#include "ui/animation/skeleton/bone_params_change_listener.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/visual_layers/kinds/skinning_rows.h"
#include "ui/visual_layers/kinds/visual_layer_skeleton.h"

namespace Mirath::UIEngine {

WidgetLayerSkeleton::WidgetLayerSkeleton() : visualLayerSkeleton(SmartPtr<VisualLayerSkeleton>::make()) {
    DataInvalidator::attach(this, true);
    DataListenerInvalidator::attach(this, false);
    // Registered empty, so that `installMatrices` finds rows to fill.
    registerDefaultProperty(PROPERTY_NAME_MATRIXES, makeEmptySkinningRows());
}

// The application may hold the tree longer than the layer lives, so the tree must forget this
// listener.
WidgetLayerSkeleton::~WidgetLayerSkeleton() {
    silenceListener();
    if (skeleton)
        skeleton->removeListener(this);
}

SmartPtr<VisualLayer> WidgetLayerSkeleton::getVisualLayer() {
    return visualLayerSkeleton;
}

// The same root again changes nothing, not even the matrices.
void WidgetLayerSkeleton::setSkeleton(const SmartPtr<Bone>& root) {
    if (root == skeleton)
        return;
    if (skeleton)
        skeleton->removeListener(this);
    skeleton = root;
    installMatrices();
    if (skeleton)
        skeleton->addListener(this);
    DataInvalidator::invalidate();
}

void WidgetLayerSkeleton::installMatrices() {
    SkinningRows* const property = findSkinningRows(getProperty(PROPERTY_NAME_MATRIXES));
    // The property under this name is not one of skinning rows, so it is left alone.
    if (property == nullptr)
        return;
    // Without a skeleton the rows are written uncollected, replacing those of the previous tree.
    std::vector<Vector4f> rows(countSkinningRows(skeleton.get()));
    if (skeleton)
        skeleton->collectSkinningMatrices(rows);
    const PlainChanges plain; // an animation from another skeleton's matrices would fight the poses
    property->setArray(rows);
}

void WidgetLayerSkeleton::setBoneParamsChangeListener(BoneParamsChangeListener* listener) {
    if (listener == boneParamsListener.get())
        return;
    // Must come before the assignment: `silenceListener` does nothing when `boneParamsListener` is
    // empty, as it would be after a first listener is replaced by null.
    silenceListener();
    boneParamsListener = EngineModel::holdReference(listener);
    DataListenerInvalidator::invalidate();
}

// Not left to the next synchronisation: the application expects no more calls.
void WidgetLayerSkeleton::silenceListener() {
    if (!boneParamsListener)
        return;
    // Held to the end of the method, so that the partner's listener is not removed in the middle
    // of a drawing.
    const DrawControllerLock lock(getSurface());
    visualLayerSkeleton->silenceBoneParamsChangeListener();
}

void WidgetLayerSkeleton::syncWithVisualModel() {
    if (DataInvalidator::isInvalid())
        handOver("a layer's skeleton", [this] { visualLayerSkeleton->setSkeleton(skeleton); });
    if (DataListenerInvalidator::isInvalid())
        visualLayerSkeleton->setBoneParamsChangeListener(boneParamsListener);
    WidgetLayer::syncWithVisualModel();
}

} // namespace Mirath::UIEngine
