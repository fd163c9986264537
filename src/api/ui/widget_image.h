#pragma once

// The handle of a widget that shows a picture, or without one a rectangle of its colour. Owner and thread as
// for Widget.

#include "api/ui/widget_kind.h"
#include "ui/widgets/kinds/widget_image.h"

#include <cstdint>
#include <jni.h>

namespace Qenx {

class WidgetImage : public WidgetKind<UIEngine::WidgetImage> {
public:
    WidgetImage(const Vector2f& size, std::uint32_t argb);

    // Null takes the picture away. Only a bitmap switches premultiplication on.
    void setBitmap(jobject bitmap, bool recycle);
    void setTexture(const Property* texture);

    void setColor(std::uint32_t argb) { hold()->setColor(Mirath::Image::Color(argb)); }
    [[nodiscard]] std::uint32_t getColor() const { return engine().getColor().getValue(); }
    void setBlendMode(int mode) { hold()->setBlendMode(mode); }
    [[nodiscard]] int getBlendMode() const { return engine().getBlendMode(); }
    void setPreMultipliedRGBAEnabled(bool enabled) { hold()->setPreMultipliedRGBAEnabled(enabled); }
    [[nodiscard]] bool isPreMultipliedRGBAEnabled() const { return engine().isPreMultipliedRGBAEnabled(); }
    void setAlphaBlendingEnabled(bool enabled) { hold()->setAlphaBlendingEnabled(enabled); }
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return engine().isAlphaBlendingEnabled(); }
};

} // namespace Qenx
