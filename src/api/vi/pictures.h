#pragma once

// How image layers and widgets get a Java bitmap, and how canvas layers and widgets get the Java canvas of a
// redraw. On the thread that owns them.

#include "api/render/bitmap.h"
#include "core/runtime/java_reference.h"
#include "image/nine_patch_info.h"
#include "ui/base/fwd.h"

#include <jni.h>

namespace Mirath::UIEngine {
class WidgetLayerBitmap;
}

namespace Qenx {

// Not `valid` for a plain bitmap. Throws for a damaged chunk. Inside an export.
[[nodiscard]] Mirath::Image::NinePatchInfo readNinePatch(jobject bitmap);

// `image` is the engine's image layer or widget; null takes its picture away. A refusal changes nothing, and
// does not recycle the bitmap.
template <typename Image>
void showBitmap(Image& image, jobject bitmap, bool recycle) {
    if (bitmap == nullptr)
        return image.setBitmap(nullptr);
    const Mirath::Image::NinePatchInfo ninePatch = readNinePatch(bitmap);
    BitmapArgument buffer(bitmap, recycle);
    if (ninePatch.valid != 0)
        image.setNinePatchBitmap(buffer.get(), ninePatch);
    else
        image.setBitmap(buffer.get());
    buffer.accept();
    image.setPreMultipliedRGBAEnabled(true);
}

// A new android/graphics/Canvas on the bitmap of the layer's running redraw. Its origin is that of the whole
// picture, also when the bitmap is only a patch. Throws when none can be made.
[[nodiscard]] Mirath::Runtime::JavaLocalRef<> createCanvas(const Mirath::UIEngine::WidgetLayerBitmap& layer,
                                                           jobject bitmap);

} // namespace Qenx
