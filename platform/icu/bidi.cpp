// ICU's functions carry its version in their names. These have the platform's, and call the installed one.

#include "platform_export.h"

#include <unicode/ubidi.h>

extern "C" {

// The caller owns the result and gives it back through ubidi_close_58.
ZEL_PLATFORM_EXPORT UBiDi* ubidi_open_58() {
    return ubidi_open();
}

ZEL_PLATFORM_EXPORT void ubidi_close_58(UBiDi* bidi) {
    ubidi_close(bidi);
}

ZEL_PLATFORM_EXPORT void ubidi_setPara_58(UBiDi* bidi, const UChar* text, int32_t length, UBiDiLevel level,
                                          UBiDiLevel* embeddingLevels, UErrorCode* error) {
    // ICU keeps the pointer to the text instead of copying it, so the text must stay alive and
    // unchanged while the object is in use. An error code that already holds a failure makes the
    // call do nothing.
    ubidi_setPara(bidi, text, length, level, embeddingLevels, error);
}

ZEL_PLATFORM_EXPORT UBiDiLevel ubidi_getParaLevel_58(const UBiDi* bidi) {
    return ubidi_getParaLevel(bidi);
}

ZEL_PLATFORM_EXPORT int32_t ubidi_countRuns_58(UBiDi* bidi, UErrorCode* error) {
    return ubidi_countRuns(bidi, error);
}

ZEL_PLATFORM_EXPORT UBiDiDirection ubidi_getVisualRun_58(UBiDi* bidi, int32_t index, int32_t* start,
                                                         int32_t* length) {
    // The index counts runs from left to right and must be below what ubidi_countRuns_58 returned.
    return ubidi_getVisualRun(bidi, index, start, length);
}
}
