// How one surface comes after what another has uploaded. A driver is asked for its fences once in a process.

#include "platform/egl/driver_settings.h"
#include "platform/gles/call_capture.h"
#include "renderer/tests/surface.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <atomic>
#include <functional>
#include <thread>

using namespace Mirath::GraphicsEngine;
using namespace zel_testing;

namespace {

struct Driver {
    const char* name;
    std::set<std::string> missing;
    // What one surface calls after an upload, and another before it draws with that.
    std::string afterUpload;
    std::string beforeUse;

    friend void PrintTo(const Driver& driver, std::ostream* stream) { *stream << driver.name; }
};

// The calls that order the work of contexts, but for the question whether the GPU is through.
std::string listWaits(const std::function<void()>& action) {
    platform::GlCallCapture capture;
    action();
    std::string waits;
    for (const platform::GlCall& call : capture.take()) {
        const bool isQuestion = call.is("eglClientWaitSyncKHR") && call.arguments[2].number == 0;
        if (call.is("glFinish") || call.is("glFlush") ||
            (std::string_view(call.name).starts_with("egl") && !isQuestion))
            waits += std::string(call.name) + " ";
    }
    return waits;
}

class UploadFence : public testing::TestWithParam<Driver> {
protected:
    explicit UploadFence(const Driver& driver = GetParam()) : driver(driver) { setGPUBusy(true); }

    // A busy GPU never comes to the fences.
    void setGPUBusy(bool isBusy) {
        platform::DriverSettings settings;
        settings.missing = driver.missing;
        if (isBusy)
            settings.failures["eglClientWaitSyncKHR"] = 0;
        platform::setDriverSettings(settings);
    }

    const Driver driver;
    const RecordingLibrary recording;
};

const Driver drivers[] = {
    {"waitsOnTheGPU", {}, "eglCreateSyncKHR glFlush ", "eglWaitSyncKHR "},
    {"waitsOnTheProcessor", {"EGL_KHR_wait_sync"}, "eglCreateSyncKHR glFlush ", "eglClientWaitSyncKHR "},
    {"hasNoFences", {"EGL_KHR_fence_sync"}, "glFinish ", ""},
};

void draw(Surface& surface) {
    surface.use([&surface] { surface.scene.draw(); });
}

// Two surfaces that are to show the same picture. Nobody has uploaded it yet.
struct SharedPicture {
    SharedPicture() {
        draw(second); // the first one knows that it is not alone
        model.showTexture(makePicture(red));
        first.add(model.material);
        second.add(model.material);
    }

    Surface first;
    Surface second;
    Quad model{white};
};

} // namespace

INSTANTIATE_TEST_SUITE_P(Drivers, UploadFence, testing::ValuesIn(drivers),
                         [](const auto& info) { return info.param.name; });

TEST_P(UploadFence, letsOthersComeAfterANewTexture) {
    SharedPicture shared;
    Surface& first = shared.first;
    Surface& second = shared.second;
    EXPECT_EQ(listWaits([&] { draw(first); }), driver.afterUpload);
    EXPECT_EQ(listWaits([&] { draw(first); }), "");
    EXPECT_EQ(listWaits([&] { draw(second); }), driver.beforeUse);
    EXPECT_EQ(listWaits([&] { draw(second); }), "");
    EXPECT_EQ(second.draw(), red);
}

// Most buffers belong to one surface and change in every frame.
TEST_P(UploadFence, isMadeForABufferFromTheSecondSurfaceOn) {
    Surface first;
    Surface second;
    draw(first);
    draw(second);
    const SmartPtr<Quad> model = first.scene.addQuad(red, 0, 0, 10, 10);
    auto* const vertices = dynamic_cast<VertexBuffer*>(model->getGeometry()->getBuffer(0).get());
    EXPECT_EQ(listWaits([&] { draw(first); }), "");
    second.add(model->material)->setGeometry(model->getGeometry());
    EXPECT_EQ(listWaits([&] { draw(second); }), driver.afterUpload) << "sent again";
    EXPECT_EQ(listWaits([&] { draw(first); }), driver.beforeUse);
    vertices->invalidate();
    platform::GlCallCapture capture;
    EXPECT_EQ(listWaits([&] { draw(first); }), driver.afterUpload);
    const auto calls = capture.take();
    EXPECT_TRUE(std::ranges::any_of(calls, [](const auto& call) { return call.is("glBufferData"); }))
        << "the other may still draw with the old store";
    EXPECT_EQ(listWaits([&] { draw(second); }), driver.beforeUse);
    EXPECT_EQ(second.draw(), red);
}

// The one that comes after a surface that has ended is alone again.
TEST_P(UploadFence, isMissedByWhoMeetsABufferOfALaterSurface) {
    const SmartPtr<Quad> model(new Quad(red));
    {
        Surface former;
        former.add(model->material)->setGeometry(model->getGeometry());
        draw(former);
    }
    Surface present;
    present.add(model->material)->setGeometry(model->getGeometry());
    draw(present);
    dynamic_cast<VertexBuffer&>(*model->getGeometry()->getBuffer(0)).invalidate();
    EXPECT_EQ(listWaits([&] { draw(present); }), "");
    Surface beside;
    beside.add(model->material)->setGeometry(model->getGeometry());
    EXPECT_EQ(listWaits([&] { draw(beside); }), driver.afterUpload) << "sent again";
}

TEST_P(UploadFence, costsASingleSurfaceNothing) {
    Surface surface;
    const SmartPtr<Quad> quad = surface.scene.addQuad(white, 0, 0, 10, 10);
    EXPECT_EQ(listWaits([&] {
                  for (const Pixel& color : {red, green}) {
                      quad->showTexture(makePicture(color));
                      draw(surface);
                  }
              }),
              "");
}

TEST_P(UploadFence, goesWhenTheGPUHasPassedIt) {
    SharedPicture shared;
    Surface& first = shared.first;
    draw(first);
    setGPUBusy(false);
    EXPECT_EQ(first.draw(), red);
    draw(first);
    platform::GlCallCapture capture;
    draw(first);
    EXPECT_TRUE(std::ranges::none_of(capture.take(), [](const platform::GlCall& call) {
        return std::string_view(call.name).starts_with("egl");
    }));
}

// However many drawables show what was uploaded.
TEST_P(UploadFence, isAskedForOnceInAFrame) {
    SharedPicture shared;
    Surface& first = shared.first;
    for (int i = 1; i < 10; ++i)
        first.add(shared.model.material, float(12 * i));
    platform::GlCallCapture capture;
    for (int frame = 0; frame < 3; ++frame) {
        draw(first);
        const std::size_t questions = std::ranges::count_if(
            capture.take(), [](const platform::GlCall& call) { return call.is("eglClientWaitSyncKHR"); });
        EXPECT_EQ(questions, driver.missing.contains("EGL_KHR_fence_sync") ? 0U : 1U);
    }
}

// As it is without a render thread.
TEST_P(UploadFence, keepsNoSurfaceWaitingThatMustNot) {
    SharedPicture shared;
    Surface& second = shared.second;
    draw(shared.first);
    second.scene.render.waitsForOthers = false;
    const bool wouldWait = driver.beforeUse == "eglClientWaitSyncKHR ";
    EXPECT_EQ(second.draw(), wouldWait ? white : red);
    EXPECT_EQ(second.scene.render.leftOutForOthers, wouldWait);
    setGPUBusy(false);
    EXPECT_EQ(second.draw(), red);
    EXPECT_FALSE(second.scene.render.leftOutForOthers);
}

// Both surfaces ask for the same fence all the time, which is no reason to leave anything out.
TEST(UploadFenceThreads, disturbNoSurfaceThatMustNotWait) {
    SharedPicture shared;
    Surface& first = shared.first;
    Surface& second = shared.second;
    platform::DriverSettings busy;
    busy.failures["eglClientWaitSyncKHR"] = 0;
    platform::setDriverSettings(busy);
    draw(first);
    second.scene.render.waitsForOthers = false;
    std::atomic<bool> isDone = false;
    std::thread other([&] {
        while (!isDone)
            draw(first);
    });
    int leftOut = 0;
    for (int frame = 0; frame < 300; ++frame) {
        draw(second);
        leftOut += second.scene.render.leftOutForOthers ? 1 : 0;
    }
    isDone = true;
    other.join();
    EXPECT_EQ(leftOut, 0);
}
