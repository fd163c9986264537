/*
 * Checks when a light tells its listeners of a change and how its clone is kept up to date. A
 * table of setters runs against fresh spot lights, each setter twice with the same value, and
 * counts the notifications. The clone test then changes the original and shows that the clone
 * follows only when clone() is called again, and without notifying its own listeners.
 */
#include "scene_model/nodes/light_source.h"

#include "core/math/transform.h"
#include "scene_model/tests/fakes.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

namespace Mirath::EngineModel {

namespace {

// Adds to the counting that the light must already be marked as out of date when its listeners are
// called, since they may look at that flag at once.
class LightWatch : public CountingListener<LightSource> {
public:
    void onNotify(LightSource* light) override {
        CountingListener::onNotify(light);
        EXPECT_FALSE(light->isUpToDate());
    }
};

} // namespace

TEST(LightSource, NotifiesOnlyOfChanges) {
    // The nearest float below 0.5. For the first factor so small a step still counts as a change,
    // while colours are compared with a tolerance: 0.99999994 passes for 1, but 0.999999 does not.
    const float almostHalf = std::nextafter(0.5F, 0.0F);
    struct Case {
        const char* name;
        std::function<void(SpotLightSource&)> set;
        // Counted over two equal calls, so 1 means that the second was recognised as no change.
        int notifications;
    };
    const Case cases[] = {
        {"name", [](SpotLightSource& l) { l.setName("sun"); }, 0},
        {"colour",
         [](SpotLightSource& l) {
             l.setColor({1, 1, 0.999999F, 1});
         },
         1},
        {"nearly the same colour",
         [](SpotLightSource& l) {
             l.setColor({1, 1, 0.99999994F, 1});
         },
         0},
        {"first factor", [=](SpotLightSource& l) { l.setFirstFactor(almostHalf); }, 1},
        {"second factor", [](SpotLightSource& l) { l.setSecondFactor(2); }, 1},
        {"attenuation", [](SpotLightSource& l) { l.setConstAttenuation(0); }, 0},
        {"linear attenuation", [](SpotLightSource& l) { l.setLinearAttenuation(1e-9F); }, 1},
        {"quadratic attenuation", [](SpotLightSource& l) { l.setQuadAttenuation(1); }, 1},
        {"cutoff", [](SpotLightSource& l) { l.setCutoff(180); }, 0},
        {"exponent", [](SpotLightSource& l) { l.setExponent(1); }, 1},
        {"direction",
         [](SpotLightSource& l) {
             l.setDirection({0, 0, -1});
         },
         1},
    };
    for (const Case& expected : cases) {
        SpotLightSource light;
        LightWatch listener;
        light.addListener(&listener);
        expected.set(light);
        expected.set(light);
        EXPECT_EQ(listener.count, expected.notifications) << expected.name;
        // The flag and the notifications go together: a setter that tells nobody leaves the light
        // up to date.
        EXPECT_EQ(light.isUpToDate(), expected.notifications == 0) << expected.name;
    }
}

TEST(LightSource, KeepsOneCloneOfItsKind) {
    const SmartPtr<SpotLightSource> light(new SpotLightSource);
    light->setLocalTransformation(Math::translation({1, 2, 3}));
    light->setCutoff(30);
    // Cloning through the base class has to keep the actual kind of light, which the cast below
    // checks.
    const SmartPtr<LightSource> clone = static_cast<const LightSource&>(*light).clone();
    const auto* spot = dynamic_cast<const SpotLightSource*>(clone.get());
    ASSERT_NE(spot, nullptr);
    EXPECT_EQ(spot->getCutoff(), 30);
    // The light has no parent, so its local transformation is also its world transformation.
    EXPECT_EQ(spot->getWorldTransformation(), Math::translation({1, 2, 3}));
    EXPECT_FALSE(spot->isUpToDate());

    LightWatch listener;
    clone->addListener(&listener);
    light->setUpToDate();
    light->setName("lamp");
    light->setColor({0.25F, 0.5F, 0.75F, 1});
    light->setFirstFactor(3);
    light->setSecondFactor(4);
    light->setLinearAttenuation(7);
    light->setDirection({0, 1, 0});
    light->setWorldTransformation(Math::translation({4, 5, 6}));
    // The light already has 7, but the clone keeps its old value until clone() is called again.
    EXPECT_EQ(spot->getLinearAttenuation(), 0);
    // This call does more than compare: it copies the new values into the existing clone, and the
    // checks below depend on it.
    EXPECT_EQ(light->clone().get(), clone.get());
    EXPECT_EQ(spot->getName(), "lamp");
    EXPECT_EQ(spot->getColor(), light->getColor());
    EXPECT_EQ(spot->getFirstFactor(), 3);
    EXPECT_EQ(spot->getSecondFactor(), 4);
    EXPECT_EQ(spot->getLinearAttenuation(), 7);
    EXPECT_EQ(spot->getDirection(), Math::Vector3f(0, 1, 0));
    EXPECT_EQ(spot->getWorldTransformation(), Math::translation({4, 5, 6}));
    // Refreshing the clone goes past its listeners, although nearly all its values changed.
    EXPECT_EQ(listener.count, 0);
}

} // namespace Mirath::EngineModel
