// The context, surfaces and plain layers. The tests themselves are written in Java, as the package's users write.

#include "testing/java_vm.h"

#include <gtest/gtest.h>

ZEL_JAVA_TEST(Surfaces, Surfaces, showTheirClearColor)
