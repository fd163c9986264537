/*
 * Connects API listeners to the engine's animation events and values. toEngine gives the engine an
 * adapter, which passes each event on to its owner, and getOwnerOf finds the way back from such an
 * adapter. To read a value, getCurrentValue puts a visitor around the caller's receiver and hands
 * it to the adapter, and the engine then calls the visit method that fits the property. The
 * visitor in turn calls the matching method of the receiver.
 */
#include "api/animation/callbacks/animation_listener.h"

#include "api/animation/convert_value.h"
#include "ui/animation/animators/animation_listener.h"
#include "ui/animation/animators/visual_value.h"

namespace Qenx {

using Animations::IAnimationStatusEventListener;
using Mirath::Math::Quaternionf;

namespace {

// Both an adapter, which knows its owner, and the engine's listener, so one object can be held by
// the engine and traced back to the API object.
class AnimationListenerImpl final : public AdapterOf<AnimationListener>,
                                    public IAnimationStatusEventListener {
public:
    using AdapterOf::AdapterOf;

    void onStarted(unsigned id) override { tell(&AnimationListener::onStarted, id); }
    void onRepeated(unsigned id) override { tell(&AnimationListener::onRepeated, id); }
    void onCancelled(unsigned id) override { tell(&AnimationListener::onCancelled, id); }
    void onFinished(unsigned id) override { tell(&AnimationListener::onFinished, id); }
    // The API's listener has no event for pausing or resuming, so these two end here.
    void onPaused(unsigned) override {}
    void onResumed(unsigned) override {}
    void onDiscarded(unsigned id) override { tell(&AnimationListener::onDiscarded, id); }

private:
    // The method pointer and the id are captured by value, so the lambda does not depend on this
    // function's frame. The engine's unsigned id becomes the int that the API uses.
    void tell(void (AnimationListener::*event)(int), unsigned id) {
        call([=](AnimationListener& owner) { (owner.*event)(int(id)); });
    }
};

// Lives on the asker's stack, not in the receiver: that may be deleted from within its own call.
class VisualValueVisitorImpl final : public Animations::VisualValueVisitor {
public:
    // Only a reference is kept, so the receiver must outlive the visitor; getCurrentValue meets
    // this by using the visitor within one call.
    explicit VisualValueVisitorImpl(VisualValueReceiver& receiver) : receiver(receiver) {}

    void visitPosition(const Vector3f& value) override { receiver.onPosition(value); }
    void visitPositionPivot(const Vector3f& value) override { receiver.onPositionPivot(value); }
    void visitRotation(const Quaternionf& value) override { receiver.onRotation(value); }
    void visitRotationPivot(const Vector3f& value) override { receiver.onRotationPivot(value); }
    void visitScale(const Vector3f& value) override { receiver.onScale(value); }
    void visitScalePivot(const Vector3f& value) override { receiver.onScalePivot(value); }
    void visitSize(const Vector2f& value) override { receiver.onSize(value); }
    void visitOpacity(const float& value) override { receiver.onOpacity(value); }
    void visitTextureBaseRect(const Vector4f& value) override { receiver.onTextureBaseRect(value); }
    void visitTextureRect(const Vector4f& value) override { receiver.onTextureRect(value); }
    void visitTextureRectScale(const Vector2f& value) override { receiver.onTextureRectScale(value); }
    void visitGeometryGeneratorParam(const float& value) override {
        receiver.onGeometryGeneratorParam(value);
    }
    // Bone and pose values have no method in the receiver. They are dropped without a call, not
    // even to onOther, so a receiver must not count on hearing something each time.
    void visitBoneParams(const UIEngine::BoneParams&) override {}
    void visitPoseParams(const Animations::PoseWeights&) override {}

    using VisualValueVisitor::visitCustomProperty;
// One override for each type that the receiver takes unchanged. Overriding some overloads would
// hide the rest of the base's, which is why the using declaration stands above.
#define ZEL_FORWARD(T)                                                                                       \
    void visitCustomProperty(const std::string& name, const T& value) override {                             \
        receiver.onCustomProperty(name, value);                                                              \
    }
    ZEL_FORWARD(float)
    ZEL_FORWARD(Vector2f)
    ZEL_FORWARD(Vector3f)
    ZEL_FORWARD(Vector4f)
    ZEL_FORWARD(std::vector<Vector3f>)
#undef ZEL_FORWARD
    void visitCustomProperty(const std::string& name, const std::vector<Quaternionf>& value) override {
        // Written out by hand because the receiver expects the API's Quaternion, so the array is
        // converted into a temporary that lives only for this call.
        receiver.onCustomProperty(name, convertValue<std::vector<Quaternion>>(value));
    }

    void visitOther() override {
        receiver.onOther();
    }

private:
    VisualValueReceiver& receiver;
};

} // namespace

// A listener that has no adapter yet leaves the receiver uncalled. The lookup does not create one,
// which also lets this method be const.
void AnimationListener::getCurrentValue(VisualValueReceiver& receiver) const {
    VisualValueVisitorImpl visitor(receiver);
    if (const auto* const adapter = findAdapter<AnimationListenerImpl>())
        adapter->getCurrentValue(visitor);
}

SmartPtr<IAnimationStatusEventListener> toEngine(AnimationListener* listener) {
    if (listener == nullptr)
        return {};
    // The result shares the adapter, not the listener itself, which stays with its owner.
    return listener->getAdapter<AnimationListenerImpl>(*listener).share<IAnimationStatusEventListener>();
}

// A dynamic_cast of null gives null, so a null listener and a foreign one are handled alike.
AnimationListener* getOwnerOf(IAnimationStatusEventListener* listener) {
    const auto* const adapter = dynamic_cast<AnimationListenerImpl*>(listener);
    return adapter != nullptr ? adapter->getOwner() : nullptr;
}

} // namespace Qenx
