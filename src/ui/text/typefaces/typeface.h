#pragma once

// A font in one style: what text layers ask for, and what glyphs are shaped, drawn and cached by. It never
// changes after its construction, so any number of threads may share it.

#include "core/system/non_copyable.h"

#include <cstdint>
#include <string>
#include <utility>

namespace Mirath::UIEngine {

class Typeface : private System::NonCopyable {
public:
    enum Style : uint32_t { Normal = 0, Bold = 1, Italic = 2, BoldItalic = Bold | Italic };

    virtual ~Typeface() = default;

    // Typefaces with the same id draw the same glyphs.
    [[nodiscard]] virtual uint32_t getId() const = 0;
    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::UIEngine::Typeface"; }

    [[nodiscard]] const std::string& getFamilyName() const { return familyName; }
    // The style that was asked for, whether the font has it or not.
    [[nodiscard]] uint32_t getStyle() const { return style; }
    // Whether glyphs are pictures with colours of their own.
    [[nodiscard]] bool isColor() const { return color; }

protected:
    void set(std::string newFamilyName, uint32_t newStyle, bool newColor) {
        familyName = std::move(newFamilyName);
        style = newStyle;
        color = newColor;
    }

private:
    std::string familyName;
    uint32_t style = Normal;
    bool color = false;
};

} // namespace Mirath::UIEngine
