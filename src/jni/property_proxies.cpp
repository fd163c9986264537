// Which class of the render package stands for each kind of property.

#include "jni/java_proxies.h"
#include "scene_model/properties/property.h"
#include "scene_model/properties/property_visitor.h"
#include "scene_model/properties/shader_property.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"

#include <string>

namespace Qenx::JavaWrapper {

namespace {

namespace Model = Mirath::EngineModel;
namespace Math = Mirath::Math;

// Finds the middle part of a Java class name by double dispatch: accept calls the visit overload
// for the property's kind, and that stores the name. The table below has one line for each kind
// whose type alone decides. Kinds may share a class: vectors of 2, 3 and 4 floats all become
// Vectorf. Each name has to match a Java class exactly, because it is looked up as text. The using
// declaration at the end keeps the base's other overloads from being hidden by those declared
// here.
class PropertyVisitor : public Model::PropertyVisitor {
public:
    // Points to string literals, which live as long as the program, so it can be read after the
    // visit without a copy.
    const char* kindName = "";

    void visit(Model::Texture2DProperty& texture) override {
        // The overload does not tell a graphic buffer texture from other 2D textures, so the
        // object itself is asked. All the others get the general Texture class.
        kindName = is<Model::GraphicBufferTexture2DProperty>(texture) ? "BitmapTexture2D" : "Texture";
    }

    void visit(Model::ShaderProperty& shader) override {
        // Tested in turn, so a shader that is neither an external resource nor a string falls
        // through to the general Shader class.
        kindName = is<Model::ExternalResourceShaderProperty>(shader) ? "ResourceShader"
                   : is<Model::StringShaderProperty>(shader)         ? "StringShader"
                                                                     : "Shader";
    }

    // clang-format off
#define ZEL_KIND(KIND, NAME) void visit(Model::KIND&) override { kindName = NAME; }
    // clang-format on
    ZEL_KIND(TextureProperty, "Texture")
    ZEL_KIND(Texture2DAttachmentProperty, "Texture2DAttachment")
    ZEL_KIND(Texture2DNativeProperty, "Texture")
    ZEL_KIND(Texture2DVideoProperty, "Texture2DVideo")
    ZEL_KIND(Texture2DDirectProperty, "SharedTexture")
    ZEL_KIND(ProgramProperty, "ShaderProgram")
    ZEL_KIND(TypedProperty<float>, "Float")
    ZEL_KIND(TypedProperty<int>, "Int")
    ZEL_KIND(TypedProperty<bool>, "Bool")
    ZEL_KIND(TypedProperty<unsigned long long>, "ULong")
    ZEL_KIND(TypedProperty<Math::Vector2f>, "Vectorf")
    ZEL_KIND(TypedProperty<Math::Vector3f>, "Vectorf")
    ZEL_KIND(TypedProperty<Math::Vector4f>, "Vectorf")
    ZEL_KIND(TypedProperty<Math::Vector2i>, "Vectori")
    ZEL_KIND(TypedProperty<Math::Vector3i>, "Vectori")
    ZEL_KIND(TypedProperty<Math::Vector4i>, "Vectori")
    ZEL_KIND(TypedArrayProperty<float>, "FloatArray")
    ZEL_KIND(TypedArrayProperty<Math::Vector2f>, "VectorfArray")
    ZEL_KIND(TypedArrayProperty<Math::Vector3f>, "VectorfArray")
    ZEL_KIND(TypedArrayProperty<Math::Vector4f>, "VectorfArray")
    ZEL_KIND(TypedArrayProperty<int>, "IntArray")
    ZEL_KIND(TypedArrayProperty<Math::Vector2i>, "VectoriArray")
    ZEL_KIND(TypedArrayProperty<Math::Vector3i>, "VectoriArray")
    ZEL_KIND(TypedArrayProperty<Math::Vector4i>, "VectoriArray")
    ZEL_KIND(TypedProperty<Math::Quaternionf>, "Quaternion")
    ZEL_KIND(TypedArrayProperty<Math::Quaternionf>, "QuaternionArray")
    ZEL_KIND(TypedProperty<Math::Matrix2f>, "Matrixf")
    ZEL_KIND(TypedProperty<Math::Matrix3f>, "Matrixf")
    ZEL_KIND(TypedProperty<Math::Matrix4f>, "Matrixf")
    ZEL_KIND(TypedArrayProperty<Math::Matrix2f>, "MatrixfArray")
    ZEL_KIND(TypedArrayProperty<Math::Matrix3f>, "MatrixfArray")
    ZEL_KIND(TypedArrayProperty<Math::Matrix4f>, "MatrixfArray")
    ZEL_KIND(ReservedTextureProperty, "Texture")
    ZEL_KIND(AlphaBlendProperty, "AlphaBlend")
    ZEL_KIND(StencilProperty, "Stencil")
    ZEL_KIND(ColorMaskProperty, "ColorMask")
    ZEL_KIND(DepthProperty, "Depth")
    ZEL_KIND(CullFaceProperty, "CullFace")
    ZEL_KIND(LineWidthProperty, "LineWidth")
    ZEL_KIND(PreMultiplyProperty, "PreMultiply")
    ZEL_KIND(ExternalTexture2DProperty, "Texture")
    ZEL_KIND(CubeMapTextureProperty, "CubeMapTexture")
    ZEL_KIND(PixelBufferProperty, "Texture")
    ZEL_KIND(DitherProperty, "Dither")
    ZEL_KIND(TransformFeedbackProgramProperty, "TransformFeedbackProgram")
    ZEL_KIND(DiscardRasterizerProperty, "DiscardRasterizer")
    ZEL_KIND(BatchingGroupProperty, "BatchingGroup")
#undef ZEL_KIND

private:
    using Model::PropertyVisitor::visit;

    // The pointer form of dynamic_cast answers null on a mismatch instead of throwing. A class
    // derived from Kind counts as Kind too.
    template <typename Kind>
    static bool is(const Model::Property& property) {
        return dynamic_cast<const Kind*>(&property) != nullptr;
    }
};

} // namespace

jobject createJavaProperty(const Handle& property) {
    // An empty handle has no object whose accept could be called.
    if (property.get() == nullptr)
        return nullptr;
    PropertyVisitor visitor;
    // The cast is not checked at run time: the handle has to hold a property and nothing else. A
    // cull face property, for example, stores CullFace in the visitor, and the class name below
    // then ends in render/QECullFaceProperty.
    static_cast<Model::Property*>(property.get())->accept(visitor);
    const std::string name =
        std::string("com/corvane/android/sdk/zel/render/QE") + visitor.kindName + "Property";
    // The overload for handles makes its own cell, so the proxy shares the property with the
    // caller's handle.
    return createJavaObject(name.c_str(), property);
}

} // namespace Qenx::JavaWrapper
