// The context, surfaces and plain layers. Most tests are written in Java, as the package's users write.

#include "api/vi/context.h"
#include "api/vi/conversions.h"
#include "api/vi/layer.h"
#include "core/system/color.h"
#include "testing/engine/allocation_count.h"
#include "testing/java_engine.h"
#include "testing/java_vm.h"

#include <cstdlib>
#include <functional>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

// Runs Java test methods under gtest and adds tests in C++ for what Java can't easily observe: the
// delete queue, JNI calls, native widget focus, the VM's fatal errors, filters and colour
// conversion. The macro lines only name a suite, a Java class and a method, so a Java class may
// appear under two suites. Most of the C++ tests make a JavaEngine first and let it outlive the
// surfaces and layers they create. They then act through the binding's classes and check the
// result on the native objects beneath.
ZEL_JAVA_TEST(Contexts, Contexts, needALooperAndAnAttachedThread)
ZEL_JAVA_TEST(Contexts, Contexts, keepTheirProviderForTheRenderer)
ZEL_JAVA_TEST(Contexts, Contexts, giveTheConfigurationToTheWindow)
ZEL_JAVA_TEST(Contexts, Contexts, moveASurfaceToAnotherWindowAndOffScreen)

ZEL_JAVA_TEST(Surfaces, Surfaces, showTheFirstScreenAfterItsVariablesAreGone)
ZEL_JAVA_TEST(Surfaces, Surfaces, limitTheirBackgroundThreads)
ZEL_JAVA_TEST(Surfaces, Surfaces, keepTheirSettings)
ZEL_JAVA_TEST(Surfaces, Surfaces, drawNothingWhileSuspended)
ZEL_JAVA_TEST(Surfaces, Surfaces, holdTheirAnimationsStill)
ZEL_JAVA_TEST(Surfaces, Surfaces, passOnWhatPacesTheirFrames)
ZEL_JAVA_TEST(Surfaces, Surfaces, ownTheirRootAndCamera)
ZEL_JAVA_TEST(WindowPictureThreads, WindowPictures, areCopiedOnceThereIsOne)
ZEL_JAVA_TEST(WindowPictures, WindowPictures, areFreedWithADroppedSurface)
ZEL_JAVA_TEST(WindowPictures, WindowPictures, areSavedOrTheFailureIsTold)

ZEL_JAVA_TEST(ChangesAtRest, ChangesAtRest, reachTheWindow)

ZEL_JAVA_TEST(Layers, Layers, haveAPropertyForEachSetter)
ZEL_JAVA_TEST(Layers, Layers, turnAsThreeMatricesDo)
ZEL_JAVA_TEST(Layers, Layers, stackAsAListDoes)
ZEL_JAVA_TEST(Layers, Layers, areFoundAndMeasured)
ZEL_JAVA_TEST(Layers, Layers, forgetAWidgetThatHasEnded)
ZEL_JAVA_TEST(Layers, Layers, shareWhatTheyAreDrawnWith)
ZEL_JAVA_TEST(Layers, Layers, refuseBadInputAndChangeNothing)

ZEL_JAVA_TEST(ScreenShots, ScreenShots, comeInElevenForms)
ZEL_JAVA_TEST(ScreenShots, ScreenShots, fillBitmapsOfAnyWidth)
ZEL_JAVA_TEST(ScreenShots, ScreenShots, clipOnlyWithAStencilBuffer)

ZEL_JAVA_TEST(Listeners, Listeners, hearOfSizesAndFrames)
ZEL_JAVA_TEST(Listeners, Listeners, hearOfAnimations)
ZEL_JAVA_TEST(Listeners, Listeners, hearOfRays)
ZEL_JAVA_TEST(Listeners, Listeners, getBackgroundTextures)
ZEL_JAVA_TEST(Listeners, Listeners, mayThrowAndDeleteAnything)
ZEL_JAVA_TEST(ListenerThreads, Listeners, mayDeleteAnythingInAFrame)

ZEL_JAVA_TEST(LifetimeThreads, Lifetimes, whatAShownTreeHoldsSurvives)
ZEL_JAVA_TEST(LifetimeThreads, Lifetimes, whatIsRemovedEndsOnTheUiThread)
ZEL_JAVA_TEST(Lifetimes, Lifetimes, whatIsDroppedEndsBeforeItFillsTheMemory)

TEST(Lifetimes, droppedPhotosFitIntoASmallHeap) {
    ::setenv("JAVA_TOOL_OPTIONS", "-Xmx64m", 1);
    // A VM reads JAVA_TOOL_OPTIONS when it is created, so the limit of 64 MiB must be set before
    // this line. The variable stays set for the rest of the process.
    zel_testing::JavaVm().runWhole("Lifetimes", "droppedPhotosFitIntoASmallHeap");
}

ZEL_JAVA_TEST(LifetimeThreads, Lifetimes, aCollectedLayerIsUsableUntilItEnds)
ZEL_JAVA_TEST(LifetimeThreads, Lifetimes, whatAnAttachedThreadMakesBelongsToTheUiThread)
ZEL_JAVA_TEST(LifetimeThreads, Lifetimes, aSurfaceIsKeptWhileItHasAWindow)
ZEL_JAVA_TEST(LifetimeThreads, Lifetimes, aSurfacesEndTellsItsAnimations)
ZEL_JAVA_TEST(LifetimeThreads, Lifetimes, anUnansweredRequestKeepsNoSurfaceAlive)

extern "C" void Java_com_corvane_android_sdk_zel_vi_QEJNI_QELayer_1setPosition_1_1SWIG_13(JNIEnv*, jclass,
                                                                                          jlong, jobject,
                                                                                          jfloat, jfloat,
                                                                                          jfloat);

namespace {

using namespace Qenx;
using zel_testing::countAllocationsOfSteps;
using zel_testing::JavaEngine;

// Has its end run by a deleter that keeps a plain pointer to it, so it must stay at one address
// until that end has run. The objects here are locals of the test, and an end frees nothing but
// only runs the given function.
struct Queued {
    explicit Queued(std::function<void()> end) : end(std::move(end)) {}

    const std::function<void()> end;
    ContextBoundDeleter deleter{this, [](void* self) { static_cast<Queued*>(self)->end(); }};
};

// Three ends are queued by another thread and run later by this one. The first end lets two more
// objects go: one from a further thread, which joins the back of the queue, and one from this
// thread, which ends at once. So the expected order is a, w, z and l, with nothing from the
// failing end between w and z.
TEST(DeleteQueueThreads, EndsObjectsInOrderAndOutsideItsLock) {
    const JavaEngine engine;
    std::string order;
    Queued atOnce([&] { order += 'a'; });
    Queued late([&] { order += 'l'; });
    // As a surface does, whose render thread lets a layer go while it is waited for.
    Queued waiting([&] {
        // This join would never return if the queue held its lock while it runs an end, because
        // the new thread needs the queue to release its object.
        std::thread([&] { late.deleter.release(); }).join();
        atOnce.deleter.release();
        order += 'w';
    });
    // Its exception must not keep those queued behind it from ending.
    Queued failing([] { throw std::runtime_error("a failing end"); });
    Queued last([&] { order += 'z'; });

    std::thread([&] {
        for (Queued* const object : {&waiting, &failing, &last})
            object->deleter.release();
    }).join();
    // The releasing thread has been joined, so the string can be read without a race; it is empty
    // because that thread only queued the ends.
    EXPECT_EQ(order, "");
    EXPECT_TRUE(engine.java.runUntil([&] { return order.size() == 4; }));
    EXPECT_EQ(order, "awzl");
}

// Counts the allocations of the same move twice, once on a plain engine layer and once through the
// exported JNI function, and expects equal numbers.
TEST(Layers, AreMovedWithNoAllocationOfTheBindingAndNoCallIntoJava) {
    const JavaEngine engine;
    VILayer layer;
    JNIEnv* const env = engine.java.env();
    // Any other function ends the program.
    JNINativeInterface_ onlyTheCheck{};
    onlyTheCheck.ExceptionCheck = [](JNIEnv*) -> jboolean { return JNI_FALSE; };
    const auto move = [&](float x) {
        Java_com_corvane_android_sdk_zel_vi_QEJNI_QELayer_1setPosition_1_1SWIG_13(
            env, nullptr, reinterpret_cast<jlong>(&layer), nullptr, x, 2, 3);
    };

    UIEngine::WidgetLayer plain;
    const std::size_t ofEngine =
        countAllocationsOfSteps([&](float x) { plain.setPosition(Vector3f(x, 2, 3)); });
    // The table with a single function is in place only while the export is counted. The real one
    // must be back before anything else uses this environment, such as the destructors at the end
    // of the test.
    const auto* const functions = std::exchange(env->functions, &onlyTheCheck);
    const std::size_t ofExport = countAllocationsOfSteps(move);
    env->functions = functions;
    EXPECT_EQ(ofExport, ofEngine);
    // Shows that the counted calls did reach the layer: the last step is expected to have passed
    // 100 as x.
    EXPECT_EQ(layer.getPosition3f(), Vector3f(100, 2, 3));
}

TEST(Surfaces, GiveTheFocusBackToTheTopWidgetThatHadIt) {
    const JavaEngine engine;
    VISurface surface({8, 8}, {});
    UIEngine::Screen& screen = surface.getNative()->getRootScreen();
    const auto addWidget = [](UIEngine::Widget& parent) {
        const SmartPtr<UIEngine::Widget> widget(new UIEngine::Widget({4, 4}));
        widget->setFocusable(true);
        parent.addWidget(widget);
        return widget;
    };
    const auto first = addWidget(screen);
    const auto top = addWidget(screen);
    // Lies inside the top widget and not directly in the screen, which is why the surface counts
    // two widgets and not three.
    const auto inner = addWidget(*top);
    EXPECT_EQ(surface.getWidgetsCount(), 2U);

    inner->setFocus();
    surface.setFocus(false);
    EXPECT_FALSE(screen.isInFocus() || top->isInFocus() || inner->isInFocus());
    surface.setFocus(true);
    EXPECT_TRUE(top->isInFocus());

    surface.setFocus(false);
    // The test's own pointer keeps the removed widget alive, so that it can still be asked for its
    // focus below.
    screen.removeWidget(top);
    surface.setFocus(true);
    EXPECT_FALSE(screen.isInFocus() || top->isInFocus() || first->isInFocus()); // until the next arrow key
}

TEST(SurfacesDeathTest, ReportAFailedFrameAsAFatalErrorOfTheVm) {
    // In this style gtest starts the test program anew for the dying statement instead of only
    // forking, which matters in a process that may already have threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto fail = [] {
        // A death test compares its pattern with stderr alone, so stdout is pointed there before
        // the VM starts.
        dup2(STDERR_FILENO, STDOUT_FILENO); // where the VM reports
        const JavaEngine engine;
        const VISurface surface({8, 8}, {});
        surface.getNative()->getAtTerminateCallback()->onTerminate("the renderer fails");
    };
    EXPECT_DEATH(fail(), "FATAL ERROR in native method: the renderer fails");
}

TEST(Layers, ShareTheirFilters) {
    const JavaEngine engine;
    VILayer layer;
    const SmartPtr<UIEngine::Filter> none;
    const Filter filters[] = {Filter(none), Filter(none), Filter(none)};
    for (const Filter& filter : filters)
        layer.addFilter(filter);
    // Index 3 is one past the end and must change nothing. Then the filter at 1 goes by value and
    // the one at 0 by index, so the count runs 3, 3, 2, 1 and the third filter is left.
    layer.removeFilter(3);
    layer.removeFilter(filters[1]);
    layer.removeFilter(0);
    ASSERT_EQ(layer.getFilterCount(), 1U);
    EXPECT_EQ(layer.getFilter(0).get(), filters[2].get());
    layer.removeAllFilters();
    EXPECT_EQ(layer.getFilterCount(), 0U);

    layer.setFilterFrameBufferSize(3, 4);
    EXPECT_EQ(layer.getNative()->getFilterFrameBufferSize(), Vector2f(3, 4));
    layer.resetFilterFrameBufferSize();
    EXPECT_EQ(layer.getNative()->getFilterFrameBufferSize(), layer.getSize());
}

TEST(Colors, ComeBackAsTheyWentIn) {
    for (std::uint32_t byte = 0; byte < 256; ++byte) {
        // Each channel takes all 256 values once, and the four differ from each other, so swapped
        // channels would show. For byte 1 the colour is 0x01FE540E.
        const std::uint32_t argb = byte << 24 | (255 - byte) << 16 | (byte ^ 0x55) << 8 | (byte ^ 0x0F);
        ASSERT_EQ(JavaWrapper::colorToARGB(Mirath::Image::Color(argb).toVector4f()), argb);
    }
    // Input outside the range from 0 to 1: half gives 0x7F in red, minus one and NaN give 0, and
    // an alpha of 2 gives 0xFE, the low byte of 510.
    EXPECT_EQ(JavaWrapper::colorToARGB({0.5F, -1, std::nanf(""), 2}), 0xFE7F0000);
}

} // namespace
