#include "scene_model/properties/property_holder.h"

#include "core/runtime/exception.h"
#include "scene_model/properties/shader_property.h"
#include "scene_model/properties/typed_property.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel {
namespace {

using FloatProperty = TypedPropertyHolder<float>;

SmartPtr<Property> makeFloat(float value = 0) {
    return SmartPtr<Property>(new FloatProperty(value));
}

float valueOf(const SmartPtr<Property>& property) {
    return propertyCast<TypedProperty<float>>(*property)->get();
}

std::string namesOf(const PropertyHolder& holder) {
    std::string names;
    for (const PropertyHolder::Entry& entry : holder)
        names += entry.name;
    return names;
}

PropertyHolder makeHolder(const std::string& names) {
    PropertyHolder holder;
    for (const char name : names)
        holder.setProperty(std::string(1, name), makeFloat());
    return holder;
}

TEST(PropertyHolder, ReplacesInPlaceAndFillsGapsWithTheLastEntry) {
    PropertyHolder holder = makeHolder("ABCD");
    const SmartPtr<Property> replacement = makeFloat(3);
    EXPECT_TRUE(holder.setProperty("B", replacement));
    EXPECT_EQ(namesOf(holder), "ABCD");
    EXPECT_EQ(holder.getProperty("B"), replacement);

    EXPECT_TRUE(holder.removeProperty("B"));
    EXPECT_EQ(namesOf(holder), "ADC");
    EXPECT_TRUE(holder.removeProperty(2));
    EXPECT_EQ(namesOf(holder), "AD");
    EXPECT_FALSE(holder.removeProperty("B"));
    EXPECT_FALSE(holder.removeProperty(2));
    EXPECT_FALSE(holder.getProperty("B"));
}

TEST(PropertyHolder, RefusesWhatIsEmptyOrOutside) {
    PropertyHolder holder = makeHolder("A");
    EXPECT_THROW(holder.setProperty("", SmartPtr<Property>()), Runtime::NullPointerException);
    EXPECT_THROW(holder.setProperty("", makeFloat()), Exception);
    EXPECT_THROW(static_cast<void>(holder.getProperty(1)), Exception);
    EXPECT_THROW(static_cast<void>(holder.getPropertyName(1)), Exception);
    EXPECT_EQ(namesOf(holder), "A");
}

TEST(PropertyHolder, CopiesHoldRefreshedTwinsAndShareWhatIsNotCopyable) {
    PropertyHolder holder;
    const auto number = SmartPtr<FloatProperty>(new FloatProperty(1));
    const SmartPtr<Property> shader(new StringShaderProperty(ShaderType::Vertex, "void main() {}"));
    holder.setProperty("number", number);
    holder.setProperty("shader", shader);

    const SmartPtr<PropertyHolder> clone = holder.clone();
    EXPECT_EQ(*clone, holder);
    EXPECT_EQ(clone->getProperty("number"), number->getCachedCopy());
    EXPECT_EQ(clone->getProperty("shader"), shader);

    number->set(2);
    EXPECT_EQ(valueOf(clone->getProperty("number")), 1);
    PropertyHolder second;
    second = holder;
    EXPECT_EQ(valueOf(clone->getProperty("number")), 2);
    EXPECT_EQ(second, holder);
    EXPECT_FALSE(PropertyHolder() == PropertyHolder());
}

TEST(PropertyHolder, CarriesSinglePropertiesAcross) {
    const PropertyHolder source = makeHolder("A");
    PropertyHolder target = makeHolder("AB");
    transferProperty("A", source, target);
    transferProperty("B", source, target);
    EXPECT_EQ(target.getProperty("A"), source.getProperty("A"));
    EXPECT_EQ(namesOf(target), "AB");
    synchronizeProperty("B", source, target);
    EXPECT_EQ(namesOf(target), "A");
}

} // namespace
} // namespace Mirath::EngineModel
