// The tables of the three text libraries, filled from platforms that lack names or have other ones.

#include "core/logging/logging.h"
#include "testing/engine/refusal.h"
#include "ui/text/bridges/harfbuzz_interface.h"
#include "ui/text/bridges/icu_interface.h"
#include "ui/text/bridges/script_sample.h"
#include "ui/text/bridges/skia_abi.h"
#include "ui/text/bridges/skia_handles.h"

#include <algorithm>
#include <dlfcn.h>
#include <gtest/gtest.h>

namespace Mirath::UIEngine::Skia {

namespace {

using System::refusalOf;
using Texts = std::vector<std::string>;

// What the fakes were called with.
std::ostringstream calls;

void note(const auto&... values) {
    ((calls << values << ' '), ...);
}

// Returns the notes since the last call and starts afresh. When nothing was noted, size() - 1
// wraps to the largest value, and substr returns the empty text.
std::string takeCalls() {
    const std::string text = std::exchange(calls, {}).str();
    return text.substr(0, text.size() - 1);
}

// Laid out as the platform's counted objects are; deleting it is only noted.
struct FakeObject {
    // The second entry is the deleting destructor in the C++ ABI of these platforms. On 64 bits
    // the table pointer takes 8 bytes and the two counts 4 each, which puts words at byte 16.
    static constexpr void (*virtualTable[])(Handle) = {nullptr, [](Handle) { note("deleted"); }};

    const void* table = virtualTable;
    int32_t count = 1;
    int32_t weakCount = 1;
    uint32_t words[4] = {}; // from byte 16
};

// Global, because the fakes are lambdas without captures; each test begins with fresh values.
FakeObject font;
FakeObject manager;

// Stands for a platform function that hands out a new reference: the count rises by 1, and the
// receiver has to drop it again.
Handle share(FakeObject& object, const auto&... values) {
    note(values...);
    ++object.count;
    return &object;
}

struct KeepingAppender : Logging::Appender {
    void write(const Logging::Event& event, const std::string&) override {
        if (event.getPriority() == Logging::Priority::Debug)
            lines.push_back(event.getModule() + ": " + event.getMessage());
    }
    const std::string& getName() const override { return name; }

    std::string name = "keeping";
    Texts lines;
};

// The platform of this process, with some names replaced or, by null, hidden.
class Bridges : public testing::Test {
protected:
    Bridges() {
        font = manager = {};
        Logging::Logging::setDebugInfoEnabled(true);
        Logging::Logging::getInstance().getRootModule().setAppenders({log});
    }
    // Each reference that a test obtains must be given back, and none dropped twice, so both
    // counts end at the 1 they began with.
    ~Bridges() override {
        Logging::Logging::setDebugInfoEnabled(false);
        EXPECT_EQ(font.count, 1);
        EXPECT_EQ(manager.count, 1);
    }

    // The plus turns a lambda into a plain function pointer, which works only without captures. A
    // fake counts from the next load on, since a table is filled at loading.
    void fake(const std::string& name, auto function) { replaced[name] = reinterpret_cast<void*>(+function); }

    SkiaInterface load(uint32_t version = release8) {
        const SkiaInterface skia = loadSkiaInterface(lookup, version);
        // Names missing at loading are logged too; they would mix with the lines of the call under
        // test.
        log->lines.clear();
        return skia;
    }

    // Notes the arguments, and gives the reference back.
    std::string created(Handle typeface) {
        EXPECT_EQ(typeface, &font);
        dropTypefaceReference(typeface);
        return takeCalls();
    }

    // Hides each name that a load finds, in turn. Without a module nothing is logged.
    void expectEachNameRequired(auto loadTable, std::size_t count, const std::string& module,
                                const std::string& refusal) {
        // The first load runs with nothing hidden and collects the names in found; count fixes how
        // many there are.
        loadTable();
        EXPECT_EQ(found.size(), count);
        // A copy, because the loads in the loop can add to found.
        for (const std::string& name : std::set(found)) {
            replaced = {{name, nullptr}};
            log->lines.clear();
            EXPECT_EQ(refusalOf(loadTable), refusal) << name;
            if (module.empty())
                EXPECT_EQ(log->lines, Texts());
            else
                EXPECT_EQ(std::ranges::count(log->lines, module + ": Couldn't find symbol '" + name + "'"), 1)
                    << name;
        }
    }

    std::map<std::string, void*> replaced;
    std::set<std::string> found;
    const SymbolLookup lookup = [this](const char* name) {
        // An entry wins over the platform even when it is null; that is how a name is hidden.
        void* const address = replaced.contains(name) ? replaced[name] : dlsym(RTLD_DEFAULT, name);
        if (address != nullptr)
            found.insert(name);
        return address;
    };
    const System::SmartPtr<KeepingAppender> log{new KeepingAppender};
};

} // namespace

TEST_F(Bridges, skiaNeedsEachOfItsNames) {
    expectEachNameRequired([&] { (void)loadSkiaInterface(lookup, release8); }, 41, "SkiaInterface",
                           "Failed to lookup some Skia interface functions");
}

TEST_F(Bridges, harfbuzzNeedsEachOfItsNames) {
    expectEachNameRequired([&] { (void)loadHarfbuzzInterface(lookup); }, 34, "",
                           "Failed to lookup some Harfbuzz interface functions");
}

TEST_F(Bridges, icuNeedsEachOfItsNames) {
    expectEachNameRequired([&] { (void)loadIcuInterface(lookup); }, 6, "IcuInterface",
                           "Failed to lookup some icu interface functions");
}

TEST_F(Bridges, icuStaysWithTheFirstVersionThatItFinds) {
    // Two names miss first, the second for version 53. Then ubidi_open_55 is found, and the five
    // other names are sought for 55 alone, which makes seven lines. No further version is tried,
    // although the table stays incomplete.
    fake("ubidi_open_55", [] {});
    EXPECT_EQ(refusalOf([&] { (void)loadIcuInterface(lookup); }),
              "Failed to lookup some icu interface functions");
    ASSERT_EQ(log->lines.size(), 7U);
    EXPECT_EQ(log->lines[1], "IcuInterface: Couldn't find symbol 'ubidi_open_53'");
    EXPECT_EQ(log->lines[2], "IcuInterface: Couldn't find symbol 'ubidi_close_55'");
}

// In this and the next tests, each fake has an earlier name than the one before it, and so wins.
TEST_F(Bridges, everyGenerationCreatesTypefaces) {
    // Returns its owner by value, as the Make functions do, while the two below return a bare
    // pointer. The loaded table must give the caller one reference either way.
    const auto make = [](const char* source, int index) {
        return OwnedTypeface(share(font, "make", source, index));
    };
    const auto indexed = [](const char* source, int index) { return share(font, "indexed", source, index); };
    const auto plain = [](const char* source) { return share(font, "plain", source); };
    const auto createBoth = [&] {
        char stream[] = "stream";
        const std::string file = created(load().createTypefaceFromFile("file"));
        return file + ", " + created(load().createTypefaceFromStream(stream));
    };
    fake("_ZN10SkTypeface12MakeFromFileEPKci", make);
    fake("_ZN10SkTypeface14MakeFromStreamEP13SkStreamAsseti", make);
    EXPECT_EQ(createBoth(), "make file 0, make stream 0");
    fake("_ZN10SkTypeface14CreateFromFileEPKci", indexed);
    fake("_ZN10SkTypeface16CreateFromStreamEP13SkStreamAsseti", indexed);
    EXPECT_EQ(createBoth(), "indexed file 0, indexed stream 0");
    fake("_ZN10SkTypeface14CreateFromFileEPKc", plain);
    fake("_ZN10SkTypeface16CreateFromStreamEP8SkStream", plain);
    EXPECT_EQ(createBoth(), "plain file, plain stream");

    char family[] = "family";
    fake("_ZN10SkTypeface12MakeFromNameEPKc11SkFontStyle", make);
    fake("_ZN10SkTypeface16MakeFromTypefaceEPS_NS_5StyleE", make);
    // Style 3 is bold and italic. As a font style it has the weight 700, 0x2BC, in the low 16
    // bits, then the width 5, then the slant 1. The function faked next for names takes the 3 as
    // it is.
    EXPECT_EQ(created(load().createTypefaceFromName(family, 3)), "make family " + std::to_string(0x010502BC));
    EXPECT_EQ(created(load().createTypefaceFromTypeface(family, 2)), "make family 2");
    fake("_ZN10SkTypeface14CreateFromNameEPKcNS_5StyleE", indexed);
    fake("_ZN10SkTypeface18CreateFromTypefaceEPKS_NS_5StyleE", indexed);
    EXPECT_EQ(created(load().createTypefaceFromName(family, 3)), "indexed family 3");
    EXPECT_EQ(created(load().createTypefaceFromTypeface(family, 2)), "indexed family 2");
}

TEST_F(Bridges, everyGenerationPaints) {
    constexpr auto smartName = "_ZN7SkPaint11setTypefaceE5sk_spI10SkTypefaceE";
    // Keeps the reference that it gets. The drop in created brings the count back to 1, so the
    // table must have added one for the call.
    fake(smartName, [](Handle, OwnedTypeface typeface) { note(typeface.release() == &font); });
    load().paintSetTypeface(nullptr, &font);
    EXPECT_EQ(created(&font), "1");
    // Here the argument gives its reference back when the call ends. Within the call the count is
    // 2, but 1 for the raw pointer below, since that function is handed no reference of its own.
    fake(smartName, [](Handle, OwnedTypeface) { note("left", font.count); });
    load().paintSetTypeface(nullptr, &font);
    fake("_ZN7SkPaint11setTypefaceEP10SkTypeface", [](Handle, Handle) { note("raw", font.count); });
    load().paintSetTypeface(nullptr, &font);
    EXPECT_EQ(takeCalls(), "left 2 raw 1");

    fake("_ZNK7SkPaint11measureTextEPKvmP6SkRectf",
         [](Handle, void*, std::size_t bytes, void*, float scale) { return bytes * scale; });
    EXPECT_EQ(load().paintMeasureText(nullptr, nullptr, 2, nullptr, 3), 6);

    // Mode 1 is Skia's source mode, which replaces what the canvas holds; drawing over it would
    // leave old pixels under a colour that is not opaque.
    fake("_ZN8SkCanvas9drawColorEj11SkBlendMode",
         [](Handle, uint32_t argb, int mode) { note("blend", argb, mode); });
    load().canvasClear(nullptr, 7);
    fake("_ZN8SkCanvas9drawColorEjN10SkXfermode4ModeE",
         [](Handle, uint32_t argb, int mode) { note("transfer", argb, mode); });
    load().canvasClear(nullptr, 7);
    fake("_ZN8SkCanvas5clearEj", [](Handle, uint32_t argb) { note("clear", argb); });
    load().canvasClear(nullptr, 7);
    EXPECT_EQ(takeCalls(), "blend 7 1 transfer 7 1 clear 7");
}

TEST_F(Bridges, everyGenerationConfiguresBitmaps) {
    const auto configure = [&](uint32_t version = release8) {
        const SkiaInterface skia = load(version);
        EXPECT_TRUE(skia.bitmapSetConfig(nullptr, skia.configA8, 7, 8, 9, 3));
        EXPECT_TRUE(skia.bitmapSetConfig(nullptr, skia.configARGB8888, 7, 8, 9, 3));
        return takeCalls();
    };
    constexpr auto setInfo = "_ZN8SkBitmap7setInfoERK11SkImageInfom";
    // From release8 the record begins with a pointer, null here and two words long, before width,
    // height, colour type and alpha type. The alpha format becomes colour type 1 and the other 4;
    // the 9 is the row size.
    fake(setInfo, [](Handle, const int* w, std::size_t row) {
        return note(w[0], w[1], w[2], w[3], w[4], w[5], row), true;
    });
    EXPECT_EQ(configure(), "0 0 7 8 1 3 9 0 0 7 8 4 3 9");
    EXPECT_EQ(refusalOf([&] { load().bitmapSetConfig(nullptr, 4, 1, 1, 0, 3); }),
              "Couldn't convert bitmap config to color type. Invalid bitmap config.");
    // Before release8 the record begins with the width. The platform's own conversion, faked as
    // ten times the config, shows that the configs are 1 and 5 here.
    fake(setInfo,
         [](Handle, const int* w, std::size_t row) { return note(w[0], w[1], w[2], w[3], row), true; });
    fake("_Z25SkBitmapConfigToColorTypeN8SkBitmap6ConfigE", [](int config) { return 10 * config; });
    EXPECT_EQ(configure(release8 - 1), "7 8 10 3 9 7 8 50 3 9");

    fake("_ZN8SkBitmap9setConfigENS_6ConfigEiij11SkAlphaType",
         [](Handle, int config, int w, int h, int row, int alpha) {
             return note(config, w, h, row, alpha), true;
         });
    EXPECT_EQ(configure(), "1 7 8 9 3 5 7 8 9 3");
    // The forms without an alpha type number the configs differently, 2 and 6, and return nothing,
    // so the table itself reports success.
    fake("_ZN8SkBitmap9setConfigENS_6ConfigEiij",
         [](Handle, int config, int w, int h, int row) { note(config, w, h, row); });
    EXPECT_EQ(configure(), "2 7 8 9 6 7 8 9");
    fake("_ZN8SkBitmap9setConfigENS_6ConfigEiii", [](Handle, int config, int, int, int) { note(config); });
    EXPECT_EQ(configure(), "2 6");
}

TEST_F(Bridges, readsTheRecordsOfEachRelease) {
    font.words[1] = 2;             // at byte 20: italic, or the weight 2
    font.words[3] = 600 | 5 << 16; // at byte 28
    // Before release6 the word at byte 20 is the style itself. From release6 the weight is read at
    // byte 28, where 600 counts as bold. From release8 it is at byte 20, where 599 does not, and
    // the slant 2 counts as italic.
    EXPECT_EQ(load(release6 - 1).typefaceGetStyle(&font), 2U);
    EXPECT_EQ(load(release6).typefaceGetStyle(&font), 1U);
    EXPECT_EQ(load(release8 - 1).typefaceGetStyle(&font), 1U);
    font.words[1] = 599 | 5 << 16 | 2 << 24;
    EXPECT_EQ(load(release8).typefaceGetStyle(&font), 2U);
    EXPECT_EQ(load(0xFFFFFFFF).typefaceGetStyle(&font), 2U);

    fake("_ZNK7SkPaint14getFontMetricsEPNS_11FontMetricsEf", [](Handle, float* record, float scale) {
        // Each number is its own index, so the results show which words were read. The buffer that
        // the table passes must have room for all 32.
        for (int i = 0; i < 32; ++i)
            record[i] = float(i);
        return scale;
    });
    const auto measure = [&](uint32_t version) {
        SkiaInterface::FontMetrics metrics;
        note(load(version).paintGetFontMetrics(nullptr, &metrics, 9));
        note(metrics.top, metrics.ascent, metrics.descent, metrics.bottom, metrics.leading);
        return takeCalls();
    };
    EXPECT_EQ(measure(release7 - 1), "9 0 1 2 3 4");
    EXPECT_EQ(measure(release7), "9 1 2 3 4 5");
    // Its mere presence makes release6 read the record that starts one word later.
    fake("_ZN7SkPaint24setDistanceFieldTextTEMPEb", [] { note("never called"); });
    EXPECT_EQ(measure(release6), "9 1 2 3 4 5");
}

TEST_F(Bridges, theLastReferenceDeletes) {
    const SkiaInterface skia = load();
    // Dropping the last strong reference still leaves a weak one, so the object must stay.
    FakeObject weaklyHeld{.weakCount = 2};
    FakeObject typeface;
    // Plain counted objects have no weak count; whatever stands in that place, here 7, must not
    // keep the canvas alive.
    FakeObject canvas{.weakCount = 7};
    skia.typefaceUnref(&weaklyHeld);
    skia.typefaceRef(&typeface);
    skia.typefaceUnref(&typeface);
    skia.refCntRef(&canvas);
    skia.refCntUnref(&canvas);
    EXPECT_EQ(takeCalls(), "");
    skia.typefaceUnref(&typeface);
    skia.refCntUnref(&canvas);
    EXPECT_EQ(takeCalls(), "deleted deleted");
}

TEST_F(Bridges, everyGenerationFindsFontsForScripts) {
    const auto find = [&](const char(&script)[5], uint32_t version = release8) {
        // Passes font as the base, which comes back with a reference of its own when no other font
        // is found. An empty result thus means that the base was returned and no noting fake was
        // called.
        return created(load(version).createTypefaceForScript(65, makeTag(script), &font, 1, 1));
    };
    const Texts warning{"TypefaceCreator: WARNING: Couldn't get typeface for script - 1281455214('Latn')"};
    constexpr auto getManager = "_ZN9SkFontMgr10RefDefaultEv";
    fake("_ZNK10SkTypeface13getFamilyNameEP8SkString", [](Handle, std::string& name) { name = "base"; });
    fake(getManager, [] { return OwnedObject(share(manager)); });
    fake("_ZNK9SkFontMgr25matchFamilyStyleCharacterEPKcRK11SkFontStylePS1_ii",
         [](Handle, const char* family, const FontStyle& style, const char** languages, int count,
            int character) { return share(font, family, style.weight, languages[0], count, character); });
    // Style 1, bold, is asked for as the weight 700. Latn leads to no search, so the base comes
    // back and a warning is logged.
    EXPECT_EQ(find("Zyyy"), "base 700 en 1 65");
    EXPECT_EQ(find("Latn"), "");
    EXPECT_EQ(log->lines, warning);

    fake(getManager, [] { return share(manager); });
    fake("_ZNK9SkFontMgr25matchFamilyStyleCharacterEPKcRK11SkFontStyleS1_j",
         [](Handle, const char*, const FontStyle&, const char* language, uint32_t character) -> Handle {
             return note(language, character), nullptr;
         });
    // The search is made but gives null, so here too the base comes back with a warning.
    EXPECT_EQ(find("Lana", release7), "th 65");
    EXPECT_EQ(log->lines.size(), 1U);
    fake(getManager, []() -> Handle { return nullptr; });
    EXPECT_EQ(find("Lana", release7), "");

    // Without a manager the family is found by character: 65 is 'A', which the fake makes the
    // family name.
    replaced[getManager] = nullptr;
    fake("_Z30SkGetFallbackFamilyNameForChariP8SkString",
         [](int character, std::string& name) { name = char(character); });
    fake("_ZN10SkTypeface14CreateFromNameEPKcNS_5StyleE",
         [](const char* name, int style) { return share(font, name, style); });
    // Returns null, yet Thai still gets the family that was found by character.
    fake("_Z25SkCreateTypefaceForScript11hb_script_"
         "tN10SkTypeface5StyleEN21SkPaintOptionsAndroid11FontVariantE",
         [](uint32_t, int, int) -> Handle { return nullptr; });
    EXPECT_EQ(find("Thai"), "A 1");
    EXPECT_EQ(find("Latn"), "");
    EXPECT_EQ(log->lines, warning);
    // Gets the script as a number: 1281455214 holds the four letters of Latn, a byte each.
    fake("_Z27SkCreateTypefaceForScriptNG11hb_script_"
         "tN10SkTypeface5StyleEN21SkPaintOptionsAndroid11FontVariantE",
         [](uint32_t script, int style, int variant) { return share(font, script, style, variant); });
    EXPECT_EQ(find("Latn"), "1281455214 1 1");
}

} // namespace Mirath::UIEngine::Skia
