/*
 * Compares the whole text of what(), whose parts for kind, module and additional information are
 * joined by "; ", with an empty part dropped together with its label.
 */
#include "core/runtime/exception.h"
#include "core/system/exception.h"

#include <gtest/gtest.h>

namespace Mirath {

TEST(Exception, TextNamesKindModuleAndInformation) {
    EXPECT_STREQ(
        Runtime::Exception(3, "Can not acquire a mutex").what(),
        "Exception: Illegal state; Module: Core::Runtime; Additional information: Can not acquire a mutex");
    EXPECT_STREQ(Runtime::Exception(5, "").what(), "Exception: UndefinedException; Module: Core::Runtime");
    EXPECT_STREQ(System::Exception().what(), "Exception: UndefinedException; Module: Core::System");
}

TEST(Exception, EmptyNamesAreLeftOut) {
    struct Nameless : System::ExceptionBase {
        // Called from this constructor, where the overrides below are already in force; during the
        // base's constructor they would not be. The empty kind turns into UndefinedException, the
        // empty module disappears.
        Nameless() : ExceptionBase(7) { initMessage("text"); }
        std::string getKindName(unsigned) const override { return ""; }
        std::string getModuleName() const override { return ""; }
    };
    EXPECT_STREQ(Nameless().what(), "Exception: UndefinedException; Additional information: text");
}

} // namespace Mirath
