#pragma once

// Hands out the process's one font manager, created on first use. Factories hold nothing; callers make one
// where they need it.

#include "import/font/font_manager.h"

namespace Mirath::Image {

class FontManagerFactory {
public:
    virtual ~FontManagerFactory() = default;
    [[nodiscard]] virtual FontManager* getFontManager() = 0;
};

class FontManagerFactoryTtf : public FontManagerFactory {
public:
    [[nodiscard]] FontManager* getFontManager() override { return getFontManagerTtf(); }
    [[nodiscard]] virtual IFontManagerTtf* getFontManagerTtf();
};

} // namespace Mirath::Image
