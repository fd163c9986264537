// The kinds of layer and their listeners, from Java.

#include "testing/java_vm.h"

#include <gtest/gtest.h>

ZEL_JAVA_TEST(LayerKinds, LayerKinds, keepEachSettingApart)
ZEL_JAVA_TEST(LayerKinds, LayerKinds, patchACanvasAsIfItWereRedrawnWhole)
ZEL_JAVA_TEST(LayerKindsThreads, LayerKinds, changeBoneListenersDuringAnAnimation)
