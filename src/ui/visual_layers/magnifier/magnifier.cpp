/*
 * Enlarges the part of a rendered picture around a point, by placing one textured quad and telling
 * its material which rectangle of the picture to show. `syncMagnifier` applies a waiting
 * configuration, then passes on the surface's size, the requested position and a new picture. The
 * size and position setters both end in `update`, which derives the quad's place and the texture
 * rectangle from the stored measures. The mask fixes the quad's size, so it has to be set before
 * anything is placed.
 */
#include "ui/visual_layers/magnifier/magnifier.h"

#include "core/math/saturate.h"
#include "core/math/transform.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "ui/frame/offscreen_targets.h"
#include "ui/frame/visual_logic.h"

#include <algorithm>

namespace Mirath::UIEngine {

using Image::ColorConfig;

namespace {

// Transparent black.
SmartPtr<Image::Image> makeImage(const Vector2f& size) {
    // The sizes are floats from the application, and a plain cast of a negative, NaN or too large
    // one to uint32_t would be undefined.
    return SmartPtr<Image::Image>(new Image::Image(Math::saturate<uint32_t>(size.x),
                                                   Math::saturate<uint32_t>(size.y), ColorConfig::RGBA,
                                                   ColorConfig::Byte));
}

std::string orDefault(const std::string& name, const char* defaultName) {
    return name.empty() ? defaultName : name;
}

} // namespace

Magnifier::Magnifier(const MagnifierConfiguration& configuration)
    : rootNode(new EngineModel::Group), drawable(new EngineModel::Drawable), material(new MaterialMagnifier) {
    drawable->setGeometry(VisualLogic::createQuadGeometry(false));
    configure(configuration);
}

Magnifier::~Magnifier() = default;

Magnifier& Magnifier::operator=(const Magnifier& other) {
    sourceSize = other.sourceSize;
    size = other.size;
    anchor = other.anchor;
    contentOffset = other.contentOffset;
    zoom = other.zoom;
    lensOffset = other.lensOffset;
    enabled = other.enabled;
    maskSize = other.maskSize;
    position = other.position;
    rootNode = other.rootNode;
    drawable = other.drawable;
    material = other.material;
    return *this;
}

void Magnifier::configure(const MagnifierConfiguration& configuration) {
    // Comes before `setMask`, which turns it to Filled when it has to make the mask itself. That
    // mask takes its measures from `size`, so `size` too must be stored by then.
    maskState = Given;
    lensOffset = configuration.lensOffset;
    contentOffset = configuration.contentOffset;
    anchor = configuration.anchor;
    vertexShaderName = orDefault(configuration.vertexShaderName, MaterialMagnifier::defaultVertexShaderName);
    fragmentShaderName =
        orDefault(configuration.fragmentShaderName, MaterialMagnifier::defaultFragmentShaderName);
    zoom = configuration.zoom;
    clampToSurface = configuration.clampToSurface;
    size = configuration.size;
    setImage(configuration.image);
    setMask(configuration.mask);
    updateProgram();
    drawable->addMaterial(material);
    rootNode->removeAllChildren();
    rootNode->addChild(drawable);
}

void Magnifier::setImage(const SmartPtr<Image::Image>& picture) {
    image = picture ? picture : makeImage({1, 1});
    material->setImage(image);
}

void Magnifier::setMask(const SmartPtr<Image::Image>& picture) {
    if (picture) {
        mask = picture;
        maskSize = {float(mask->getWidth()), float(mask->getHeight())};
    } else {
        mask = makeImage(size);
        maskSize = size;
        clearMask();
    }
    material->setImageMask(mask);
}

void Magnifier::refreshMask() {
    if (maskState == Filled)
        clearMask();
}

void Magnifier::clearMask() {
    if (mask->getSpace() != ColorConfig::RGBA)
        return;
    unsigned char* const bytes = mask->getData();
    const uint64_t count = std::min(4 * mask->getPixelsCount(), mask->getDataSize()); // pixels may be packed
    // With one byte per channel, every fourth byte is alpha: it becomes 1 of 255, and the colours
    // become 0.
    for (uint64_t i = 0; i < count; ++i)
        bytes[i] = i % 4 == 3 ? 1 : 0;
    maskState = Filled;
}

void Magnifier::updateProgram() {
    if (!vertexShaderName.empty() && !fragmentShaderName.empty())
        material->setProgram(MaterialMagnifier::createProgram(vertexShaderName, fragmentShaderName));
}

// Reaches the texture rectangle with the next `update`, but the material's "offset" only with the
// next `setSourceSize`.
void Magnifier::setZoom(float value) {
    zoom = value;
    refreshMask();
}

void Magnifier::setSourceSize(const Vector2f& newSourceSize) {
    sourceSize = newSourceSize;
    const Vector2f shift = anchor + contentOffset;
    // The texture rectangle starts at the point itself. This moves it back by the anchor, measured
    // in source pixels and then as a fraction of the source, so that the point appears under the
    // anchor. `lensOffset` is left out because it moves only the quad.
    material->setOffset({-shift.x / (zoom * sourceSize.x), -shift.y / (zoom * sourceSize.y)});
    update();
}

void Magnifier::setPosition(const Vector2f& point) {
    position = point;
    update();
}

void Magnifier::update() {
    Vector2f offset = anchor + lensOffset;
    if (clampToSurface) {
        // The lens would stick out at the top. With a mask 30 high and an offset of 12, a point at
        // y = 11 gets the offset 30 - 12 = 18.
        if (position.y < offset.y)
            offset.y = maskSize.y - offset.y; // below the point instead of above it
        // Not std::clamp: the source may be narrower than the mask.
        const float half = maskSize.x * 0.5F;
        // The clamped value is stored, so it also moves the part that is shown. If the source is
        // 30 wide and the mask 40, x = 19 becomes 20, while x = 20 becomes 30 - 20 = 10.
        position.x = position.x < half ? half : std::min(position.x, sourceSize.x - half);
    }
    // Whole pixels for the quad only; the texture rectangle below keeps the fractions of the
    // position.
    const Vector2f corner = toFloats(toPixels(position - offset));
    placeQuad(Math::translation({corner.x, corner.y, 0}));

    // The mask's size divided by the zoom is the extent in source pixels: 40 x 30 at zoom 4 covers
    // 10 x 7.5 of them.
    textureRect = {position.x / sourceSize.x, position.y / sourceSize.y,
                   (maskSize.x / zoom + position.x) / sourceSize.x,
                   (maskSize.y / zoom + position.y) / sourceSize.y};
    material->setTextureRect(textureRect);
    material->setSourceTextureSize(sourceSize);
}

void Magnifier::applyBaseTransformation() {
    transformation = baseTransformation;
    placeQuad(transformation);
}

void Magnifier::placeQuad(const Matrix4f& origin) {
    // Scales first and moves afterwards, so the corner is not multiplied by the size.
    drawable->setLocalTransformation(origin * Math::scaling({maskSize.x, maskSize.y, 1}));
}

void syncMagnifier(Magnifier& lens, MagnifierInfo& request, VisualLogic& logic, VisualLayer* source,
                   EngineModel::Group& scene) {
    // First, so that a failure leaves it hidden; and it comes back behind root layers that were added since.
    scene.removeChild(lens.getRootNode());
    // A configuration that fails stays marked, and so keeps the lens hidden until a better one comes.
    if (request.MagnifierConfigurationInvalidator::isInvalid())
        lens.configure(request.getConfiguration());
    request.clearInvalidation();
    if (!request.isVisible() || !lens.hasArea() || source == nullptr)
        return;

    const Vector2i pixels = toPixels(logic.getSurfaceSize());
    lens.setSourceSize(logic.getSurfaceSize());
    // After the source size, because clamping needs it, and because the update in `setSourceSize`
    // still ran with the previous position.
    lens.setPosition(request.getPosition());
    lens.setTexture(logic.renderScreenShot(source, {0, 0, pixels.x, pixels.y}, pixels, {true, true, true}));
    scene.addChild(lens.getRootNode());
}

} // namespace Mirath::UIEngine
