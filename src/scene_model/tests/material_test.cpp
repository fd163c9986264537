/*
 * Checks what a material tells its listeners and the drawables that use it. Storing, replacing or
 * removing a property makes the drawable's cache invalid, while a new value only marks the technic
 * as changed. A recorder turns notifications into letters, and the fixture adds whether the cache
 * went invalid, so one string describes the effect of a step. Further tests cover when a property
 * stops being watched, revisions, listeners that leave during a notification, and copying while
 * another thread uses a shared property.
 */
#include "scene_model/properties/material.h"

#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/shader_property.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/tests/fakes.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <thread>
#include <utility>

namespace Mirath::EngineModel {
namespace {

using System::refusalOf;
using FloatProperty = TypedPropertyHolder<float>;

SmartPtr<FloatProperty> makeFloat(float value = 0) {
    return SmartPtr<FloatProperty>(new FloatProperty(value));
}

// Writes down the changes that a material tells of: 'S'et, 'C'hanged or 'R'emoved.
class ChangeRecorder : public System::Listener<MaterialChangeCommand*> {
public:
    // The material has to outlive the recorder, whose destructor unregisters it there.
    explicit ChangeRecorder(Material& material) : material(material) { material.addListener(this); }
    ~ChangeRecorder() override { material.removeListener(this); }

    void onNotify(MaterialChangeCommand* command) override {
        EXPECT_EQ(command->material, &material);
        // The change type is used as an index, so its values have to be 0 for set, 1 for changed
        // and 2 for removed.
        changes += "SCR"[command->changeType];
        property = command->property;
    }

    std::string take() { return std::exchange(changes, {}); }

    Property* property = nullptr;

private:
    Material& material;
    std::string changes;
};

struct MaterialTest : testing::Test {
    MaterialTest() {
        drawable.addMaterial(material);
        drawable.setCache(cache);
        // Comes last, so that the setup itself is not taken for a change by the first test step.
        cache->validate();
    }

    // What listeners heard since the last call, and whether the drawable must be recorded anew.
    std::string takeChanges() {
        std::string changes = recorder.take();
        if (!cache->isValid())
            changes += " recorded anew";
        cache->validate();
        return changes;
    }

    // The material is declared first and so destroyed last, after the recorder and the drawable
    // that are attached to it.
    const SmartPtr<Material> material{new Material};
    const SmartPtr<FakeCache> cache{new FakeCache};
    Drawable drawable;
    ChangeRecorder recorder{*material};
};

TEST_F(MaterialTest, TellsOfStoredChangedAndRemovedProperties) {
    const auto first = makeFloat();
    const auto second = makeFloat();
    material->setProperty("value", first);
    EXPECT_EQ(takeChanges(), "S recorded anew");
    // A new value does not invalidate the cache. The drawable notes the name of the technic
    // instead, for takeChangedTechnics() to fetch.
    first->set(1);
    EXPECT_EQ(takeChanges(), "C");
    EXPECT_EQ(recorder.property, first.get());
    Drawable::TechnicNames taken;
    drawable.takeChangedTechnics(taken);
    // A material made without a name belongs to the technic "default". Taking the names also
    // empties the drawable's own set, as the next check shows.
    EXPECT_EQ(taken, Drawable::TechnicNames{"default"});
    EXPECT_TRUE(drawable.getChangedTechnicNames().empty());

    material->setProperty("value", second);
    EXPECT_EQ(takeChanges(), "S recorded anew");
    // The replaced property is no longer watched, so its new value goes unheard.
    first->set(2);
    EXPECT_EQ(takeChanges(), "");
    EXPECT_TRUE(material->removeProperty("value"));
    EXPECT_EQ(takeChanges(), "R recorded anew");
    second->set(2);
    EXPECT_FALSE(material->removeProperty("value"));
    EXPECT_EQ(takeChanges(), "");

    material->setProperty("value", first);
    takeChanges();
    // clear() ends the watching too, but unlike removeProperty() it tells no listener and leaves
    // the cache valid. Whoever depends on either has to remove the properties one by one.
    material->clear();
    first->set(3);
    EXPECT_EQ(takeChanges(), "");
}

TEST_F(MaterialTest, WatchesAPropertyUntilItsLastNameIsGone) {
    const auto property = makeFloat();
    material->setProperty("a", property);
    // The same property is now stored under a second name, and the argument may refer into the
    // material's own storage while that grows.
    material->setProperty("b", material->getProperty("a"));
    material->setProperty("c", material->getProperty("a"));
    material->setProperty("a", makeFloat());
    material->removeProperty("c");
    takeChanges();
    // Two of the three names are gone, but "b" still holds the property, so one change is heard
    // once.
    property->set(1);
    EXPECT_EQ(takeChanges(), "C");
    // The cast selects the overload that takes an index. With "a" and "b" left, index 1 is "b",
    // the last name of the property.
    material->removeProperty(std::size_t(1));
    takeChanges();
    property->set(2);
    EXPECT_EQ(takeChanges(), "");
}

TEST_F(MaterialTest, DoesNotWatchWhatIsSharedWithTheRenderSide) {
    const SmartPtr<Property> shader(new StringShaderProperty(ShaderType::Vertex, "void main() {}"));
    // The test says something only for a property that is not copied for the render side, so it
    // stops here if that no longer holds.
    ASSERT_FALSE(shader->isCopyable());
    material->setProperty("shader", shader);
    takeChanges();
    shader->notifyListeners();
    EXPECT_EQ(takeChanges(), "");
}

TEST_F(MaterialTest, RefusesWhatHasNoNameOrNoValue) {
    // Name and value are both empty, and the message shows that the name is checked first.
    EXPECT_EQ(refusalOf([&] { material->setProperty("", {}); }),
              "Can not add property with empty name to material");
    EXPECT_EQ(refusalOf([&] { material->setProperty("a", {}); }), "Can not add empty property to material");
    EXPECT_EQ(refusalOf([&] { material->removeProperty(std::size_t(0)); }),
              "PropertyHolder, getProperty - index is outside the list");
    // A refused call must leave no trace: no notification and no invalid cache.
    EXPECT_EQ(takeChanges(), "");
}

TEST(Material, NewRevisionsMeanOtherProperties) {
    Material material;
    const SmartPtr<FloatProperty> opacity = makeFloat(1);
    material.setProperty("opacity", opacity);
    // Tells whether the revision moved since the previous call. The lambda keeps the last revision
    // it saw, so each call starts a new comparison.
    auto changes = [&material, last = material.getRevision()]() mutable {
        return std::exchange(last, material.getRevision()) != material.getRevision();
    };

    opacity->set(0.5F);
    EXPECT_FALSE(changes()) << "only a value";
    material.setProperty("opacity", makeFloat(1));
    EXPECT_TRUE(changes()) << "replaced";
    material.removeProperty("opacity");
    EXPECT_TRUE(changes()) << "removed";
    material.clear();
    EXPECT_TRUE(changes()) << "cleared";
}

// Such as a batching group's.
TEST(Material, ASetterThatTellsNobodyIsMadeUpForBySettingThePropertyAgain) {
    Material material;
    const SmartPtr<FloatProperty> value = makeFloat(1);
    material.setProperty("value", value);
    // Holds on to the first copy, taken while the value was still 1, so that a later copy could
    // wrongly be answered with it.
    const SmartPtr<Property> twin = value->getRefreshedCopy();
    // Writing through the reference notifies nobody, so the copy would stay at 1. Storing the same
    // property once more is what makes the next refreshed copy carry 2.
    value->get() = 2;
    material.setProperty("value", value);
    EXPECT_EQ(propertyCast<TypedProperty<float>>(*value->getRefreshedCopy())->get(), 2);
}

TEST_F(MaterialTest, ListenersMayLeaveWhileTheyAreTold) {
    struct Leaver : System::Listener<MaterialChangeCommand*> {
        explicit Leaver(Material& material) : material(material) { material.addListener(this); }
        ~Leaver() override { material.removeListener(this); }
        // Destroys the next listener, which thereby unregisters itself while the material is still
        // going through its listeners.
        void onNotify(MaterialChangeCommand*) override { next.reset(); }

        Material& material;
        std::unique_ptr<Leaver> next;
    };
    Leaver leaver(*material);
    leaver.next = std::make_unique<Leaver>(*material);
    // Registered after the one that disappears, so it is the listener that would be skipped if the
    // removal shifted the list under the running notification.
    ChangeRecorder last(*material);
    material->setProperty("a", makeFloat());
    EXPECT_EQ(last.take(), "S");
}

// The UI side's users of a shared property come and go while the render side copies materials that hold it.
TEST(MaterialThreads, CopyLeavesTheListenersOfSharedPropertiesAlone) {
    const SmartPtr<Property> shader(new StringShaderProperty(ShaderType::Vertex, "void main() {}"));
    Material material;
    material.setProperty("shader", shader);
    // Each listener lives for one round only. A copy that touched the shader's listeners from the
    // main thread would race with this loop or meet a listener that is already gone.
    std::thread application([&shader] {
        for (int i = 0; i < 500; ++i) {
            CountingListener<Property> listener;
            shader->addListener(&listener);
            shader->notifyListeners();
            shader->removeListener(&listener);
        }
    });
    for (int i = 0; i < 500; ++i)
        static_cast<void>(Material(material));
    application.join();
    // The copy holds the same shader object and no clone of it.
    EXPECT_EQ(Material(material).getProperty("shader"), shader);
}

} // namespace
} // namespace Mirath::EngineModel
