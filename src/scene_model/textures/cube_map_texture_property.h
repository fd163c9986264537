#pragma once

// Six square textures of one size as the faces of a cube, in the order +X, -X, +Y, -Y, +Z, -Z. Copies take
// the faces over. Owners and threads as for Property.

#include "scene_model/textures/texture_picture.h"

#include <array>

namespace Mirath::EngineModel {

struct CubeMapTextureChanges : TextureChanges {
    using Faces = std::array<SmartPtr<Texture2DProperty>, 6>;

    void add(CubeMapTextureChanges& newer);

    std::optional<bool> generateMipmaps;
    Faces faces; // all or none
    uint64_t size = 0;
};

class CubeMapTextureProperty
    : public PicturedTexture<TextureProperty, CubeMapTextureProperty, CubeMapTextureChanges> {
public:
    static constexpr std::size_t faceCount = 6;
    using Pixels = Texture2DProperty::Pixels;

    CubeMapTextureProperty(uint32_t minFilter, uint32_t magFilter, uint32_t wrapS, uint32_t wrapT,
                           uint32_t wrapR)
        : PicturedTexture(minFilter, magFilter, wrapS, wrapT, wrapR) {}
    CubeMapTextureProperty(const CubeMapTextureProperty& source);
    CubeMapTextureProperty(const CubeMapTextureProperty& source, Sharing sharing);

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] SmartPtr<Property> clone() const override;
    void copyTo(Property& target) const override;
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::CubeMapTextureProperty";
    }
    [[nodiscard]] bool isGenerateMipmapsEnabled() const override { return generateMipmaps; }
    void setGenerateMipmapsEnabled(bool enabled) override;

    // A cube map has a format for each face. These throw for an empty face and for an index beyond the faces.
    using TextureProperty::getDataFormat;
    using TextureProperty::getDataType;
    using TextureProperty::getInternalFormat;
    [[nodiscard]] virtual uint32_t getInternalFormat(uint32_t face) const;
    [[nodiscard]] virtual uint32_t getDataFormat(uint32_t face) const;
    [[nodiscard]] virtual uint32_t getDataType(uint32_t face) const;

    [[nodiscard]] virtual std::size_t getNumMipmaps() const { return 1; }
    // Null for an empty face and for one that is not `getSize` texels wide and high.
    [[nodiscard]] virtual Pixels lock(uint32_t face, std::size_t level);
    virtual void unlock(uint32_t face, std::size_t level);
    // The edge in texels. Throws for a level other than 0.
    [[nodiscard]] virtual std::size_t getSize(std::size_t level) const;
    virtual void discardData();

    void setTextures(const SmartPtr<Texture2DProperty>& f0, const SmartPtr<Texture2DProperty>& f1,
                     const SmartPtr<Texture2DProperty>& f2, const SmartPtr<Texture2DProperty>& f3,
                     const SmartPtr<Texture2DProperty>& f4, const SmartPtr<Texture2DProperty>& f5);
    [[nodiscard]] SmartPtr<Texture2DProperty> getTexture(uint32_t face) const;
    // The pixels of the faces changed.
    void bufferChanged();

protected:
    [[nodiscard]] SmartPtr<Property> makeTwin() const override;
    // The picture takes what has changed.
    void follow(const Changes& changes);

private:
    [[nodiscard]] const SmartPtr<Texture2DProperty>& getFace(uint32_t face) const;
    // Throws for an empty face, in the name of the operation.
    [[nodiscard]] const Texture2DProperty& requireFace(uint32_t face, const char* operation) const;
    [[nodiscard]] bool hasPixels(uint32_t face) const;

    mutable Changes::Faces faces;
    bool generateMipmaps = false;
    uint64_t size = 0;
};

} // namespace Mirath::EngineModel
