/*
 * Checks when a UIMaterial shares property objects with other materials built from the same
 * SharedStates and when it holds one of its own. The tests compare the pointers that getProperty
 * returns, so equality here means the same object and not just an equal value. A drawable that
 * holds the material shows, through its changed technics, whether a setter reported a change. The
 * second test puts an application's property in front of the material's own and takes it away
 * again.
 */
#include "ui/visual_layers/materials/ui_material.h"

#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/render_state_properties.h"
#include "ui/visual_layers/materials/shared_states.h"

#include <gtest/gtest.h>

namespace Mirath::UIEngine {
namespace {

// As a layer that shows an ordinary picture leaves it.
struct ShownMaterial {
    explicit ShownMaterial(const SharedStates& states)
        : material(SmartPtr<UIMaterial>::make(states.getBlending(false))) {
        drawable.addMaterial(material);
        material->setPremultiplied(true, states.getBlending(true));
        material->setBlendMode(2);
        material->setColor({1, 1, 1, 1});
        material->setTextureRect({0, 0, 1, 1});
        material->setOpacity(1);
    }

    // Asking also uses up what was reported, so the tests call it once and drop the result before
    // the setter they want to observe.
    [[nodiscard]] bool takeChange() {
        EngineModel::Drawable::TechnicNames taken;
        drawable.takeChangedTechnics(taken);
        return !taken.empty();
    }

    EngineModel::Drawable drawable;
    const SmartPtr<UIMaterial> material;
};

TEST(UIMaterial, SharesItsPropertiesUntilAnotherValueMakesOneOfItsOwn) {
    // In each row the value 1 reproduces what ShownMaterial has set, for example int(1 * 2) = 2
    // for the blend mode, while 0.5 gives something else, there 1.
    const struct {
        const char* name;
        void (*set)(UIMaterial& material, float value);
        bool tellsOfAnEqualValue = true;
    } cases[] = {
        {"QEOpacity", [](UIMaterial& material, float value) { material.setOpacity(value); }, false},
        {"QEColor",
         [](UIMaterial& material, float value) {
             material.setColor({value, 1, 1, 1});
         }},
        {"QETextureRect",
         [](UIMaterial& material, float value) {
             material.setTextureRect({0, 0, value, 1});
         }},
        {"QEBlendMode", [](UIMaterial& material, float value) { material.setBlendMode(int(value * 2)); }},
        {"QEAlphaBlend",
         [](UIMaterial& material, float value) { material.setBlendFunction(value == 1 ? 1 : 0, 7); }},
    };
    for (const auto& [name, set, tellsOfAnEqualValue] : cases) {
        SCOPED_TRACE(name);
        const SharedStates states;
        ShownMaterial changed(states);
        const ShownMaterial other(states);
        // Taken from the untouched material, and held here so that its address can't be reused by
        // a new property.
        const SmartPtr<Property> common = other.material->getProperty(name);
        EXPECT_EQ(changed.material->getProperty(name), common);
        static_cast<void>(changed.takeChange());
        set(*changed.material, 1);
        EXPECT_EQ(changed.takeChange(), tellsOfAnEqualValue);
        EXPECT_EQ(changed.material->getProperty(name), common);

        set(*changed.material, 0.5F);
        const SmartPtr<Property> own = changed.material->getProperty(name);
        EXPECT_NE(own, common);
        // Starting from 0.5, each step is a new opacity, so even that row must report. For
        // "QEAlphaBlend" both 0.5 and 0 give (0, 7), and the equal value still counts as a change.
        for (const float value : {0.0F, 1.0F, 0.5F}) {
            static_cast<void>(changed.takeChange());
            set(*changed.material, value);
            EXPECT_TRUE(changed.takeChange());
            EXPECT_EQ(changed.material->getProperty(name), own) << "a value that moves makes nothing new";
        }
        EXPECT_EQ(other.material->getProperty(name), common);
        EXPECT_EQ(other.material->getOpacity(), 1);
        EXPECT_EQ(other.material->getColor(), Vector4f(1, 1, 1, 1));
    }
}

TEST(UIMaterial, ChangesItsOwnPropertyBehindTheApplications) {
    const SharedStates states;
    ShownMaterial shown(states);
    const SmartPtr<Property> custom = SmartPtr<EngineModel::TypedPropertyHolder<float>>::make(0.1F);
    shown.material->setCustomProperty("QEOpacity", custom);
    for (const float value : {0.5F, 0.25F}) {
        shown.material->setOpacity(value);
        EXPECT_EQ(shown.material->getProperty("QEOpacity"), custom);
        EXPECT_EQ(shown.material->getOpacity(), value);
    }
    shown.material->removeCustomProperty("QEOpacity");
    ASSERT_NE(shown.material->getProperty("QEOpacity"), custom);
    // The last value set while the custom property stood in front has been kept, not its 0.1.
    EXPECT_EQ(shown.material->getOpacity(), 0.25F);
}

} // namespace
} // namespace Mirath::UIEngine
