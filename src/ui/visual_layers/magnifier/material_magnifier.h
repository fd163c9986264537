#pragma once

// Everything that the magnifier's shaders read, under the names by which they read it. The shaders themselves
// are resources of the application. Its lens owns it, and uses it under the model lock.

#include "image/image.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/typed_property.h"
#include "scene_model/textures/texture_property.h"
#include "ui/base/fwd.h"

#include <string>

namespace Mirath::UIEngine {

class MaterialMagnifier : public Material {
public:
    template <typename T>
    using Holder = SmartPtr<EngineModel::TypedPropertyHolder<T>>;
    using Texture = SmartPtr<EngineModel::TextureProperty>;
    using Program = SmartPtr<EngineModel::ProgramProperty>;

    static constexpr const char* defaultVertexShaderName = "Magnifier.vert";
    static constexpr const char* defaultFragmentShaderName = "Magnifier.frag";
    // A new one of the two resources.
    [[nodiscard]] static Program createProgram(const std::string& vertexShaderName,
                                               const std::string& fragmentShaderName);

    // With the default program, blending and a source size of 1 x 1.
    MaterialMagnifier();
    // With nothing but the program.
    explicit MaterialMagnifier(const Program& program) { setProgram(program); }

    void setProgram(const Program& program);

    // The image setters reuse the slot's image texture. They throw for an empty pointer, and change nothing.
    // "QETexture": what is magnified
    void setTexture(const Texture& newTexture);
    void setTextureImage(const SmartPtr<Image::Image>& image);
    [[nodiscard]] const Texture& getTexture() const { return texture; }
    // "image" and "imageMask": the look and the shape of the lens
    void setImageTexture(const Texture& newTexture);
    void setImage(const SmartPtr<Image::Image>& image);
    void setImageMask(const SmartPtr<Image::Image>& image);
    // "service_texture": free for the shaders
    void setServiceTexture(const Texture& newTexture);
    void setServiceImage(const SmartPtr<Image::Image>& image);

    // The accessors of a value make its property, with zeros, if there is none yet.
    void setTextureRect(const Vector4f& value);
    [[nodiscard]] const Vector4f& getTextureRect();
    void setTextureRectProperty(const Holder<Vector4f>& property);
    [[nodiscard]] const Holder<Vector4f>& getTextureRectProperty() const { return textureRectProperty; }
    void setOffset(const Vector2f& value);
    [[nodiscard]] const Vector2f& getOffset();
    void setOffsetProperty(const Holder<Vector2f>& property);
    [[nodiscard]] const Holder<Vector2f>& getOffsetProperty() const { return offsetProperty; }
    void setSourceTextureSize(const Vector2f& value);

private:
    template <typename P>
    void install(const std::string& name, SmartPtr<P>& slot, const SmartPtr<P>& property);
    template <typename T>
    EngineModel::TypedPropertyHolder<T>& obtain(const std::string& name, Holder<T>& slot);
    void showImage(const std::string& name, Texture& slot, const SmartPtr<Image::Image>& image);

    Holder<Vector4f> textureRectProperty;
    Texture texture;
    Texture imageTexture;
    Texture imageMaskTexture;
    Texture serviceTexture;
    Holder<Vector2f> offsetProperty;
    Holder<Vector2f> sourceTextureSizeProperty;
};

} // namespace Mirath::UIEngine
