/*
 * Checks that JNI misuse fails the test: the missing class leaves an exception pending, so the
 * second FindClass is reported.
 */
#include "testing/java_vm.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

TEST(JavaVm, FailsTheTestThatMisusesJni) {
    EXPECT_NONFATAL_FAILURE(
        {
            const zel_testing::JavaVm java;
            java.env()->FindClass("no/such/Class");
            java.env()->FindClass("java/lang/String");
            java.env()->ExceptionClear();
        },
        "exception pending");
}
