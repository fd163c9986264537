#include "scene_model/textures/texture_atlas.h"

#include "core/math/nearly_equal.h"
#include "core/runtime/thread.h"
#include "scene_model/engine_model_manager.h"
#include "scene_model/exception.h"
#include "scene_model/properties/property_visitor.h"
#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "scene_model/textures/texture_2d_direct_property.h"
#include "scene_model/textures/texture_2d_native_property.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <utility>

namespace Mirath::EngineModel {

namespace {

using Patch = Texture2DProperty::Patch;

constexpr uint16_t largestSide = std::numeric_limits<int16_t>::max();

// Reaches the kinds of textures that an atlas can lie in. Graphic-buffer and image textures are visited as
// the first one.
class AtlasTextureVisitor : public PropertyVisitor {
public:
    using PropertyVisitor::visit;
    void visit(Texture2DProperty& texture) override { use(texture); }
    void visit(Texture2DDirectProperty& texture) override { use(texture); }
    void visit(Texture2DNativeProperty& texture) override { use(texture); }

protected:
    virtual void use(Texture2DProperty& texture) = 0;
};

class TextureSizeExtractor : public AtlasTextureVisitor {
public:
    uint16_t width = 0;
    uint16_t height = 0;
    bool found = false;

protected:
    void use(Texture2DProperty& texture) override {
        width = static_cast<uint16_t>(texture.getWidth(0));
        height = static_cast<uint16_t>(texture.getHeight(0));
        found = true;
    }
};

class TexturePatchInstaller : public AtlasTextureVisitor {
public:
    explicit TexturePatchInstaller(std::vector<Patch> patches) : patches(std::move(patches)) {}

protected:
    void use(Texture2DProperty& texture) override {
        for (const Patch& patch : patches)
            texture.addPatch(patch);
    }

private:
    const std::vector<Patch> patches;
};

// A key holds the place: x, y, width and height in 16 bits each, x on top.
TextureAtlas::Key toKey(const RectanglePacker::Rect& rect) {
    // A negative number must not spread into the neighbouring fields.
    const auto field = [](int16_t value, int shift) { return uint64_t(uint16_t(value)) << shift; };
    return field(rect.x, 48) | field(rect.y, 32) | field(rect.width, 16) | field(rect.height, 0);
}

RectanglePacker::Rect toRect(TextureAtlas::Key key) {
    return {int16_t(key >> 48), int16_t(key >> 32), int16_t(key >> 16), int16_t(key)};
}

// How many texels are copied along one side. A negative offset leaves room before the image.
int32_t getCopiedSize(int32_t rectSize, uint32_t imageSize, int32_t offset) {
    return int32_t(std::min<int64_t>(rectSize - std::max(offset, 0), int64_t(imageSize) - offset));
}

// Copies rows of one byte for each pixel, as far as both buffers reach.
void copyRows(GraphicBuffer& source, GraphicBuffer& target, uint8_t* pixels, const Patch& patch) {
    const uint64_t x = uint64_t(patch.originX);
    const uint64_t y = uint64_t(patch.originY);
    const uint64_t sourceRow = source.getWidth();
    const uint64_t targetRow = target.getWidth();
    if (sourceRow == 0 || x >= targetRow)
        return;
    const uint64_t sourceRows = std::min<uint64_t>(source.getHeight(), source.getSize() / sourceRow);
    const uint64_t targetRows = std::min<uint64_t>(target.getHeight(), target.getSize() / targetRow);
    const uint64_t width = std::min(sourceRow, targetRow - x);
    const GraphicBufferLock lock(source);
    if (lock.get() == nullptr)
        return;
    for (uint64_t row = 0; row < sourceRows && y + row < targetRows; ++row)
        std::memcpy(pixels + (y + row) * targetRow + x, lock.get() + row * sourceRow, width);
}

} // namespace

TextureAtlas::TextureAtlas(const SmartPtr<TextureProperty>& texture) : texture(texture) {
    if (!texture)
        throw Exception("TextureAtlas, Texture can not be null.");
    TextureSizeExtractor size;
    texture->accept(size);
    if (!size.found)
        throw Exception("TextureAtlas, Invalid texture type.");
    width = size.width;
    height = size.height;
    createPacker();
}

TextureAtlas::TextureAtlas(uint16_t width, uint16_t height) : width(width), height(height) {
    createPacker();
}

TextureAtlas::TextureAtlas(uint16_t width, uint16_t height, uint32_t space, uint32_t format,
                           uint32_t minFilter, uint32_t magFilter, uint32_t wrapS, uint32_t wrapT,
                           uint32_t wrapR)
    : TextureAtlas(width, height) {
    if (space != Image::ColorConfig::Grayscale) {
        texture = SmartPtr<TextureProperty>(new Texture2DDirectProperty(
            width, height, space, format, minFilter, magFilter, wrapS, wrapT, wrapR));
        return;
    }
    const SmartPtr<GraphicBuffer> buffer = createPatchBuffer(width, height, space, format);
    // Filtering brings the texels between the images to the screen.
    if (const GraphicBufferLock lock(*buffer); lock.get() != nullptr)
        std::memset(lock.get(), 0, buffer->getSize());
    const SmartPtr<GraphicBufferTexture2DProperty> gray(new GraphicBufferTexture2DProperty(wrapS, wrapT));
    gray->setMinFilter(minFilter);
    gray->setMagFilter(magFilter);
    gray->setGraphicBuffer(buffer);
    texture = gray;
}

void TextureAtlas::createPacker() {
    const SmartPtr<RectanglePackerFactory> factory =
        EngineModelManager::getInstance().Runtime::Manager<RectanglePackerFactory>::get(
            Runtime::Thread::getCurrentThreadKey());
    if (!factory)
        throw Exception("TextureAtlas, the thread has no RectanglePackerFactory.");
    packer = SmartPtr<RectanglePacker>(factory->createRectanglePacker(width, height));
}

TextureAtlas::Key TextureAtlas::addRect(uint16_t rectWidth, uint16_t rectHeight) {
    if (rectWidth > largestSide || rectHeight > largestSide)
        return 0;
    const RectanglePacker::Rect rect = packer->insert({int16_t(rectWidth), int16_t(rectHeight)});
    if (rect.height < 1)
        return 0;
    const Key key = toKey(rect);
    placed.insert(key);
    return key;
}

bool TextureAtlas::removeRect(Key key) {
    if (placed.erase(key) == 0)
        return false;
    packer->remove(toRect(key));
    return true;
}

TextureAtlas::Rect TextureAtlas::getRect(Key key) const {
    if (!placed.contains(key))
        return {};
    const RectanglePacker::Rect rect = toRect(key);
    return {uint16_t(rect.x), uint16_t(rect.y), uint16_t(rect.x + rect.width),
            uint16_t(rect.y + rect.height)};
}

Math::Rectangle TextureAtlas::getTextureCoords(Key key) const {
    if (!placed.contains(key))
        return {};
    const Rect rect = getRect(key);
    const float scaleX = 1.0F / float(width);
    const float scaleY = 1.0F / float(height);
    return {float(rect.left) * scaleX, float(rect.top) * scaleY, float(rect.right) * scaleX,
            float(rect.bottom) * scaleY};
}

std::optional<Patch> TextureAtlas::cutPatch(Key key, const SmartPtr<GraphicBuffer>& image,
                                            const Offset& offset) const {
    if (!image || !placed.contains(key))
        return std::nullopt;
    const RectanglePacker::Rect rect = toRect(key);
    const int32_t copyWidth = getCopiedSize(rect.width, image->getWidth(), offset.x);
    const int32_t copyHeight = getCopiedSize(rect.height, image->getHeight(), offset.y);
    if (copyWidth < 1 || copyHeight < 1)
        return std::nullopt;
    return Patch{image, rect.x, rect.y, offset.x, offset.y, offset.x + copyWidth, offset.y + copyHeight};
}

bool TextureAtlas::addPatch(Key key, const SmartPtr<GraphicBuffer>& image, const Offset& offset) {
    if (!image || !placed.contains(key))
        return false;
    if (const std::optional<Patch> patch = cutPatch(key, image, offset)) {
        pendingPatches.push_back(*patch);
        installPatches();
    }
    return true;
}

const SmartPtr<TextureProperty>& TextureAtlas::getTexture() {
    installPatches();
    return texture;
}

// The list is empty afterwards, even when the texture refuses a patch.
void TextureAtlas::installPatches() {
    if (pendingPatches.empty())
        return;
    TexturePatchInstaller installer(std::exchange(pendingPatches, {}));
    if (texture)
        texture->accept(installer);
}

bool TextureAtlas::isFilled() const {
    return Math::nearlyEqual(packer->getOccupancy(), 1.0F);
}

bool TextureAtlas::isEmpty() const {
    return packer->getUsedArea() == 0;
}

void TextureAtlas::clear() {
    packer->clear();
    placed.clear();
}

SmartPtr<GraphicBuffer> TextureAtlas::createPatchBuffer(uint32_t width, uint32_t height, uint32_t space,
                                                        uint32_t format) {
    return SmartPtr<GraphicBuffer>(new GraphicBufferRawMemory(width, height, space, format));
}

void TextureAtlas::copyPatchesToBuffer(GraphicBuffer& buffer) {
    const std::vector<Patch> patches = std::exchange(pendingPatches, {});
    const GraphicBufferLock lock(buffer);
    if (lock.get() == nullptr)
        return;
    for (const Patch& patch : patches)
        copyRows(*patch.buffer, buffer, lock.get(), patch);
}

} // namespace Mirath::EngineModel
