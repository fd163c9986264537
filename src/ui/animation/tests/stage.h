/*
 * Gives the tests a clock they set by hand, short builders for animations, and one path for
 * frames. add() registers a clone; frameAt() moves the clock and steps the list; the animators
 * write through handles into Shown and gather in a list of changed ones; deliver() then makes them
 * call the Recorder. The events are therefore heard after the step, once the values are written.
 * The clock is shared by the whole process, so one stage may live at a time.
 */
#pragma once

// An animation list that runs on given times, with a target that notes what it is handed and a listener that
// notes what it hears.

#include "scene_model/properties/typed_array_property.h"
#include "scene_model/properties/typed_property.h"
#include "ui/animation/animation_list.h"
#include "ui/animation/animation_target.h"
#include "ui/animation/animators/animation_listener.h"
#include "ui/animation/animators/animator.h"
#include "ui/animation/animators/property_handles.h"
#include "ui/animation/animators/visual_value.h"
#include "ui/animation/curves/timing_function.h"
#include "ui/animation/descriptions/animation_group.h"
#include "ui/animation/descriptions/pose_animation.h"
#include "ui/animation/descriptions/skeletal_animation.h"
#include "ui/animation/descriptions/sprite_animation.h"

#include <cmath>
#include <functional>
#include <optional>
#include <stdexcept>

namespace Mirath::UIEngine::Animations {

using EngineModel::Property;
using FloatAnimation = CustomPropertyAnimation<PropertyAnimationT<float>>;

constexpr Duration ms(std::int64_t count) {
    return Duration::fromMilliseconds(count);
}

template <typename T, typename... Arguments>
SmartPtr<T> make(Arguments&&... arguments) {
    return SmartPtr<T>(new T(std::forward<Arguments>(arguments)...));
}

struct Curve : IAnimationTimingFunction {
    explicit Curve(std::function<float(float)> function) : function(std::move(function)) {}
    float getInterpolationTime(float t) override { return function(t); }
    std::function<float(float)> function;
};

struct Recorder : IAnimationStatusEventListener, VisualValueVisitor {
    void onStarted(unsigned id) override { note(id, 'S'); }
    void onRepeated(unsigned id) override { note(id, 'R'); }
    void onCancelled(unsigned id) override { note(id, 'C'); }
    void onFinished(unsigned id) override { note(id, 'F'); }
    void onPaused(unsigned id) override { note(id, 'p'); }
    void onResumed(unsigned id) override { note(id, 'r'); }
    // A capital D stands for an animation that was dropped before it started; the small p and r
    // are the pause and its end.
    void onDiscarded(unsigned id) override { note(id, 'D'); }

    using VisualValueVisitor::visitCustomProperty;
    void visitCustomProperty(const std::string&, const float& carried) override { value = carried; }
    void visitOther() override {}

    void note(unsigned id, char event) {
        heard[id] += event;
        order.emplace_back(id, event);
        // Lets the visitor above pick up the value that goes with the event. A value that is not a
        // float leaves the last number in place.
        getCurrentValue(*this);
        // Thrown after the event is noted, so the record is complete even when the listener fails.
        if (throws)
            throw std::runtime_error("the listener fails");
    }

    std::map<unsigned, std::string> heard;
    std::vector<std::pair<unsigned, char>> order;
    // Begins as NAN, which equals nothing, so a comparison fails as long as no number has arrived.
    float value = NAN; // of the last event that had a number
    bool throws = false;
};

// What a layer would hold.
struct Shown {
    std::map<std::pair<unsigned, std::string>, SmartPtr<Property>> properties;
    BoneParams pose;
    PoseWeights weights;
    int writes = 0;
    bool refusesPoses = false;
};

class NotingTarget : public AnimationTarget {
public:
    explicit NotingTarget(Shown& shown) : shown(shown) {}

    SmartPtr<IPropertyAnimationHandle> createHandle(unsigned slot, bool /*isImplicit*/) override {
        return make<Handle>(shown, slot);
    }
    SmartPtr<Property> getProperty(const std::string& name, unsigned slot) override {
        // A name that was never set gives an empty pointer, and the lookup leaves an empty entry
        // behind. get() throws for such an entry.
        return shown.properties[{slot, name}];
    }
    BoneParams getBoneParams() override { return shown.pose; }
    Math::Vector4f getBaseRect() override { return {0, 0, 1, 1}; }
    SmartPtr<Animator> createTransitionAnimator(const SmartPtr<TransitionAnimation>&,
                                                const Duration&) override {
        // Tests of transitions use a list on a real layer instead.
        throw std::logic_error("transitions need a layer");
    }
    void releaseNode() override {}

private:
    struct Handle : IPropertyAnimationHandle {
        Handle(Shown& shown, unsigned slot) : shown(shown), slot(slot) {}

        bool setBoneParams(const BoneParams& pose) override {
            // Checked before anything is stored, so a refused pose changes neither the shown pose
            // nor the count.
            if (shown.refusesPoses)
                throw std::runtime_error("the bone listener fails");
            shown.pose = pose;
            // The count has just been raised and is above zero, so as a bool it is true.
            return ++shown.writes;
        }
        bool setPoseParams(const PoseWeights& weights) override {
            shown.weights = weights;
            return ++shown.writes;
        }
        bool setCustomProperty(const std::string& name, const SmartPtr<Property>& value) override {
            shown.properties.insert_or_assign({slot, name}, value);
            return ++shown.writes;
        }

        Shown& shown;
        unsigned slot;
    };

    Shown& shown;
};

class Stage {
public:
    // Not 0, so that a moment can't pass for a span.
    static constexpr Duration origin = Duration::fromHours(5);
    // Static, because the clock's source captures nothing and could not reach a member of one
    // stage.
    static inline Duration now;

    explicit Stage(const BoneParams& pose = {}) : shown{.properties = {}, .pose = pose, .weights = {}} {
        // Set before the clock is redirected, so the source never gives a time left over from an
        // earlier stage.
        now = origin;
        AnimationClock::setSource([] { return now; });
    }
    // Gives the clock back. If two stages overlapped, the first to go would take the clock from
    // the other.
    ~Stage() { AnimationClock::setSource(&Duration::monotonicNow); }

    template <typename A>
    SmartPtr<A> heard(const SmartPtr<A>& animation) {
        animation->setAnimationListener(&recorder);
        return animation;
    }

    SmartPtr<FloatAnimation> number(const std::string& name, float from, float to, int milliseconds) {
        // Both ends are given, so a property that was never set can be animated too.
        const auto animation = heard(make<FloatAnimation>(name));
        animation->setStartValue(from);
        animation->setEndValue(to);
        animation->setDuration(ms(milliseconds));
        return animation;
    }

    // Moves two bones along x.
    SmartPtr<SkeletalAnimation> skeletal(float from, float to, int milliseconds) {
        const auto clip = make<Clip<BoneParams>>("", ms(milliseconds));
        // Keys are placed by their share of the clip: 0 is its start and 1 its end.
        clip->addKeyFrame(0, BoneParams({}, {{from, 0, 0}, {from, 0, 0}}));
        clip->addKeyFrame(1, BoneParams({}, {{to, 0, 0}, {to, 0, 0}}));
        const auto animation = heard(make<SkeletalAnimation>(clip));
        animation->setPropertyType(PropertyType::BoneParams);
        return animation;
    }

    SmartPtr<PoseAnimation> pose(const std::string& target, float from, float to, int milliseconds) {
        const auto clip = make<Clip<float>>("", ms(milliseconds));
        clip->addKeyFrame(0, from);
        clip->addKeyFrame(1, to);
        const auto animation =
            heard(make<PoseAnimation>(std::vector<PoseAnimation::NamedClip>{{target, clip}}));
        animation->setPropertyType(PropertyType::PoseParams);
        return animation;
    }

    // Four frames in each of two rows.
    SmartPtr<SpriteAnimation> sprite(int milliseconds) {
        const auto animation = heard(make<SpriteAnimation>());
        animation->setSourceSize(512, 256);
        // 512 / 128 = 4 columns and 256 / 128 = 2 rows.
        animation->setFrameSize(128, 128);
        animation->setDuration(ms(milliseconds));
        return animation;
    }

    SmartPtr<AnimationGroup> group(unsigned mode, const AnimationGroup::Members& members) {
        const auto animation = heard(make<AnimationGroup>());
        animation->setGroupMode(mode);
        for (const auto& member : members)
            animation->addAnimation(member);
        return animation;
    }

    // As a widget layer would; the invalid id when the list refuses.
    unsigned add(const SmartPtr<AnimationBase>& animation, unsigned slot = 0) {
        // The test keeps its own object, and later changes to it are not meant for the list. The
        // id is drawn before registering, as the events are filed under it.
        const SmartPtr<AnimationBase> copy = animation->clone();
        copy->prepare(nullptr);
        copy->generateId();
        return list.registerAnimation(copy, now, slot) ? copy->getId() : AnimationBase::getInvalidId();
    }

    StepResult frame() {
        const StepResult result = list.animate(now, now, changed);
        deliver();
        return result;
    }
    StepResult frameAt(int milliseconds) {
        now = origin + ms(milliseconds);
        return frame();
    }
    // No frame falls into the pause. The events of both calls are delivered together at its end.
    void suspendFor(Duration time) {
        list.suspendAnimations(changed);
        now += time;
        list.resumeAnimations(changed);
        deliver();
    }
    bool interrupt() {
        const bool empty = list.interruptAnimations(changed);
        deliver();
        return empty;
    }
    void deliver() {
        // The list is emptied before the first call, so an animator that is noted again during
        // delivery is kept for the next round.
        for (const SmartPtr<Animator>& animator : std::exchange(changed, {}))
            animator->deliverEvents();
    }

    template <typename T>
    void set(const std::string& name, const T& value, unsigned slot = 0) {
        // Puts a new property in place of the old one instead of changing its value.
        shown.properties[{slot, name}] = make<EngineModel::TypedPropertyHolder<T>>(value);
    }
    template <typename T = float>
    T get(const std::string& name, unsigned slot = 0) {
        const SmartPtr<Property>& property = shown.properties[{slot, name}];
        if (!property)
            throw std::runtime_error(name + " was never written");
        // The type has to be the one the property was made with, as for a bool set by a test.
        return EngineModel::propertyCast<EngineModel::TypedProperty<T>>(*property)->get();
    }
    float boneX(std::size_t bone = 0) const { return shown.pose.getTranslation(bone).x; }

    Shown shown;
    Recorder recorder;
    ChangedAnimators changed;
    // Comes last and so is destroyed first, while the values, the recorder and the changed
    // animators that it works with still exist.
    AnimationList list{make<NotingTarget>(shown)};
};

// Stands for the widget layer of synchronised animations: notes who is ready.
struct Starter : AnimationBase::AnimationReadyListener {
    struct Handle : AnimationBase::Handle {
        explicit Handle(Starter& starter) : starter(starter) {}
        void discard() override {}
        void start() override { ++starter.ready; }
        Starter& starter;
    };

    void synchronize(AnimationBase& animation) {
        animation.setSynchronizedStartListener(this);
        // The animation keeps a pointer to the starter, and the handle a reference, so the starter
        // has to outlive both.
        animation.setHandle(make<Handle>(*this));
    }
    // Counts through the handle but releases nothing. A test does that itself with
    // startAnimation() on the list.
    void onReady(const SmartPtr<AnimationBase::Handle>& handle) override { handle->start(); }

    int ready = 0;
};

inline constexpr StepResult moving{true, true};
// Animators are still held for their release, so the list is not done, although nothing moves.
inline constexpr StepResult waiting{false, true};
inline constexpr StepResult resting{false, false};

} // namespace Mirath::UIEngine::Animations
