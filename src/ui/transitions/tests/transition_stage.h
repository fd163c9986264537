/*
 * Sets up a window with one layer and plays transitions on it whose progress the test dictates
 * instead of the clock. An effect is looked up by name, wrapped in an animation by describe() and
 * added to the layer by play(); after that drawAt() picks a progress and returns the picture drawn
 * there. All animations of a stage share one timing function and one listener, so changing the
 * progress affects whichever of them runs. The two test pages encode the position in their
 * colours, which lets a test work out from a pixel where it came from.
 */
#pragma once

// A window with one layer on which a test plays transitions at the progress that it chooses.

#include "scene_model/textures/image_texture_2d_property.h"
#include "testing/engine/layer_window.h"
#include "ui/animation/animators/animation_listener.h"
#include "ui/animation/curves/timing_function.h"
#include "ui/animation/descriptions/transition_animation.h"
#include "ui/transitions/effects/transition_kinds.h"
#include "ui/transitions/transition.h"

#include <atomic>
#include <map>

namespace Mirath::UIEngine {

using zel_testing::Picture;
using zel_testing::samePicture;

using CreateEffect = decltype(TransitionKind::create);

// One map shared by the files that include this header. Should two kinds have the same name, the
// later one replaces the earlier.
inline const auto effects = [] {
    std::map<std::string, CreateEffect> byName;
    for (const TransitionKind& kind : getTransitionKinds())
        byName[kind.name] = kind.create;
    return byName;
}();

// A pixel says what it shows: red is twice its column, green twice its row, and blue tells the page.
struct TestPage {
    // Doubled coordinates must fit into a byte, so neither side may exceed 128: the last column
    // here gives 238.
    static constexpr int width = 120;
    static constexpr int height = 90;

    [[nodiscard]] Picture getPicture() const {
        Picture picture(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                picture.set(x, y, {uint8_t(2 * x), uint8_t(2 * y), blue, 255});
        return picture;
    }
    [[nodiscard]] SmartPtr<Image::Image> getImage() const {
        const SmartPtr<Image::Image> image(
            new Image::Image(width, height, Image::ColorConfig::RGBA, Image::ColorConfig::Byte));
        // The bytes are copied in one run, so the picture and the image must agree in size and in
        // their order of four bytes per pixel.
        std::ranges::copy(getPicture().rgba, image->getData());
        return image;
    }
    [[nodiscard]] SmartPtr<Property> getTexture() const {
        const SmartPtr<EngineModel::ImageTexture2DProperty> texture(new EngineModel::ImageTexture2DProperty);
        texture->setImage(getImage());
        return texture;
    }

    uint8_t blue = 0;
};

inline constexpr TestPage oldPage{100};
inline constexpr TestPage newPage{240};

// Ignores the time that has passed and answers with the chosen value. The value is atomic, so one
// thread may set it while another reads it.
struct ChosenProgress : Animations::IAnimationTimingFunction {
    float getInterpolationTime(float /*t*/) override { return value; }

    std::atomic<float> value = 0;
};

// Counts how animations end: reaching the end is kept apart from being cancelled or discarded,
// which count alike.
struct Endings : Animations::IAnimationStatusEventListener {
    void onStarted(unsigned) override {}
    void onRepeated(unsigned) override {}
    void onPaused(unsigned) override {}
    void onResumed(unsigned) override {}
    void onFinished(unsigned) override { ++finished; }
    void onCancelled(unsigned) override { ++stopped; }
    void onDiscarded(unsigned) override { ++stopped; }

    int finished = 0;
    int stopped = 0;
};

struct TransitionStage : zel_testing::LayerWindow {
    // Longer than any test.
    static constexpr Duration longTime = Duration::fromSeconds(1000);

    explicit TransitionStage(int width = TestPage::width, int height = TestPage::height,
                             zel_testing::Drawing drawing = zel_testing::Drawing::OnTimer)
        : SurfaceWindow({.width = width, .height = height, .drawing = drawing}),
          layer(add({0, 0}, {float(width), float(height)})) {
        surface->getDefaultCamera()->setClearColor(Image::Color(0xFF000000));
        waitUntilDrawn();
    }

    // The pages are pictures of the layer, unless the caller sets others.
    [[nodiscard]] SmartPtr<Animations::TransitionAnimation>
    describe(const SmartPtr<Transition>& effect) const {
        // Direction and duration come from the effect itself, so they must be set on it before
        // this call.
        const SmartPtr<Animations::TransitionAnimation> animation(
            new Animations::TransitionAnimation(effect->getDirection(), effect->getDuration()));
        animation->setTransition(effect);
        animation->setTimingFunction(progress);
        animation->setAnimationListener(SmartPtr<Animations::IAnimationStatusEventListener>(endings));
        return animation;
    }

    // From the old test page to the new one, in place of what runs. Returns with the effect at progress 0.
    void play(const SmartPtr<Transition>& effect) {
        const auto animation = describe(effect);
        animation->setTexture(0, oldTexture);
        animation->setTexture(1, newTexture);
        // Must come before the animation is added, or its first frame could show the progress left
        // by an earlier drawAt().
        progress->value = 0;
        layer->addAnimation(animation);
        waitUntilDrawn();
        waitUntilDrawn();
    }
    // An unknown name makes at() throw std::out_of_range.
    SmartPtr<Transition> play(const std::string& name, unsigned direction, bool alphaBlending = true) {
        const SmartPtr<Transition> effect = effects.at(name)(direction, longTime);
        effect->setAlphaBlendingEnabled(alphaBlending);
        play(effect);
        return effect;
    }

    [[nodiscard]] Picture drawAt(float value) {
        progress->value = value;
        return draw();
    }

    // Needs an effect with a short duration, not one made with longTime. The progress stays at
    // 0.4, so the end has to come from the duration running out. Comparing with the earlier count
    // keeps endings of previous animations from being taken for this one.
    [[nodiscard]] bool runToEnd(const SmartPtr<Transition>& effect) {
        const int before = endings->finished;
        progress->value = 0.4F;
        layer->addAnimation(describe(effect));
        return vm.runUntil([&] { return endings->finished > before; });
    }

    SmartPtr<WidgetLayer> layer;
    const SmartPtr<ChosenProgress> progress{new ChosenProgress};
    const SmartPtr<Endings> endings{new Endings};
    // Made once per stage and used again by each play().
    const SmartPtr<Property> oldTexture = oldPage.getTexture();
    const SmartPtr<Property> newTexture = newPage.getTexture();
};

} // namespace Mirath::UIEngine
