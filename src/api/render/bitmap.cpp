/*
 * Wraps a Java bitmap in a graphic buffer behind a handle, and calls off the recycling when the
 * operation it was meant for did not accept it. The factory for compressed blocks is asked first,
 * and the plain bitmap buffer is what remains.
 */
#include "api/render/bitmap.h"

#include "core/runtime/exception.h"
#include "import/texture/compressed_texture_factory.h"
#include "scene_model/codes.h"
#include "scene_model/graphic_buffers/graphic_buffer_on_bitmap.h"

#include <memory>

namespace Qenx {

void JavaWrapper::getGraphicBuffer(Handle& handle, jobject bitmap, bool recycle) {
    if (handle.getBody() != nullptr)
        return;
    if (bitmap == nullptr)
        throw Mirath::Runtime::NullPointerException("parameter bitmap is null");
    auto buffer = Mirath::CompressedTextureFactory::createCompressedBuffer(bitmap);
    if (!buffer)
        buffer = std::make_unique<EngineModel::GraphicBufferOnBitmap>(
            bitmap, EngineModel::CompressedType::None, 0, recycle);
    handle = makeHandle(SmartPtr<EngineModel::GraphicBuffer>(buffer.release()));
}

BitmapArgument::~BitmapArgument() {
    if (accepted)
        return;
    // The cast gives null for a buffer from the compressed factory that is of another class, and
    // then there is nothing to call off.
    if (auto* const buffer = dynamic_cast<EngineModel::GraphicBufferOnBitmap*>(get().get()))
        buffer->keepBitmap();
}

} // namespace Qenx
