#pragma once

// A texture that is rendered into and can then be sampled. It is not copied: UI side and renderer share it.
// The renderer gives it storage of the render target's size.

#include "scene_model/textures/texture_attachment.h"
#include "scene_model/textures/texture_property.h"

namespace Mirath::EngineModel {

class Texture2DAttachmentProperty : public TextureProperty, public TextureAttachment {
public:
    Texture2DAttachmentProperty(bool generateMipmaps, uint32_t internalFormat, uint32_t dataFormat,
                                uint32_t dataType, uint32_t minFilter, uint32_t magFilter, uint32_t wrapS,
                                uint32_t wrapT)
        : TextureProperty(minFilter, magFilter, wrapS, wrapT, TextureWrap::ClampToEdge),
          generateMipmaps(generateMipmaps),
          internalFormat(internalFormat),
          dataFormat(dataFormat),
          dataType(dataType) {}
    // Without the graphic buffer.
    Texture2DAttachmentProperty(const Texture2DAttachmentProperty& source);
    ~Texture2DAttachmentProperty() override { detachCaches(); }

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] SmartPtr<Property> clone() const override;
    [[nodiscard]] bool isCopyable() const override { return false; }
    [[nodiscard]] const char* getTypeName() const override {
        return "Mirath::EngineModel::Texture2DAttachmentProperty";
    }
    [[nodiscard]] bool isGenerateMipmapsEnabled() const override { return generateMipmaps; }
    void setGenerateMipmapsEnabled(bool enabled) override { generateMipmaps = enabled; }
    [[nodiscard]] uint32_t getInternalFormat() const override { return internalFormat; }
    [[nodiscard]] uint32_t getDataFormat() const override { return dataFormat; }
    [[nodiscard]] uint32_t getDataType() const override { return dataType; }

    // Receives the rendered pixels; only screenshots have one.
    void setGraphicBuffer(const SmartPtr<GraphicBuffer>& buffer) { graphicBuffer = buffer; }
    [[nodiscard]] SmartPtr<GraphicBuffer> getGraphicBuffer() const { return graphicBuffer; }
    // An OpenGL ES texture of the application to render into; 0 for one of the renderer's own.
    void setExternalId(uint32_t id) { externalId = id; }
    [[nodiscard]] uint32_t getExternalId() const { return externalId; }

private:
    std::atomic<bool> generateMipmaps;
    const uint32_t internalFormat;
    const uint32_t dataFormat;
    const uint32_t dataType;
    SmartPtr<GraphicBuffer> graphicBuffer;
    std::atomic<uint32_t> externalId = 0;
};

} // namespace Mirath::EngineModel
