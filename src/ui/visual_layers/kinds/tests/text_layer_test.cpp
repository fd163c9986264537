// Text layers on a real surface. The tests read the window back into letters by the shapes of their ink.

#include "core/system/utf_encoding.h"
#include "platform/gles/call_capture.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/nodes/group.h"
#include "scene_model/properties/render_state_properties.h"
#include "testing/engine/layer_window.h"
#include "testing/gl_library.h"
#include "ui/frame/draw_controller_lock.h"
#include "ui/frame/visual_logic.h"
#include "ui/text/shaping/text_shaper.h"
#include "ui/widget_layers/kinds/widget_layer_text.h"

#include <random>
#include <unicode/ubidi.h>

namespace Mirath::UIEngine {

namespace {

using namespace zel_testing;
using EngineModel::BatchingGroupProperty;
using Image::Color;
using System::UTFEncoding;

constexpr int width = 320;
constexpr int height = 128;
constexpr float textSize = 30;
constexpr Pixel white{255, 255, 255, 255};

// Counts the texts that are shaped, and refuses one.
struct WatchedShapers : TextShaperFactory {
    // Passes the work on to the real Android shaper. It refers to the factory for the count and
    // the refused text, so the factory has to outlive it.
    struct Shaper : TextShaper {
        explicit Shaper(WatchedShapers& owner) : owner(owner), real(TextShaperFactoryAndroid().create()) {}
        void shape(const std::string& text, const SmartPtr<Typeface>& typeface, std::vector<ShapedRun>& runs,
                   float size) override {
            // Counted before the refusal, so a text that fails counts too.
            ++owner.count;
            if (text == owner.refused)
                throw std::runtime_error("the shaper fails");
            real->shape(text, typeface, runs, size);
        }
        WatchedShapers& owner;
        std::unique_ptr<TextShaper> real;
    };

    // The caller owns the result, just as real owns what the Android factory creates.
    TextShaper* create() override { return new Shaper(*this); }

    int count = 0;
    std::string refused;
};

int countPixels(const Picture& picture, auto matches) {
    int count = 0;
    for (int i = 0; i < picture.width * picture.height; ++i)
        count += matches(picture.at(i % picture.width, i / picture.width)) ? 1 : 0;
    return count;
}

// Ink is whatever is not exactly white, so the faint pixels at the rims of glyphs count as well.
int countInk(const Picture& picture) {
    return countPixels(picture, [](const Pixel& pixel) { return pixel != white; });
}

// Gives the letters of one line from left to right as ICU orders them, for comparison with what
// read finds in the window. Each character must fit one UTF-16 unit, since the copy converts them
// one by one.
std::wstring orderByIcu(const std::wstring& line) {
    const std::u16string units(line.begin(), line.end());
    UErrorCode error = U_ZERO_ERROR;
    const icu::LocalUBiDiPointer bidi(ubidi_open());
    // The first letter with a direction decides that of the paragraph; without one it runs from
    // left to right.
    ubidi_setPara(bidi.getAlias(), units.data(), units.size(), UBIDI_DEFAULT_LTR, nullptr, &error);
    std::vector<int32_t> map(units.size());
    ubidi_getVisualMap(bidi.getAlias(), map.data(), &error);
    EXPECT_TRUE(U_SUCCESS(error));
    std::wstring letters;
    // The map goes from the place on the screen to the index in the text. Spaces are left out
    // because they have no ink that could be read back.
    for (const int32_t index : map) {
        if (line[index] != L' ')
            letters += line[index];
    }
    return letters;
}

// Letters are blue on white, and red where they are selected: the green channel holds their shapes.
class TextLayer : public testing::Test {
protected:
    // A connected run of inked columns, usually one letter. Every column adds one value for each
    // row of the line, so shapes of different widths have different lengths.
    struct Blot {
        std::vector<int> coverage; // column by column
        bool isRed = false;
    };
    struct Reading {
        std::string letters; // from left to right; '/' between lines
        std::string selected;
    };

    TextLayer() {
        stage.surface->getDefaultCamera()->setClearColor(Color(0xFFFFFFFF));
        // Done before a test adds its first text, so that every shaping goes through the counter.
        VIEngineManager::setFactory<TextShaperFactory>(shapers);
    }

    SmartPtr<WidgetLayerText> addText(const std::string& text, WidgetLayer* parent = nullptr) {
        const auto layer = stage.add<WidgetLayerText>({0, 0}, {width, height}, parent);
        layer->setTypeface(makeTypeface());
        layer->setTextSize(textSize);
        // 0 sets no limit.
        layer->setMaxLinesCount(0);
        layer->setTextColor(Color(0xFF0000FF));
        layer->setSelectionTextColor(Color(0xFFFF0000));
        // A transparent highlight leaves the background white; a selection then shows only in the
        // colour of the letters, which findBlots depends on.
        layer->setSelectionBackgroundColor(Color(0));
        layer->setText(text);
        return layer;
    }

    GlyphAtlasCache& atlas() { return *stage.surface->getVisualLogic()->getGlyphAtlasCache(); }

    int countAtlasTextures() {
        // Frames are drawn on another thread, so the atlas is read under the lock. Textures are
        // found by trying the ids 1 to 999.
        const DrawControllerLock lock(stage.surface.get());
        int count = 0;
        for (uint32_t id = 1; id < 1000; ++id)
            count += atlas().getChunkTexture(id) ? 1 : 0;
        return count;
    }

    // What stands between empty columns.
    std::vector<Blot> findBlots(const Picture& picture, int line) const {
        // Needs the font metrics that learn stores, because they give the rows that belong to the
        // line.
        std::vector<Blot> blots;
        const int top = font.ascent - font.top + line * font.lineSpacing;
        bool inGap = true;
        for (int x = 0; x < width; ++x) {
            Blot column;
            for (int y = top; y < top + font.lineSpacing; ++y) {
                const Pixel pixel = picture.at(x, y);
                // Blue and red both have no green, so 255 - green is the coverage whether or not
                // the letter is selected. A green of 55 gives 200; values from 252 up count as
                // empty, so that a trace of ink does not join two letters.
                column.coverage.push_back(pixel[1] < 252 ? 255 - pixel[1] : 0);
                column.isRed |= pixel[0] > pixel[2];
            }
            if (std::ranges::max(column.coverage) == 0) {
                inGap = true;
                continue;
            }
            // The first inked column after a gap opens a new blot and the following ones extend
            // it. inGap starts as true, so ink in column 0 opens one too.
            Blot& blot = std::exchange(inGap, false) ? blots.emplace_back() : blots.back();
            blot.coverage.insert(blot.coverage.end(), column.coverage.begin(), column.coverage.end());
            blot.isRed |= column.isRed;
        }
        return blots;
    }

    // Each letter is drawn alone, where no order can be wrong.
    void learn(const std::wstring& letters) {
        // Fills font and shapes, and has to run before read or findBlots can be used.
        const auto layer = addText("");
        {
            const DrawControllerLock lock(stage.surface.get());
            font = atlas().getFontMetrics(makeTypeface(), textSize);
        }
        for (const wchar_t letter : letters) {
            const std::string text = UTFEncoding::toString(std::wstring{letter});
            layer->setText(text);
            // A letter of several separate parts is stored once for each part. The ellipsis falls
            // into dots that are each stored as ".", which is why the tests expect "..." for it.
            for (const Blot& blot : findBlots(stage.draw(), 0))
                shapes.emplace(letter == L'\u2026' ? "." : text, blot.coverage);
        }
        // Removed again, or it would show up in every later picture of the test.
        stage.root().removeLayer(layer);
    }

    std::string identify(const Blot& blot) const {
        for (const auto& [letter, shape] : shapes) {
            // Ranges of different lengths are unequal from the start; otherwise each value may
            // differ by up to 6. A shape that was not learned gives "?", so stray ink makes a
            // comparison fail instead of passing unseen.
            if (std::ranges::equal(shape, blot.coverage, [](int a, int b) { return std::abs(a - b) <= 6; }))
                return letter;
        }
        return "?";
    }

    Reading read() {
        const Picture picture = stage.draw();
        Reading reading;
        // Reads the first three lines only, so the texts of the tests must not need more.
        for (int line = 0; line < 3; ++line) {
            for (const Blot& blot : findBlots(picture, line)) {
                reading.letters += identify(blot);
                reading.selected += blot.isRed ? identify(blot) : "";
            }
            reading.letters += '/';
        }
        // Drops the separators of empty lines at the end but keeps those before: "/b//" becomes
        // "/b". If there is nothing but separators, the search returns npos, npos + 1 is 0 and the
        // whole string goes.
        reading.letters.erase(reading.letters.find_last_not_of('/') + 1);
        return reading;
    }

    RecordingLibrary library;
    // Stands before stage and is destroyed after it, because the shapers made for the window refer
    // to it.
    SmartPtr<WatchedShapers> shapers{new WatchedShapers};
    LayerWindow stage{{.width = width, .height = height}};
    GlyphFontMetrics font;
    // One letter may have several shapes, hence a multimap.
    std::multimap<std::string, std::vector<int>> shapes;
};

using TextLayerThreads = TextLayer;

} // namespace

TEST_F(TextLayer, DrawsMixedDirectionsInTheOrderOfIcu) {
    learn(L"\u05D0\u05D1\u05D2\u05D4bdh123");
    const auto layer = addText("");
    for (const std::wstring line : {
             L"bdh 123",
             L"\u05D0\u05D1\u05D2\u05D4",
             L"bd \u05D0\u05D1\u05D2 h",
             L"\u05D0\u05D1 bdh \u05D2\u05D4",
             L"\u05D0\u05D1 123 \u05D2",
             L"b \u05D0\u05D1 12 \u05D2\u05D4 d3",
             L"12 \u05D0\u05D1 bd 3 \u05D4\u05D2",
         }) {
        // The same layer takes all the lines, so nothing of the line before may stay behind.
        layer->setText(UTFEncoding::toString(line));
        EXPECT_EQ(read().letters, UTFEncoding::toString(orderByIcu(line)));
    }
}

TEST_F(TextLayer, BreaksLinesAndEndsACutTextWithAnEllipsis) {
    learn(L"bdh\u2026");
    const auto layer = addText("");
    // "\r\n" is one break but "\n\r" is two. With a limit of 1, "b\n" loses nothing and gets no
    // ellipsis, whereas the second break of "b\n\n" begins a further line that is cut off.
    const std::tuple<const char*, uint64_t, const char*> cases[] = {
        {"b\r\nd", 0, "b/d"},     {"b\rd\nh", 0, "b/d/h"}, {"b\n\rd", 0, "b//d"}, {"\nb", 0, "/b"},
        {"b\n", 1, "b"},          {"b\n\n", 1, "b..."},    {"b\r\n", 1, "b"},     {"", 1, ""},
        {"b\nd\nh", 2, "b/d..."},
    };
    for (const auto& [text, limit, expected] : cases) {
        layer->setText(text);
        layer->setMaxLinesCount(limit);
        EXPECT_EQ(read().letters, expected) << testing::PrintToString(text);
    }

    // A tab is as wide as four spaces.
    layer->setText("b    d");
    const Picture spaced = stage.draw();
    layer->setText("b\td");
    EXPECT_TRUE(samePicture(spaced, stage.draw()));
}

TEST_F(TextLayer, SelectsExactlyItsCharactersAcrossTabsAndBreaks) {
    learn(L"bdh123\u05D0\u05D1");
    // The two units of an invisible tag character lie between the 2 and the 3.
    const std::u16string units = u"b\td\r\nh\u05D0\u05D1\n1\t2\U000E0020 3";
    const auto layer = addText("b\td\r\nh\u05D0\u05D1\n1\t2\U000E0020 3");
    ASSERT_EQ(read().letters, "bd/h\u05D1\u05D0/123");
    // Start and length count UTF-16 units, as units does, while the layer gets its text in UTF-8.
    // The string has 16 units, and every start is tried with both lengths, also where the
    // selection reaches past the end.
    for (std::size_t start = 0; start < units.size(); ++start) {
        for (const std::size_t length : {1, 5}) {
            std::string expected;
            // In the order of the screen, where the two Hebrew letters appear reversed. For start
            // 5 and length 5 the units are h, both Hebrew letters, the break and 1, so just these
            // letters must be red.
            for (const char16_t letter : std::u16string(u"bdh\u05D1\u05D0123")) {
                if (units.substr(start, length).find(letter) != units.npos)
                    expected += UTFEncoding::toString(std::wstring{wchar_t(letter)});
            }
            layer->setTextSelection(start, length);
            EXPECT_EQ(read().selected, expected) << start << " + " << length;
        }
    }
}

// The shaper names such a glyph by the place after it, which the last one has outside its line.
TEST_F(TextLayer, ALineMayEndInAPrivateUseEmoji) {
    JNIEnv* const env = stage.vm.env();
    const jclass emoji = env->FindClass("android/emoji/EmojiFactory");
    // Makes U+FE000 the only emoji that is available, as both ends of the range are the same.
    env->CallStaticVoidMethod(emoji, env->GetStaticMethodID(emoji, "setAvailableRange", "(II)V"), 0xFE000,
                              0xFE000);
    ASSERT_EQ(stage.vm.takeException(), "");
    learn(L"bd");
    addText("b\U000FE000\nd\U000FE000");
    // The emoji itself leaves no ink here; otherwise a "?" would follow each letter.
    EXPECT_EQ(read().letters, "b/d");
}

TEST_F(TextLayer, ShadowsGlyphsAndHighlightAreClippedFadedAndMaskedTogether) {
    const auto clip = stage.add({0, 0}, {width, height});
    const auto layer = addText("bdh\t123", clip.get());
    // An offset of 40 downwards puts the shadow below the line, clear of the glyphs and their
    // highlight.
    layer->setShadow({2, 40}, Color(0xFF000000), 2, 1);
    layer->setSelectionBackgroundColor(Color(0xFF00FF00));
    layer->setTextSelection(1, 4);
    const auto isGreen = [](const Pixel& pixel) { return pixel == Pixel{0, 255, 0, 255}; };
    Picture whole = stage.draw();
    // The selection covers d, h, the tab and 1: two letters of 19, four spaces of 10 and a digit
    // of 19 make 97 pixels, times 35 is 3395.
    EXPECT_NEAR(countPixels(whole, isGreen), (2 * 19 + 4 * 10 + 19) * 35,
                200); // advances by the font's height
    EXPECT_GT(countPixels(whole, [](const Pixel& pixel) { return pixel == Pixel{0, 0, 0, 255}; }), 500);

    layer->setVisibilityMask(0);
    EXPECT_EQ(countInk(stage.draw()), 0);
    layer->setVisibilityMask(~0ULL);

    // Set on the parent, so highlight, shadow and glyphs must all fade with it. Any one that
    // ignored it would leave pixels of full colour.
    clip->setOpacity(0.5F);
    const auto isDark = [](const Pixel& pixel) { return pixel[0] + pixel[1] + pixel[2] < 150; };
    const Picture faded = stage.draw();
    EXPECT_EQ(countPixels(faded, isGreen) + countPixels(faded, isDark), 0);
    EXPECT_EQ(countPixels(faded, [](const Pixel& pixel) { return pixel == Pixel{0, 0, 255, 255}; }), 0);
    // Faded is not gone: at least nine tenths of the inked pixels must still be there.
    EXPECT_GT(countInk(faded), countInk(whole) * 9 / 10);
    clip->setOpacity(1);

    // The parent now ends at x = 45. The expected picture is the earlier one with everything from
    // that column on painted white.
    clip->setSize({45, height});
    clip->setChildrenClipping(true);
    for (int i = 0; i < width * height; ++i) {
        if (i % width >= 45)
            whole.set(i % width, i / width, white);
    }
    EXPECT_TRUE(samePicture(whole, stage.draw()));
    // Emptying the text and setting it again makes the glyphs anew, and these must be clipped like
    // the ones before.
    layer->setText("");
    EXPECT_EQ(countInk(stage.draw()), 0);
    layer->setText("bdh\t123");
    EXPECT_TRUE(samePicture(whole, stage.draw())) << "new glyphs";
}

TEST_F(TextLayer, ShadowsJustBelowZeroAreThoseOfZero) {
    const auto layer = addText("b");
    const auto drawShadow = [&](float radius, float thickness) {
        layer->setShadow({30, 30}, Color(0xFF000000), 5, 1); // or the next would count as no change
        layer->setShadow({30, 30}, Color(0xFF000000), radius, thickness);
        return stage.draw();
    };
    const Picture plain = stage.draw();
    // A shadow of radius 0.5 does not show at all, so the picture equals the one without a shadow.
    // A rounding error below zero must give the same.
    EXPECT_TRUE(samePicture(plain, drawShadow(0.5F, 1)));
    EXPECT_TRUE(samePicture(plain, drawShadow(-1e-7F, 1)));
    // With a thickness of 0 the shadow is still there, only different from that of thickness 1.
    const Picture thin = drawShadow(3, 0);
    EXPECT_NE(thin, plain);
    EXPECT_NE(thin, drawShadow(3, 1));
    EXPECT_TRUE(samePicture(thin, drawShadow(3, -1e-7F)));
}

TEST_F(TextLayer, FollowsItsSizeAndGravityAndKeepsTheColoursOfEmoji) {
    const auto layer = addText("b\U0001F680");
    const Picture topLeft = stage.draw();
    // The text is blue, so pixels with much more red than blue can come only from the emoji.
    EXPECT_GT(countPixels(topLeft, [](const Pixel& pixel) { return pixel[0] > pixel[2] + 100; }), 20);
    EXPECT_GT(countPixels(topLeft, [](const Pixel& pixel) { return pixel == Pixel{0, 0, 255, 255}; }), 20);

    layer->setTextGravity(TextArranger::Right | TextArranger::Bottom);
    layer->setSize({200, 100});
    const Picture inCorner = stage.draw();
    EXPECT_NE(inCorner, topLeft);
    // At (100, 40) with a size of 100 by 60 the lower right corner is again at (200, 100), so the
    // text, which keeps to that corner, must not move by more than the comparison tolerates.
    layer->setSize({100, 60});
    layer->setPosition(Vector2f(100, 40));
    EXPECT_TRUE(samePicture(inCorner, stage.draw(), 2));
}

TEST_F(TextLayer, GlyphsTakeTheBatchingGroupAfterTheirShadows) {
    const auto layer = addText("b");
    layer->setShadowRadius(2);
    stage.waitUntilDrawn();
    const SmartPtr<BatchingGroupProperty> group(new BatchingGroupProperty(7));
    group->setBatchingGroupEnabled(true);
    layer->setProperty(PROPERTY_NAME_BATCHING_GROUP, group);
    for (const char* const text : {"b", "d"}) { // without and with new nodes
        layer->setText(text);
        stage.waitUntilDrawn();
        // The nodes are read while frames may be drawn on the other thread, hence the lock.
        const DrawControllerLock lock(stage.surface.get());
        auto& nodes =
            dynamic_cast<EngineModel::Group&>(*layer->getVisualLayer()->getContentNode()->getChild(0));
        ASSERT_EQ(nodes.getChildCount(), 2U);
        for (const uint32_t i : {0, 1}) {
            const auto material = dynamic_cast<EngineModel::Drawable&>(*nodes.getChild(i)).getMaterial();
            auto& found = dynamic_cast<BatchingGroupProperty&>(*material->getProperty("QEBatchingGroup"));
            // Node 0 holds the shadows and takes the id 7 as given; node 1 holds the glyphs and
            // takes 8, which puts them after the shadows.
            EXPECT_EQ(found.getId(), 7 + i);
            EXPECT_TRUE(found.isBatchingGroupEnabled());
        }
    }
}

TEST_F(TextLayer, ChangesRedoOnlyWhatDependsOnThem) {
    const auto layer = addText("bd\nh");
    layer->setShadowRadius(2);
    layer->setTextSelection(0, 1);
    Picture before = stage.draw();
    // Colours are part of the vertices.
    const std::tuple<const char*, bool, std::function<void()>> changes[] = {
        {"position", false, [&] { layer->setPosition(Vector2f(3, 4)); }},
        {"opacity", false, [&] { layer->setOpacity(0.5F); }},
        {"colour", true, [&] { layer->setTextColor(Color(0xFF008000)); }},
        {"shadow colour", true, [&] { layer->setShadowColor(Color(0xFF800000)); }},
        {"shadow offset", true,
         [&] {
             layer->setShadowOffset({5, 5});
         }},
    };
    for (const auto& [name, rebuilds, change] : changes) {
        SCOPED_TRACE(name);
        // Created right before the change, so that it holds none of the calls of earlier frames.
        platform::GlCallCapture capture;
        shapers->count = 0;
        change();
        const Picture after = stage.draw();
        // Compares with the picture before this change and keeps the new one for the next round,
        // as the changes build on each other.
        EXPECT_NE(std::exchange(before, after), after);
        std::map<std::string, int> calls;
        for (const platform::GlCall& call : capture.take())
            ++calls[call.name];
        EXPECT_GT(calls["glDrawElements"], 0);
        // No glyph is drawn into the atlas again and no program is linked, whichever change it
        // was. Buffers are filled only where the vertices themselves change.
        EXPECT_EQ(calls["glTexImage2D"] + calls["glTexSubImage2D"] + calls["glLinkProgram"], 0);
        EXPECT_EQ(calls["glBufferData"] + calls["glBufferSubData"] != 0, rebuilds);
        EXPECT_EQ(shapers->count, 0);
    }
}

TEST_F(TextLayer, AFailureKeepsTheOldTextAndLeaksNoGlyph) {
    learn(L"bdh");
    auto layer = addText("b");
    stage.waitUntilDrawn();
    // The line d can still be shaped and h then fails, so the new text breaks off halfway.
    shapers->refused = "h";
    layer->setText("d\nh");
    layer->setTextSelection(0, 1);
    // The old b is still shown, but the selection that came together with the refused text already
    // applies to it.
    EXPECT_EQ(read().selected, "b"); // its other changes arrive
    shapers->refused = "";
    layer->setShadowColor(Color(0)); // hands the same text over again
    EXPECT_EQ(read().letters, "d/h");

    auto other = addText("\U0001F680 bdh");
    other->setShadowRadius(3);
    stage.waitUntilDrawn();
    // Another radius and another text replace glyphs that are in use, so the old ones have to be
    // given back.
    other->setShadowRadius(4);
    other->setText("\U0001F680\nbb\nb");
    stage.waitUntilDrawn();
    stage.root().removeLayer(other);
    // Removed from the window but still held by the test: being out of the tree is enough for its
    // glyphs to go.
    EXPECT_EQ(countAtlasTextures(), 2);
    other.reset();
    EXPECT_EQ(read().letters, "d/h"); // with glyphs that both used
    stage.root().removeLayer(std::exchange(layer, {}));
    // The removal reaches the atlas only with a frame, so counting waits for one.
    stage.waitUntilDrawn();
    EXPECT_EQ(countAtlasTextures(), 0);
}

TEST_F(TextLayer, BadInputLeavesTheOtherLayersAndIsRecoveredFrom) {
    addText("\n\nother");
    const Picture alone = stage.draw();
    const auto layer = addText("b");
    const Picture good = stage.draw();
    const auto expectOtherAndRecover = [&] {
        const Picture shown = stage.draw();
        for (int i = 0; i < width * height; ++i) {
            // Whatever the bad value draws may add ink anywhere, but wherever the other text had
            // ink there must still be some.
            const bool inOther = alone.at(i % width, i / width) != white;
            ASSERT_TRUE(!inOther || shown.at(i % width, i / width) != white);
        }
        // Resets everything the bad cases below touch. The picture must then be the good one
        // again, so no bad value may leave a lasting effect.
        layer->setText("b");
        layer->setTextSize(textSize);
        layer->setSize({width, height});
        layer->setShadow({}, Color(0), 0, 0);
        EXPECT_TRUE(samePicture(good, stage.draw()));
    };
    for (const float bad : {0.0F, -5.0F, NAN, INFINITY, 100000.0F}) {
        SCOPED_TRACE(bad);
        layer->setTextSize(bad);
        expectOtherAndRecover();
        layer->setSize({bad, bad});
        expectOtherAndRecover();
        layer->setShadow({bad, bad}, Color(0xFF000000), 25, 1);
        expectOtherAndRecover();
    }
    // Neither byte is valid here: 0xFF does not occur in UTF-8, and 0xC3 begins a character of two
    // bytes whose second is missing.
    layer->setText("d\n\xFF\xC3");
    expectOtherAndRecover();
}

TEST_F(TextLayer, ALayerThatOutlivesItsSurfaceShapesAnewOnTheNext) {
    SmartPtr<WidgetLayerText> layer(new WidgetLayerText);
    layer->setText("bdh");
    {
        // This window and its surface end with the block, while the layer lives on with its text
        // and size.
        LayerWindow first;
        first.root().addLayer(layer);
        layer->setSize({60, 60});
        first.waitUntilDrawn();
    }
    stage.root().addLayer(layer);
    // The glyphs of the first surface are gone, so there is ink only if the layer had the text
    // shaped and drawn again.
    EXPECT_GT(countInk(stage.draw()), 0);
}

TEST_F(TextLayerThreads, LayersComeChangeAndEndWhileFramesAreDrawn) {
    const char* const texts[] = {"bd\th", "\u05D0\u05D1 12\n3", "\U0001F680 b", ""};
    // The fixed seed repeats the same steps in every run; only the timing of the frames between
    // them varies.
    std::mt19937 random(5);
    std::vector<SmartPtr<WidgetLayerText>> layers(6);
    for (int step = 0; step < 600; ++step) {
        SmartPtr<WidgetLayerText>& layer = layers[random() % layers.size()];
        // About one time in three an existing layer is removed, and its slot gets a new one in the
        // same step.
        if (layer && random() % 3 == 0)
            stage.root().removeLayer(std::exchange(layer, {}));
        if (!layer)
            layer = addText("b");
        layer->setText(texts[random() % 4]);
        layer->setTextSize(float(10 + random() % 4));
        layer->setShadowRadius(float(random() % 3));
        // May select beyond the end of the text, even in an empty one.
        layer->setTextSelection(random() % 4, random() % 3);
        // Even steps run for 0 milliseconds and odd ones for 1, so some changes follow each other
        // at once and others have time for a frame between them.
        stage.vm.runFor(std::chrono::milliseconds(step % 2));
    }
    stage.root().removeAllLayers();
    layers.clear();
    EXPECT_EQ(countInk(stage.draw()), 0);
    // After 600 steps of coming and going a single glyph not given back would keep its texture.
    EXPECT_EQ(countAtlasTextures(), 0);
}

} // namespace Mirath::UIEngine
