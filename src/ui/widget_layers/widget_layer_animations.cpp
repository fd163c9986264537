#include "ui/widget_layers/widget_layer.h"

#include "core/system/first_failure.h"
#include "ui/animation/animators/animation_listener.h"
#include "ui/animation/descriptions/animation_group.h"
#include "ui/animation/descriptions/property_animation.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/widget_layers/animation_state_task.h"

namespace Mirath::UIEngine {

using Animations::AnimationBase;
using Animations::AnimationType;
using Animations::PropertyAnimation;
using Animations::PropertyType;

namespace {

class WidgetLayerAnimationHandle final : public AnimationBase::Handle {
public:
    WidgetLayerAnimationHandle(const WeakPtr<WidgetLayer>& layer, uint32_t id) : layer(layer), id(id) {}

    void discard() override {
        if (const SmartPtr<WidgetLayer> alive = layer.lock())
            alive->removeAnimation(id);
    }

    void start() override {
        if (const SmartPtr<WidgetLayer> alive = layer.lock())
            alive->startAnimation(id);
    }

private:
    const WeakPtr<WidgetLayer> layer;
    const uint32_t id;
};

PropertyAnimation& asPropertyAnimation(AnimationBase& animation) {
    auto* const result = dynamic_cast<PropertyAnimation*>(&animation);
    if (result == nullptr)
        throw Exception("Invalid property type value");
    return *result;
}

bool movesParameters(int propertyType) {
    return propertyType == PropertyType::BoneParams || propertyType == PropertyType::PoseParams;
}

// The render side knows properties by their names only.
void preparePropertyAnimation(int propertyType, PropertyAnimation& animation) {
    if (movesParameters(propertyType))
        return animation.setPropertyType(propertyType);
    if (propertyType != PropertyType::Custom)
        animation.setPropertyName(PropertyAnimation::getPropertyName(propertyType));
    animation.setPropertyType(PropertyType::Custom);
    animation.setType(AnimationType::Property);

    const std::string& name = animation.getPropertyName();
    const int required =
        PropertyAnimation::getValueTypeOfProperty(unsigned(PropertyAnimation::getPropertyType(name)));
    if (required != Animations::ValueType::None && required != animation.getValueType())
        throw Exception("Can't add animation on " + name +
                        ", expected: " + PropertyAnimation::getValueTypeName(required) +
                        " passed: " + PropertyAnimation::getValueTypeName(animation.getValueType()));
}

// The property animations in a group and in its inner groups.
template <typename Use>
void forEachPropertyMember(const AnimationBase& animation, const Use& use) {
    const auto* const group = dynamic_cast<const Animations::AnimationGroup*>(&animation);
    if (group == nullptr)
        return;
    for (const SmartPtr<AnimationBase>& member : group->getAnimations()) {
        if (member->getType() == AnimationType::Property)
            use(asPropertyAnimation(*member));
        else
            forEachPropertyMember(*member, use);
    }
}

using OnLayerAnimationsStateChanged =
    AnimationStateTask<WeakPtr<WidgetLayer>, &WidgetLayer::getAnimationStateListener>;

} // namespace

uint32_t WidgetLayer::addAnimation(const Description& animation, uint32_t slot) {
    if (!animation)
        return AnimationBase::getInvalidId();
    if (animation->getType() == AnimationType::Property)
        return addAnimation(uint32_t(asPropertyAnimation(*animation).getPropertyType()), animation, slot);
    animation->validate();
    return startSlotAnimation(animation->clone(), slot);
}

uint32_t WidgetLayer::addAnimation(uint32_t propertyType, const Description& animation, uint32_t slot) {
    if (!animation)
        return AnimationBase::getInvalidId();
    animation->validate();
    const Description copy = animation->clone();
    preparePropertyAnimation(int(propertyType), asPropertyAnimation(*copy));
    return startSlotAnimation(copy, slot);
}

uint32_t WidgetLayer::startSlotAnimation(const Description& animation, uint32_t slot) {
    if (!animation)
        return AnimationBase::getInvalidId();
    if (animation->getType() != AnimationType::Property) {
        forEachPropertyMember(*animation, [](PropertyAnimation& member) {
            preparePropertyAnimation(member.getPropertyType(), member);
        });
        if (!animation->prepare(this))
            return AnimationBase::getInvalidId();
        animations.addAnimation(animation);
        forEachPropertyMember(*animation, [this](const PropertyAnimation& member) {
            implicitlyAnimated.erase({0, member.getPropertyName()});
        });
    } else if (const PropertyAnimation& property = asPropertyAnimation(*animation);
               movesParameters(property.getPropertyType())) {
        if (!animations.addParameterAnimation(animation))
            return animation->getId();
    } else {
        const SlotProperty animated(slot, property.getPropertyName());
        requireAnimatedProperty(animated.second, slot);
        animations.addPropertyAnimation(animated, animation, implicitlyAnimated.erase(animated) != 0);
    }
    animation->generateId();
    animation->setHandle(
        SmartPtr<AnimationBase::Handle>(new WidgetLayerAnimationHandle(weakThis, animation->getId())));
    ExplicitAnimationInvalidator::invalidate();
    return animation->getId();
}

void WidgetLayer::requireAnimatedProperty(const std::string& propertyName, uint32_t slot) const {
    if (slot == 0) {
        if (!hasProperty(propertyName))
            throw Exception("Property related to animation '" + propertyName + "' does not exist");
        return;
    }
    const SmartPtr<Material> pass = findFilterPassById(slot);
    const SmartPtr<Material> holder = pass ? pass : findMaterialById(slot);
    if (!holder)
        throw Exception("Material or filter pass with id '" + std::to_string(slot) + "' does not exist");
    if (!holder->getProperty(propertyName))
        throw Exception("Property '" + propertyName + "' related to animation on " +
                        (pass ? "filter pass" : "materials") + " does not exist");
}

void WidgetLayer::startAnimation(uint32_t animationId) {
    animations.requestStart(animationId);
    ExplicitAnimationInvalidator::invalidate();
}

void WidgetLayer::removeAnimation(uint32_t animationId) {
    const LayerAnimationQueue::Dropped dropped = animations.remove(animationId);
    if (dropped.hasValue)
        settle(dropped.property);
    ExplicitAnimationInvalidator::invalidate();
    reportDiscarded(dropped.animation);
}

void WidgetLayer::removeAllAnimations() {
    const std::vector<LayerAnimationQueue::Dropped> all = animations.removeAll();
    for (const LayerAnimationQueue::Dropped& dropped : all) {
        if (dropped.hasValue)
            settle(dropped.property);
    }
    ExplicitAnimationInvalidator::invalidate();
    System::FirstFailure failure;
    for (const LayerAnimationQueue::Dropped& dropped : all)
        failure.run([&] { reportDiscarded(dropped.animation); });
    failure.rethrow();
}

// The application's code: the last thing that an operation does.
void WidgetLayer::reportDiscarded(const Description& animation) {
    if (auto* const listener = animation ? animation->getAnimationListener() : nullptr)
        listener->onDiscarded(animation->getId());
}

void WidgetLayer::setAnimationStateListener(AnimationStateListener* listener) {
    const DrawControllerLock modelLock(getSurface());
    const Runtime::LockGuard lock(mutex);
    animationStateListener = listener;
    if (listener != nullptr && visualLayer)
        visualLayer->setAnimationStateListener(&partnerRelay);
}

WidgetLayer::AnimationStateListener* WidgetLayer::getAnimationStateListener() const {
    const Runtime::LockGuard lock(mutex);
    return animationStateListener;
}

void WidgetLayer::onVisualLayerAnimationsStateChanged(bool running) {
    if (LayersSurface* const surface = getAnimationStateListener() != nullptr ? getSurface() : nullptr)
        surface->postTask(
            SmartPtr<Runtime::Runnable>(new OnLayerAnimationsStateChanged(getWeakThis(), running)));
}

} // namespace Mirath::UIEngine
