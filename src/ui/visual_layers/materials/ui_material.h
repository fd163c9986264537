#pragma once

// The material of a visual layer's drawables. It keeps its standard properties at hand, so that a layer
// changes them without looking them up. Its layer changes it while it synchronises.

#include "scene_model/properties/material.h"
#include "scene_model/properties/typed_property.h"
#include "ui/base/fwd.h"

namespace Mirath::Image {
class Image;
}

namespace Mirath::UIEngine {

class UIMaterial : public Material {
public:
    template <typename T>
    using Holder = SmartPtr<EngineModel::TypedPropertyHolder<T>>;

    // Without a program: the layer generates one.
    UIMaterial() { createDefaultProperties(); }
    explicit UIMaterial(const SmartPtr<EngineModel::ProgramProperty>& program);

    // What the application gives the layer under a name hides the material's own property, until it is
    // removed. The own one may change, come and go meanwhile.
    void setCustomProperty(const std::string& name, const SmartPtr<Property>& property);
    void removeCustomProperty(const std::string& name);
    // The material's own.
    bool setProperty(const std::string& name, const SmartPtr<Property>& property) override;
    bool removeProperty(const std::string& name) override;

    void setAlphaBlendProperty(const SmartPtr<EngineModel::AlphaBlendProperty>& property);
    void setOpacityProperty(const Holder<float>& property);
    void setColorProperty(const Holder<Vector4f>& property);
    void setTextureRectProperty(const Holder<Vector4f>& property);
    void setPremultipliedProperty(const Holder<bool>& property);
    void setLightColorProperty(const Holder<Vector4f>& property);
    void setLightFactorProperty(const Holder<Vector4f>& property);

    // Each fade gives it to a whole branch: only those that do fade are drawn again.
    void setOpacity(float value);
    [[nodiscard]] float getOpacity() const { return opacity->get(); }
    void setColor(const Vector4f& value) { color->set(value); }
    [[nodiscard]] const Vector4f& getColor() const { return color->get(); }
    void setTextureRect(const Vector4f& value) { textureRect->set(value); }
    [[nodiscard]] const Vector4f& getTextureRect() const { return textureRect->get(); }

    // The two properties of the light are made at their first use.
    void setLightColor(const Vector4f& value) { obtainLightColor().set(value); }
    [[nodiscard]] const Vector4f& getLightColor() { return obtainLightColor().get(); }
    void setLightFactor(const Vector4f& value) { obtainLightFactor().set(value); }
    [[nodiscard]] const Vector4f& getLightFactor() { return obtainLightFactor().get(); }

    // It also blends while its opacity is not 1.
    void setAlphaBlendingEnabled(bool enabled);
    [[nodiscard]] bool isAlphaBlendingEnabled() const;
    void setBlendFunction(uint32_t source, uint32_t destination);
    // Also chooses the blend function that suits it.
    void setPremultiplied(bool value);
    void setBlendMode(int mode);

    void setProgram(const SmartPtr<EngineModel::ProgramProperty>& program);
    void setTexture(const SmartPtr<EngineModel::ImageTexture2DProperty>& newTexture);
    void setTexture(const SmartPtr<EngineModel::Texture2DVideoProperty>& newTexture);
    void setTexture(const SmartPtr<EngineModel::Texture2DAttachmentProperty>& newTexture);
    void setImage(const SmartPtr<Image::Image>& image);
    // Null unless an image is shown.
    [[nodiscard]] void* getImageData() const;

private:
    enum class TextureKind { Image = 0, Video = 2, Attachment = 3, None = 4 };

    void createDefaultProperties();
    [[nodiscard]] Entry* findHidden(const std::string& name);
    template <typename P>
    void install(const std::string& name, SmartPtr<P>& handle, const SmartPtr<P>& property);
    void installTexture(const SmartPtr<Property>& newTexture, TextureKind kind);
    [[nodiscard]] EngineModel::ImageTexture2DProperty* getImageTexture() const;
    void updateAlphaBlending();
    EngineModel::TypedPropertyHolder<Vector4f>& obtainLightColor();
    EngineModel::TypedPropertyHolder<Vector4f>& obtainLightFactor();

    std::vector<Entry> hidden; // with an empty pointer where the material has nothing of its own
    SmartPtr<EngineModel::AlphaBlendProperty> alphaBlend;
    bool alphaBlendingWanted = true;
    Holder<float> opacity;
    Holder<Vector4f> lightFactor;
    Holder<Vector4f> lightColor;
    Holder<bool> premultiplied;
    Holder<Vector4f> color;
    Holder<Vector4f> textureRect;
    SmartPtr<Property> texture;
    TextureKind textureKind = TextureKind::None;
};

} // namespace Mirath::UIEngine
