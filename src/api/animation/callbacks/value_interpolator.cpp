/*
 * Lets the engine interpolate through an interpolator object of the interface, and the interface
 * through the engine's linear one. The engine calls a bridge, which asks the owning object or
 * computes the value itself. `toEngine` gets the bridge from the object, and `getOwnerOf` finds
 * the way back from bridge to object.
 */
#include "api/animation/callbacks/value_interpolator.h"

namespace Qenx {

using Animations::IAnimationValueInterpolator;
using Mirath::Math::Quaternionf;

namespace {

class AnimationValueInterpolatorBridge final : public AdapterOf<AnimationValueInterpolator>,
                                               public IAnimationValueInterpolator {
public:
    // Who computes the value. A `LinearValueInterpolator` forwards its own calls to its bridge, so
    // its bridge must be of `Engine`: asking the owner would come straight back here without end.
    enum class Source { Owner, Engine };

    AnimationValueInterpolatorBridge(AnimationValueInterpolator& owner, Source source)
        : AdapterOf(owner), source(source) {}

    float interpolate(const float& from, const float& to, float t) override { return ask(from, to, t); }
    Vector2f interpolate(const Vector2f& from, const Vector2f& to, float t) override {
        return ask(from, to, t);
    }
    Vector3f interpolate(const Vector3f& from, const Vector3f& to, float t) override {
        return ask(from, to, t);
    }
    Vector4f interpolate(const Vector4f& from, const Vector4f& to, float t) override {
        return ask(from, to, t);
    }
    Quaternionf interpolate(const Quaternionf& from, const Quaternionf& to, float t) override {
        // `T` is named so that the owner is asked with the interface's quaternions; the result
        // converts back on return.
        return ask<Quaternion>(from, to, t);
    }

private:
    template <typename T>
    T ask(const T& from, const T& to, float t) {
        // The owner takes the time first, the engine last. The value counts only if
        // `callInsideFrame` returns true; otherwise the straight line stands in, so the frame gets
        // a value either way.
        T value{};
        const auto askOwner = [&](AnimationValueInterpolator& owner) {
            value = owner.interpolate(t, from, to);
        };
        if (source == Source::Owner && callInsideFrame(askOwner))
            return value;
        return linear.interpolate(from, to, t);
    }

    const Source source;
    Animations::LinearInterpolator linear;
};

using Bridge = AnimationValueInterpolatorBridge;

} // namespace

LinearValueInterpolator::LinearValueInterpolator()
    : bridge(getAdapter<Bridge>(*this, Bridge::Source::Engine)) {}

SmartPtr<IAnimationValueInterpolator> toEngine(AnimationValueInterpolator* interpolator) {
    if (interpolator == nullptr)
        return SmartPtr<IAnimationValueInterpolator>(new Animations::LinearInterpolator);
    return interpolator->getAdapter<Bridge>(*interpolator, Bridge::Source::Owner)
        .share<IAnimationValueInterpolator>();
}

AnimationValueInterpolator* getOwnerOf(IAnimationValueInterpolator* interpolator) {
    // The plain linear interpolator that `toEngine` makes for null is no bridge, so it has no
    // owner and gives null, as a null argument does.
    const auto* const bridge = dynamic_cast<Bridge*>(interpolator);
    return bridge != nullptr ? bridge->getOwner() : nullptr;
}

} // namespace Qenx
