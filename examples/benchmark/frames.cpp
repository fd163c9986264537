// Frames of a thousand rectangles, drawn by the engine and by plain OpenGL ES code.

#include "examples/benchmark/frames/engine_field.h"
#include "examples/benchmark/frames/field.h"
#include "examples/benchmark/frames/plain_field.h"
#include "examples/benchmark/group.h"
#include "examples/benchmark/table.h"
#include "renderer/context/context_android_opengles2.h"
#include "testing/gl_window.h"

#include <memory>
#include <stdexcept>

namespace benchmark {

namespace {

// A field in a window and a context of its own, so that fields can take turns.
template <typename Field>
class ShownField {
public:
    // The field can be made only in the body, once the context is current, because its constructor
    // already needs OpenGL ES. That is why it is held by a pointer.
    explicit ShownField(const auto&... settings) {
        context.init();
        context.makeCurrent();
        field = std::make_unique<Field>(settings...);
    }
    ~ShownField() {
        // Another field's context may be current by now, and the field's objects can be deleted
        // only in their own.
        context.forceMakeCurrent();
        field.reset();
    }

    [[nodiscard]] zel_testing::Picture getPicture() {
        context.forceMakeCurrent();
        // Draws and reads back at once. Called before the first step, it shows the positions of
        // frame 0.
        field->draw();
        return zel_testing::readPixels(width, height);
    }

    [[nodiscard]] Row makeRow(const std::string& name, int movingCount) {
        // Relies on the context that prepare has made current, so the switch between fields is not
        // timed.
        const auto draw = [this, movingCount] {
            // Kept in the object and not reset, so every step moves the rectangles to the place of
            // a new frame.
            ++frame;
            for (int rectangle = 0; rectangle < movingCount; ++rectangle)
                field->move(rectangle, frame);
            field->draw();
            // Waits until the drawing is done; without it the time would cover little more than
            // queueing the commands.
            glFinish();
        };
        return {.name = name, .step = draw, .prepare = [this] { context.forceMakeCurrent(); }};
    }

private:
    // The order matters: the context needs the window, and the field, declared last, goes first.
    const zel_testing::NativeWindow window{width, height};
    Mirath::GraphicsEngine::ContextAndroidOpenGLES2 context{window.share()};
    std::unique_ptr<Field> field;
    int frame = 0;
};

constexpr EngineField::Settings variants[] = {
    {"engine", false, false},
    {"engine, batching", true, false},
    {"engine, partial redraw", false, true},
    {"engine, partial redraw and batching", true, true},
};

void measureFrames(const std::string& title, int movingCount) {
    ShownField<PlainField> plain;
    const zel_testing::Picture expected = plain.getPicture();
    std::vector<Row> rows{plain.makeRow("plain OpenGL ES", movingCount)};

    // Rows keep the address of their field, so the fields are held by pointers: a growing vector
    // would move them.
    std::vector<std::unique_ptr<ShownField<EngineField>>> fields;
    for (const EngineField::Settings& settings : variants) {
        fields.push_back(std::make_unique<ShownField<EngineField>>(settings));
        // A variant that draws something else would make its time meaningless, so this throws
        // before anything is measured.
        if (fields.back()->getPicture() != expected)
            throw std::runtime_error(std::string(settings.name) + " draws another picture");
        rows.push_back(fields.back()->makeRow(settings.name, movingCount));
    }
    measure(title, rows);
}

const Group group("frames", "a thousand rectangles, by the engine and by plain OpenGL ES", [] {
    measureFrames("A frame, idle", 0);
    measureFrames("A frame, one moves", 1);
    // The title promises all, and rectangleCount makes the inner loop of the step reach each
    // rectangle.
    measureFrames("A frame, all move", rectangleCount);
});

} // namespace

} // namespace benchmark
