// Widgets. Most tests are written in Java, as the package's users write.

#include "api/ui/widget_canvas.h"
#include "api/ui/widget_decorator.h"
#include "api/ui/widget_image.h"
#include "api/ui/widget_surface.h"
#include "api/vi/surface.h"
#include "testing/engine/allocation_count.h"
#include "testing/java_engine.h"
#include "testing/java_vm.h"

#include <gtest/gtest.h>
#include <optional>

ZEL_JAVA_TEST(Overrides, Overrides, areReachedByTheEngine)
ZEL_JAVA_TEST(Overrides, Overrides, ofACanvasAreReached)
ZEL_JAVA_TEST(Overrides, Overrides, ofAListenerGetTheVeryWidget)
ZEL_JAVA_TEST(Overrides, Overrides, leaveNoLocalReferenceBehind)

ZEL_JAVA_TEST(Keys, Keys, arriveAsTheyWereSent)
ZEL_JAVA_TEST(Keys, Keys, areOnlyLent)
ZEL_JAVA_TEST(Keys, Keys, passAListenerWithoutItsMethod)

ZEL_JAVA_TEST(Pictures, Pictures, ofAButtonFollowTheFocus)
ZEL_JAVA_TEST(Pictures, Pictures, ofAPageEqualAComposedOne)
ZEL_JAVA_TEST(Pictures, Pictures, ofACanvasAddUpFromPatchesAndOutliveIt)
ZEL_JAVA_TEST(Pictures, Pictures, ofARendererAreAskedForAgain)
ZEL_JAVA_TEST(Pictures, Pictures, areTakenInElevenForms)

ZEL_JAVA_TEST(Settings, Settings, reachTheirOwnProperties)
ZEL_JAVA_TEST(Settings, Settings, ofADecoratorOutliveTheWidget)
ZEL_JAVA_TEST(Settings, Settings, ofASurfaceOrderItsWidgets)
ZEL_JAVA_TEST(Settings, Settings, ofChildrenAndOwnLayersAgreeWithLists)
ZEL_JAVA_TEST(Settings, Settings, refuseBadInputAndChangeNothing)

ZEL_JAVA_TEST(WidgetLifetimeThreads, Lifetimes, whatAShownTreeHoldsSurvivesUntilItIsRemoved)
ZEL_JAVA_TEST(WidgetLifetimeThreads, Lifetimes, aChildThatLeftIsLetGoThoughAListenerThrows)
ZEL_JAVA_TEST(WidgetLifetimeThreads, Lifetimes, deletingWaitsForAMatrix)
ZEL_JAVA_TEST(WidgetLifetimeThreads, Lifetimes, handlersMayDeleteTheirWidget)

extern "C" void Java_com_corvane_android_sdk_zel_ui_QEJNI_QEWidget_1setPosition_1_1SWIG_13(JNIEnv*, jclass,
                                                                                           jlong, jobject,
                                                                                           jfloat, jfloat,
                                                                                           jfloat);

namespace {

using namespace Qenx;
using Mirath::System::DateTime;
using zel_testing::countAllocationsOfSteps;
using zel_testing::JavaEngine;

struct BlankCanvas final : WidgetCanvas {
    BlankCanvas() : WidgetCanvas({8, 8}, 0) {}
    void onDraw(jobject) override {}
};

struct IdleRenderer final : SurfaceRenderer {
    void onDraw(int) override {}
    void onCreateTexture(int) override {}
    void onDestroyTexture() override {}
};

struct TouchProbe final : UIEngine::TouchEventListener {
    bool onTouchEvent(const UIEngine::TouchEvent& event, UIEngine::Widget*) override {
        last = event;
        return true;
    }

    std::optional<UIEngine::TouchEvent> last;
};

TEST(Touches, PassThroughEachKindUnchanged) {
    const JavaEngine engine;
    UIEngine::TouchEvent touch(DateTime(11));
    touch.setEventTime(DateTime(22));
    touch.setPointers({{1, 2, 3, 4, 5, 6, 7, 8, 9, 10}, {2, 3, 1, 1, 0, 1, 1, 0, 0.5F, 1}});
    touch.setButtonState(1, true);
    touch.setButtonState(4, true);

    IdleRenderer renderer;
    Widget* const kinds[] = {new Widget({8, 8}), new BlankCanvas, new WidgetImage({8, 8}, 0),
                             new WidgetSurface({8, 8}, renderer)};
    for (Widget* const kind : kinds) {
        TouchProbe probe;
        const SmartPtr<UIEngine::Widget> widget = kind->getNative();
        SCOPED_TRACE(widget->getClassName());
        widget->setTouchListener(&probe);
        EXPECT_TRUE(widget->dispatchTouchEvent(touch));
        destroy(kind);
        EXPECT_EQ(widget->getTouchListener(), nullptr); // and the listener, which is not counted, is whole
        ASSERT_TRUE(probe.last);
        EXPECT_EQ(probe.last->getPointers(), touch.getPointers());
        EXPECT_EQ(probe.last->getTime(), DateTime(11));
        EXPECT_EQ(probe.last->getEventTime(), DateTime(22));
        for (int button = 1; button <= 5; ++button)
            EXPECT_EQ(probe.last->getButtonState(button), button == 1 || button == 4);
    }
}

TEST(Widgets, ShareTheFiltersOfADecorator) {
    const JavaEngine engine;
    Widget widget({8, 8});
    WidgetDecorator decorator(widget);
    const SmartPtr<UIEngine::Filter> none;
    const Filter filters[] = {Filter(none), Filter(none), Filter(none)};
    for (const Filter& filter : filters)
        decorator.addFilter(filter);
    decorator.removeFilter(filters[1]);
    decorator.removeFilter(0);
    ASSERT_EQ(decorator.getFilterCount(), 1U);
    EXPECT_EQ(decorator.getFilter(0).get(), filters[2].get());
    decorator.setFilterFrameBufferSize(3, 4);
    EXPECT_EQ(widget.getNative()->getRootLayer()->getFilterFrameBufferSize(), Vector2f(3, 4));
}

TEST(Widgets, AreMovedAndAskedWithNoAllocationOfTheBinding) {
    const JavaEngine engine;
    Widget handle({1, 1});
    const SmartPtr<UIEngine::Widget> behind = handle.getNative();
    const SmartPtr<UIEngine::Widget> plain(new UIEngine::Widget({1, 1}));
    plain->setWeakThis(plain);

    EXPECT_EQ(countAllocationsOfSteps([&](float x) {
                  Java_com_corvane_android_sdk_zel_ui_QEJNI_QEWidget_1setPosition_1_1SWIG_13(
                      engine.java.env(), nullptr, reinterpret_cast<jlong>(&handle), nullptr, x, 2, 3);
                  EXPECT_FALSE(behind->isFocusable());
              }),
              countAllocationsOfSteps([&](float x) {
                  plain->setPosition(Vector3f(x, 2, 3));
                  EXPECT_FALSE(plain->isFocusable());
              }));
    EXPECT_EQ(handle.getPosition3f(), Vector3f(100, 2, 3));
}

} // namespace
