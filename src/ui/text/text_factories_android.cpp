/*
 * Joins the engine's factory interfaces to the Android classes that do the work. Each create call
 * makes a new object and hands it to the caller, and registerTextFactories installs the four
 * factories, so it has to run before text services are asked for through the manager.
 */
#include "ui/text/text_factories_android.h"

#include "ui/base/vi_engine_manager.h"
#include "ui/text/atlas/glyph_atlas_cache_default.h"
#include "ui/text/glyphs/glyph_renderer_android.h"
#include "ui/text/shaping/text_shaper_android.h"
#include "ui/text/typefaces/typeface_android.h"

namespace Mirath::UIEngine {

using System::SmartPtr;

Typeface* TypefaceFactoryAndroid::create(const std::string& familyName, uint32_t style) {
    return TypefaceAndroid::create(familyName, style);
}

TextShaper* TextShaperFactoryAndroid::create() {
    return new TextShaperAndroid;
}

GlyphRenderer* GlyphRendererFactoryAndroid::create() {
    return new GlyphRendererAndroid;
}

GlyphAtlasCache* GlyphAtlasCacheFactoryDefault::create(uint32_t chunkWidth, uint32_t chunkHeight,
                                                       uint32_t maxGlyphSize) {
    return new GlyphAtlasCacheDefault(chunkWidth, chunkHeight, maxGlyphSize);
}

void registerTextFactories() {
    // The overload of setFactory is picked by the pointer type, so each factory is wrapped as its
    // interface and not as its own class.
    VIEngineManager::setFactory(SmartPtr<TypefaceFactory>(new TypefaceFactoryAndroid));
    VIEngineManager::setFactory(SmartPtr<TextShaperFactory>(new TextShaperFactoryAndroid));
    VIEngineManager::setFactory(SmartPtr<GlyphRendererFactory>(new GlyphRendererFactoryAndroid));
    VIEngineManager::setFactory(SmartPtr<GlyphAtlasCacheFactory>(new GlyphAtlasCacheFactoryDefault));
}

} // namespace Mirath::UIEngine
