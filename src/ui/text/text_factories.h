#pragma once

// The four factories through which the engine gets its text services, so that it never names a platform
// class. The VIEngineManager keeps one of each for a thread. Any thread may call `create`, and owns the
// result.

#include <cstdint>
#include <string>

namespace Mirath::UIEngine {

class GlyphAtlasCache;
class GlyphRenderer;
class TextShaper;
class Typeface;

class TypefaceFactory {
public:
    virtual ~TypefaceFactory() = default;
    // An empty or unknown name gives the default family. `style` is a Typeface::Style.
    [[nodiscard]] virtual Typeface* create(const std::string& familyName, uint32_t style) = 0;
};

class TextShaperFactory {
public:
    virtual ~TextShaperFactory() = default;
    [[nodiscard]] virtual TextShaper* create() = 0;
};

class GlyphRendererFactory {
public:
    virtual ~GlyphRendererFactory() = default;
    [[nodiscard]] virtual GlyphRenderer* create() = 0;
};

class GlyphAtlasCacheFactory {
public:
    virtual ~GlyphAtlasCacheFactory() = default;
    [[nodiscard]] virtual GlyphAtlasCache* create(uint32_t chunkWidth, uint32_t chunkHeight,
                                                  uint32_t maxGlyphSize) = 0;
};

} // namespace Mirath::UIEngine
