#pragma once

// Says what an animation is to do, not how far it has got. Built and changed on the UI thread; a widget layer
// hands a clone to the render side, where an animator reads it.

#include "ui/animation/fwd.h"

#include <cstdint>

namespace Mirath::UIEngine::Animations {

struct AnimationType {
    enum Code : uint32_t { None = 0, Group = 1, Property = 2, Sprite = 3, Transition = 4 };
};

struct AnimationDirection {
    enum Code : uint32_t { Forward = 0, Reverse = 1 };
};

// What is shown after the end or a cancellation. `Natural` is where the last cycle leads, and nothing after a
// cancellation.
struct FillAfterMode {
    enum Code : uint32_t { Natural = 0, StartValue = 1, EndValue = 2 };
};

// `Pause` answers a suspension of the surface; `Cancel` and `Finish` answer an interruption.
struct OnSuspendBehaviour {
    enum Code : uint32_t { Continue = 0, Pause = 1, Cancel = 2, Finish = 3 };
};

class AnimationBase {
public:
    // Leads to the widget layer that has accepted the animation.
    class Handle {
    public:
        virtual ~Handle() = default;

        virtual void discard() = 0;
        // Releases an animation that waits for its synchronised start.
        virtual void start() = 0;
    };

    // Hears on the UI thread that an animation with a synchronised start waits to be released.
    class AnimationReadyListener {
    public:
        virtual ~AnimationReadyListener() = default;

        virtual void onReady(const SmartPtr<Handle>& handle) = 0;
    };

    static constexpr unsigned endlessRepeatCount = 0xFFFFFFFF;

    AnimationBase();
    // The copy has parameters of its own, the same handle and the same id.
    AnimationBase(const AnimationBase& source);
    // Both share one set of parameters afterwards. The id is copied, the handle is not.
    AnimationBase& operator=(const AnimationBase& source);
    virtual ~AnimationBase();

    [[nodiscard]] virtual SmartPtr<AnimationBase> clone() const;
    // Asked by a widget layer before it accepts its clone; false refuses the animation.
    virtual bool prepare(WidgetLayer* /*layer*/) { return true; }
    // Throws when the parameters are unusable.
    virtual void validate() const;
    [[nodiscard]] virtual const char* getClassName() const {
        return "Mirath::UIEngine::Animations::AnimationBase";
    }

    // One cycle, the offset included.
    void setDuration(const Duration& duration) { parameters->duration = duration; }
    [[nodiscard]] Duration getDuration() const { return parameters->duration; }
    // The delay of each cycle.
    void setOffset(const Duration& offset) { parameters->offset = offset; }
    [[nodiscard]] Duration getOffset() const { return parameters->offset; }
    void setRepeatCount(unsigned count) { parameters->repeatCount = count; }
    [[nodiscard]] unsigned getRepeatCount() const { return parameters->repeatCount; }
    // Every count that is negative for Java.
    [[nodiscard]] bool isEndless() const { return static_cast<std::int32_t>(getRepeatCount()) < 0; }
    void setAutoReverseEnabled(bool enabled) { parameters->autoReverse = enabled; }
    [[nodiscard]] bool isAutoReverseEnabled() const { return parameters->autoReverse; }
    void setDirection(unsigned direction) { parameters->direction = direction; }
    [[nodiscard]] unsigned getDirection() const { return parameters->direction; }

    void setFillBeforeEnabled(bool enabled) { parameters->fillBefore = enabled; }
    [[nodiscard]] bool isFillBeforeEnabled() const { return parameters->fillBefore; }
    void setFillAfterMode(unsigned mode) { parameters->fillAfterMode = mode; }
    [[nodiscard]] unsigned getFillAfterMode() const { return parameters->fillAfterMode; }
    void setOnSuspendBehaviour(unsigned behaviour) { parameters->onSuspendBehaviour = behaviour; }
    [[nodiscard]] unsigned getOnSuspendBehaviour() const { return parameters->onSuspendBehaviour; }

    void setTimingFunction(const SmartPtr<IAnimationTimingFunction>& function) {
        parameters->timingFunction = function;
    }
    [[nodiscard]] const SmartPtr<IAnimationTimingFunction>& getTimingFunction() const {
        return parameters->timingFunction;
    }
    void setValueInterpolator(const SmartPtr<IAnimationValueInterpolator>& interpolator) {
        parameters->valueInterpolator = interpolator;
    }
    [[nodiscard]] const SmartPtr<IAnimationValueInterpolator>& getValueInterpolator() const {
        return parameters->valueInterpolator;
    }

    // Not owned.
    void setAnimationListener(IAnimationStatusEventListener* listener) { parameters->listener = listener; }
    void setAnimationListener(const SmartPtr<IAnimationStatusEventListener>& listener) {
        parameters->listenerOwner = listener;
        parameters->listener = listener.get();
    }
    [[nodiscard]] IAnimationStatusEventListener* getAnimationListener() const { return parameters->listener; }

    void setType(unsigned type) { parameters->type = type; }
    [[nodiscard]] unsigned getType() const { return parameters->type; }

    // The time counts from the first frames, not from the registration.
    void setDeferredStartEnabled(bool enabled) { parameters->deferredStart = enabled; }
    [[nodiscard]] bool isDeferredStartEnabled() const { return parameters->deferredStart; }
    // Not owned.
    void setSynchronizedStartListener(AnimationReadyListener* listener) {
        parameters->readyListener = listener;
    }
    [[nodiscard]] AnimationReadyListener* getSynchronizedStartListener() const {
        return parameters->readyListener;
    }
    [[nodiscard]] bool isSynchronizedStartEnabled() const { return parameters->readyListener != nullptr; }

    // Steps a second; 0 for one in every frame.
    void setFpsLimit(std::uint64_t limit) { parameters->fpsLimit = limit; }
    [[nodiscard]] std::uint64_t getFpsLimit() const { return parameters->fpsLimit; }

    // It brings a layer the value that a transaction has written. Not one of the shared parameters.
    void setImplicit() { implicit = true; }
    [[nodiscard]] bool isImplicit() const { return implicit; }

    // Takes the next id of the process.
    void generateId();
    void setId(unsigned newId) { id = newId; }
    [[nodiscard]] unsigned getId() const { return id; }
    [[nodiscard]] static constexpr unsigned getInvalidId() { return 0xFFFFFFFF; }

    void setHandle(const SmartPtr<Handle>& newHandle) { handle = newHandle; }
    // Gives the handle to the ready listener, when there are both.
    void notifyReady() const;

private:
    struct AnimationParameters {
        AnimationParameters();

        Duration duration;
        Duration offset;
        unsigned repeatCount = 1;
        bool autoReverse = false;
        unsigned direction = AnimationDirection::Forward;
        bool fillBefore = false;
        unsigned fillAfterMode = FillAfterMode::Natural;
        unsigned onSuspendBehaviour = OnSuspendBehaviour::Continue;
        SmartPtr<IAnimationTimingFunction> timingFunction;       // the identity
        SmartPtr<IAnimationValueInterpolator> valueInterpolator; // linear
        IAnimationStatusEventListener* listener = nullptr;
        SmartPtr<IAnimationStatusEventListener> listenerOwner;
        unsigned type = AnimationType::None;
        bool deferredStart = false;
        AnimationReadyListener* readyListener = nullptr;
        std::uint64_t fpsLimit = 0;
    };

    SmartPtr<AnimationParameters> parameters;
    SmartPtr<Handle> handle;
    unsigned id = getInvalidId();
    bool implicit = false;
};

} // namespace Mirath::UIEngine::Animations
