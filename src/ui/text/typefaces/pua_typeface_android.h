#pragma once

// The platform's private-use emoji as a typeface, whose glyphs count the factory's range from 1. Each shaper
// has one, and all share the process's factory. Any thread may use it.

#include "core/system/smart_ptr.h"
#include "ui/text/typefaces/emoji_factory_android.h"
#include "ui/text/typefaces/typeface.h"

namespace Mirath::UIEngine {

class PUATypefaceAndroid : public Typeface {
public:
    static constexpr const char* className = "Mirath::UIEngine::PUATypefaceAndroid";

    explicit PUATypefaceAndroid(const System::SmartPtr<PUAFactoryAndroid>& factory);
    // Over the process's factory, which the first call makes. The caller owns it.
    [[nodiscard]] static PUATypefaceAndroid* create();

    [[nodiscard]] uint32_t getId() const override { return 0xFFFFFFFF; }
    [[nodiscard]] const char* getClassName() const override { return className; }

    // 0 outside the range.
    [[nodiscard]] uint16_t glyphFor(uint32_t codePoint) const;
    // A local reference that the caller owns, or null.
    [[nodiscard]] jobject bitmapForGlyph(uint16_t glyph) const;

private:
    const System::SmartPtr<PUAFactoryAndroid> factory;
};

} // namespace Mirath::UIEngine
