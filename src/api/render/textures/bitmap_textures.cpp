/*
 * Puts Java bitmaps into engine textures, one for a flat picture and six for a cube. Both setters
 * keep one order: get the engine's object, wrap the bitmaps in BitmapArgument, hand over their
 * buffers, and call accept last. An exception on the way skips accept, which is how a refused
 * bitmap escapes being recycled.
 */
#include "api/render/textures/bitmap_textures.h"

#include "api/render/bitmap.h"
#include "scene_model/exception.h"
#include "scene_model/graphic_buffers/graphic_buffer.h"

namespace Qenx {

namespace {

SmartPtr<EngineModel::Texture2DProperty> makeFace(const BitmapArgument& bitmap) {
    const SmartPtr<EngineModel::GraphicBufferTexture2DProperty> face(
        new EngineModel::GraphicBufferTexture2DProperty);
    face->setGraphicBuffer(bitmap.get());
    return face;
}

} // namespace

void BitmapTexture2DProperty::setBitmap(jobject bitmap, bool recycle) {
    Native& texture = native();
    BitmapArgument source(bitmap, recycle);
    texture.setGraphicBuffer(source.get());
    source.accept();
}

void CubeMapTextureProperty::setBitmaps(jobject positiveX, jobject negativeX, jobject positiveY,
                                        jobject negativeY, jobject positiveZ, jobject negativeZ,
                                        bool recycle) {
    Native& cubeMap = native();
    BitmapArgument faces[] = {{positiveX, recycle}, {negativeX, recycle}, {positiveY, recycle},
                              {negativeY, recycle}, {positiveZ, recycle}, {negativeZ, recycle}};
    // The engine would refuse them too, but only after it has let go of the faces before.
    const std::uint32_t size = faces[0].get()->getWidth();
    // The width of the first face is the measure for both sides of all six, so the first is itself
    // tested for being square. After a first face of 256 by 256, one of 256 by 128 fails on its
    // height.
    for (const BitmapArgument& face : faces) {
        if (face.get()->getWidth() != size || face.get()->getHeight() != size)
            throw EngineModel::Exception("CubeMapTextureProperty::setTextures: invalid size of texture");
    }
    cubeMap.setTextures(makeFace(faces[0]), makeFace(faces[1]), makeFace(faces[2]), makeFace(faces[3]),
                        makeFace(faces[4]), makeFace(faces[5]));
    // Reached only when the engine has taken all six, so one bad face keeps the other five from
    // being accepted too.
    for (BitmapArgument& face : faces)
        face.accept();
}

} // namespace Qenx
