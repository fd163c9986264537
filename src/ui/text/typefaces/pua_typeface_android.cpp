/*
 * Translates between private-use code points and glyph numbers, and gets the pictures from the
 * factory. Numbers start at 1 because glyph 0 means missing.
 */
#include "ui/text/typefaces/pua_typeface_android.h"

namespace Mirath::UIEngine {

PUATypefaceAndroid::PUATypefaceAndroid(const System::SmartPtr<PUAFactoryAndroid>& factory)
    : factory(factory) {
    set("", Normal, true);
}

PUATypefaceAndroid* PUATypefaceAndroid::create() {
    // Never destroyed: other threads may still shape text while the process exits.
    static const auto* const shared = new System::SmartPtr<PUAFactoryAndroid>(new EmojiFactoryAndroid);
    return new PUATypefaceAndroid(*shared);
}

uint16_t PUATypefaceAndroid::glyphFor(uint32_t codePoint) const {
    const uint32_t minimum = factory->getMinimumPua();
    if (codePoint == 0 || codePoint < minimum || codePoint > factory->getMaximumPua())
        return 0;
    // With a minimum of FE000, code point FE002 becomes glyph 3.
    return uint16_t(codePoint + 1 - minimum);
}

jobject PUATypefaceAndroid::bitmapForGlyph(uint16_t glyph) const {
    // Undoes glyphFor. Glyph 0 leads to the code point before the range, for which the factory
    // gives null.
    return factory->getBitmap(factory->getMinimumPua() + glyph - 1);
}

} // namespace Mirath::UIEngine
