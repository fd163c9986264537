// The wrong uses that random calls meet too seldom; see Sizes.java and InsideFrames.java.

#include "testing/java_vm.h"

#include <gtest/gtest.h>

ZEL_JAVA_TEST(Sizes, Sizes, areRefusedOrLeftOut)
ZEL_JAVA_TEST(Sizes, Sizes, ofTreesEndBeforeTheStackDoes)
ZEL_JAVA_TEST(Sizes, Sizes, ofAnimationGroupsEndBeforeTheStackDoes)

ZEL_JAVA_TEST(CallBacksInsideFrames, InsideFrames, cannotStopOrReenterTheFrame)
ZEL_JAVA_TEST(CallBacksInsideFrames, InsideFrames, mayDeleteTheirSurface)
ZEL_JAVA_TEST(CallBacksInsideFrames, InsideFrames, mayDeleteThemselvesAndTheirLayer)
