#pragma once

// A layer that shows a text. Its settings are plain fields, not named properties, so they are never animated;
// setters compare, and the synchronisation hands over only what changed. Owner and thread as for WidgetLayer.

#include "core/system/color.h"
#include "ui/text/typefaces/typeface.h"
#include "ui/widget_layers/widget_layer.h"

#include <cstdint>
#include <string>

namespace Mirath::UIEngine {

class VisualLayerText;

class WidgetLayerText : public WidgetLayer {
public:
    using Color = Image::Color;

    // It and `getTypefaceDefault` throw when the calling thread has no TypefaceFactory.
    WidgetLayerText();
    ~WidgetLayerText() override;

    [[nodiscard]] SmartPtr<VisualLayer> getVisualLayer() override;
    void syncWithVisualModel() override;
    [[nodiscard]] const char* getClassName() const override { return "Mirath::UIEngine::WidgetLayerText"; }

    // In UTF-8 or Modified UTF-8.
    void setText(const std::string& value) { change(text, value, textChanged); }
    [[nodiscard]] const std::string& getText() const { return text; }
    void setTextSize(float value) { change(textSize, value, textChanged); }
    [[nodiscard]] float getTextSize() const { return textSize; }
    // An empty pointer stands for the default typeface.
    void setTypeface(const SmartPtr<Typeface>& value);
    [[nodiscard]] const SmartPtr<Typeface>& getTypeface() const { return typeface; }
    [[nodiscard]] static SmartPtr<Typeface> getTypefaceDefault();
    void setTextColor(const Color& value) { change(textColor, value, textColorChanged); }
    [[nodiscard]] Color getTextColor() const { return textColor; }
    // 0 is no limit.
    void setMaxLinesCount(uint64_t value) { change(maxLinesCount, value, maxLinesCountChanged); }
    [[nodiscard]] uint64_t getMaxLinesCount() const { return maxLinesCount; }
    // A TextArranger::Gravity.
    void setTextGravity(int32_t value) { change(gravity, value, gravityChanged); }
    [[nodiscard]] int32_t getTextGravity() const { return gravity; }

    // In UTF-16 units of the whole text.
    void setTextSelection(uint64_t start, uint64_t length);
    // The first and the last selected character, neither beyond the last one of the text.
    [[nodiscard]] uint64_t getSelectionStart() const;
    [[nodiscard]] uint64_t getSelectionEnd() const;
    void setSelectionTextColor(const Color& value) {
        change(selectionTextColor, value, selectionTextColorChanged);
    }
    [[nodiscard]] Color getSelectionTextColor() const { return selectionTextColor; }
    void setSelectionBackgroundColor(const Color& value) {
        change(selectionBackgroundColor, value, selectionBackgroundColorChanged);
    }
    [[nodiscard]] Color getSelectionBackgroundColor() const { return selectionBackgroundColor; }

    // A radius outside [0, 25] or a thickness outside [0, 1] throws and changes nothing. Below a radius of 1
    // there is no shadow.
    void setShadow(const Vector2f& offset, const Color& color, float radius, float thickness);
    void setShadowRadius(float value);
    [[nodiscard]] float getShadowRadius() const { return shadowRadius; }
    void setShadowThickness(float value);
    [[nodiscard]] float getShadowThickness() const { return shadowThickness; }
    void setShadowColor(const Color& value) { change(shadowColor, value, textChanged); }
    [[nodiscard]] Color getShadowColor() const { return shadowColor; }
    void setShadowOffset(const Vector2f& value) { change(shadowOffset, value, textChanged); }
    [[nodiscard]] const Vector2f& getShadowOffset() const { return shadowOffset; }

protected:
    void attachChildrenToGlueLogic() override;

private:
    template <typename T>
    void change(T& field, const T& value, bool& changed) {
        if (Math::nearlyEqual(field, value))
            return;
        field = value;
        mark(changed);
    }
    void mark(bool& changed);
    [[nodiscard]] uint64_t limitToText(uint64_t position) const;

    const SmartPtr<VisualLayerText> visualLayerText;
    bool textChanged = true; // also its typeface, size or shadow
    bool textColorChanged = true;
    bool maxLinesCountChanged = false;
    Color selectionTextColor{0xFF808080};
    Color selectionBackgroundColor{0x800000FF};
    bool selectionTextColorChanged = true;
    bool selectionBackgroundColorChanged = true;
    uint64_t selectionStart = 0;
    uint64_t selectionLength = 0;
    bool selectionChanged = true;
    int32_t gravity = 0;
    bool gravityChanged = true;
    std::string text;
    SmartPtr<Typeface> typeface = getTypefaceDefault(); // never empty
    float textSize = 10;
    Color textColor{0xFF000000};
    uint64_t maxLinesCount = 1;
    float shadowRadius = 0;
    float shadowThickness = 0;
    Color shadowColor{0xFF000000};
    Vector2f shadowOffset;
};

} // namespace Mirath::UIEngine
