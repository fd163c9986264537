#include "ui/visual_layers/materials/ui_material.h"

#include "core/runtime/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer_image_wrap.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "ui/base/layer_property_names.h"
#include "ui/widget_layers/property_value.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using EngineModel::BlendFactor;
using EngineModel::ImageTexture2DProperty;
using EngineModel::TypedPropertyHolder;

namespace {

template <typename T>
UIMaterial::Holder<T> makeZero() {
    return UIMaterial::Holder<T>(new TypedPropertyHolder<T>);
}

} // namespace

UIMaterial::UIMaterial(const SmartPtr<EngineModel::ProgramProperty>& program) {
    if (!program)
        throw Runtime::NullPointerException("MaterialFactory: Bad material type");
    setProgram(program);
    createDefaultProperties();
}

void UIMaterial::createDefaultProperties() {
    install(PROPERTY_NAME_ALPHA_BLEND, alphaBlend,
            SmartPtr<EngineModel::AlphaBlendProperty>(new EngineModel::AlphaBlendProperty));
    setOpacityProperty(makeZero<float>());
    setColorProperty(makeZero<Vector4f>());
    setTextureRectProperty(makeZero<Vector4f>());
    setPremultipliedProperty(makeZero<bool>());
}

UIMaterial::Entry* UIMaterial::findHidden(const std::string& name) {
    const auto entry = std::ranges::find(hidden, name, &Entry::getName);
    return entry != hidden.end() ? &*entry : nullptr;
}

void UIMaterial::setCustomProperty(const std::string& name, const SmartPtr<Property>& property) {
    const SmartPtr<Property> own = getProperty(name);
    Material::setProperty(name, property);
    if (findHidden(name) == nullptr)
        hidden.push_back({name, own});
}

void UIMaterial::removeCustomProperty(const std::string& name) {
    const Entry* const entry = findHidden(name);
    if (entry == nullptr)
        return;
    const SmartPtr<Property> own = entry->property;
    hidden.erase(hidden.begin() + (entry - hidden.data()));
    if (own)
        Material::setProperty(name, own);
    else
        Material::removeProperty(name);
}

bool UIMaterial::setProperty(const std::string& name, const SmartPtr<Property>& property) {
    Entry* const entry = findHidden(name);
    if (entry == nullptr)
        return Material::setProperty(name, property);
    entry->property = property;
    return true;
}

bool UIMaterial::removeProperty(const std::string& name) {
    Entry* const entry = findHidden(name);
    return entry == nullptr ? Material::removeProperty(name) : bool(std::exchange(entry->property, nullptr));
}

template <typename P>
void UIMaterial::install(const std::string& name, SmartPtr<P>& handle, const SmartPtr<P>& property) {
    handle = property;
    setProperty(name, handle);
}

void UIMaterial::setAlphaBlendProperty(const SmartPtr<EngineModel::AlphaBlendProperty>& property) {
    install(PROPERTY_NAME_ALPHA_BLEND, alphaBlend, property);
    setAlphaBlendingEnabled(alphaBlend->isAlphaBlendingEnabled());
}

void UIMaterial::setOpacityProperty(const Holder<float>& property) {
    install(PROPERTY_NAME_OPACITY, opacity, property);
}

void UIMaterial::setColorProperty(const Holder<Vector4f>& property) {
    install(PROPERTY_NAME_COLOR, color, property);
}

void UIMaterial::setTextureRectProperty(const Holder<Vector4f>& property) {
    install(PROPERTY_NAME_TEXTURE_RECT, textureRect, property);
}

void UIMaterial::setPremultipliedProperty(const Holder<bool>& property) {
    install(PROPERTY_NAME_PREMULTIPLIED, premultiplied, property);
}

void UIMaterial::setLightColorProperty(const Holder<Vector4f>& property) {
    install(PROPERTY_NAME_LIGHT_COLOR, lightColor, property);
}

void UIMaterial::setLightFactorProperty(const Holder<Vector4f>& property) {
    install(PROPERTY_NAME_LIGHT_FACTOR, lightFactor, property);
}

TypedPropertyHolder<Vector4f>& UIMaterial::obtainLightColor() {
    if (!lightColor)
        setLightColorProperty(makeZero<Vector4f>());
    return *lightColor;
}

TypedPropertyHolder<Vector4f>& UIMaterial::obtainLightFactor() {
    if (!lightFactor)
        setLightFactorProperty(makeZero<Vector4f>());
    return *lightFactor;
}

void UIMaterial::setOpacity(float value) {
    if (value == getOpacity())
        return;
    opacity->set(value);
    updateAlphaBlending();
}

void UIMaterial::setAlphaBlendingEnabled(bool enabled) {
    alphaBlendingWanted = enabled;
    updateAlphaBlending();
}

void UIMaterial::updateAlphaBlending() {
    const bool needed = alphaBlendingWanted || getOpacity() != 1;
    if (needed != isAlphaBlendingEnabled())
        alphaBlend->setAlphaBlendingEnabled(needed);
}

bool UIMaterial::isAlphaBlendingEnabled() const {
    return alphaBlend->isAlphaBlendingEnabled();
}

void UIMaterial::setBlendFunction(uint32_t source, uint32_t destination) {
    alphaBlend->setFactors(source, destination);
}

void UIMaterial::setPremultiplied(bool value) {
    premultiplied->set(value);
    setBlendFunction(value ? BlendFactor::One : BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha);
}

void UIMaterial::setBlendMode(int mode) {
    const SmartPtr<Property>& property = getProperty(PROPERTY_NAME_BLEND_MODE);
    if (int* const stored = findValue<int>(property)) {
        *stored = mode;
        property->notifyListeners();
    } else {
        setProperty(PROPERTY_NAME_BLEND_MODE, makeProperty(mode));
    }
}

void UIMaterial::setProgram(const SmartPtr<EngineModel::ProgramProperty>& program) {
    if (getProperty(PROPERTY_NAME_PROGRAM) != program)
        setProperty(PROPERTY_NAME_PROGRAM, program);
}

void UIMaterial::setTexture(const SmartPtr<ImageTexture2DProperty>& newTexture) {
    installTexture(newTexture, TextureKind::Image);
}

void UIMaterial::setTexture(const SmartPtr<EngineModel::Texture2DVideoProperty>& newTexture) {
    installTexture(newTexture, TextureKind::Video);
}

void UIMaterial::setTexture(const SmartPtr<EngineModel::Texture2DAttachmentProperty>& newTexture) {
    installTexture(newTexture, TextureKind::Attachment);
}

void UIMaterial::installTexture(const SmartPtr<Property>& newTexture, TextureKind kind) {
    install(PROPERTY_NAME_TEXTURE, texture, newTexture);
    textureKind = kind;
}

ImageTexture2DProperty* UIMaterial::getImageTexture() const {
    return textureKind == TextureKind::Image ? static_cast<ImageTexture2DProperty*>(texture.get()) : nullptr;
}

void UIMaterial::setImage(const SmartPtr<Image::Image>& image) {
    if (ImageTexture2DProperty* const held = getImageTexture()) {
        held->setImage(image);
        return;
    }
    const SmartPtr<ImageTexture2DProperty> made(new ImageTexture2DProperty);
    made->setImage(image);
    setTexture(made);
}

void* UIMaterial::getImageData() const {
    const ImageTexture2DProperty* const held = getImageTexture();
    return held != nullptr && held->getImage() ? held->getImage()->getData() : nullptr;
}

} // namespace Mirath::UIEngine
