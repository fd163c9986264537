/*
 * Makes textures whose pixels the application writes under a lock, and translates between its
 * pixel codes and the engine's. The constructors check or wrap their arguments first and assign
 * the handle afterwards. getBufferAndLock leaves the texture locked when it succeeds, and the
 * caller must then call unlockNative.
 */
#include "api/render/textures/shared_texture_property.h"

#include "api/render/bitmap.h"
#include "image/color_config.h"
#include "image/picture_limits.h"
#include "scene_model/exception.h"

#include <new>
#include <stdexcept>

namespace Qenx {

namespace {

using Mirath::Image::ColorConfig;

std::uint32_t toEngineSpace(int space) {
    // Only the codes 0 and 2 pass; 1 lies between them but throws like any other number.
    if (space != SharedTextureProperty::RGB && space != SharedTextureProperty::RGBA)
        throw std::invalid_argument("space is incorrect");
    return space == SharedTextureProperty::RGBA ? ColorConfig::RGBA : ColorConfig::RGB;
}

std::uint32_t toEngineFormat(int format) {
    if (format != SharedTextureProperty::Byte && format != SharedTextureProperty::RGB565)
        throw std::invalid_argument("format is incorrect");
    return format == SharedTextureProperty::Byte ? ColorConfig::Byte : ColorConfig::RGB565;
}

} // namespace

SharedTextureProperty::SharedTextureProperty(int width, int height, int space, int format,
                                             std::uint32_t minFilter, std::uint32_t magFilter,
                                             std::uint32_t wrapS, std::uint32_t wrapT) {
    const std::uint32_t engineSpace = toEngineSpace(space);
    const std::uint32_t engineFormat = toEngineFormat(format);
    // The casts turn a negative side into a huge one, -1 into 4294967295, so that an upper limit
    // is enough to refuse it. This has to come before the texture is made, which takes the same
    // unsigned values.
    if (!Mirath::Image::isWithinPictureLimits(std::uint32_t(width), std::uint32_t(height)))
        throw std::bad_alloc();
    Handle::operator=(makeHandleOfNew<Native>(std::uint32_t(width), std::uint32_t(height), engineSpace,
                                              engineFormat, minFilter, magFilter, wrapS, wrapT, defaultWrap));
}

SharedTextureProperty::SharedTextureProperty(jobject bitmap, std::uint32_t minFilter, std::uint32_t magFilter,
                                             std::uint32_t wrapS, std::uint32_t wrapT, bool recycle) {
    BitmapArgument source(bitmap, recycle);
    Handle::operator=(makeHandleOfNew<Native>(source.get(), minFilter, magFilter, wrapS, wrapT, defaultWrap));
    // Last, because an exception while the texture is made must leave the bitmap unaccepted.
    source.accept();
}

SharedTextureProperty::Space SharedTextureProperty::getSpace() const {
    // Any engine space other than RGB is reported as RGBA, so the answer is always one of the two
    // codes.
    return native().getSpace() == ColorConfig::RGB ? RGB : RGBA;
}

SharedTextureProperty::Format SharedTextureProperty::getFormat() const {
    // Likewise, whatever is not RGB565 is reported as Byte.
    return native().getFormat() == ColorConfig::RGB565 ? RGB565 : Byte;
}

jobject SharedTextureProperty::getBufferAndLock(const std::function<jobject(std::span<std::byte>)>& wrap) {
    const Native::Pixels pixels = native().lock(0);
    // Without pixels there is no lock to give back, so this throws before the block that unlocks.
    if (pixels.data == nullptr)
        throw EngineModel::Exception("SharedTextureProperty::getBufferAndLock(): can not lock the pixels");
    try {
        const jobject buffer = wrap({static_cast<std::byte*>(pixels.data), pixels.size});
        // A caller who gets null has no buffer to finish with and would not unlock, so the lock
        // ends here. With a buffer it stays held after the return.
        if (buffer == nullptr)
            unlockNative();
        return buffer;
    } catch (...) {
        // An exception from `wrap` also leaves the caller without a buffer; the lock is released
        // before the exception goes on unchanged.
        unlockNative();
        throw;
    }
}

} // namespace Qenx
