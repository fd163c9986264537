#pragma once

// The handle of a widget whose picture Java draws. Owner and thread as for Widget.

#include "api/ui/widget_kind.h"
#include "ui/widgets/kinds/widget_bitmap.h"

#include <jni.h>

namespace Qenx {

// A format is one of `getBitmapFormat`.
class WidgetCanvas : public WidgetKind<UIEngine::WidgetBitmap> {
public:
    WidgetCanvas(const Vector2f& size, int format);

    void invalidate() override { hold()->WidgetBitmap::invalidate(); }
    void invalidate(const Rect& area) override { hold()->WidgetBitmap::invalidate(toNativeRect(area)); }
    virtual void setCanvasScale(const Vector2f& scale) { hold()->setCanvasScale(scale); }
    // The android/graphics/Canvas is valid during the call.
    virtual void onDraw(jobject canvas) = 0;

    void setCanvasScale(float x, float y) { setCanvasScale(Vector2f(x, y)); }
    [[nodiscard]] Vector2f getCanvasScale() const { return engine().getCanvasScale(); }
    void setFormat(int format) { hold()->setFormat(toNativeCanvasFormat(format)); }
    [[nodiscard]] int getFormat() const { return toJavaCanvasFormat(engine().getFormat()); }
};

} // namespace Qenx
