#pragma once

// The material of a visual layer's drawables. Its standard properties begin as ones that all materials share;
// a value that few others have makes one of its own, which is written from then on. Its layer changes it
// while it synchronises.

#include "scene_model/properties/material.h"
#include "scene_model/properties/typed_property.h"
#include "ui/base/fwd.h"

namespace Mirath::Image {
class Image;
}

namespace Mirath::UIEngine {

class UIMaterial : public Material {
public:
    using Blending = SmartPtr<EngineModel::AlphaBlendProperty>;
    template <typename T>
    using Holder = SmartPtr<EngineModel::TypedPropertyHolder<T>>;

    // `blending` is what the materials of a surface share. Without a program the layer generates one.
    explicit UIMaterial(const Blending& blending);
    explicit UIMaterial(const SmartPtr<EngineModel::ProgramProperty>& program,
                        const Blending& blending = makeBlending());

    // What the application gives the layer under a name hides the material's own property, until it is
    // removed. The own one may change, come and go meanwhile.
    void setCustomProperty(const std::string& name, const SmartPtr<Property>& property);
    void removeCustomProperty(const std::string& name);
    // The material's own.
    bool setProperty(const std::string& name, const SmartPtr<Property>& property) override;
    bool removeProperty(const std::string& name) override;

    void setAlphaBlendProperty(const Blending& property);
    void setOpacityProperty(const Holder<float>& property);
    void setColorProperty(const Holder<Vector4f>& property);
    void setTextureRectProperty(const Holder<Vector4f>& property);
    void setPremultipliedProperty(const Holder<bool>& property);
    void setLightColorProperty(const Holder<Vector4f>& property);
    void setLightFactorProperty(const Holder<Vector4f>& property);

    // Each fade gives it to a whole branch: only those that do fade are drawn again.
    void setOpacity(float value);
    [[nodiscard]] float getOpacity() const;
    void setColor(const Vector4f& value);
    [[nodiscard]] const Vector4f& getColor() const;
    void setTextureRect(const Vector4f& value);
    [[nodiscard]] const Vector4f& getTextureRect() const;

    // The two properties of the light are made when they are first set.
    void setLightColor(const Vector4f& value);
    [[nodiscard]] const Vector4f& getLightColor() const;
    void setLightFactor(const Vector4f& value);
    [[nodiscard]] const Vector4f& getLightFactor() const;

    // It also blends while its opacity is not 1.
    void setAlphaBlendingEnabled(bool enabled);
    [[nodiscard]] bool isAlphaBlendingEnabled() const;
    void setBlendFunction(uint32_t source, uint32_t destination);
    // Also chooses the blend function that suits it: that of `shared`, unless the material has a blending of
    // its own.
    void setPremultiplied(bool value, const Blending& shared = {});
    void setBlendMode(int mode);

    void setProgram(const SmartPtr<EngineModel::ProgramProperty>& program);
    void setTexture(const SmartPtr<EngineModel::ImageTexture2DProperty>& texture);
    void setTexture(const SmartPtr<EngineModel::Texture2DVideoProperty>& texture);
    void setTexture(const SmartPtr<EngineModel::Texture2DAttachmentProperty>& texture);
    void setImage(const SmartPtr<Image::Image>& image);
    // Null unless an image is shown.
    [[nodiscard]] void* getImageData() const;

private:
    template <typename T>
    struct Standard;
    struct Standards;

    [[nodiscard]] static const Standards& getStandards();
    [[nodiscard]] static Blending makeBlending();
    void createStandardProperties(const Blending& blending);
    [[nodiscard]] Entry* findHidden(const std::string& name);
    [[nodiscard]] const SmartPtr<Property>& getOwn(const EngineModel::PropertyName& name) const;
    void tellOfShared(const EngineModel::PropertyName& name, Property& property);
    template <typename T>
    [[nodiscard]] const T& read(const Standard<T>& standard) const;
    template <typename T>
    void write(const Standard<T>& standard, const T& value);
    template <typename T>
    void write(const Standard<T>& standard, const SmartPtr<Property>& held, T* stored, const T& value);

    [[nodiscard]] EngineModel::AlphaBlendProperty& getBlending() const;
    [[nodiscard]] EngineModel::AlphaBlendProperty& takeOwnBlending();
    void updateAlphaBlending();
    [[nodiscard]] EngineModel::ImageTexture2DProperty* getImageTexture() const;

    std::vector<Entry> hidden; // with an empty pointer where the material has nothing of its own
    bool alphaBlendingWanted = true;
};

} // namespace Mirath::UIEngine
