#pragma once

// Many small pictures in one texture, each in a rectangle that is known by an id; 0 names none. On a thread
// that has a factory of packers, as that of a context has.

#include "api/render/textures/texture_property.h"
#include "scene_model/textures/texture_atlas.h"

#include <cstdint>
#include <jni.h>

namespace Qenx {

class TextureAtlas : public HandleOf<EngineModel::TextureAtlas> {
public:
    using Id = EngineModel::TextureAtlas::Key;

    explicit TextureAtlas(const Texture2DProperty& texture)
        : HandleOf(makeHandleOfNew<Native>(toNative<EngineModel::TextureProperty>(texture))) {}
    // Without a texture: only the places count.
    TextureAtlas(int width, int height);

    [[nodiscard]] bool isFilled() const { return native().isFilled(); }
    [[nodiscard]] bool isEmpty() const { return native().isEmpty(); }
    [[nodiscard]] int getWidth() const { return native().getWidth(); }
    [[nodiscard]] int getHeight() const { return native().getHeight(); }
    [[nodiscard]] Property getTexture() const { return Property(makeHandle(native().getTexture())); }

    // Zeros for an id that is not placed.
    [[nodiscard]] Rect getTextureCoords(Id id) const;
    [[nodiscard]] Recti getRect(Id id) const;

    // 0 when there is no room.
    [[nodiscard]] Id addRect(int width, int height);
    [[nodiscard]] Id addRect(jobject bitmap, bool recycle);
    // Copies the bitmap, from the offset on if there is one, into the rectangle. False for an id that is not
    // placed.
    bool addPatch(Id id, jobject bitmap, const Vector2i* offset, bool recycle);
    bool removeRect(Id id) { return native().removeRect(id); }
    void clear() { native().clear(); }
};

} // namespace Qenx
