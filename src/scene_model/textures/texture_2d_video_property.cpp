#include "scene_model/textures/texture_2d_video_property.h"

#include "scene_model/textures/hold_reference.h"

namespace Mirath::EngineModel {

Texture2DVideoProperty::Texture2DVideoProperty(const std::string& name, uint32_t minFilter,
                                               uint32_t magFilter, uint32_t wrapS, uint32_t wrapT)
    : TextureProperty(minFilter, magFilter, wrapS, wrapT, TextureWrap::ClampToEdge), name(name) {}

Texture2DVideoProperty::Texture2DVideoProperty(const Texture2DVideoProperty& source)
    : TextureProperty(source),
      updater(source.getUpdater()),
      name(source.name),
      textureRect(source.textureRect) {}

SmartPtr<Property> Texture2DVideoProperty::clone() const {
    return SmartPtr<Property>(new Texture2DVideoProperty(*this));
}

void Texture2DVideoProperty::setUpdater(ExternalVideoTextureUpdaterInterface* newUpdater) {
    setUpdater(holdReference(newUpdater));
}

void Texture2DVideoProperty::setUpdater(SmartPtr<ExternalVideoTextureUpdaterInterface> newUpdater) {
    const Runtime::LockGuard lock(updaterMutex);
    updater.swap(newUpdater); // the one before goes with the argument, after the lock
}

SmartPtr<ExternalVideoTextureUpdaterInterface> Texture2DVideoProperty::getUpdater() const {
    const Runtime::LockGuard lock(updaterMutex);
    return updater;
}

Texture2DVideoProperty::TextureRectProperty* Texture2DVideoProperty::getTextureRectProperty() {
    return name.empty() ? nullptr : &textureRect;
}

void Texture2DVideoProperty::updateTextureMatrix(const Math::Matrix4f& matrix) {
    const Math::Vector4f begin = matrix * Math::Vector4f(0, 0, 0, 1);
    const Math::Vector4f end = matrix * Math::Vector4f(1, 1, 0, 1);
    textureRect.set(Math::Vector4f(begin.x, begin.y, end.x, end.y));
}

} // namespace Mirath::EngineModel
