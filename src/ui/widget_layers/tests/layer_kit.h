/*
 * Gathers the shorthands for animating layers in tests: opening a transaction for a scope, making
 * a float animation, writing a value so that it is noticed, and waiting until the animations have
 * ended. Dice deals random choices from a seed, so a sequence that fails can be repeated.
 */
#pragma once

// What the tests of the base class share.

#include "testing/engine/layer_window.h"
#include "ui/animation/descriptions/animation_transaction.h"
#include "ui/animation/tests/stage.h"
#include "ui/frame/draw_controller_lock.h"

#include <random>

namespace Mirath::UIEngine {

using namespace zel_testing;
using Animations::make;
using Animations::ms;
using Animations::Recorder;
using Layer = SmartPtr<WidgetLayer>;

inline constexpr Duration longerThanAnyTest = Duration::fromHours(1);

// Open for as long as it lives.
struct Animated : Animations::AnimationTransaction {
    explicit Animated(Duration duration, Animations::IAnimationStatusEventListener* listener = nullptr) {
        setDuration(duration);
        setAnimationListener(listener);
        begin();
    }
};

inline SmartPtr<Animations::FloatAnimation>
makeAnimation(const std::string& name, float end, Duration duration,
              Animations::IAnimationStatusEventListener* listener = nullptr) {
    const auto animation = make<Animations::FloatAnimation>(name);
    animation->setEndValue(end);
    animation->setDuration(duration);
    animation->setAnimationListener(listener);
    return animation;
}

struct OnDiscarded : Recorder {
    explicit OnDiscarded(std::function<void()> action) : action(std::move(action)) {}
    void onDiscarded(unsigned id) override {
        Recorder::onDiscarded(id);
        action();
    }
    std::function<void()> action;
};

// Changes the value inside the property, which by itself tells nobody, hence the notification. T
// has to be the type that the property holds, as the result of the lookup is used unchecked.
template <typename T>
void write(const SmartPtr<Property>& property, const T& value) {
    *findValue<T>(property) = value;
    property->notifyListeners();
}

// Returns when the window shows the ends of the layers' animations. Those of a hidden layer stand still.
inline Picture drawAtRest(LayerWindow& stage, const std::vector<Layer>& layers) {
    stage.waitUntilDrawn();
    EXPECT_TRUE(stage.vm.runUntil(
        [&] {
            // Taken anew for each try, so drawing can go on between two looks.
            const DrawControllerLock lock(stage.surface.get());
            return std::ranges::none_of(layers, [](const Layer& layer) {
                return layer->getVisibility() && layer->getVisualLayer()->hasAnimations();
            });
        },
        std::chrono::seconds(60)));
    return stage.draw();
}

struct Dice {
    explicit Dice(unsigned seed) : engine(seed) {}

    // The count must not be zero, which also means that oneOf needs a list with something in it.
    std::size_t below(std::size_t count) { return engine() % count; }
    bool oneIn(std::size_t count) { return below(count) == 0; }
    // The 1025 steps include both ends: between(0, 8) gives 4 for a draw of 512 and 8 for 1024.
    float between(float low, float high) { return low + (high - low) * float(below(1025)) / 1024; }
    Vector3f vector(float low, float high) {
        return {between(low, high), between(low, high), between(low, high)};
    }
    template <typename T>
    const T& oneOf(const std::vector<T>& choices) {
        return choices[below(choices.size())];
    }

    std::mt19937 engine;
};

} // namespace Mirath::UIEngine
