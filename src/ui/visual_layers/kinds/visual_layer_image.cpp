#include "ui/visual_layers/kinds/visual_layer_image.h"

#include "core/runtime/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/pass_on.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/kinds/nine_patch_geometry.h"
#include "ui/visual_layers/materials/ui_material.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

using EngineModel::TextureWrap;

namespace {

// The kinds that an image layer can show.
class TexturePropertyHelper : public EngineModel::PropertyVisitor {
public:
    using PropertyVisitor::visit;
    void visit(EngineModel::TextureProperty& /*texture*/) override { isTexture = true; }
    void visit(EngineModel::Texture2DProperty& /*texture*/) override { isTexture = true; }
    void visit(EngineModel::Texture2DAttachmentProperty& /*texture*/) override { isTexture = true; }
    void visit(EngineModel::Texture2DNativeProperty& /*texture*/) override { isTexture = true; }
    void visit(EngineModel::Texture2DVideoProperty& /*texture*/) override { isTexture = true; }
    void visit(EngineModel::Texture2DDirectProperty& /*texture*/) override { isTexture = true; }

    bool isTexture = false;
};

void repeat(Property& texture) {
    static_cast<EngineModel::TextureProperty&>(texture).setWrapType(TextureWrap::Repeat, TextureWrap::Repeat,
                                                                    TextureWrap::ClampToEdge);
}

} // namespace

VisualLayerImage::VisualLayerImage() : VisualLayer(true) {
    ImageInvalidator::attach(this, false);
}

void VisualLayerImage::update(const SmartPtr<Property>& property) {
    if (property) {
        TexturePropertyHelper helper;
        property->accept(helper);
        if (!helper.isTexture)
            throw Runtime::NullPointerException(
                "VisualLayerImage::update error, - Property is not a TextureProperty");
        texture = passOn(property, renderSide);
    }
    textureSet = bool(property);
    ninePatch = nullptr;
    ImageInvalidator::invalidate();
}

void VisualLayerImage::update(SmartPtr<EngineModel::GraphicBuffer>& buffer,
                              const Image::NinePatchInfo& description) {
    if (!buffer)
        return update(nullptr);
    const SmartPtr<EngineModel::GraphicBufferTexture2DProperty> picture(
        new EngineModel::GraphicBufferTexture2DProperty);
    picture->setGraphicBuffer(buffer);
    texture = picture; // not a twin: nobody else keeps the picture, whose memory counts on
    textureSet = true;
    ninePatch.reset(new NinePatch{
        description, {float(buffer->getWidth()), float(buffer->getHeight())}, nullptr, Vector2f()});
    ImageInvalidator::invalidate();
    buffer.reset();
}

void VisualLayerImage::createMaterial() {
    material = requireVisualLogic()->createMaterial();
}

template <typename Self, typename Use>
void VisualLayerImage::forEachImageValue(Self& layer, Use use) {
#define ZEL_USE(MEMBER, NAME) use(layer.MEMBER, LayerValue::MEMBER, &LayerValues::MEMBER);
    ZEL_IMAGE_LAYER_VALUES(ZEL_USE)
#undef ZEL_USE
}

void VisualLayerImage::startAnew() {
    VisualLayer::startAnew();
    forEachImageValue(*this, [](auto& held, auto...) { held.changed = true; });
}

SmartPtr<VisualLayer::Group>& VisualLayerImage::getGroupNode() {
    if (groupNode)
        return groupNode;
    if (!getDrawable()->getGeometry())
        drawable->setGeometry(createGeometry());
    if (hasTexture())
        installTexture();
    material->setTextureRect(getEffectiveTextureRect());
    showDrawable();
    return VisualLayer::getGroupNode();
}

SmartPtr<VisualLayer::Geometry> VisualLayerImage::createGeometry() {
    if (!ninePatch)
        return requireVisualLogic()->getDefaultGeometry();
    if (!ninePatch->grid || ninePatch->gridSize != size) {
        ninePatch->grid = createNinePatchGeometry(ninePatch->description, ninePatch->bufferSize, size);
        ninePatch->gridSize = size;
    }
    return ninePatch->grid;
}

void VisualLayerImage::synchronize() {
    getGroupNode();
    if (sizeChanged || ImageInvalidator::isInvalid() || GeometryGeneratorInvalidator::isInvalid())
        applyGeometry();
    if (ImageInvalidator::isInvalid())
        failures.guard("a layer's picture", [this] { applyPicture(); });
    applyImageValues();
    VisualLayer::synchronize();
    if (materialDirty) {
        // The renderer cannot know what is drawn into an attachment, which may also have come by name.
        const SmartPtr<Property>& shown = material->getProperty(PROPERTY_NAME_TEXTURE);
        drawable->setContentChanged(shown && EngineModel::propertyCast<AttachmentTexture>(*shown) != nullptr);
    }
}

void VisualLayerImage::applyGeometry() {
    if (hasGeometryGenerator())
        return;
    const SmartPtr<Geometry> geometry = createGeometry();
    if (geometry == drawable->getGeometry())
        return;
    drawable->setGeometry(geometry);
    geometryChanged = true; // the clipping mask follows
}

void VisualLayerImage::applyPicture() {
    materialDirty = true;
    if (hasTexture())
        installTexture();
    else
        material->removeProperty(PROPERTY_NAME_TEXTURE);
}

void VisualLayerImage::installTexture() {
    if (!texture->isCopyable())
        texture->touch(); // a video has a new frame
    material->setProperty(PROPERTY_NAME_TEXTURE, passOn(texture, renderSide));
    onTextureRectChanged();
}

// A picture that is scrolled beyond its edges repeats from then on.
void VisualLayerImage::onTextureRectChanged() {
    if (!texture || !texture->isCopyable())
        return;
    const Vector4f rect = getEffectiveTextureRect();
    const auto [lowest, highest] = std::minmax({rect.x, rect.y, rect.z, rect.w});
    if (lowest < 0 || highest > 1) {
        repeat(*texture);
        repeat(*getTwin(texture, renderSide));
    }
}

void VisualLayerImage::applyImageValues() {
    materialDirty |= blendMode.changed || premultiplied.changed; // the program is made for them
    if (std::exchange(blendMode.changed, false))
        material->setBlendMode(blendMode.value);
    if (std::exchange(premultiplied.changed, false))
        material->setPremultiplied(premultiplied.value,
                                   requireVisualLogic()->getSharedStates().getBlending(premultiplied.value));
    if (std::exchange(alphaBlendEnabled.changed, false))
        material->setAlphaBlendingEnabled(alphaBlendEnabled.value);
    if (std::exchange(color.changed, false))
        material->setColor(color.value);
}

void VisualLayerImage::takeValues(const LayerValues& values, uint32_t changed) {
    forEachImageValue(*this, [&](auto& held, LayerValue::Place place, auto member) {
        if ((changed & LayerValue::bitOf(place)) != 0)
            held = {values.*member, true};
    });
    VisualLayer::takeValues(values, changed);
}

SmartPtr<Property> VisualLayerImage::makeDefaultProperty(const std::string& name) const {
    SmartPtr<Property> made = VisualLayer::makeDefaultProperty(name);
    forEachImageValue(*this, [&](const auto& held, LayerValue::Place place, auto /*member*/) {
        if (LayerValue::getName(place) == name)
            made = makeProperty(held.value);
    });
    return made;
}

bool VisualLayerImage::onDefaultPropertyChange(const std::string& name, const SmartPtr<Property>& value) {
    bool isKnown = VisualLayer::onDefaultPropertyChange(name, value);
    forEachImageValue(*this, [&]<typename T>(ImageValue<T>& held, LayerValue::Place place, auto /*member*/) {
        if (isKnown || LayerValue::getName(place) != name)
            return;
        isKnown = true;
        if (const T* const given = findValue<T>(value)) {
            held = {*given, true};
            invalidateLayer();
        }
    });
    return isKnown;
}

} // namespace Mirath::UIEngine
