// benchmark [SECONDS]: prints how many frames a second the engine draws of a thousand rectangles, and how
// many plain OpenGL ES code does. Each figure takes that long to measure.

#include "examples/benchmark/engine_field.h"
#include "examples/benchmark/field.h"
#include "examples/benchmark/plain_field.h"
#include "renderer/context/context_android_opengles2.h"
#include "testing/gl_window.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

namespace benchmark {

// One column of figures for each, in the order of the headings that run prints.
constexpr int movingCounts[] = {0, 1, rectangleCount};

template <typename Field>
double getFrameRate(Field& field, int movingCount, double seconds) {
    using Clock = std::chrono::steady_clock;
    int frame = 0;
    const auto draw = [&] {
        ++frame;
        for (int rectangle = 0; rectangle < movingCount; ++rectangle)
            field.move(rectangle, frame);
        field.draw();
        glFinish();
    };
    // Ten untimed frames come first, so that one-time work does not lower the rate.
    for (int i = 0; i < 10; ++i)
        draw(); // until everything is uploaded

    // The counter also chooses the positions, and starts again so that it ends as the number of
    // timed frames.
    frame = 0;
    const Clock::time_point start = Clock::now();
    std::chrono::duration<double> passed{};
    while (passed.count() < seconds) {
        draw();
        // Read after each whole frame, so the rate uses the time that really passed: 61 frames in
        // 1.02 seconds give 59.8, not 61.
        passed = Clock::now() - start;
    }
    return frame / passed.count();
}

template <typename Field>
void measure(const char* name, Field& field, double seconds) {
    std::printf("%-40s", name);
    for (const int movingCount : movingCounts) {
        std::printf("%12.0f", getFrameRate(field, movingCount, seconds));
        // The line has no end yet, so without a flush a finished figure could stay in the buffer
        // during the next measurement.
        std::fflush(stdout);
    }
    std::printf("\n");
}

// What both draw must be the same.
template <typename Field>
zel_testing::Picture getPicture(Field& field) {
    field.draw();
    return zel_testing::readPixels(width, height);
}

void run(double seconds) {
    const zel_testing::NativeWindow window(width, height);
    Mirath::GraphicsEngine::ContextAndroidOpenGLES2 context(window.share());
    // Every field below is made, drawn and destroyed in this one context, so it has to be current
    // before the first of them.
    context.init();
    context.makeCurrent();

    // The widths of 40 and 12 repeat those in measure, which keeps the figures under their
    // headings.
    std::printf("%-40s%12s%12s%12s\n", "frames per second", "idle", "one moves", "all move");
    zel_testing::Picture expected;
    {
        // The block ends the field's life before the engine's fields begin, so its buffers and
        // program do not burden them. Only the picture is kept, as the measure for all others.
        PlainField field;
        expected = getPicture(field);
        measure("plain OpenGL ES", field, seconds);
    }
    const EngineField::Settings variants[] = {
        {"engine", false, false},
        {"engine, batching", true, false},
        {"engine, partial redraw", false, true},
        {"engine, partial redraw and batching", true, true},
    };
    for (const EngineField::Settings& settings : variants) {
        // Made anew on each round, so no variant profits from what another has uploaded.
        EngineField field(settings);
        // Compared before the timing, while the field still shows its first positions; a
        // difference ends the whole run.
        if (getPicture(field) != expected)
            throw std::runtime_error(std::string(settings.name) + " draws another picture");
        measure(settings.name, field, seconds);
    }
    // Comes after the last field is gone, since their destructors still need the context.
    context.makeDefaultCurrent();
}

} // namespace benchmark

int main(int argc, char** argv) {
    try {
        // Without an argument each figure takes one second. With three counts and five ways of
        // drawing, that makes 15 seconds and the warm-up.
        benchmark::run(argc > 1 ? std::atof(argv[1]) : 1);
        return 0;
    } catch (const std::exception& error) {
        // Failures, such as a picture that differs, end up here and give an exit code of 1.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
