/*
 * Checks a holder of named properties: how it stores, replaces and removes them, when two holders
 * count as the same, and how single properties pass between holders. Names of one letter let a
 * short string stand for the whole content in its stored order. That order is not kept on removal,
 * and the tests fix exactly how it changes.
 */
#include "scene_model/properties/property_holder.h"

#include "core/runtime/exception.h"
#include "scene_model/properties/typed_property.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel {
namespace {

using FloatProperty = TypedPropertyHolder<float>;

SmartPtr<Property> makeFloat(float value = 0) {
    return SmartPtr<Property>(new FloatProperty(value));
}

std::string namesOf(const PropertyHolder& holder) {
    std::string names;
    for (const PropertyHolder::Entry& entry : holder)
        names += entry.name;
    return names;
}

// A letter that occurs twice gives one entry, since setting a known name replaces its property.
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
    // The last entry D moves into the gap left by B, so indices held across a removal may point at
    // another property. Removing C at index 2, itself the last, moves nothing.
    EXPECT_EQ(namesOf(holder), "ADC");
    EXPECT_TRUE(holder.removeProperty(2));
    EXPECT_EQ(namesOf(holder), "AD");
    EXPECT_FALSE(holder.removeProperty("B"));
    EXPECT_FALSE(holder.removeProperty(2));
    EXPECT_FALSE(holder.getProperty("B"));
}

TEST(PropertyHolder, RefusesWhatIsEmptyOrOutside) {
    PropertyHolder holder = makeHolder("A");
    // Both arguments are wrong here, and the exception type shows that the pointer is checked
    // before the name.
    EXPECT_THROW(holder.setProperty("", SmartPtr<Property>()), Runtime::NullPointerException);
    EXPECT_THROW(holder.setProperty("", makeFloat()), Exception);
    // Reading by an index outside throws, whereas an unknown name gives an empty pointer and a
    // removal returns false.
    EXPECT_THROW(static_cast<void>(holder.getProperty(1)), Exception);
    EXPECT_THROW(static_cast<void>(holder.getPropertyName(1)), Exception);
    EXPECT_EQ(namesOf(holder), "A");
}

TEST(PropertyHolder, CopiesAreTheSameHolderUntilItHasOtherProperties) {
    PropertyHolder holder = makeHolder("AB");
    PropertyHolder copy(holder);
    EXPECT_EQ(copy, holder);
    // Equality does not compare contents: two holders made separately differ even when both are
    // empty.
    EXPECT_FALSE(PropertyHolder() == PropertyHolder());
    EXPECT_EQ(copy.getProperty("B"), holder.getProperty("B"));
    // Exchanging the properties under the same names leaves the revision alone, so an equal
    // revision does not mean the same property objects.
    copy.exchangeProperties([](const SmartPtr<Property>& property) { return property->clone(); });
    EXPECT_NE(copy.getProperty("B"), holder.getProperty("B"));
    EXPECT_EQ(copy.getRevision(), holder.getRevision());
    holder.removeProperty("A");
    EXPECT_NE(copy.getRevision(), holder.getRevision());
    EXPECT_EQ(namesOf(copy), "AB");
}

TEST(PropertyHolder, CarriesSinglePropertiesAcross) {
    const PropertyHolder source = makeHolder("A");
    PropertyHolder target = makeHolder("AB");
    transferProperty("A", source, target);
    // The source has no B, so the transfer leaves the target's B in place. Synchronizing the same
    // name removes it.
    transferProperty("B", source, target);
    EXPECT_EQ(target.getProperty("A"), source.getProperty("A"));
    EXPECT_EQ(namesOf(target), "AB");
    synchronizeProperty("B", source, target);
    EXPECT_EQ(namesOf(target), "A");
}

} // namespace
} // namespace Mirath::EngineModel
