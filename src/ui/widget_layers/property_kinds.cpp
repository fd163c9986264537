/*
 * Answers questions about a property's concrete kind by sending a visitor through accept(), which
 * picks the overload for that kind. One visitor covers every kind and yields a name. The other
 * acts on the kinds that can be animated, and hands the caller's function the typed property
 * together with a HolderOf that knows how to read it. isAnimatable() and
 * createCustomPropertyAnimation() share this second one, so they agree on what can be animated.
 */
#include "ui/widget_layers/property_kinds.h"

#include "scene_model/properties/typed_array_property.h"
#include "scene_model/properties/typed_property.h"
#include "ui/animation/descriptions/property_animation.h"

namespace Mirath::UIEngine {

using namespace EngineModel;

namespace {

// Its base has no defaults, so a new kind does not compile until it has a name.
class CompatibleTypeName final : public IPropertyVisitor {
public:
    const char* name = "";

#define ZEL_NAME(KIND, TEXT)                                                                                 \
    void visit(KIND&) override {                                                                             \
        name = TEXT;                                                                                         \
    }
// For a kind whose name is that of its class: # turns the argument into text.
#define ZEL_OWN_NAME(KIND) ZEL_NAME(KIND, #KIND)
// Adjacent literals are joined, so the text "Float" gives "FloatProperty" and
// "FloatArrayProperty".
#define ZEL_VALUE_AND_ARRAY(TYPE, TEXT)                                                                      \
    ZEL_NAME(TypedProperty<TYPE>, TEXT "Property") ZEL_NAME(TypedArrayProperty<TYPE>, TEXT "ArrayProperty")
    // Kinds with the same text count as compatible. Several texture kinds share "TextureProperty"
    // and may replace one another, while the external and the cube map texture have names of their
    // own and may not.
    ZEL_NAME(Property, "Property")
    ZEL_NAME(TextureProperty, "TextureProperty")
    ZEL_NAME(Texture2DProperty, "TextureProperty")
    ZEL_NAME(Texture2DAttachmentProperty, "TextureProperty")
    ZEL_NAME(Texture2DNativeProperty, "TextureProperty")
    ZEL_NAME(Texture2DVideoProperty, "TextureProperty")
    ZEL_NAME(Texture2DDirectProperty, "TextureProperty")
    ZEL_NAME(ReservedTextureProperty, "TextureProperty")
    ZEL_NAME(ShaderProperty, "ShaderProperty")
    ZEL_NAME(ProgramProperty, "ProgramProperty")
    ZEL_NAME(TransformFeedbackProgramProperty, "ProgramProperty")
    ZEL_NAME(TypedProperty<bool>, "BoolProperty")
    ZEL_NAME(TypedProperty<unsigned long long>, "ULongProperty")
    ZEL_VALUE_AND_ARRAY(float, "Float")
    ZEL_VALUE_AND_ARRAY(int, "Int")
    ZEL_VALUE_AND_ARRAY(Math::Vector2f, "Vector2f")
    ZEL_VALUE_AND_ARRAY(Math::Vector3f, "Vector3f")
    ZEL_VALUE_AND_ARRAY(Math::Vector4f, "Vector4f")
    ZEL_VALUE_AND_ARRAY(Math::Vector2i, "Vector2i")
    ZEL_VALUE_AND_ARRAY(Math::Vector3i, "Vector3i")
    ZEL_VALUE_AND_ARRAY(Math::Vector4i, "Vector4i")
    ZEL_VALUE_AND_ARRAY(Math::Quaternionf, "Quatf")
    ZEL_VALUE_AND_ARRAY(Math::Matrix2f, "Matrix2f")
    ZEL_VALUE_AND_ARRAY(Math::Matrix3f, "Matrix3f")
    ZEL_VALUE_AND_ARRAY(Math::Matrix4f, "Matrix4f")
    ZEL_OWN_NAME(AlphaBlendProperty)
    ZEL_OWN_NAME(StencilProperty)
    ZEL_OWN_NAME(ColorMaskProperty)
    ZEL_OWN_NAME(DepthProperty)
    ZEL_OWN_NAME(CullFaceProperty)
    ZEL_OWN_NAME(LineWidthProperty)
    ZEL_OWN_NAME(PreMultiplyProperty)
    ZEL_OWN_NAME(ExternalTexture2DProperty)
    ZEL_OWN_NAME(CubeMapTextureProperty)
    ZEL_OWN_NAME(PixelBufferProperty)
    ZEL_OWN_NAME(DitherProperty)
    ZEL_OWN_NAME(DiscardRasterizerProperty)
    ZEL_OWN_NAME(BatchingGroupProperty)
#undef ZEL_VALUE_AND_ARRAY
#undef ZEL_OWN_NAME
#undef ZEL_NAME
};

// The kind of property that holds a T.
template <typename T>
struct HolderOf {
    using Kind = TypedProperty<T>;
    static const T& valueOf(Kind& property) { return property.get(); }
};

// Sends a vector to the array property: std::vector<float> is held by TypedArrayProperty<float>,
// and not by a TypedProperty of the vector.
template <typename Element>
struct HolderOf<std::vector<Element>> {
    using Kind = TypedArrayProperty<Element>;
    static const std::vector<Element>& valueOf(Kind& property) { return property.getArray(); }
};

// Calls `use` with the HolderOf and the property, if its kind can be animated.
template <typename Use>
class AnimatableVisitor final : public PropertyVisitor {
public:
    explicit AnimatableVisitor(Use use) : use(use) {}

    using PropertyVisitor::visit;
// CODE goes unused; it is there because the list passes two arguments for each type.
#define ZEL_VISIT(CODE, TYPE)                                                                                \
    void visit(HolderOf<TYPE>::Kind& property) override {                                                    \
        use(HolderOf<TYPE>(), property);                                                                     \
    }
    // One override for each type of the list, so a type that is added there can be animated here
    // as well.
    ZEL_ANIMATED_TYPES(ZEL_VISIT)
#undef ZEL_VISIT

private:
    Use use;
};

} // namespace

const char* getPropertyCompatibleTypeName(const SmartPtr<Property>& property) {
    CompatibleTypeName visitor;
    property->accept(visitor);
    // The name is a literal, so it outlives the visitor.
    return visitor.name;
}

bool isAnimatable(Property& property) {
    bool animatable = false;
    // That the function is called at all is the answer, so it needs neither argument.
    AnimatableVisitor visitor([&animatable](auto, auto&) { animatable = true; });
    property.accept(visitor);
    return animatable;
}

SmartPtr<Animations::PropertyAnimation> createCustomPropertyAnimation(const std::string& name,
                                                                      Property& property, Property* start) {
    SmartPtr<Animations::PropertyAnimation> result;
    // The holder is an empty object that carries T, from which the type of the animation follows.
    AnimatableVisitor visitor([&]<typename T, typename Kind>(HolderOf<T> holder, Kind& typed) {
        auto* const animation =
            new Animations::CustomPropertyAnimation<Animations::PropertyAnimationT<T>>(name);
        // From here on the result owns the animation, also when a later line throws. The raw
        // pointer keeps the full type for the setters.
        result.reset(animation);
        animation->setEndValue(holder.valueOf(typed));
        // Without a `start`, or with one for which the cast gives null, no start value is set.
        if (Kind* const from = start != nullptr ? propertyCast<Kind>(*start) : nullptr)
            animation->setStartValue(holder.valueOf(*from));
    });
    property.accept(visitor);
    return result;
}

} // namespace Mirath::UIEngine
