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

float valueOf(const PropertyHolder& holder, const std::string& name) {
    return propertyCast<TypedProperty<float>>(*holder.getProperty(name))->get();
}

// Writes down the changes that a material tells of: 'S'et, 'C'hanged or 'R'emoved.
class ChangeRecorder : public System::Listener<MaterialChangeCommand*> {
public:
    explicit ChangeRecorder(Material& material) : material(material) { material.addListener(this); }
    ~ChangeRecorder() override { material.removeListener(this); }

    void onNotify(MaterialChangeCommand* command) override {
        EXPECT_EQ(command->material, &material);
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
    first->set(1);
    EXPECT_EQ(takeChanges(), "C");
    EXPECT_EQ(recorder.property, first.get());
    Drawable::TechnicNames taken;
    drawable.takeChangedTechnics(taken);
    EXPECT_EQ(taken, Drawable::TechnicNames{"default"});
    EXPECT_TRUE(drawable.getChangedTechnicNames().empty());

    material->setProperty("value", second);
    EXPECT_EQ(takeChanges(), "S recorded anew");
    first->set(2);
    EXPECT_EQ(takeChanges(), "");
    EXPECT_TRUE(material->removeProperty("value"));
    EXPECT_EQ(takeChanges(), "R recorded anew");
    second->set(2);
    EXPECT_FALSE(material->removeProperty("value"));
    EXPECT_EQ(takeChanges(), "");

    material->setProperty("value", first);
    takeChanges();
    material->clear();
    first->set(3);
    EXPECT_EQ(takeChanges(), "");

    material->setProperty("value", first);
    takeChanges();
    *material = Material();
    first->set(4);
    EXPECT_EQ(takeChanges(), "");
}

TEST_F(MaterialTest, WatchesAPropertyUntilItsLastNameIsGone) {
    const auto property = makeFloat();
    material->setProperty("a", property);
    material->setProperty("b", material->getProperty("a"));
    material->setProperty("c", material->getProperty("a"));
    material->setProperty("a", makeFloat());
    material->removeProperty("c");
    takeChanges();
    property->set(1);
    EXPECT_EQ(takeChanges(), "C");
    material->removeProperty(std::size_t(1));
    takeChanges();
    property->set(2);
    EXPECT_EQ(takeChanges(), "");
}

TEST_F(MaterialTest, DoesNotWatchWhatIsSharedWithTheRenderSide) {
    const SmartPtr<Property> shader(new StringShaderProperty(ShaderType::Vertex, "void main() {}"));
    ASSERT_FALSE(shader->isCopyable());
    material->setProperty("shader", shader);
    takeChanges();
    shader->notifyListeners();
    EXPECT_EQ(takeChanges(), "");
}

TEST_F(MaterialTest, RefusesWhatHasNoNameOrNoValue) {
    EXPECT_EQ(refusalOf([&] { material->setProperty("", {}); }),
              "Can not add property with empty name to material");
    EXPECT_EQ(refusalOf([&] { material->setProperty("a", {}); }), "Can not add empty property to material");
    EXPECT_EQ(refusalOf([&] { material->removeProperty(std::size_t(0)); }),
              "PropertyHolder, getProperty - index is outside the list");
    EXPECT_EQ(takeChanges(), "");
}

TEST_F(MaterialTest, RefreshesOneClone) {
    const auto property = makeFloat(1);
    material->setProperty("a", property);
    const SmartPtr<Material> clone = material->clone();
    EXPECT_EQ(*clone, *material);
    property->set(2);
    EXPECT_EQ(valueOf(*clone, "a"), 1);
    material->setProperty("b", makeFloat(3));

    EXPECT_EQ(material->getCachedCopy(), clone);
    EXPECT_EQ(valueOf(*clone, "a"), 2);
    EXPECT_EQ(valueOf(*clone, "b"), 3);
    EXPECT_NE(clone->getProperty("a"), property);
}

TEST(Material, NewRevisionsMeanOtherProperties) {
    Material material;
    const SmartPtr<FloatProperty> opacity = makeFloat(1);
    material.setProperty("opacity", opacity);
    const SmartPtr<Material> clone = material.clone();
    auto changes = [&clone, last = clone->getRevision()]() mutable {
        return std::exchange(last, clone->getRevision()) != clone->getRevision();
    };

    opacity->set(0.5F);
    static_cast<void>(material.clone());
    EXPECT_FALSE(changes()) << "only a value";
    material.setProperty("opacity", makeFloat(1));
    static_cast<void>(material.clone());
    EXPECT_TRUE(changes()) << "replaced";
    material.removeProperty("opacity");
    static_cast<void>(material.clone());
    EXPECT_TRUE(changes()) << "removed";
    clone->setProperty("opacity", opacity);
    EXPECT_TRUE(changes()) << "set on the clone itself";
    clone->clear();
    EXPECT_TRUE(changes()) << "cleared";
}

TEST_F(MaterialTest, ListenersMayLeaveWhileTheyAreTold) {
    struct Leaver : System::Listener<MaterialChangeCommand*> {
        explicit Leaver(Material& material) : material(material) { material.addListener(this); }
        ~Leaver() override { material.removeListener(this); }
        void onNotify(MaterialChangeCommand*) override { next.reset(); }

        Material& material;
        std::unique_ptr<Leaver> next;
    };
    Leaver leaver(*material);
    leaver.next = std::make_unique<Leaver>(*material);
    ChangeRecorder last(*material);
    material->setProperty("a", makeFloat());
    EXPECT_EQ(last.take(), "S");
}

// The UI side's users of a shared property come and go while the render side copies materials that hold it.
TEST(MaterialThreads, CopyLeavesTheListenersOfSharedPropertiesAlone) {
    const SmartPtr<Property> shader(new StringShaderProperty(ShaderType::Vertex, "void main() {}"));
    Material material;
    material.setProperty("shader", shader);
    std::thread application([&shader] {
        for (int i = 0; i < 500; ++i) {
            CountingListener<Property> listener;
            shader->addListener(&listener);
            shader->notifyListeners();
            shader->removeListener(&listener);
        }
    });
    for (int i = 0; i < 500; ++i)
        static_cast<void>(material.clone());
    application.join();
    EXPECT_EQ(material.clone()->getProperty("shader"), shader);
}

TEST(Material, CopiesForgetDrawablesThatAreGone) {
    Material copy;
    {
        const SmartPtr<Material> material(new Material("technic"));
        Drawable drawable;
        drawable.addMaterial(material);
        copy = *material;
        copy.setProperty("a", makeFloat());
        Drawable::TechnicNames taken;
        drawable.takeChangedTechnics(taken);
        EXPECT_EQ(taken, Drawable::TechnicNames{"technic"});
    }
    EXPECT_TRUE(copy.setProperty("b", makeFloat()));
}

} // namespace
} // namespace Mirath::EngineModel
