#pragma once

// The font of a text layer: a handle that shares the engine's typeface, which never changes. Any thread.

#include "api/render/handles.h"
#include "ui/text/typefaces/typeface_android.h"

#include <cstdint>
#include <string>

namespace Qenx {

class Typeface : public HandleOf<UIEngine::Typeface> {
public:
    Typeface() = default; // stands for no typeface
    explicit Typeface(const SmartPtr<Native>& typeface) : HandleOf(makeHandle(typeface)) {}

    // A name that is null, empty or unknown gives the default family, an unknown style the normal one.
    [[nodiscard]] static Typeface create(const std::string* familyName, std::uint32_t style) {
        return own(UIEngine::TypefaceAndroid::create(familyName != nullptr ? *familyName : "", known(style)));
    }
    [[nodiscard]] static Typeface create(std::uint32_t style) {
        return own(UIEngine::TypefaceAndroid::createDefault(known(style)));
    }
    // Its copies keep the old font.
    static void resetDefault(Typeface& typeface, const std::string* familyName, std::uint32_t style) {
        typeface = create(familyName, style);
    }
    static void reinitDefaultFonts() { UIEngine::TypefaceAndroid::reinitDefaultFonts(); }

    [[nodiscard]] std::string getFamilyName() const { return native().getFamilyName(); }
    [[nodiscard]] std::uint32_t getStyle() const { return native().getStyle(); }
    [[nodiscard]] std::int64_t getHandle() const { return native().getId(); }

private:
    static Typeface own(Native* made) { return Typeface(SmartPtr<Native>(made)); }
    static std::uint32_t known(std::uint32_t style) {
        return style <= Native::BoldItalic ? style : Native::Normal;
    }
};

} // namespace Qenx
