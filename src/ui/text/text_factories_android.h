#pragma once

// The text factories of the platform. They have no state, and what they create does not depend on them.

#include "ui/text/text_factories.h"

namespace Mirath::UIEngine {

class TypefaceFactoryAndroid : public TypefaceFactory {
public:
    [[nodiscard]] Typeface* create(const std::string& familyName, uint32_t style) override;
};

class TextShaperFactoryAndroid : public TextShaperFactory {
public:
    [[nodiscard]] TextShaper* create() override;
};

class GlyphRendererFactoryAndroid : public GlyphRendererFactory {
public:
    [[nodiscard]] GlyphRenderer* create() override;
};

class GlyphAtlasCacheFactoryDefault : public GlyphAtlasCacheFactory {
public:
    [[nodiscard]] GlyphAtlasCache* create(uint32_t chunkWidth, uint32_t chunkHeight,
                                          uint32_t maxGlyphSize) override;
};

// Registers one of each with the VIEngineManager, for the calling thread and those that it starts.
void registerTextFactories();

} // namespace Mirath::UIEngine
