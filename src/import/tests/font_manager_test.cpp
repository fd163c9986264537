/*
 * Loads small fonts, built in memory, into the TTF font manager and asks for their glyphs by name
 * and character. FontStream hands the bytes over, counts the reads and can claim a wrong length.
 * The glyph's width tells the fonts apart, since a font is made with the width that its xMax must
 * show later. The last test does the same from two threads on the manager that the factories
 * share.
 */
#include "core/runtime/thread.h"
#include "import/font/font_manager_factory.h"
#include "import/font/font_manager_ttf.h"
#include "testing/engine/font_file.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

namespace Mirath::Image {
namespace {

class FontStream : public System::Stream {
public:
    // length is taken from the parameter before its bytes are moved away, which holds because
    // length is declared before the member bytes.
    explicit FontStream(FontBytes bytes) : Stream(Read), length(bytes.size()), bytes(std::move(bytes)) {}
    unsigned getCapabilities() const override { return 0; }
    unsigned getPosition() const override { return 0; }
    uint64_t getLength() const override { return length; }
    using Stream::read;
    uint64_t read(uint64_t position, uint64_t count, void* buffer, bool* endOfStream) override {
        ++readCount;
        // Near the end fewer bytes are left than asked for, and that shortfall is what sets
        // endOfStream. The position must not lie beyond the bytes.
        const uint64_t available = std::min<uint64_t>(count, bytes.size() - position);
        *endOfStream = available < count;
        std::memcpy(buffer, bytes.data() + position, available);
        return available;
    }
    using Stream::write;
    uint64_t write(uint64_t, uint64_t, const void*) override { return 0; }

    // Kept apart from the bytes so that a test can announce more than there is.
    uint64_t length;
    int readCount = 0;

private:
    const FontBytes bytes;
};

// One character, 'A', drawn by a glyph of that width.
FontBytes makeFont(int width) {
    // One contour with two points: the first stays at 0, 0 and the second moves right by the
    // width.
    FontBytes glyph{1, 0, 0, width, 9, 1, 0};
    glyph.add8(0x31).add8(0x21).add16(width).add8(0);
    FontBytes cmap{0, 1, 3, 1, 0, 12};
    // The second last delta maps the character: 'A' + (1 - 'A') is 1, the glyph above, while glyph
    // 0 is empty.
    cmap.add(FontBytes{4, 34, 0, 4, 0, 0, 0, 'A', 0xFFFF, 0, 'A', 0xFFFF, 1 - 'A', 1, 0, 0, 0});
    return FontFile::make({{}, glyph}, cmap).write();
}

System::SmartPtr<FontStream> makeStream(const FontBytes& bytes) {
    return System::SmartPtr<FontStream>(new FontStream(bytes));
}

TEST(FontManagerTtf, KeepsTheFirstFontOfAName) {
    FontManagerTtf manager;
    EXPECT_TRUE(manager.loadFont(makeStream(makeFont(10)), "arial"));
    const TtfFont* font = manager.findFont("arial");
    const auto second = makeStream(makeFont(20));
    EXPECT_TRUE(manager.loadFont(second, "arial"));
    // The name was taken, so the load succeeds without touching the stream; that is why the same
    // stream can be used again under another name.
    EXPECT_EQ(second->readCount, 0);
    EXPECT_FALSE(manager.containsFont("Arial"));
    EXPECT_TRUE(manager.loadFont(second, "Arial"));
    // The pointer must survive the loading of further fonts.
    EXPECT_EQ(manager.findFont("arial"), font);
    EXPECT_EQ(manager.getGlyphOutline("arial", 'A')->at(0).xMax, 10);
    EXPECT_EQ(manager.getFlattenedGlyphOutline("Arial", 'A')->at(0).xMax, 20);
    EXPECT_TRUE(manager.getGlyphOutline("courier", 'A')->empty());
    EXPECT_TRUE(manager.getFlattenedGlyphOutline("courier", 'A')->empty());
    // These names come from the fonts and not from the names they were loaded under; two fonts
    // without one share a single entry.
    EXPECT_EQ(manager.getFontNames(), std::set<std::string>{"unknown"});
}

TEST(FontManagerTtf, ListsTheComponentsBehindTheirGlyph) {
    constexpr int more = TtfComponentFlags::MORE_COMPONENTS | TtfComponentFlags::ARG_1_AND_2_ARE_WORDS;
    constexpr int last = TtfComponentFlags::ARG_1_AND_2_ARE_WORDS;
    // Glyph 0 refers to the glyphs 1, 99 and 2, and glyph 1 refers to 2 again. The widths 7, 5, 0,
    // 3 show the order: the glyph itself, then its components, an empty glyph for the absent 99,
    // and glyph 2 once.
    const FontBytes composite{-1, 0, 0, 7, 7, more, 1, 0, 0, more, 99, 0, 0, last, 2, 0, 0};
    const FontBytes inner{-1, 0, 0, 5, 5, last, 2, 0, 0};
    FontBytes cmap{0, 1, 3, 1, 0, 12};
    cmap.add(FontBytes{4, 34, 0, 4, 0, 0, 0, 'A', 0xFFFF, 0, 'A', 0xFFFF, 0 - 'A', 1, 0, 0, 0});
    FontFile file = FontFile::make({composite, inner, {0, 0, 0, 3, 3}}, cmap);
    file.tables["aaaa"].resize(3 << 20); // so that the font arrives in several blocks
    FontManagerTtf manager;
    ASSERT_TRUE(manager.loadFont(makeStream(file.write()), "f"));
    std::vector<int16_t> widths;
    const System::SmartPtr<std::vector<TtfGlyph>> outline = manager.getGlyphOutline("f", 'A');
    for (const TtfGlyph& glyph : *outline)
        widths.push_back(glyph.xMax);
    EXPECT_EQ(widths, (std::vector<int16_t>{7, 5, 0, 3}));
}

TEST(FontManagerTtf, DoesNotGiveNamesToWhatIsNoFont) {
    FontManagerTtf manager;
    const FontBytes font = makeFont(10);
    const auto cut = makeStream(font);
    cut->length += 1;
    const auto withoutLength = makeStream(font);
    withoutLength->length = UINT64_MAX;
    const auto exaggerated = makeStream(font);
    exaggerated->length = UINT32_MAX;
    EXPECT_FALSE(manager.loadFont(nullptr, "font"));
    EXPECT_FALSE(manager.loadFont(makeStream({}), "font"));
    EXPECT_FALSE(manager.loadFont(makeStream({0x8950, 0x4E47, 0x0D0A, 0x1A0A, 0, 13}), "font"));
    EXPECT_FALSE(manager.loadFont(cut, "font"));
    EXPECT_FALSE(manager.loadFont(withoutLength, "font"));
    EXPECT_FALSE(manager.loadFont(exaggerated, "font"));
    // The failed attempts used the same name, so this also shows that they left it free.
    EXPECT_TRUE(manager.loadFont(makeStream(font), "font"));
}

// Holds no state of its own, so both threads can run the same object. Whichever comes second to a
// name gets true as well.
struct Loader : Runtime::Runnable {
    void run() override {
        IFontManagerTtf* manager = FontManagerFactoryTtf().getFontManagerTtf();
        for (int i = 0; i < 50; ++i)
            EXPECT_TRUE(manager->loadFont(makeStream(makeFont(i)), std::to_string(i)));
    }
};

TEST(FontManagerThreads, LoadWhileOthersAsk) {
    Loader loader;
    Runtime::Thread first(&loader);
    Runtime::Thread second(&loader);
    IFontManagerTtf* manager = FontManagerFactoryTtf().getFontManagerTtf();
    // Fonts are loaded in order, so "49" is the last. Until "25" is there the question gives an
    // empty outline.
    while (!manager->isFontLoaded("49"))
        (void)manager->getGlyphOutline("25", 'A');
    first.join();
    second.join();
    EXPECT_EQ(manager->getGlyphOutline("25", 'A')->at(0).xMax, 25);
    EXPECT_EQ(FontManagerFactoryTtf().getFontManager(), manager);
}

} // namespace
} // namespace Mirath::Image
