#pragma once

// A texture that a video or camera stream fills. It is not copied: UI side and renderer share it. A new frame
// is announced by `textureUpdated`, and the renderer then asks the updater to draw it.

#include "scene_model/properties/typed_property.h"
#include "scene_model/textures/texture_property.h"

#include <string>

namespace Mirath::EngineModel {

// Called on the render thread with the context current.
class ExternalVideoTextureUpdaterInterface {
public:
    virtual ~ExternalVideoTextureUpdaterInterface() = default;

    virtual void onCreateTexture(uint32_t /*textureName*/) {}
    virtual void onDestroyTexture() {}
    // Fills the bound texture with the current frame.
    virtual void onDraw(uint32_t textureName) = 0;
};

class Texture2DVideoProperty : public TextureProperty {
public:
    using TextureRectProperty = TypedPropertyHolder<Math::Vector4f>;

    Texture2DVideoProperty(const std::string& name, uint32_t minFilter, uint32_t magFilter, uint32_t wrapS,
                           uint32_t wrapT);
    Texture2DVideoProperty(uint32_t minFilter, uint32_t magFilter, uint32_t wrapS, uint32_t wrapT)
        : Texture2DVideoProperty(std::string(), minFilter, magFilter, wrapS, wrapT) {}
    Texture2DVideoProperty(const Texture2DVideoProperty& source) = default;
    // The cache tells the updater that its texture goes, and asks this property for it.
    ~Texture2DVideoProperty() override { Texture2DVideoProperty::setCache({}); }

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] SmartPtr<Property> clone() const override;
    [[nodiscard]] bool isCopyable() const override { return false; }
    void touch() override { invalidateCache(); }
    [[nodiscard]] bool isGenerateMipmapsEnabled() const override { return false; }
    void setGenerateMipmapsEnabled(bool /*enabled*/) override {}

    // Not owned: whoever set it clears it, under the draw controller's mutex, before it dies.
    void setUpdater(ExternalVideoTextureUpdaterInterface* newUpdater) { updater = newUpdater; }
    [[nodiscard]] ExternalVideoTextureUpdaterInterface* getUpdater() const { return updater; }

    // The uniform that receives the visible part of the frame; empty for none.
    [[nodiscard]] std::string getName() const { return name; }
    // Left, top, right and bottom in texture coordinates; null without a name.
    [[nodiscard]] TextureRectProperty* getTextureRectProperty();

    // Takes the visible part from the transform that comes with each frame.
    void updateTextureMatrix(const Math::Matrix4f& matrix);
    void textureUpdated() { notifyListeners(); }

private:
    ExternalVideoTextureUpdaterInterface* updater = nullptr;
    std::string name;
    TextureRectProperty textureRect{Math::Vector4f(0, 0, 1, 1)};
};

} // namespace Mirath::EngineModel
