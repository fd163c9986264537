// Filters, geometry generators, the frame-rate indicator and typefaces, from Java.

#include "testing/java_vm.h"

#include <gtest/gtest.h>

ZEL_JAVA_TEST(Filters, Filters, areDrawnClonedAndAnimated)
ZEL_JAVA_TEST(Filters, Filters, keepTheirPassesAndProperties)

ZEL_JAVA_TEST(Generators, Generators, clipWithAShapeFromJava)
ZEL_JAVA_TEST(Generators, Generators, comeFromTheFactory)
ZEL_JAVA_TEST(Generators, Generators, refuseBadInput)
ZEL_JAVA_TEST(GeneratorThreads, Generators, liveAsLongAsTheirLayersHaveThem)

ZEL_JAVA_TEST(IndicatorThreads, Indicators, paintAnOverlay)
ZEL_JAVA_TEST(IndicatorThreads, Indicators, hearOfFramesWhileTheyAreInstalled)

ZEL_JAVA_TEST(Typefaces, Typefaces, areSharedUntilTheyAreReset)
