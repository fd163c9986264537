/*
 * Checks how text is cut into runs and turned into glyphs, from decoding Modified UTF-8 to shaping
 * on several threads. Most tests send a string through a TextShaperAndroid, flatten one list of
 * the resulting runs with join, and compare it with literal values or with what HarfBuzz makes of
 * the font file directly. The private-use tests start a Java VM and give its emoji factory a range
 * before a typeface reads it. The last test repeats shaping and measuring on four threads while
 * the default fonts are being remade.
 */
#include "testing/engine/refusal.h"
#include "testing/engine/text_label.h"
#include "testing/java_vm.h"
#include "ui/text/glyphs/glyph_renderer_android.h"
#include "ui/text/shaping/modified_utf8.h"
#include "ui/text/shaping/text_shaper_android.h"
#include "ui/text/tests/replaced_operation.h"

#include <gtest/gtest.h>
#include <latch>
#include <thread>
#include <unicode/uniset.h>
#include <unicode/usetiter.h>

namespace Mirath::UIEngine {

namespace {

using namespace zel_testing;
using System::refusalOf;
using System::SmartPtr;
using Values = std::vector<uint32_t>;

const std::string badText = "TextShaperAndroid: Couldn't convert from Modified UTF8 to UTF16.";

// The list starts with one run in it, so an empty result for an empty text shows that the shaper
// discards what it was handed.
std::vector<ShapedRun> shape(const std::string& text, const SmartPtr<Typeface>& typeface = makeTypeface()) {
    std::vector<ShapedRun> runs(1);
    TextShaperAndroid().shape(text, typeface, runs, 32);
    return runs;
}

// The member is a pointer such as &ShapedRun::glyphs, whose elements are widened to 32 bits. The
// borders between runs are lost, so tests that care about them check the number of runs as well.
Values join(const std::vector<ShapedRun>& runs, auto member) {
    Values values;
    for (const ShapedRun& run : runs)
        values.insert(values.end(), (run.*member).begin(), (run.*member).end());
    return values;
}

// What HarfBuzz makes of the whole word by itself.
Values shapeFromFile(const std::string& file, const std::string& word) {
    // HarfBuzz gives its empty blob, not null, for a file that it can't read, so the calls below
    // still work but find no real glyphs.
    const HarfbuzzPtr<hb_blob_t> blob(hb_blob_create_from_file(("/usr/share/fonts/truetype/" + file).c_str()),
                                      hb_blob_destroy);
    const HarfbuzzPtr<hb_face_t> face(hb_face_create(blob.get(), 0), hb_face_destroy);
    const HarfbuzzPtr<hb_font_t> font(hb_font_create(face.get()), hb_font_destroy);
    const HarfbuzzPtr<hb_buffer_t> buffer(hb_buffer_create(), hb_buffer_destroy);
    // The last two arguments say to start at byte 0 and to go on to the end of the text.
    hb_buffer_add_utf8(buffer.get(), word.data(), word.size(), 0, -1);
    // This has to follow the adding of the text, because script and direction are guessed from
    // what the buffer holds, and shaping needs a direction.
    hb_buffer_guess_segment_properties(buffer.get());
    hb_buffer_set_flags(buffer.get(), HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
    hb_shape(font.get(), buffer.get(), nullptr, 0);
    // After shaping, the codepoint field of a glyph info holds a glyph index of the font, no
    // longer a character.
    Values glyphs;
    for (unsigned i = 0; i < hb_buffer_get_length(buffer.get()); ++i)
        glyphs.push_back(hb_buffer_get_glyph_infos(buffer.get(), nullptr)[i].codepoint);
    return glyphs;
}

// A factory reads the range once, in its constructor, so this must run before the factory in
// question is made. The assertion ends only this helper, not the test that calls it.
void setEmojiRange(const JavaVm& vm, jint minimum, jint maximum) {
    JNIEnv* const env = vm.env();
    const jclass factory = env->FindClass("android/emoji/EmojiFactory");
    env->CallStaticVoidMethod(factory, env->GetStaticMethodID(factory, "setAvailableRange", "(II)V"), minimum,
                              maximum);
    ASSERT_EQ(vm.takeException(), "");
}

} // namespace

TEST(ModifiedUtf8, takesBothKindsOfUtf8AndNothingElse) {
    // One character for each length from one to four bytes; the last becomes a surrogate pair.
    EXPECT_EQ(decodeModifiedUtf8("a\u00E9\u20AC\U0001F680"), u"a\u00E9\u20AC\U0001F680");
    // The same rocket as two surrogates of three bytes each: ED A0 BD is D83D and ED BA 80 is
    // DE80, which together make U+1F680.
    EXPECT_EQ(decodeModifiedUtf8("\xED\xA0\xBD\xED\xBA\x80"), u"\U0001F680");
    // C0 80 is the two-byte zero of Modified UTF-8, the one overlong form that is taken. A
    // surrogate without its partner passes through unchanged.
    EXPECT_EQ(decodeModifiedUtf8("\xC0\x80\xED\xBA\x80"), (std::u16string{0, 0xDE80}));
    // In order: a lone continuation byte, a sequence cut short, one broken by a letter, overlong
    // forms of two, three and four bytes, a value above U+10FFFF, a five-byte form, and a byte
    // that UTF-8 never uses.
    for (const char* text : {"\x80", "a\xC3", "\xC3z", "\xC1\x81", "\xE0\x80\x80", "\xF0\x8F\xBF\xBF",
                             "\xF4\x90\x80\x80", "\xF8\x88\x80\x80\x80", "\xFF"})
        EXPECT_EQ(refusalOf([&] { (void)decodeModifiedUtf8(text); }), badText) << text;
}

// The shaper is given just the default typeface, so the file in each case is the font that it has
// to find by itself. The count is checked apart from the glyphs, since it shows that the word
// really was joined: "office" has 6 letters but 4 glyphs, as "ffi" is one.
TEST(Shaping, wordsGetTheGlyphsThatHarfbuzzFindsInTheFontFile) {
    const char* const sans = "dejavu/DejaVuSans.ttf";
    const char* const emoji = "noto/NotoColorEmoji.ttf";
    const char* const devanagari = "lohit-devanagari/Lohit-Devanagari.ttf";
    const struct {
        const char* file;
        const char* word;
        std::size_t glyphCount;
    } cases[] = {
        {sans, "office", 4},
        {sans, "co\u00ADop\u200E", 4},                                 // a soft hyphen and a direction mark
        {sans, "\u0645\u0640\u0631\u062D\u0640\u0628\u0627", 7},       // stretched
        {sans, "\u0645\u06CC\u200C\u062E\u0648\u0627\u0647\u0645", 7}, // with a non-joiner
        {sans, "\u05E9\u05B8\u05DC\u05B5\u05DD", 5},                   // with vowel marks
        {devanagari, "\u0915\u094D\u200D\u0937", 2},                   // a half form
        {devanagari, "\u0915\u093F\u0951", 3},                         // a mark that inherits its script
        {emoji, "\U0001F468\u200D\U0001F469\u200D\U0001F467", 1},      // a family
        {emoji, "\U0001F3F3\uFE0F\u200D\U0001F308", 1},                // with a variation selector
        {emoji, "\U0001F3C3\u200D\u2642", 1},                          // without it
        {emoji, "\u2764\u200D\U0001F525", 1},                          // a part that the default font has
        {emoji, "9\u20E3", 1},                                         // a key
        {sans, "9\uFE0F", 1},                                          // without its frame
        {emoji, "\U0001F312\U0001F600\u2615", 3},                      // the default font has outlines too
        {sans, "\u00A9\u2194#1", 4},                                   // text, unless asked for as emoji
        {"droid/DroidSansFallbackFull.ttf", "\u4E2D\u6587", 2},
    };
    for (const auto& [file, word, glyphCount] : cases) {
        const Values glyphs = join(shape(word), &ShapedRun::glyphs);
        EXPECT_EQ(glyphs, shapeFromFile(file, word)) << word;
        EXPECT_EQ(glyphs.size(), glyphCount) << word;
    }
}

// The default font has outlines for many of them, or for a part.
TEST(Shaping, everyStandardEmojiIsOneGlyphInColour) {
    // ICU does nothing when it is passed an error that is already set, so this must start as zero.
    // The set belongs to ICU and must not be freed. It holds whole sequences as well as single
    // code points.
    UErrorCode error = U_ZERO_ERROR;
    const icu::UnicodeSet& emoji =
        *icu::UnicodeSet::fromUSet(u_getBinaryPropertySet(UCHAR_RGI_EMOJI, &error));
    ASSERT_TRUE(U_SUCCESS(error));
    // Glyph 0 is the missing glyph, so a single glyph counts only if it is another one.
    const auto isKnownToFont = [](const std::string& text) {
        const Values glyphs = shapeFromFile("noto/NotoColorEmoji.ttf", text);
        return glyphs.size() == 1 && glyphs[0] != 0;
    };
    const SmartPtr<Typeface> typeface = makeTypeface();
    // One shaper and one list serve the whole set, so each call must also replace the runs of the
    // call before.
    TextShaperAndroid shaper;
    std::vector<ShapedRun> runs;
    for (icu::UnicodeSetIterator next(emoji); next.next();) {
        // toUTF8String appends, so each emoji needs a fresh string.
        std::string text;
        next.getString().toUTF8String(text);
        shaper.shape(text, typeface, runs, 32);
        // An emoji split over two runs, or drawn by an outline font, fails here even if each of
        // its parts has a glyph.
        const bool isWhole = runs.size() == 1 && runs[0].glyphs.size() == 1 && runs[0].typeface->isColor();
        EXPECT_TRUE(isWhole || !isKnownToFont(text)) << text; // ICU may be newer than the font
    }
}

TEST(Shaping, cutsByDirectionScriptAndFontAndCountsUtf16Units) {
    EXPECT_TRUE(shape("").empty());
    EXPECT_EQ(shape("a b").size(), 3U);
    // Combining marks join the run of their neighbour, even a mark that comes before any letter.
    EXPECT_EQ(shape("\u0301q\u0301").size(), 1U);
    // This font has the dot but not the letter: both come from the fallback.
    EXPECT_EQ(shape("\u05D0\u0307", makeTypeface(0, "monospace")).size(), 1U);
    EXPECT_EQ(shape("1\U0001F3FD").size(), 2U) << "a tone of skin that changes nothing";

    const std::vector<ShapedRun> runs =
        shape("a\U0001F680 \u05D0!\U0001F680\u05D1 b", makeTypeface(Typeface::Bold));
    // Runs stand in the order in which they are drawn, so the part from the first Hebrew letter to
    // the second is reversed as a whole, with the exclamation mark and the rocket inside it.
    EXPECT_EQ(join(runs, &ShapedRun::characters),
              (Values{'a', 0x1F680, ' ', 0x5D1, 0x1F680, '!', 0x5D0, ' ', 'b'}));
    // Clusters count UTF-16 units from the start of the text. A rocket takes two, so the first one
    // at 1 puts the space at 3, and the second one at 6 puts the last Hebrew letter at 8.
    EXPECT_EQ(join(runs, &ShapedRun::clusters), (Values{0, 1, 3, 8, 6, 5, 4, 9, 10}));
    ASSERT_EQ(runs.size(), 9U);
    EXPECT_TRUE(!runs[2].rightToLeft && runs[3].rightToLeft && runs[6].rightToLeft && !runs[7].rightToLeft);
    // The run of the first rocket. Bold was asked for and the emoji font has no bold, so the
    // fallback must carry the made-up weight.
    const auto& fallback = dynamic_cast<const TypefaceAndroid&>(*runs[1].typeface);
    EXPECT_TRUE(fallback.isColor() && fallback.isFakeBold());
}

TEST(Shaping, whatNoFontHasShowsTheMissingGlyph) {
    // One Thai and one Korean letter, each of which ends as glyph 0 rather than vanishing.
    EXPECT_EQ(join(shape("\u0E01\uD55C"), &ShapedRun::glyphs), (Values{0, 0}));
    // The "z" keeps the two surrogates from forming a pair, so each becomes a replacement
    // character of its own.
    EXPECT_EQ(join(shape("a\xED\xA0\xBDz\xED\xBA\x80"), &ShapedRun::characters),
              (Values{'a', 0xFFFD, 'z', 0xFFFD}));

    // Older platforms may answer with no font at all.
    const ReplacedOperation noFont(&Skia::SkiaInterface::createTypefaceForScript,
                                   [](auto...) { return nullptr; });
    // Without any fallback font the character is left out, and its neighbours are still shaped.
    EXPECT_EQ(join(shape("a\u4E2Db"), &ShapedRun::characters), (Values{'a', 'b'}));
}

TEST(PrivateUse, isEmptyWithoutAFactory) {
    // Each call makes a new factory, because a factory looks for its range only while it is
    // constructed.
    const auto isEmpty = [] {
        const PUATypefaceAndroid typeface{SmartPtr<PUAFactoryAndroid>(new EmojiFactoryAndroid)};
        return typeface.glyphFor(0) == 0 && typeface.glyphFor(0xFE000) == 0 &&
               typeface.bitmapForGlyph(1) == nullptr;
    };
    EXPECT_TRUE(isEmpty());
    const JavaVm vm;
    EXPECT_TRUE(isEmpty());
    // Negative bounds are raised to 0, and a maximum of 0 means that there is no range.
    setEmojiRange(vm, -5, -1);
    EXPECT_TRUE(isEmpty());
}

TEST(PrivateUse, theRangeOfThePlatformBecomesSquareGlyphs) {
    const JavaVm vm;
    // Three code points, numbered from 1: FE000 is glyph 1 and FE002 is glyph 3. FE003 lies just
    // outside, so it falls into a third run.
    setEmojiRange(vm, 0xFE000, 0xFE002);
    const std::vector<ShapedRun> runs = shape("a\U000FE000\U000FE002\U000FE003");
    ASSERT_EQ(runs.size(), 3U);
    EXPECT_EQ(runs[1].glyphs, (std::vector<uint16_t>{1, 3}));
    EXPECT_EQ(runs[1].characters, (Values{0xFE000, 0xFE002}));
    // In this run a cluster is the index just after its character, not that of its start: the pair
    // at 1 and 2 gives 3, and the pair at 3 and 4 gives 5.
    EXPECT_EQ(runs[1].clusters, (Values{3, 5}));
    EXPECT_EQ(runs[1].typeface->getId(), 0xFFFFFFFF);
    // Forced to run from right to left.
    EXPECT_EQ(join(shape("\u202E\U000FE000\U000FE002\u202C"), &ShapedRun::glyphs), (Values{3, 1}));

    JNIEnv* const env = vm.env();
    // Glyph 3 leads back to FE000 + 3 - 1 = FE002. The cast throws if the run has any other kind
    // of typeface.
    const jobject bitmap = dynamic_cast<const PUATypefaceAndroid&>(*runs[1].typeface).bitmapForGlyph(3);
    ASSERT_NE(bitmap, nullptr);
    EXPECT_EQ(env->CallIntMethod(bitmap, env->GetMethodID(env->GetObjectClass(bitmap), "getWidth", "()I")),
              3);
    EXPECT_EQ(vm.takeException(), "");

    GlyphMetrics metrics;
    // A size of 20.4 gives a square of whole units: its edges at -16 and 4 are 20 apart.
    GlyphRendererAndroid().getGlyphMetrics(1, runs[1].typeface, metrics, 20.4F);
    EXPECT_EQ(metrics, (GlyphMetrics{-16, 4, -16, 4, 20, 20, 0, -16, 20, 4}));
}

TEST(TextThreads, makeTypefacesAndShapeFromAColdStart) {
    const JavaVm vm;
    // Sized before the threads start and never resized, so each thread can keep a reference to its
    // own element and write there without a lock.
    std::vector<Values> results(4);
    // Holds each thread until all four have arrived, so that their first calls, which make the
    // objects shared by the process, fall together.
    std::latch start(results.size());
    std::vector<std::jthread> threads;
    for (Values& result : results) {
        threads.emplace_back([&] {
            start.arrive_and_wait();
            GlyphRendererAndroid renderer;
            // Twelve rounds go three times through the four styles, at sizes from 20 to 31.
            for (uint32_t round = 0; round < 12; ++round) {
                for (const ShapedRun& run : shape("office \u05D0\u05D1 \u0915\u093F \u4E2D \U0001F680",
                                                  makeTypeface(round % 4, ""))) {
                    std::vector<GlyphMetrics> metrics;
                    renderer.getGlyphMetrics(run.glyphs, run.typeface, metrics, float(20 + round));
                    for (const GlyphMetrics& glyph : metrics)
                        result.insert(result.end(), {uint32_t(glyph.advance), uint32_t(glyph.right),
                                                     run.typeface->getId()});
                }
                // Remakes the default fonts while other threads may be asking for them. Typeface
                // ids are part of the results, so the fonts made anew must come out with the same
                // ids.
                TypefaceAndroid::reinitDefaultFonts();
            }
        });
    }
    // Destroying a jthread joins it, so the results are complete before they are read.
    threads.clear();
    // Each round gives 14 glyphs: 4 for "office", 2 Hebrew, 2 Devanagari, 1 Chinese, 1 rocket and
    // 4 spaces. Three values are kept for each.
    EXPECT_EQ(results[0].size(), 12U * 14 * 3);
    for (const Values& result : results)
        EXPECT_EQ(result, results[0]);
}

} // namespace Mirath::UIEngine
