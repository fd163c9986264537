/*
 * Checks which font a typeface gets for a family name and style, and how a font chosen by the user
 * takes the place of the default one. Typefaces are compared through describe, which shows the
 * family and whether weight or slant had to be made up. The UserFont tests build a small file tree
 * in a temporary folder and point the lookup at it, by its root or by a system property. Default
 * fonts are kept for the whole process, so a changed choice shows only after reinitDefaultFonts.
 */
#include "core/system/system_properties.h"
#include "platform/android/system_properties.h"
#include "testing/engine/refusal.h"
#include "testing/engine/system_fonts.h"
#include "testing/engine/text_label.h"
#include "testing/java_vm.h"
#include "ui/text/tests/replaced_operation.h"
#include "ui/text/typefaces/typeface_android.h"
#include "ui/text/typefaces/user_font.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace Mirath::UIEngine {

namespace {

using namespace zel_testing;
using System::refusalOf;
namespace fs = std::filesystem;

constexpr auto fontProperty = "persist.sys.flipfontpath";

// Family, and what is made up.
std::string describe(const Typeface& typeface) {
    // The cast throws for any other kind of typeface, which fails the test.
    const auto& font = dynamic_cast<const TypefaceAndroid&>(typeface);
    return font.getFamilyName() + (font.isFakeBold() ? " thickened" : "") +
           (font.isFakeItalic() ? " slanted" : "");
}

// Gives each test a folder that is removed with all its contents afterwards. The process id in its
// name keeps test processes that run side by side apart.
class UserFont : public testing::Test {
protected:
    UserFont() { fs::create_directories(root); }
    ~UserFont() override { fs::remove_all(root); }

    // Paths begin with a slash and are appended as strings, because joining an absolute path to an
    // fs::path would drop the root. The temporary stream closes at the end of its statement, so
    // the file is complete on return.
    void write(const std::string& path, const std::string& text) const {
        fs::create_directories(fs::path(root + path).parent_path());
        std::ofstream(root + path) << text;
    }

    const std::string root = testing::TempDir() + "zel_user_font_" + std::to_string(getpid());
};

} // namespace

TEST(Typefaces, comeByFamilyAndStyle) {
    const JavaVm vm;
    // Style 1 is bold, 2 italic and 3 both. Bold comes from a font of its own here, while the
    // slant is made up, so style 3 shows just the slant.
    const struct {
        const char* family;
        uint32_t style;
        const char* description;
    } cases[] = {{"", 0, "DejaVu Sans"},
                 {"", 2, "DejaVu Sans slanted"},
                 {"arial", 1, "DejaVu Sans"},
                 {"no such family", 3, "DejaVu Sans slanted"},
                 {"serif", 1, "DejaVu Serif"},
                 {"monospace", 0, "DejaVu Sans Mono"},
                 {"DejaVu Serif", 2, "DejaVu Serif slanted"}};
    std::set<uint32_t> ids;
    for (const auto& [family, style, description] : cases) {
        const auto typeface = makeTypeface(style, family);
        EXPECT_EQ(describe(*typeface), description);
        EXPECT_EQ(typeface->getStyle(), style);
        EXPECT_FALSE(typeface->isColor());
        EXPECT_EQ(typeface->getId(), makeTypeface(style, family)->getId());
        // The id differs from those of the earlier cases, though making the same typeface twice
        // gives the same one.
        EXPECT_TRUE(ids.insert(typeface->getId()).second);
    }
    // An id is built from the font and the style, so the way in which the font was asked for makes
    // no difference.
    EXPECT_EQ(makeTypeface(1, "DejaVu Sans")->getId(), makeTypeface(1, "")->getId());
}

TEST(Typefaces, theDefaultsAreMadeWholeOrNotAtAll) {
    {
        // Taken before the replacement, or the lambda would end up calling itself. It is captured
        // by reference, so it must be declared before the replacement and outlive it.
        const auto create = Skia::getSkiaInterface()->createTypefaceFromName;
        const ReplacedOperation noBold(&Skia::SkiaInterface::createTypefaceFromName,
                                       [&](const char* family, uint32_t style) {
                                           return style == Typeface::Bold ? nullptr : create(family, style);
                                       });
        // Style 0 fails too although its own font can be made, because all four are made before
        // any is stored.
        for (const uint32_t style : {0, 1})
            EXPECT_EQ(refusalOf([&] { makeTypeface(style, ""); }), "Couldn't create default typeface.");
    }
    // The platform fonts can be made again and are stored; it is the search for a user font that
    // now fails, for want of a Java VM.
    EXPECT_EQ(refusalOf([] { makeTypeface(1, ""); }), "getCurrentUserId, JNIEnv is NULL");
    // The fonts stored by the failed call are enough, so this one returns them without searching
    // again.
    EXPECT_EQ(describe(*makeTypeface(1, "")), "DejaVu Sans");
}

TEST(Typefaces, aHandleSurvivesBeingAssignedToItself) {
    // The handle is the only one to its font. An assignment that let go of the old font before
    // taking the new one would lose it here.
    Skia::SkiaTypeface only(Skia::getSkiaInterface()->createTypefaceFromFile(getFontPath("Serif").c_str()));
    const Skia::SkiaTypeface& same = only;
    only = same;
    EXPECT_EQ(only.getFamilyName(), "DejaVu Serif");
    EXPECT_NE(only, Skia::SkiaTypeface());
    EXPECT_EQ(Skia::SkiaTypeface(), Skia::SkiaTypeface());
}

// The older version looks below com.android.settings and the newer one in /data/app_fonts. The
// folder ends at the first # or line break, so "/new/last#a#b" gives "/new/last". User 100 gets
// the owner's font, user 5 has no file in the new place, and an empty name or "default" means no
// choice.
TEST_F(UserFont, isFoundByVersionAndUser) {
    const uint32_t older = Runtime::makeAndroidVersion(6, 0, 1);
    const uint32_t newer = Runtime::makeAndroidVersion(7, 0, 0);
    write("/data/data/com.android.settings/app_fonts/sans.loc", "/old/owner#Name\nmore");
    write("/data/user/5/com.android.settings/app_fonts/sans.loc", "/old/five\n");
    write("/data/app_fonts/0/sans.loc", "/new/owner");
    write("/data/app_fonts/99/sans.loc", "/new/last#a#b");
    write("/data/app_fonts/6/sans.loc", "#Name");
    write("/data/app_fonts/7/sans.loc", "default#Name");
    const std::tuple<uint32_t, int32_t, const char*> cases[] = {
        {older, 0, "/old/owner"}, {older, 5, "/old/five"},
        {newer, 0, "/new/owner"}, {newer, 100, "/new/owner"},
        {newer, 99, "/new/last"}, {newer, 5, ""},
        {newer, 6, ""},           {newer, 7, ""}};
    for (const auto& [version, user, folder] : cases)
        EXPECT_EQ(findUserFontFolder(version, user, root), folder) << user;

    // The property goes before the owner's file, which user 100 shares, but not before the file
    // that user 99 has.
    platform::setSystemProperty(fontProperty, "/chosen#Name");
    EXPECT_EQ(findUserFontFolder(newer, 100, root), "/chosen");
    EXPECT_EQ(findUserFontFolder(newer, 99, root), "/new/last");
}

TEST_F(UserFont, replacesTheDefaultOfNewTypefacesOnly) {
    const JavaVm vm;
    const auto before = makeTypeface(0, "");
    fs::copy_file(getFontPath("Serif"), root + "/DroidSans.ttf");
    fs::copy_file(getFontPath("Serif-Bold"), root + "/DroidSans-Bold.ttf");
    // Cut to 100 bytes, the bold file is no longer a readable font, so that weight has to stay
    // with the platform.
    fs::resize_file(root + "/DroidSans-Bold.ttf", 100);
    platform::setSystemProperty(fontProperty, root + "#Serif");
    // Setting the property changes nothing yet, since the defaults were stored when the first
    // typeface was made.
    EXPECT_EQ(describe(*makeTypeface(0, "")), "DejaVu Sans");

    TypefaceAndroid::reinitDefaultFonts();
    // "verdana" is one of the names that mean the default family, so it follows the user's choice.
    const auto chosen = makeTypeface(0, "verdana");
    EXPECT_EQ(describe(*chosen), "DejaVu Serif");
    EXPECT_EQ(describe(*makeTypeface(2, "")), "DejaVu Serif slanted");
    EXPECT_EQ(describe(*makeTypeface(1, "")), "DejaVu Sans");
    // The earlier typeface holds its own handle, so it keeps both its font and its id.
    EXPECT_NE(chosen->getId(), before->getId());
    EXPECT_EQ(static_cast<const TypefaceAndroid&>(*before).getSkiaTypeface().getFamilyName(), "DejaVu Sans");

    // The bold file now holds the regular font, so bold has to be made up as well as the slant.
    fs::copy_file(getFontPath("Serif"), root + "/DroidSans-Bold.ttf", fs::copy_options::overwrite_existing);
    TypefaceAndroid::reinitDefaultFonts();
    EXPECT_EQ(describe(*makeTypeface(3, "")), "DejaVu Serif thickened slanted");

    // The owner's choice is not that of other users.
    JNIEnv* const env = vm.env();
    const jclass manager = env->FindClass("android/app/ActivityManager");
    env->CallStaticVoidMethod(manager, env->GetStaticMethodID(manager, "setCurrentUser", "(I)V"), 5);
    EXPECT_EQ(vm.takeException(), "");
    TypefaceAndroid::reinitDefaultFonts();
    // User 5 has chosen nothing, so the platform font is back, with the id it had at first.
    EXPECT_EQ(makeTypeface(0, "")->getId(), before->getId());
    // A folder is not a font file, which gives null instead of an exception.
    EXPECT_EQ(TypefaceAndroid::createFromFile(root), nullptr);
}

} // namespace Mirath::UIEngine
