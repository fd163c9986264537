/*
 * Holds a texture's pixels in a native graphic buffer and copies rectangles of other buffers, the
 * patches, into it on the CPU. `addPatch` checks a patch, puts it among the pending changes and
 * has `applyPatches` copy it, which needs the texture to have its `buffer`. `view` answers the
 * questions about size, format and pixels. `buffer` passes to the new object when the texture is
 * copied, while a twin is given the same one to share. `follow` takes over a set of changes:
 * sampler, new buffer and patches.
 */
#include "scene_model/textures/texture_2d_direct_property.h"

#include "core/logging/logging.h"
#include "image/rgb565.h"
#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer_android_native.h"
#include "scene_model/textures/texture_format.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <string>
#include <utility>

namespace Mirath::EngineModel {

namespace {

using Image::ColorConfig;

template <typename... Arguments>
void logDebug(const char* format, Arguments... arguments) {
    Logging::Logging::getInstance().getRootModule().debug(format, arguments...);
}

// Bytes of a pixel that can be copied and filled; 0 for other configurations.
uint32_t getCopiedPixelSize(const GraphicBuffer& buffer) {
    const uint32_t space = buffer.getSpace();
    const uint32_t format = buffer.getFormat();
    const bool isPacked = format == ColorConfig::RGB565 && space == ColorConfig::RGB;
    const bool isBytes =
        format == ColorConfig::Byte &&
        (space == ColorConfig::RGB || space == ColorConfig::RGBA || space == ColorConfig::BGRA);
    return isPacked || isBytes ? ColorConfig::getBytesPerPixel(space, format) : 0;
}

const GraphicBuffer& requireSource(const SmartPtr<GraphicBuffer>& source) {
    if (!source)
        throw Exception("Patch check error: GraphicBuffer not set");
    return *source;
}

SmartPtr<GraphicBuffer> createBuffer(uint32_t width, uint32_t height, uint32_t space, uint32_t format) {
    return SmartPtr<GraphicBuffer>(new GraphicBufferAndroidNative(width, height, space, format));
}

SmartPtr<GraphicBuffer> createBufferLike(const SmartPtr<GraphicBuffer>& source) {
    // Runs among the initialisers of a constructor, so an empty source throws here before the
    // constructor's body uses it.
    const GraphicBuffer& shape = requireSource(source);
    return createBuffer(shape.getWidth(), shape.getHeight(), shape.getSpace(), shape.getFormat());
}

void logCreation(const GraphicBuffer& buffer, int constructor, const void* texture) {
    logDebug("Texture2DDirectProperty(%d, %d, %d, %d, ...)/%d this=%p", buffer.getWidth(), buffer.getHeight(),
             buffer.getSpace(), buffer.getFormat(), constructor, texture);
}

uint8_t* requirePixels(const GraphicBufferLock& lock) {
    if (lock.get() == nullptr)
        throw Exception("Texture2DDirectProperty: the pixels of a GraphicBuffer are not accessible");
    return lock.get();
}

int64_t getWidthOf(const Texture2DProperty::Patch& patch) {
    // Widened first, since the difference of two 32 bit edges can overflow. Swapped edges count as
    // well: left 30 and right 10 give 20.
    return std::abs(int64_t(patch.sourceRight) - patch.sourceLeft);
}

int64_t getHeightOf(const Texture2DProperty::Patch& patch) {
    return std::abs(int64_t(patch.sourceBottom) - patch.sourceTop);
}

// The bytes of one pixel of the colour 0xAARRGGBB.
std::array<uint8_t, 4> toPixel(uint32_t color, uint32_t space, uint32_t format) {
    const auto alpha = uint8_t(color >> 24);
    const auto red = uint8_t(color >> 16);
    const auto green = uint8_t(color >> 8);
    const auto blue = uint8_t(color);
    // The low byte comes first: a packed 0xF800 is stored as 00 F8, and the other two bytes of the
    // array stay zero.
    if (format == ColorConfig::RGB565) {
        const uint16_t packed = Image::toRGB565(red, green, blue);
        return {uint8_t(packed), uint8_t(packed >> 8)};
    }
    // The colour 0xFF102030 becomes 30 20 10 FF here and 10 20 30 FF below. `fillBuffer` copies as
    // many of these bytes as a pixel has.
    if (space == ColorConfig::BGRA)
        return {blue, green, red, alpha};
    return {red, green, blue, alpha};
}

} // namespace

Texture2DDirectProperty::Texture2DDirectProperty(uint32_t width, uint32_t height, uint32_t space,
                                                 uint32_t format, uint32_t minFilter, uint32_t magFilter,
                                                 uint32_t wrapS, uint32_t wrapT, uint32_t wrapR)
    : PicturedTexture(minFilter, magFilter, wrapS, wrapT, wrapR),
      buffer(createBuffer(width, height, space, format)),
      view(buffer) {
    logCreation(*view, 1, this);
}

Texture2DDirectProperty::Texture2DDirectProperty(const SmartPtr<GraphicBuffer>& source, uint32_t minFilter,
                                                 uint32_t magFilter, uint32_t wrapS, uint32_t wrapT,
                                                 uint32_t wrapR)
    : PicturedTexture(minFilter, magFilter, wrapS, wrapT, wrapR),
      buffer(createBufferLike(source)),
      view(buffer) {
    logCreation(*view, 2, this);
    // One patch over the full source, copied directly and not by way of the pending changes.
    // `checkPatch` can still refuse it, for a compressed source.
    const Patch whole{source, 0, 0, 0, 0, int32_t(source->getWidth()), int32_t(source->getHeight())};
    checkPatch(whole);
    applyPatch(whole);
}

Texture2DDirectProperty::Texture2DDirectProperty(uint32_t color, uint32_t width, uint32_t height,
                                                 uint32_t space, uint32_t format, uint32_t minFilter,
                                                 uint32_t magFilter, uint32_t wrapS, uint32_t wrapT,
                                                 uint32_t wrapR)
    : Texture2DDirectProperty(width, height, space, format, minFilter, magFilter, wrapS, wrapT, wrapR) {
    fillBuffer(*view, color);
}

Texture2DDirectProperty::Texture2DDirectProperty(const std::vector<Patch>& patches, uint32_t width,
                                                 uint32_t height, uint32_t space, uint32_t format,
                                                 uint32_t minFilter, uint32_t magFilter, uint32_t wrapS,
                                                 uint32_t wrapT, uint32_t wrapR)
    : PicturedTexture(minFilter, magFilter, wrapS, wrapT, wrapR),
      buffer(createBuffer(width, height, space, format)),
      view(buffer) {
    logCreation(*view, 3, this);
    // All are checked before one is copied, so a bad patch ends the construction with no patch
    // written. The list is set without `edit`, as no twin of the object can exist yet.
    checkPatches(patches);
    news.patches = patches;
    applyPatches();
}

Texture2DDirectProperty::Texture2DDirectProperty(const Texture2DDirectProperty& source)
    : PicturedTexture(source), buffer(source.getGraphicBuffer()), view(source.view) {
    // The buffer moves to the copy, even out of a const source. The source keeps `view`, so it can
    // still tell its size and format.
    source.buffer.reset();
    logDebug("Texture2DDirectProperty(const Texture2DDirectProperty&): this=%p (from=%p)", this, &source);
}

// Unlike the copy constructor, this leaves the source's `buffer` alone. The twin fills both
// members from `view`, which is still there after `buffer` was given away.
Texture2DDirectProperty::Texture2DDirectProperty(const Texture2DDirectProperty& source, Sharing sharing)
    : PicturedTexture(source, sharing), buffer(source.view), view(source.view) {}

SmartPtr<Property> Texture2DDirectProperty::clone() const {
    return SmartPtr<Property>(new Texture2DDirectProperty(*this));
}

SmartPtr<Property> Texture2DDirectProperty::makeTwin() const {
    return share(SmartPtr<Texture2DDirectProperty>(new Texture2DDirectProperty(*this, Sharing())));
}

void Texture2DDirectProperty::copyTo(Property& target) const {
    auto& texture = castCopyTarget<Texture2DDirectProperty>(target);
    if (sharesPictureWith(texture)) {
        texture.buffer = view;
        texture.view = view;
        return copyPictureTo(texture);
    }
    if (const SmartPtr<GraphicBuffer> given = getGraphicBuffer(); given && &texture != this) {
        buffer.reset();
        texture.buffer = given;
        texture.view = given;
        SmartPtr<GraphicBuffer> replaced = given;
        // Puts the buffer among the target's changes, from where `follow` takes it. The swap
        // brings out the one that waited there before, so that it is let go after `edit` has
        // returned.
        texture.edit([&replaced](Changes& changes) { changes.buffer.swap(replaced); });
    }
    copyPictureTo(texture);
    // Comes last, because the pending patches have to land in the buffer that the target has just
    // received.
    texture.applyPatches();
}

void DirectTextureChanges::add(DirectTextureChanges& newer) {
    // Parts that the newer changes lack leave the older ones standing. What is displaced, the old
    // buffer and the outdated patches, goes back in `newer`, so the caller decides when to let it
    // go.
    if (newer.sampler)
        sampler = newer.sampler;
    if (newer.buffer)
        buffer.swap(newer.buffer);
    newer.patches = addPatches(newer.patches);
}

void Texture2DDirectProperty::follow(Changes& changes) {
    takeSampler(*changes.sampler);
    if (changes.buffer) {
        buffer = changes.buffer;
        view = changes.buffer;
    }
    // Follows the change of buffer, so that the patches are copied into the new one.
    news.patches.swap(changes.patches);
    applyPatches();
}

// This and the getters below go by `view`, so they still answer when `buffer` has been handed to a
// copy.
uint32_t Texture2DDirectProperty::getInternalFormat() const {
    return requireInternalFormat(view->getSpace(), "Texture2DDirectProperty");
}

uint32_t Texture2DDirectProperty::getDataFormat() const {
    return requireDataFormat(view->getSpace(), "Texture2DDirectProperty");
}

uint32_t Texture2DDirectProperty::getDataType() const {
    return requireDataType(view->getFormat(), "Texture2DDirectProperty");
}

// The level is ignored: whichever is asked for gives the same pixels. The address is passed on
// without a test for null, unlike in `applyPatch`.
Texture2DProperty::Pixels Texture2DDirectProperty::lock(std::size_t /*level*/) {
    return {view->lock(), view->getSize(), view->getRowSize()};
}

void Texture2DDirectProperty::unlock(std::size_t /*level*/) {
    view->unlock();
}

std::size_t Texture2DDirectProperty::getWidth(std::size_t /*level*/) const {
    return view->getWidth();
}

std::size_t Texture2DDirectProperty::getHeight(std::size_t /*level*/) const {
    return view->getHeight();
}

uint32_t Texture2DDirectProperty::getStride() const {
    return view->getStride();
}

ANativeWindowBuffer* Texture2DDirectProperty::getBuffer() const {
    return view->getNativeBuffer();
}

uint64_t Texture2DDirectProperty::getSize() const {
    return view->getSize();
}

uint32_t Texture2DDirectProperty::getSpace() const {
    return view->getSpace();
}

uint32_t Texture2DDirectProperty::getFormat() const {
    return view->getFormat();
}

void Texture2DDirectProperty::textureUpdated() {
    // The pixels are in place before `valueChanged` is called; if a patch fails, the exception
    // skips that call.
    applyPatches();
    valueChanged();
}

void Texture2DDirectProperty::addPatch(const Patch& patch) {
    logDebug("Texture2DDirectProperty::addPatch() origin=%d,%d sourceRect=%d,%d w:%d, h:%d", patch.originX,
             patch.originY, patch.sourceLeft, patch.sourceTop, int(getWidthOf(patch)),
             int(getHeightOf(patch)));
    checkPatch(patch);
    std::vector<Patch> outdated;                           // buffers must not end in `edit`
    if (getWidthOf(patch) != 0 && getHeightOf(patch) != 0) // one without area copies nothing here
        edit([&](Changes& changes) { outdated = changes.addPatches({patch}); });
    // Without a `buffer` this copies nothing and the patch stays pending. `valueChanged` follows
    // even for a patch without area.
    applyPatches();
    valueChanged();
}

void Texture2DDirectProperty::applyPatches() {
    if (!getGraphicBuffer())
        return;
    std::vector<Patch> patches;
    // Taken out in one swap, so that the copying runs outside `edit`.
    edit([&patches](Changes& changes) { patches.swap(changes.patches); });
    // One that fails would fail again: it is dropped, and the others are copied all the same.
    std::exception_ptr failure;
    // Patches are copied in the order of the list: where they overlap, the later one wins.
    for (const Patch& patch : patches) {
        try {
            applyPatch(patch);
        } catch (...) {
            // When several fail, the last one is reported.
            failure = std::current_exception();
        }
    }
    if (failure)
        std::rethrow_exception(failure);
}

void Texture2DDirectProperty::checkPatches(const std::vector<Patch>& list) const {
    for (const Patch& patch : list)
        checkPatch(patch);
}

void Texture2DDirectProperty::checkPatch(const Patch& patch) const {
    const auto require = [](bool isValid, const auto& problem) {
        if (!isValid)
            throw Exception(std::string("Patch check error: ") + problem);
    };
    const GraphicBuffer& source = requireSource(patch.buffer);
    // `applyPatch` addresses rows and pixels by fixed sizes, which a compressed buffer does not
    // offer.
    require(source.getCompressedType() == CompressedType::None, "GraphicBuffer is compressed");
    // A branch of its own, so that the message is put together only on a mismatch.
    if (source.getFormat() != view->getFormat())
        require(false, std::string("GraphicBuffer format (") +
                           ColorConfig::getFormatName(source.getFormat()) +
                           ") is incompatible with the format of a texture (" +
                           ColorConfig::getFormatName(view->getFormat()) + ")");
    require(source.getSpace() == view->getSpace(),
            "GraphicBuffer color space is incompatible with the color space of a texture");

    // Sums in 64 bits do not overflow here. A patch 20 wide fits a texture of width 100 at origin
    // 80, as 80 + 20 = 100, and is refused at 81.
    const int64_t width = getWidthOf(patch);
    const int64_t height = getHeightOf(patch);
    require(patch.sourceLeft >= 0 && patch.sourceLeft + width <= source.getWidth(),
            "source rect is out of bounds of GraphicBuffer (width)");
    require(patch.sourceTop >= 0 && patch.sourceTop + height <= source.getHeight(),
            "source rect is out of bounds of GraphicBuffer (height)");
    // A negative origin would pass the two tests that follow: -5 + 20 is well below 100.
    require(patch.originX >= 0, "origin point x is less then 0");
    require(patch.originY >= 0, "origin point y is less then 0");
    require(patch.originX + width <= view->getWidth(),
            "source rect does not fit into a texture buffer (width)");
    require(patch.originY + height <= view->getHeight(),
            "source rect does not fit into a texture buffer (height)");
}

bool Texture2DDirectProperty::canBlockCopy(const Patch& patch) const {
    const GraphicBuffer& source = *patch.buffer;
    // One copy is right when the patch spans full rows and both buffers step alike. `sourceLeft`
    // needs no test: a patch as wide as its source passes `checkPatch` only with 0 there. The rows
    // may start anywhere, so the y values do not matter.
    return patch.originX == 0 && source.getWidth() == getWidthOf(patch) &&
           source.getWidth() == view->getWidth() && source.getStride() == view->getStride();
}

void Texture2DDirectProperty::applyPatch(const Patch& patch) {
    const auto width = static_cast<uint64_t>(getWidthOf(patch));
    const auto height = static_cast<uint64_t>(getHeightOf(patch));
    logDebug("Texture2DDirectProperty::applyPatch() origin=%d,%d sourceRect=%d,%d w:%d, h:%d this=%p",
             patch.originX, patch.originY, patch.sourceLeft, patch.sourceTop, int(width), int(height), this);
    // Taken from the texture but used for both sides, as `checkPatch` demands the same format and
    // colour space.
    const uint64_t pixelSize = getCopiedPixelSize(*view);
    if (pixelSize == 0)
        throw Exception("Texture2DDirectProperty::applyPatch() unsupported color config");

    const uint64_t sourceRow = patch.buffer->getRowSize();
    const uint64_t textureRow = view->getRowSize();
    const bool isBlock = canBlockCopy(patch);
    if (isBlock) {
        logDebug("Texture2DDirectProperty::applyPatch(): block copy, this=%p", this);
    } else {
        logDebug("Texture2DDirectProperty::applyPatch(): line by line, this=%p", this);
        logDebug("Texture2DDirectProperty::applyPatch(): ------------ patch stride: %d", int(sourceRow));
        logDebug("Texture2DDirectProperty::applyPatch(): ------------ texture stride: %d", int(textureRow));
        logDebug("Texture2DDirectProperty::applyPatch(): ------------ pixel size: %d", int(pixelSize));
    }

    const GraphicBufferLock sourceLock(*patch.buffer);
    const GraphicBufferLock textureLock(*view);
    // With rows of 256 bytes and 4 bytes to a pixel, a source corner at left 3, top 2 lies at 2 *
    // 256 + 3 * 4 = 524.
    const uint8_t* from =
        requirePixels(sourceLock) + sourceRow * patch.sourceTop + pixelSize * patch.sourceLeft;
    uint8_t* to = requirePixels(textureLock) + textureRow * patch.originY + pixelSize * patch.originX;
    if (isBlock) {
        // Takes any padding at the row ends along with the pixels.
        std::memcpy(to, from, textureRow * height);
        return;
    }
    for (uint64_t row = 0; row < height; ++row, from += sourceRow, to += textureRow)
        std::memcpy(to, from, pixelSize * width);
}

void Texture2DDirectProperty::fillBuffer(GraphicBuffer& target, uint32_t color) {
    const uint32_t pixelSize = getCopiedPixelSize(target);
    if (pixelSize == 0)
        throw Exception("Texture2DDirectProperty::fillBuffer() unsupported color config");
    const auto pixel = toPixel(color, target.getSpace(), target.getFormat());
    const GraphicBufferLock lock(target);
    uint8_t* row = requirePixels(lock);
    // Steps by the row size and not by width times pixel size, because rows may end in padding.
    for (uint32_t y = 0; y < target.getHeight(); ++y, row += target.getRowSize()) {
        for (uint32_t x = 0; x < target.getWidth(); ++x)
            std::copy_n(pixel.begin(), pixelSize, row + uint64_t(x) * pixelSize);
    }
}

} // namespace Mirath::EngineModel
