/*
 * Gives a field its own window and OpenGL context and turns it into rows for a table. Every use of
 * the field from outside needs its context current: the constructor, the destructor, getPicture
 * and a row's prepare see to that. A row's step then moves some rectangles, draws and waits for
 * OpenGL. Rows hold a pointer to this object, so it must outlive them.
 */
#pragma once

// A field in a window and a context of its own, so that fields can take turns.

#include "benchmark/frames/field.h"
#include "benchmark/table.h"
#include "renderer/context/context_android_opengles2.h"
#include "renderer/gl_loader/gl.h"
#include "testing/gl_window.h"

#include <memory>

namespace benchmark {

template <typename Field>
class ShownField {
public:
    explicit ShownField(const auto&... settings) {
        context.init();
        context.makeCurrent();
        field = std::make_unique<Field>(settings...);
    }
    ~ShownField() {
        // Another field's context may be current by now, and the field's OpenGL objects must be
        // deleted in their own.
        context.forceMakeCurrent();
        field.reset();
    }

    [[nodiscard]] zel_testing::Picture getPicture() {
        context.forceMakeCurrent();
        field->draw();
        return zel_testing::readPixels(width, height);
    }

    // What was swapped last.
    [[nodiscard]] zel_testing::Picture getShown() const { return window.picture(); }

    [[nodiscard]] Row makeRow(const std::string& name, int movingCount, const std::string& reference = {}) {
        const auto draw = [this, movingCount] {
            ++frame;
            for (int rectangle = 0; rectangle < movingCount; ++rectangle)
                field->move(rectangle, frame);
            field->draw();
            // OpenGL may only queue the calls; waiting here puts the drawing itself into the
            // measured time.
            glFinish();
        };
        return {.name = name,
                .step = draw,
                .prepare = [this] { context.forceMakeCurrent(); },
                .reference = reference};
    }

    // For a comparison with surfaces, whose frames end in the window.
    [[nodiscard]] Row makeSwappingRow(const std::string& name, int movingCount) {
        Row row = makeRow(name, movingCount);
        // The capture copies the old step before the assignment replaces it, so the new step does
        // not call itself.
        row.step = [this, draw = row.step] {
            draw();
            context.swapBuffers();
        };
        return row;
    }

private:
    // The context is built from this window, so the window must be declared first.
    const zel_testing::NativeWindow window{width, height};
    Mirath::GraphicsEngine::ContextAndroidOpenGLES2 context{window.share()};
    std::unique_ptr<Field> field;
    int frame = 0;
};

} // namespace benchmark
