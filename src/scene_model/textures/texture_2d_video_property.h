#pragma once

// A texture that a video or camera stream fills. It is not copied: UI side and renderer share it. A new frame
// is announced by `textureUpdated`, and the renderer then asks the updater to draw it.

#include "core/runtime/fast_mutex.h"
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

    // The render thread calls `onDestroyTexture` after the application may have let the object go: the
    // texture and its cache hold a reference until then.
    virtual void takeReference() {}
    virtual void dropReference() {}
};

class Texture2DVideoProperty : public TextureProperty {
public:
    using TextureRectProperty = TypedPropertyHolder<Math::Vector4f>;

    Texture2DVideoProperty(const std::string& name, uint32_t minFilter, uint32_t magFilter, uint32_t wrapS,
                           uint32_t wrapT);
    Texture2DVideoProperty(uint32_t minFilter, uint32_t magFilter, uint32_t wrapS, uint32_t wrapT)
        : Texture2DVideoProperty(std::string(), minFilter, magFilter, wrapS, wrapT) {}
    Texture2DVideoProperty(const Texture2DVideoProperty& source);

    void accept(IPropertyVisitor& visitor) override { visitor.visit(*this); }
    [[nodiscard]] SmartPtr<Property> clone() const override;
    [[nodiscard]] bool isCopyable() const override { return false; }
    void touch() override { invalidateCache(); }
    [[nodiscard]] bool isGenerateMipmapsEnabled() const override { return false; }
    void setGenerateMipmapsEnabled(bool /*enabled*/) override {}

    // On any thread. The one before hears `onDestroyTexture` when the texture is next refreshed or released.
    void setUpdater(ExternalVideoTextureUpdaterInterface* newUpdater);
    void setUpdater(SmartPtr<ExternalVideoTextureUpdaterInterface> newUpdater);
    [[nodiscard]] SmartPtr<ExternalVideoTextureUpdaterInterface> getUpdater() const;

    // The uniform that receives the visible part of the frame; empty for none.
    [[nodiscard]] std::string getName() const { return name; }
    // Left, top, right and bottom in texture coordinates; null without a name.
    [[nodiscard]] TextureRectProperty* getTextureRectProperty();

    // Takes the visible part from the transform that comes with each frame.
    void updateTextureMatrix(const Math::Matrix4f& matrix);
    void textureUpdated() { notifyListeners(); }

private:
    SmartPtr<ExternalVideoTextureUpdaterInterface> updater;
    mutable Runtime::FastMutex updaterMutex; // never held while an updater is called or let go
    std::string name;
    TextureRectProperty textureRect{Math::Vector4f(0, 0, 1, 1)};
};

} // namespace Mirath::EngineModel
