/*
 * Generates from one list of kinds a visitor interface with a pure `visit` for each, and two bases
 * that implement all of them. Control goes from a property's `accept` to the `visit` overload of
 * its kind; in the adapter it goes on to `handle` and, unless that is overridden, to
 * `handleOther`. CastVisitor builds on this by overriding a single `handle`, and propertyCast
 * wraps it in a function call. A kind added to the list reaches the interface and both bases
 * together, but its class still needs an `accept` that picks the new overload.
 */
#pragma once

// Tells the kinds of properties apart without type tests: a property's `accept` calls the one `visit` of its
// exact kind. Visitors derive from PropertyVisitor, override the kinds they care about and keep their results
// in their own fields. A downcast is `propertyCast<Kind>(property)`.

#include "core/math/matrix.h"
#include "core/math/quaternion.h"
#include "scene_model/fwd.h"

// Every kind, in the order of the visits.
#define ZEL_PROPERTY_KINDS(KIND)                                                                             \
    KIND(Property)                                                                                           \
    KIND(TextureProperty)                                                                                    \
    KIND(Texture2DProperty) /* also graphic-buffer and image textures */                                     \
    KIND(Texture2DAttachmentProperty)                                                                        \
    KIND(Texture2DNativeProperty)                                                                            \
    KIND(Texture2DVideoProperty)                                                                             \
    KIND(Texture2DDirectProperty)                                                                            \
    KIND(ShaderProperty)                                                                                     \
    KIND(ProgramProperty)                                                                                    \
    KIND(TypedProperty<float>)                                                                               \
    KIND(TypedProperty<int>)                                                                                 \
    KIND(TypedProperty<bool>)                                                                                \
    KIND(TypedProperty<unsigned long long>)                                                                  \
    KIND(TypedProperty<Math::Vector2f>)                                                                      \
    KIND(TypedProperty<Math::Vector3f>)                                                                      \
    KIND(TypedProperty<Math::Vector4f>)                                                                      \
    KIND(TypedProperty<Math::Vector2i>)                                                                      \
    KIND(TypedProperty<Math::Vector3i>)                                                                      \
    KIND(TypedProperty<Math::Vector4i>)                                                                      \
    KIND(TypedArrayProperty<float>)                                                                          \
    KIND(TypedArrayProperty<Math::Vector2f>)                                                                 \
    KIND(TypedArrayProperty<Math::Vector3f>)                                                                 \
    KIND(TypedArrayProperty<Math::Vector4f>)                                                                 \
    KIND(TypedArrayProperty<int>)                                                                            \
    KIND(TypedArrayProperty<Math::Vector2i>)                                                                 \
    KIND(TypedArrayProperty<Math::Vector3i>)                                                                 \
    KIND(TypedArrayProperty<Math::Vector4i>)                                                                 \
    KIND(TypedProperty<Math::Quaternionf>)                                                                   \
    KIND(TypedArrayProperty<Math::Quaternionf>)                                                              \
    KIND(TypedProperty<Math::Matrix2f>)                                                                      \
    KIND(TypedProperty<Math::Matrix3f>)                                                                      \
    KIND(TypedProperty<Math::Matrix4f>)                                                                      \
    KIND(TypedArrayProperty<Math::Matrix2f>)                                                                 \
    KIND(TypedArrayProperty<Math::Matrix3f>)                                                                 \
    KIND(TypedArrayProperty<Math::Matrix4f>)                                                                 \
    KIND(ReservedTextureProperty) /* nothing creates one */                                                  \
    KIND(AlphaBlendProperty)                                                                                 \
    KIND(StencilProperty)                                                                                    \
    KIND(ColorMaskProperty)                                                                                  \
    KIND(DepthProperty)                                                                                      \
    KIND(CullFaceProperty)                                                                                   \
    KIND(LineWidthProperty)                                                                                  \
    KIND(PreMultiplyProperty)                                                                                \
    KIND(ExternalTexture2DProperty)                                                                          \
    KIND(CubeMapTextureProperty)                                                                             \
    KIND(PixelBufferProperty) /* nothing creates one */                                                      \
    KIND(DitherProperty)                                                                                     \
    KIND(TransformFeedbackProgramProperty)                                                                   \
    KIND(DiscardRasterizerProperty)                                                                          \
    KIND(BatchingGroupProperty)

namespace Mirath::EngineModel {

// Takes the properties by reference only, so forward declarations are enough here and the header
// needn't include the property classes. A class that isn't in the list arrives as the kind whose
// `accept` it inherits: both text shaders come as ShaderProperty, and a SharedProperty comes as
// the kind it wraps.
class IPropertyVisitor {
public:
    virtual ~IPropertyVisitor() = default;

// The kind is a single macro argument. A template kind with a comma between its own arguments
// would be split in two by the preprocessor and would need an alias first.
#define ZEL_VISIT(KIND) virtual void visit(KIND& property) = 0;
    ZEL_PROPERTY_KINDS(ZEL_VISIT)
#undef ZEL_VISIT
};

// Ignores every kind.
class PropertyVisitor : public IPropertyVisitor {
public:
// `override` ties each body to the interface. A subclass that overrides one `visit` hides the
// other overloads from calls made through its own type, but `accept` calls through
// IPropertyVisitor, where all of them stay visible.
#define ZEL_VISIT(KIND)                                                                                      \
    void visit(KIND& /*property*/) override {}
    ZEL_PROPERTY_KINDS(ZEL_VISIT)
#undef ZEL_VISIT
};

// Hands every kind to a `handle` of its own, and those that a subclass does not handle to `handleOther`.
class PropertyVisitorAdapter : public IPropertyVisitor {
public:
// `property` has its exact static type here, so the call picks the `handle` of the same kind and
// not the one for a base such as Property.
#define ZEL_VISIT(KIND)                                                                                      \
    void visit(KIND& property) override {                                                                    \
        handle(property);                                                                                    \
    }
    ZEL_PROPERTY_KINDS(ZEL_VISIT)
#undef ZEL_VISIT

protected:
// Has another name than `visit` so that a subclass can replace the treatment of one kind and leave
// the dispatch alone. It drops the property: `handleOther` learns that another kind came, but not
// which.
#define ZEL_HANDLE(KIND)                                                                                     \
    virtual void handle(KIND& /*property*/) {                                                                \
        handleOther();                                                                                       \
    }
    ZEL_PROPERTY_KINDS(ZEL_HANDLE)
#undef ZEL_HANDLE

    virtual void handleOther() = 0;
};

// Writes the visited property into the caller's pointer, or null when it is of another kind. Goes by the
// visit, not by the class: a native texture is a Texture2DProperty, yet has a visit of its own and is
// refused.
template <typename P>
class CastVisitor : public PropertyVisitorAdapter {
public:
    // Keeps a reference to the caller's pointer, not a copy of it, so that pointer must outlive
    // the visitor.
    explicit CastVisitor(P*& result) : result(result) {}

protected:
    using PropertyVisitorAdapter::handle;
    // `override` compiles only if P is itself in the list of kinds. Asking for a class that is
    // merely derived from one, such as StringShaderProperty, is therefore an error at compile time
    // and not a null at run time. The using-declaration above keeps the other overloads from being
    // hidden by this one.
    void handle(P& property) override { result = &property; }
    void handleOther() override { result = nullptr; }

private:
    // Written during the visit, so the visitor has no result to fetch afterwards.
    P*& result;
};

// AnyProperty is a template parameter so that `accept` is looked up only where the function is
// used; the property's class must be complete there, though not here. The result points to the
// same object and takes no ownership, so it's valid only as long as the property lives.
template <typename P, typename AnyProperty>
[[nodiscard]] P* propertyCast(AnyProperty& property) {
    // Stays null if an `accept` should call no `visit` at all.
    P* result = nullptr;
    CastVisitor<P> visitor(result);
    // For P = DepthProperty, a DepthProperty goes through visit and handle(DepthProperty&), which
    // stores its address. A StencilProperty goes through handle(StencilProperty&) to handleOther,
    // which stores null.
    property.accept(visitor);
    return result;
}

} // namespace Mirath::EngineModel
