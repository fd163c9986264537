/*
 * Keeps the values for the magnifier's shaders as named properties of a material. What the setters
 * need again is held twice, in the base class under its name and in a typed slot here, and
 * `install` replaces both together. `obtain` makes a value's property on first use, and
 * `showImage` changes the image inside a texture property where it can. So repeated updates mostly
 * write into existing properties instead of replacing them.
 */
#include "ui/visual_layers/magnifier/material_magnifier.h"

#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/resource_program.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "ui/base/layer_property_names.h"

namespace Mirath::UIEngine {

using EngineModel::ImageTexture2DProperty;

namespace {

// The names without underscores at both ends must match the uniforms in the application's shaders,
// so renaming one here breaks those shaders.
const std::string PROGRAM = "__program__";
const std::string ALPHA_BLEND = "__alpha_blend__";
const std::string IMAGE = "image";
const std::string IMAGE_MASK = "imageMask";
const std::string SERVICE_TEXTURE = "service_texture";
const std::string OFFSET = "offset";
const std::string SOURCE_TEXTURE_SIZE = "sourceTextureSize";

} // namespace

MaterialMagnifier::Program MaterialMagnifier::createProgram(const std::string& vertexShaderName,
                                                            const std::string& fragmentShaderName) {
    return Program(EngineModel::createResourceProgram(vertexShaderName, fragmentShaderName));
}

MaterialMagnifier::MaterialMagnifier() {
    // Made by the first material that needs it and then shared by all that are constructed this
    // way; a change to this property would show in each of them.
    static const Program defaultProgram = createProgram(defaultVertexShaderName, defaultFragmentShaderName);
    setProgram(defaultProgram);
    setProperty(ALPHA_BLEND, SmartPtr<Property>(new EngineModel::AlphaBlendProperty)); // it begins enabled
    // A new property would begin with zeros, and a shader may divide by this size.
    setSourceTextureSize({1, 1});
}

template <typename P>
void MaterialMagnifier::install(const std::string& name, SmartPtr<P>& slot, const SmartPtr<P>& property) {
    // The slot follows last, so if this throws it still holds the previous property.
    setProperty(name, property);
    slot = property;
}

// The getters come through here too, which is why they are not const: reading a value that was
// never set adds its property to the material.
template <typename T>
EngineModel::TypedPropertyHolder<T>& MaterialMagnifier::obtain(const std::string& name, Holder<T>& slot) {
    if (!slot)
        install(name, slot, Holder<T>(new EngineModel::TypedPropertyHolder<T>));
    return *slot;
}

void MaterialMagnifier::showImage(const std::string& name, Texture& slot,
                                  const SmartPtr<Image::Image>& image) {
    // An empty slot or another kind of texture gives null here. An image texture is reused even if
    // a caller supplied it, so other holders of that property see the new image as well.
    if (auto* const held = dynamic_cast<ImageTexture2DProperty*>(slot.get()))
        return held->setImage(image);
    const SmartPtr<ImageTexture2DProperty> made(new ImageTexture2DProperty);
    // Before `install`, so that an image that is refused leaves neither a property nor a filled
    // slot behind.
    made->setImage(image);
    install(name, slot, Texture(made));
}

void MaterialMagnifier::setProgram(const Program& program) {
    setProperty(PROGRAM, program);
}

void MaterialMagnifier::setTexture(const Texture& newTexture) {
    install(PROPERTY_NAME_TEXTURE, texture, newTexture);
}

void MaterialMagnifier::setTextureImage(const SmartPtr<Image::Image>& image) {
    showImage(PROPERTY_NAME_TEXTURE, texture, image);
}

void MaterialMagnifier::setImageTexture(const Texture& newTexture) {
    install(IMAGE, imageTexture, newTexture);
}

void MaterialMagnifier::setImage(const SmartPtr<Image::Image>& image) {
    showImage(IMAGE, imageTexture, image);
}

void MaterialMagnifier::setImageMask(const SmartPtr<Image::Image>& image) {
    showImage(IMAGE_MASK, imageMaskTexture, image);
}

void MaterialMagnifier::setServiceTexture(const Texture& newTexture) {
    install(SERVICE_TEXTURE, serviceTexture, newTexture);
}

void MaterialMagnifier::setServiceImage(const SmartPtr<Image::Image>& image) {
    showImage(SERVICE_TEXTURE, serviceTexture, image);
}

void MaterialMagnifier::setTextureRect(const Vector4f& value) {
    obtain(PROPERTY_NAME_TEXTURE_RECT, textureRectProperty).set(value);
}

const Vector4f& MaterialMagnifier::getTextureRect() {
    return obtain(PROPERTY_NAME_TEXTURE_RECT, textureRectProperty).get();
}

void MaterialMagnifier::setTextureRectProperty(const Holder<Vector4f>& property) {
    install(PROPERTY_NAME_TEXTURE_RECT, textureRectProperty, property);
}

void MaterialMagnifier::setOffset(const Vector2f& value) {
    obtain(OFFSET, offsetProperty).set(value);
}

const Vector2f& MaterialMagnifier::getOffset() {
    return obtain(OFFSET, offsetProperty).get();
}

void MaterialMagnifier::setOffsetProperty(const Holder<Vector2f>& property) {
    install(OFFSET, offsetProperty, property);
}

void MaterialMagnifier::setSourceTextureSize(const Vector2f& value) {
    obtain(SOURCE_TEXTURE_SIZE, sourceTextureSizeProperty).set(value);
}

} // namespace Mirath::UIEngine
