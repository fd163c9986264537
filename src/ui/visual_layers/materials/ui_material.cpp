/*
 * Keeps a layer material's properties and decides for each write whether to keep a shared
 * property, swap to another shared one or make an own one. The typed setters go through write(),
 * and the getters through read(); both look up the material's own value with getOwn(), even while
 * a custom property hides it. Custom properties displace own ones into `hidden`, and setProperty()
 * then changes only the displaced entry. Opacity and the wish to blend meet in
 * updateAlphaBlending(), which clones the shared blending only when its state has to differ.
 */
#include "ui/visual_layers/materials/ui_material.h"

#include "core/runtime/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer_image_wrap.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/shared_property.h"
#include "scene_model/textures/image_texture_2d_property.h"
#include "scene_model/textures/texture_2d_attachment_property.h"
#include "scene_model/textures/texture_2d_video_property.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/property_value.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using EngineModel::AlphaBlendProperty;
using EngineModel::BlendFactor;
using EngineModel::ImageTexture2DProperty;
using EngineModel::PropertyName;

namespace {

// Many materials hold the result at once, so none may write into it: write() asks isCopyable()
// before it changes a value in place.
template <typename T>
SmartPtr<Property> share(const T& value) {
    return SmartPtr<EngineModel::SharedProperty<EngineModel::TypedPropertyHolder<T>>>::make(value);
}

} // namespace

// A property that holds a plain value. Most materials go from the first shared one to the second, and stay.
template <typename T>
struct UIMaterial::Standard {
    PropertyName name;
    // Compared by pointer, not by value: only a material that still holds this very property may
    // move on to `usual`.
    SmartPtr<Property> initial;
    SmartPtr<Property> usual;
};

struct UIMaterial::Standards {
    PropertyName alphaBlend = PROPERTY_NAME_ALPHA_BLEND;
    PropertyName texture = PROPERTY_NAME_TEXTURE;
    Standard<float> opacity{PROPERTY_NAME_OPACITY, share(0.0F), share(1.0F)};
    Standard<Vector4f> color{PROPERTY_NAME_COLOR, share(Vector4f()), share(Vector4f(1, 1, 1, 1))};
    Standard<Vector4f> textureRect{PROPERTY_NAME_TEXTURE_RECT, share(Vector4f()),
                                   share(Vector4f(0, 0, 1, 1))};
    Standard<bool> premultiplied{PROPERTY_NAME_PREMULTIPLIED, share(false), share(true)};
    // Without an initial one the material has no such property until the first write. Writing 2
    // first takes the shared property, while writing 3 first makes an own one.
    Standard<int> blendMode{PROPERTY_NAME_BLEND_MODE, {}, share(2)};
    // With both empty there is nothing to share, so the first value written makes an own property.
    Standard<Vector4f> lightColor{PROPERTY_NAME_LIGHT_COLOR, {}, {}};
    Standard<Vector4f> lightFactor{PROPERTY_NAME_LIGHT_FACTOR, {}, {}};
};

const UIMaterial::Standards& UIMaterial::getStandards() {
    // Never destroyed: a surface may draw while the process exits.
    static const Standards& standards = *new Standards;
    return standards;
}

// Gives a material that belongs to no surface a blending of its own, as the default argument of
// the constructor with a program.
UIMaterial::Blending UIMaterial::makeBlending() {
    return Blending::make();
}

UIMaterial::UIMaterial(const Blending& blending) {
    createStandardProperties(blending);
}

UIMaterial::UIMaterial(const SmartPtr<EngineModel::ProgramProperty>& program, const Blending& blending) {
    if (!program)
        throw Runtime::NullPointerException("MaterialFactory: Bad material type");
    setProgram(program);
    createStandardProperties(blending);
}

// Blending has to be among these, because getBlending() dereferences it without a check. Texture,
// blend mode and light are left out and appear when they are first set. Opacity reads as 0 until
// it is written.
void UIMaterial::createStandardProperties(const Blending& blending) {
    const Standards& standards = getStandards();
    setProperty(PROPERTY_NAME_ALPHA_BLEND, blending);
    setProperty(PROPERTY_NAME_OPACITY, standards.opacity.initial);
    setProperty(PROPERTY_NAME_COLOR, standards.color.initial);
    setProperty(PROPERTY_NAME_TEXTURE_RECT, standards.textureRect.initial);
    setProperty(PROPERTY_NAME_PREMULTIPLIED, standards.premultiplied.initial);
}

// The pointer leads into the vector, so it holds only until the next custom property is added or
// removed.
UIMaterial::Entry* UIMaterial::findHidden(const std::string& name) {
    const auto entry = std::ranges::find(hidden, name, &Entry::getName);
    return entry != hidden.end() ? &*entry : nullptr;
}

void UIMaterial::setCustomProperty(const std::string& name, const SmartPtr<Property>& property) {
    // Read before the next line replaces it. It may be empty, and the entry is needed even then,
    // as it marks the name as hidden.
    const SmartPtr<Property> own = getProperty(name);
    Material::setProperty(name, property);
    // A second custom value under the same name must not be saved as the own one, so the entry
    // from the first time stays.
    if (findHidden(name) == nullptr)
        hidden.push_back({name, own});
}

void UIMaterial::removeCustomProperty(const std::string& name) {
    const Entry* const entry = findHidden(name);
    if (entry == nullptr)
        return;
    // Copied first, since erasing destroys the entry that holds it. The base class is then called
    // directly to put the own property back in view, or to leave the name without one.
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
    // What is drawn stays the custom property; this value waits until removeCustomProperty()
    // brings it out.
    entry->property = property;
    return true;
}

bool UIMaterial::removeProperty(const std::string& name) {
    Entry* const entry = findHidden(name);
    // A hidden entry is emptied but not erased, or the name would no longer count as custom. The
    // result tells whether there was an own property to remove.
    return entry == nullptr ? Material::removeProperty(name) : bool(std::exchange(entry->property, nullptr));
}

// Looks among the hidden ones first, because for a hidden name the material's list holds the
// application's property. The reference leads into one of the two lists, so it must not be kept
// across a change to them.
const SmartPtr<Property>& UIMaterial::getOwn(const PropertyName& name) const {
    if (const auto entry = std::ranges::find(hidden, name, &Entry::name); entry != hidden.end())
        return entry->property;
    const auto entry = std::ranges::find(*this, name, &Entry::name);
    return entry != end() ? entry->property : EngineModel::EMPTY_PROPERTY;
}

// A shared property was set to the value that it has: whoever draws it counts as changed all the same.
void UIMaterial::tellOfShared(const PropertyName& name, Property& property) {
    // While a custom property hides this one, what is drawn has not changed and there is nothing
    // to tell.
    if (findHidden(name) == nullptr)
        onNotify(&property);
}

template <typename T>
const T& UIMaterial::read(const Standard<T>& standard) const {
    // Static because a reference is returned. A property that is absent or holds no T reads as the
    // default value, so an opacity that is missing is 0.
    static const T none{};
    const T* const value = findValue<T>(getOwn(standard.name));
    return value != nullptr ? *value : none;
}

template <typename T>
void UIMaterial::write(const Standard<T>& standard, const T& value) {
    const SmartPtr<Property>& held = getOwn(standard.name);
    write(standard, held, findValue<T>(held), value);
}

template <typename T>
void UIMaterial::write(const Standard<T>& standard, const SmartPtr<Property>& held, T* stored,
                       const T& value) {
    if (stored != nullptr && held->isCopyable()) {
        *stored = value;
        // The value was written behind the property's back, so its listeners have to be told here.
        held->notifyListeners();
    } else if (stored != nullptr && *stored == value) {
        tellOfShared(standard.name, *held);
    } else {
        // Only from the first to the second, or a value that goes to and fro would have all recorded anew.
        const T* const usual = held == standard.initial ? findValue<T>(standard.usual) : nullptr;
        // Goes through the override, so a hidden name has its saved entry replaced and not the
        // custom property.
        setProperty(standard.name,
                    usual != nullptr && *usual == value ? standard.usual : makeProperty(value));
    }
}

void UIMaterial::setOpacityProperty(const Holder<float>& property) {
    setProperty(PROPERTY_NAME_OPACITY, property);
}

void UIMaterial::setColorProperty(const Holder<Vector4f>& property) {
    setProperty(PROPERTY_NAME_COLOR, property);
}

void UIMaterial::setTextureRectProperty(const Holder<Vector4f>& property) {
    setProperty(PROPERTY_NAME_TEXTURE_RECT, property);
}

void UIMaterial::setPremultipliedProperty(const Holder<bool>& property) {
    setProperty(PROPERTY_NAME_PREMULTIPLIED, property);
}

void UIMaterial::setLightColorProperty(const Holder<Vector4f>& property) {
    setProperty(PROPERTY_NAME_LIGHT_COLOR, property);
}

void UIMaterial::setLightFactorProperty(const Holder<Vector4f>& property) {
    setProperty(PROPERTY_NAME_LIGHT_FACTOR, property);
}

float UIMaterial::getOpacity() const {
    return read(getStandards().opacity);
}

void UIMaterial::setOpacity(float value) {
    // Looked up once: a fade comes here for each layer in each frame.
    const Standard<float>& standard = getStandards().opacity;
    const SmartPtr<Property>& held = getOwn(standard.name);
    float* const stored = findValue<float>(held);
    // Copied now, since write() may overwrite the value that `stored` points to.
    const float former = stored != nullptr ? *stored : 0;
    if (value == former)
        return;
    write(standard, held, stored, value);
    // Blending depends only on whether opacity is 1, so a step from 0.5 to 0.7 cannot change it.
    if (value == 1 || former == 1)
        updateAlphaBlending();
}

const Vector4f& UIMaterial::getColor() const {
    return read(getStandards().color);
}

void UIMaterial::setColor(const Vector4f& value) {
    write(getStandards().color, value);
}

const Vector4f& UIMaterial::getTextureRect() const {
    return read(getStandards().textureRect);
}

void UIMaterial::setTextureRect(const Vector4f& value) {
    write(getStandards().textureRect, value);
}

const Vector4f& UIMaterial::getLightColor() const {
    return read(getStandards().lightColor);
}

void UIMaterial::setLightColor(const Vector4f& value) {
    write(getStandards().lightColor, value);
}

const Vector4f& UIMaterial::getLightFactor() const {
    return read(getStandards().lightFactor);
}

void UIMaterial::setLightFactor(const Vector4f& value) {
    write(getStandards().lightFactor, value);
}

// `property` must not be null. Its own flag becomes the wish to blend; if that is off while
// opacity is not 1, the material ends up with blending on, in a clone if the given one is shared.
void UIMaterial::setAlphaBlendProperty(const Blending& property) {
    setProperty(PROPERTY_NAME_ALPHA_BLEND, property);
    setAlphaBlendingEnabled(property->isAlphaBlendingEnabled());
}

// The cast is unchecked: the own property under this name must exist and be an AlphaBlendProperty.
AlphaBlendProperty& UIMaterial::getBlending() const {
    return static_cast<AlphaBlendProperty&>(*getOwn(getStandards().alphaBlend));
}

// To be called before any change to the blending, or the change would reach all materials that
// share it. Later calls find the clone and return it as it is.
AlphaBlendProperty& UIMaterial::takeOwnBlending() {
    AlphaBlendProperty& held = getBlending();
    if (held.isCopyable())
        return held;
    const SmartPtr<Property> own = held.clone();
    setProperty(PROPERTY_NAME_ALPHA_BLEND, own);
    return getBlending();
}

void UIMaterial::setAlphaBlendingEnabled(bool enabled) {
    alphaBlendingWanted = enabled;
    updateAlphaBlending();
}

// With blending not wanted, opacity 0.5 still turns it on, and a return to 1 turns it off again.
// The comparison keeps a material on the shared blending for as long as that already has the right
// state.
void UIMaterial::updateAlphaBlending() {
    const bool needed = alphaBlendingWanted || getOpacity() != 1;
    if (needed != isAlphaBlendingEnabled())
        takeOwnBlending().setAlphaBlendingEnabled(needed);
}

bool UIMaterial::isAlphaBlendingEnabled() const {
    return getBlending().isAlphaBlendingEnabled();
}

void UIMaterial::setBlendFunction(uint32_t source, uint32_t destination) {
    AlphaBlendProperty& held = getBlending();
    // Factors that the shared blending already has are no reason to clone it.
    if (!held.isCopyable() && held.getSourceFactor() == source && held.getDestinationFactor() == destination)
        tellOfShared(getStandards().alphaBlend, held);
    else
        takeOwnBlending().setFactors(source, destination);
}

void UIMaterial::setPremultiplied(bool value, const Blending& shared) {
    write(getStandards().premultiplied, value);
    // Premultiplied colours already contain their alpha, so the source factor is One. Red 1 at
    // alpha 0.5 is stored as 0.5 and added as it is; stored plainly as 1, it needs SourceAlpha to
    // give the same 0.5.
    if (shared && !getBlending().isCopyable())
        setProperty(PROPERTY_NAME_ALPHA_BLEND, shared);
    else
        setBlendFunction(value ? BlendFactor::One : BlendFactor::SourceAlpha,
                         BlendFactor::OneMinusSourceAlpha);
}

void UIMaterial::setBlendMode(int mode) {
    write(getStandards().blendMode, mode);
}

void UIMaterial::setProgram(const SmartPtr<EngineModel::ProgramProperty>& program) {
    if (getProperty(PROPERTY_NAME_PROGRAM) != program)
        setProperty(PROPERTY_NAME_PROGRAM, program);
}

void UIMaterial::setTexture(const SmartPtr<ImageTexture2DProperty>& texture) {
    setProperty(PROPERTY_NAME_TEXTURE, texture);
}

void UIMaterial::setTexture(const SmartPtr<EngineModel::Texture2DVideoProperty>& texture) {
    setProperty(PROPERTY_NAME_TEXTURE, texture);
}

void UIMaterial::setTexture(const SmartPtr<EngineModel::Texture2DAttachmentProperty>& texture) {
    setProperty(PROPERTY_NAME_TEXTURE, texture);
}

// Null when the own texture is a video, an attachment or absent.
ImageTexture2DProperty* UIMaterial::getImageTexture() const {
    return dynamic_cast<ImageTexture2DProperty*>(getOwn(getStandards().texture).get());
}

void UIMaterial::setImage(const SmartPtr<Image::Image>& image) {
    // An image texture is kept and given the new image; anything else is replaced by a new image
    // texture.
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
