/*
 * Wraps the engine's atlas for Java, fitting Java's ints into its 16-bit sizes and offsets. Adding
 * a bitmap first reserves a rectangle of the bitmap's size, then copies the pixels in through the
 * helper that addPatch also uses. The helper checks the cut patch against the texture before it
 * stores anything, and a bitmap is accepted only after its copy has gone through.
 */
#include "api/render/textures/texture_atlas.h"

#include "api/render/bitmap.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace Qenx {

namespace {

// The atlas counts in 16 bits. What lies beyond stays at the end of the range, where the engine refuses it.
template <typename Narrow>
Narrow narrow(int value) {
    // As uint16_t, 70000 becomes 65535, where a plain cast would wrap it to 4464. As int16_t,
    // -40000 becomes -32768.
    return Narrow(
        std::clamp<int>(value, std::numeric_limits<Narrow>::min(), std::numeric_limits<Narrow>::max()));
}

Handle makeAtlas(int width, int height) {
    // Has to come before narrow, which would quietly turn -1 into 0.
    if (width < 0)
        throw std::invalid_argument("Negative width argument");
    if (height < 0)
        throw std::invalid_argument("Negative height argument");
    return makeHandleOfNew<EngineModel::TextureAtlas>(narrow<std::uint16_t>(width),
                                                      narrow<std::uint16_t>(height));
}

bool copyInto(EngineModel::TextureAtlas& atlas, TextureAtlas::Id id, const BitmapArgument& bitmap,
              const EngineModel::TextureAtlas::Offset& offset) {
    // Cut only for the check. Without a patch, or in an atlas that has no texture, the check is
    // skipped and the result of addPatch decides alone.
    const auto patch = atlas.cutPatch(id, bitmap.get(), offset);
    if (patch && atlas.getTexture())
        requireDrawable(*atlas.getTexture(), *patch);
    return atlas.addPatch(id, bitmap.get(), offset);
}

} // namespace

TextureAtlas::TextureAtlas(int width, int height) : HandleOf(makeAtlas(width, height)) {}

Rect TextureAtlas::getTextureCoords(Id id) const {
    const Mirath::Math::Rectangle coords = native().getTextureCoords(id);
    return {coords.left, coords.top, coords.right, coords.bottom};
}

Recti TextureAtlas::getRect(Id id) const {
    const Native::Rect rect = native().getRect(id);
    return {rect.left, rect.top, rect.right, rect.bottom};
}

TextureAtlas::Id TextureAtlas::addRect(int width, int height) {
    Native& atlas = native();
    // Answers with the id of no rectangle, where the constructor throws. Past this test a negative
    // side would be narrowed to 0.
    if (width < 0 || height < 0)
        return 0;
    return atlas.addRect(narrow<std::uint16_t>(width), narrow<std::uint16_t>(height));
}

TextureAtlas::Id TextureAtlas::addRect(jobject bitmap, bool recycle) {
    Native& atlas = native();
    BitmapArgument source(bitmap, recycle);
    const Id id = addRect(int(source.get()->getWidth()), int(source.get()->getHeight()));
    if (id == 0)
        return 0;
    // The rectangle is taken by now and requireDrawable may throw, so it is given back before the
    // exception goes on.
    try {
        copyInto(atlas, id, source, {0, 0});
    } catch (...) {
        atlas.removeRect(id); // nobody will ever have this id
        throw;
    }
    source.accept();
    return id;
}

bool TextureAtlas::addPatch(Id id, jobject bitmap, const Vector2i* offset, bool recycle) {
    Native& atlas = native();
    BitmapArgument source(bitmap, recycle);
    const Vector2i from = offset != nullptr ? *offset : Vector2i();
    // Offsets are signed, so negative ones survive down to -32768. On false or an exception accept
    // is not reached.
    if (!copyInto(atlas, id, source, {narrow<std::int16_t>(from.x), narrow<std::int16_t>(from.y)}))
        return false;
    source.accept();
    return true;
}

} // namespace Qenx
