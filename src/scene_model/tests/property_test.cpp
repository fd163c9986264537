/*
 * Checks how properties store values, tell listeners, keep twins and find their kind through a
 * visitor. Setting a property notifies its listeners but leaves its twins alone until they are
 * refreshed or assigned. A twin remembers which settings it has seen, so values assigned to it
 * directly survive a refresh until the property is set again. Assignment and casts both depend on
 * the kind of a property, and a mismatch gives a refusal or a null pointer.
 */
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/shader_property.h"
#include "scene_model/properties/typed_array_property.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/tests/fakes.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <optional>

namespace Mirath::EngineModel {
namespace {

using FloatProperty = TypedPropertyHolder<float>;
using FloatArray = TypedArrayPropertyHolder<TypedArrayProperty<float>>;

TEST(Property, TellsListenersOfEveryStoredValue) {
    FloatProperty property(1.0F);
    CountingListener<Property> listener;
    property.addListener(&listener);

    // Storing an equal value still notifies, while writing through the reference from get() does
    // not. Whoever writes that way has to see to the listeners.
    property.set(1.0F);
    EXPECT_EQ(listener.take(), 1);
    EXPECT_EQ(listener.last, &property);

    property.get() = 5.0F;
    EXPECT_EQ(listener.take(), 0);
}

TEST(Property, TwinIsMadeOnceAndTakesTheValueOnAssign) {
    FloatProperty property(1.0F);
    CountingListener<Property> listener;
    property.addListener(&listener);

    const SmartPtr<Property> twin = property.getCachedCopy();
    EXPECT_EQ(property.getCachedCopy(), twin);
    CountingListener<Property> twinListener;
    twin->addListener(&twinListener);

    property.set(2.0F);
    EXPECT_EQ(propertyCast<TypedProperty<float>>(*twin)->get(), 1.0F);
    twin->assign(property);
    EXPECT_EQ(propertyCast<TypedProperty<float>>(*twin)->get(), 2.0F);
    // The count is 1 from the set above. Assigning to the twin tells the twin's listeners and not
    // those of the property.
    EXPECT_EQ(listener.count, 1);
    EXPECT_EQ(twinListener.count, 1);
}

TEST(Property, ATwinTakesEachNewValueOnceAndKeepsWhatElseBecomesOfIt) {
    FloatProperty property(1.0F);
    const auto refresh = [&property] {
        return propertyCast<TypedProperty<float>>(*property.getRefreshedCopy())->get();
    };
    const SmartPtr<Property> twin = property.getCachedCopy();
    EXPECT_EQ(refresh(), 1);
    property.set(2);
    EXPECT_EQ(refresh(), 2);
    // Assigned to the twin itself, so the property has no newer value to offer and the refresh
    // leaves the 7 alone.
    twin->assign(FloatProperty(7));
    EXPECT_EQ(refresh(), 7) << "an animation";

    property.set(3);
    // Marks the 3 as seen without taking it, so the twin stays at 7.
    twin->skipNewest(property);
    EXPECT_EQ(refresh(), 7) << "somebody else sees to it";
    // The same value again is still a new setting. The twin has not seen it, so the refresh
    // replaces the 7 that was assigned later.
    property.set(3);
    twin->assign(FloatProperty(7));
    EXPECT_EQ(refresh(), 3) << "set again";
}

TEST(Property, EachSurfaceHasATwinAndTheNextTakesThePlaceOfOneThatEnded) {
    const auto valueOf = [](const SmartPtr<Property>& twin) {
        return propertyCast<TypedProperty<float>>(*twin)->get();
    };
    FloatProperty property(1);
    const RenderSide shown;
    // Optional, so that this side can end before the next one is made.
    std::optional<RenderSide> ending(std::in_place);
    const SmartPtr<Property> onShown = property.getCachedCopy(shown.getId());
    const SmartPtr<Property> former = property.getCachedCopy(ending->getId());
    EXPECT_NE(onShown, former);
    property.set(2);
    EXPECT_EQ(valueOf(property.getRefreshedCopy(shown.getId())), 2);
    EXPECT_EQ(valueOf(former), 1);

    former->assign(FloatProperty(7)); // an animation
    ending.reset();
    const RenderSide next;
    // The new twin is a separate object that starts from the value of the one passed in, 7, and
    // from what that one had seen. It had not seen the 2, so the refresh below still brings it.
    const SmartPtr<Property> onNext = property.getCachedCopy(next.getId(), *former);
    EXPECT_NE(onNext, former);
    EXPECT_EQ(valueOf(onNext), 7);
    EXPECT_EQ(valueOf(property.getRefreshedCopy(next.getId())), 2) << "set before the surface ended";
    EXPECT_EQ(property.getCachedCopy(next.getId(), *former), onNext);
    EXPECT_EQ(property.getCachedCopy(shown.getId()), onShown);

    onNext->assign(FloatProperty(8));
    // Both twins have seen the setting of 2, so the 8 is not taken over.
    EXPECT_EQ(valueOf(property.getCachedCopy(shown.getId(), *onNext)), 2) << "which has seen as much";
    property.set(3);
    EXPECT_EQ(valueOf(property.getRefreshedCopy(next.getId())), 3);
    // The shown side has not seen the setting of 3, but this twin has. So the shown side takes the
    // 9 and with it what was seen, and its own refresh does not fall back to 3.
    onNext->assign(FloatProperty(9));
    EXPECT_EQ(valueOf(property.getCachedCopy(shown.getId(), *onNext)), 9) << "which has seen less";
    EXPECT_EQ(valueOf(property.getRefreshedCopy(shown.getId())), 9);
}

TEST(Property, AssignRefusesOtherKindsAndWhatIsNotCopyable) {
    FloatProperty number(1.0F);
    TypedPropertyHolder<int> integer(7);
    FloatArray array(2);
    StringShaderProperty shader(ShaderType::Vertex, "");
    CountingListener<Property> listener;
    integer.addListener(&listener);

    EXPECT_EQ(System::refusalOf([&] { integer.assign(number); }), "Bad cast, properties types mismatch");
    EXPECT_EQ(System::refusalOf([&] { array.assign(number); }), "Bad cast, properties types mismatch");
    // The number is of another kind too, but the message shows that whether the target can be
    // copied to is decided first.
    EXPECT_EQ(System::refusalOf([&] { shader.assign(number); }), "Property is not copyable");
    EXPECT_EQ(integer.get(), 7);
    EXPECT_EQ(listener.count, 0);
}

TEST(Property, TypedValuesStartAtZero) {
    const TypedPropertyHolder<Math::Quaternionf> rotation;
    // Zero in the fourth component as well, so this is not the identity rotation and has to be set
    // before it is used as one.
    EXPECT_EQ(rotation.get(), Math::Quaternionf(0, 0, 0, 0));
    const TypedPropertyHolder<Math::Matrix4f> matrix;
    EXPECT_EQ(matrix.get(), Math::Matrix4f{});
    EXPECT_STREQ(matrix.getTypeName(), "Mirath::EngineModel::Property");
}

TEST(ArrayProperty, CountStaysWithinTheStoredElements) {
    FloatArray array({1, 2, 3, 4});
    CountingListener<Property> listener;
    array.addListener(&listener);

    // Limited to the 4 stored elements. A smaller count hides elements without dropping them, so
    // the one at index 3 can still be written.
    array.setCount(10);
    EXPECT_EQ(array.getCount(), 4U);
    array.setCount(2);
    EXPECT_EQ(array.getCount(), 2U);
    EXPECT_EQ(array.getCapacity(), 4U);
    array.getData()[3] = 9;
    // Neither changing the count nor writing through the data pointer notifies. Callers do that
    // themselves with notifyChanged.
    EXPECT_EQ(listener.take(), 0);

    FloatArray copy(0);
    EXPECT_EQ(copy.getData(), nullptr);
    copy.assign(array);
    EXPECT_EQ(copy.getCount(), 2U);
    // Assigning carries over the hidden elements along with the count of 2.
    EXPECT_EQ(copy.getArray(), (std::vector<float>{1, 2, 3, 9}));

    array.setArray({});
    EXPECT_EQ(listener.take(), 1);
    EXPECT_EQ(array.getCount(), 0U);
    // An array emptied this way has a data pointer, unlike one made with size 0, so emptiness has
    // to be read from the count.
    EXPECT_NE(array.getData(), nullptr);
    array.notifyChanged();
    EXPECT_EQ(listener.take(), 1);
}

TEST(ArrayProperty, CloneIsIndependent) {
    FloatArray array({1, 2, 3});
    array.setCount(1);
    const SmartPtr<Property> clone = array.clone();
    // Written after cloning, so a shared buffer would show the 5 in the clone.
    array.getArray()[0] = 5;
    auto* const typed = propertyCast<TypedArrayProperty<float>>(*clone);
    ASSERT_NE(typed, nullptr);
    EXPECT_EQ(typed->getCount(), 1U);
    EXPECT_EQ(typed->getArray(), (std::vector<float>{1, 2, 3}));
}

// Writes down which visit a property reached.
struct KindRecorder : PropertyVisitor {
// Makes one override per kind in the list and records the kind as it is spelled there. A kind
// whose spelling contains a comma outside parentheses would be split into two macro arguments.
#define RECORD(KIND)                                                                                         \
    void visit(KIND&) override {                                                                             \
        kind = #KIND;                                                                                        \
    }
    ZEL_PROPERTY_KINDS(RECORD)
#undef RECORD
    std::string kind;
};

TEST(PropertyVisitor, EveryKindReachesItsOwnVisit) {
    const auto kindOf = [](Property& property) {
        // New for each property, so a missing visit gives an empty string and not the previous
        // kind.
        KindRecorder recorder;
        property.accept(recorder);
        return recorder.kind;
    };
    FloatProperty number(0.0F);
    FloatArray numbers(1);
    TypedPropertyHolder<unsigned long long> large(0);
    StringShaderProperty shader(ShaderType::Vertex, "");
    DitherProperty dither;
    EXPECT_EQ(kindOf(number), "TypedProperty<float>");
    EXPECT_EQ(kindOf(numbers), "TypedArrayProperty<float>");
    EXPECT_EQ(kindOf(large), "TypedProperty<unsigned long long>");
    EXPECT_EQ(kindOf(shader), "ShaderProperty");
    EXPECT_EQ(kindOf(dither), "DitherProperty");
}

TEST(PropertyVisitor, CastAlwaysWritesItsResult) {
    TypedPropertyHolder<int> integer(1);
    FloatProperty unrelated(0.0F);
    // Starts as a valid pointer, so the null below must have been written by the cast. The cast
    // refers to this variable, and so it can be used again for the second property.
    TypedProperty<float>* result = &unrelated;
    CastVisitor<TypedProperty<float>> cast(result);
    integer.accept(cast);
    EXPECT_EQ(result, nullptr);
    unrelated.accept(cast);
    EXPECT_EQ(result, &unrelated);
}

} // namespace
} // namespace Mirath::EngineModel
