/*
 * Exposes a native text layer: text, typeface, size, colours, selection and shadow. The methods
 * keep nothing here; setters and getters alike work directly on the native layer through the
 * reference from native. Colours cross as packed 32-bit numbers, turned into Color on the way in
 * and read with getValue on the way out.
 */
#pragma once

// The handle of a layer that shows a text. Owner and thread as for VILayer.

#include "api/vi/layer.h"
#include "api/vi/typeface.h"
#include "ui/widget_layers/kinds/widget_layer_text.h"

#include <cstdint>
#include <string>

namespace Qenx {

class VILayerText : public VILayer {
public:
    using Native = UIEngine::WidgetLayerText;

    VILayerText() : VILayer(makeBound<Native>()) {}
    // The delegated constructor has finished before this body runs, so the native layer exists
    // when setBounds is called. If setBounds threw, the destructor would still run, because the
    // object already counts as constructed.
    explicit VILayerText(const Rect& bounds) : VILayerText() { setBounds(bounds); }

    void setText(const std::string& value) { native<Native>().setText(value); }
    [[nodiscard]] std::string getText() const { return native<Native>().getText(); }
    void setTextSize(float value) { native<Native>().setTextSize(value); }
    [[nodiscard]] float getTextSize() const { return native<Native>().getTextSize(); }
    // Null is the default one.
    void setTypeface(const Typeface* typeface) {
        // The handle is dereferenced only when there is one. Null is not replaced by
        // getTypefaceDefault() here; it reaches the native layer as null.
        native<Native>().setTypeface(typeface != nullptr ? toNative<UIEngine::Typeface>(*typeface) : nullptr);
    }
    [[nodiscard]] Typeface getTypeface() const { return Typeface(native<Native>().getTypeface()); }
    // Asks the native class, not a layer, so it can be called before a text layer exists.
    [[nodiscard]] static Typeface getTypefaceDefault() { return Typeface(Native::getTypefaceDefault()); }
    void setTextColor(std::uint32_t argb) { native<Native>().setTextColor(Color(argb)); }
    [[nodiscard]] std::uint32_t getTextColor() const { return native<Native>().getTextColor().getValue(); }
    void setMaxLinesCount(std::uint32_t value) { native<Native>().setMaxLinesCount(value); }
    [[nodiscard]] std::uint32_t getMaxLinesCount() const {
        return std::uint32_t(native<Native>().getMaxLinesCount());
    }
    void setTextGravity(int value) { native<Native>().setTextGravity(value); }
    [[nodiscard]] int getTextGravity() const { return native<Native>().getTextGravity(); }

    // The second number is a length, not an end: start 2 with length 3 stops before position 5.
    void setTextSelection(std::uint32_t start, std::uint32_t length) {
        native<Native>().setTextSelection(start, length);
    }
    void setSelectionTextColor(std::uint32_t argb) { native<Native>().setSelectionTextColor(Color(argb)); }
    [[nodiscard]] std::uint32_t getSelectionTextColor() const {
        return native<Native>().getSelectionTextColor().getValue();
    }
    [[nodiscard]] std::uint32_t getSelectionBackgroundColor() const {
        return native<Native>().getSelectionBackgroundColor().getValue();
    }

    // Passes on in one call the four values that the setters below change one at a time.
    void setShadow(const Vector2f& offset, std::uint32_t argb, float radius, float thickness) {
        native<Native>().setShadow(offset, Color(argb), radius, thickness);
    }
    void setShadowRadius(float value) { native<Native>().setShadowRadius(value); }
    [[nodiscard]] float getShadowRadius() const { return native<Native>().getShadowRadius(); }
    void setShadowThickness(float value) { native<Native>().setShadowThickness(value); }
    [[nodiscard]] float getShadowThickness() const { return native<Native>().getShadowThickness(); }
    void setShadowColor(std::uint32_t argb) { native<Native>().setShadowColor(Color(argb)); }
    [[nodiscard]] std::uint32_t getShadowColor() const {
        return native<Native>().getShadowColor().getValue();
    }
    void setShadowOffset(const Vector2f& value) { native<Native>().setShadowOffset(value); }
    [[nodiscard]] Vector2f getShadowOffset() const { return native<Native>().getShadowOffset(); }

private:
    using Color = Mirath::Image::Color;
};

} // namespace Qenx
