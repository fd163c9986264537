// The kinds of layer and their listeners, from Java.

#include "testing/java_vm.h"

#include <gtest/gtest.h>

ZEL_JAVA_TEST(Page, Page, equalsItsComposition)
ZEL_JAVA_TEST(Page, Page, equalsItsCompositionWhenRedrawnInParts)

ZEL_JAVA_TEST(LayerKinds, LayerKinds, keepEachSettingApart)
ZEL_JAVA_TEST(LayerKinds, LayerKinds, refuseBadInputAndChangeNothing)

ZEL_JAVA_TEST(LayerPictures, LayerPictures, comeFromBitmapsAndTextures)
ZEL_JAVA_TEST(LayerPictures, LayerPictures, areCutToTheContentRectangle)
ZEL_JAVA_TEST(LayerPictures, LayerPictures, patchACanvasAsIfItWereRedrawnWhole)
ZEL_JAVA_TEST(LayerPictures, LayerPictures, ofACanvasHaveAlphaUnlessTheirFormatHasNone)
ZEL_JAVA_TEST(LayerPictures, LayerPictures, ofARendererHaveAlphaUnlessTheirModeHasNone)
ZEL_JAVA_TEST(LayerPictures, LayerPictures, followTheirRenderer)

ZEL_JAVA_TEST(Cameras, Cameras, keepProjectionAndParametersTogether)
ZEL_JAVA_TEST(Cameras, Cameras, castRaysThroughTheirPixels)
ZEL_JAVA_TEST(Cameras, Cameras, drawIntoATextureThatALayerShows)

ZEL_JAVA_TEST(Texts, Texts, takeTheirTypeface)
ZEL_JAVA_TEST(Texts, Texts, castAShadowAndShowASelection)
ZEL_JAVA_TEST(Texts, Texts, standWhereTheirGravitySays)

ZEL_JAVA_TEST(LayerCallbackThreads, LayerCallbacks, mayThrowAndDeleteAnything)
ZEL_JAVA_TEST(LayerCallbackThreads, LayerCallbacks, mayDeleteTheirSurfaceInAScreenShot)
ZEL_JAVA_TEST(LayerCallbackThreads, LayerCallbacks, fallSilentWithTheirLayerButServeAnother)
ZEL_JAVA_TEST(LayerCallbackThreads, LayerCallbacks, liveAsLongAsTheirLayersHaveThem)
ZEL_JAVA_TEST(LayerCallbackThreads, LayerCallbacks, areReplacedAndDeletedDuringAnAnimation)
