// Frames of a thousand rectangles, drawn by the engine and by plain OpenGL ES code.

#include "benchmark/frames/engine_field.h"
#include "benchmark/frames/plain_field.h"
#include "benchmark/frames/shown_field.h"
#include "benchmark/group.h"

#include <memory>
#include <stdexcept>

namespace benchmark {

namespace {

constexpr const char* callForEach = "plain OpenGL ES, a draw call for each";
constexpr const char* oneCall = "plain OpenGL ES, one draw call";

// `reference` is the name of the row to compare with, so it has to repeat that name exactly. The
// batching variants are compared with batched drawing, the others with a call for each rectangle.
constexpr struct {
    const char* name;
    EngineField::Settings settings;
    const char* reference;
} variants[] = {
    {"engine", {}, callForEach},
    {"engine, batching", {.batching = true}, oneCall},
    {"engine, partial redraw", {.partialRedraw = true}, "engine"},
    {"engine, partial redraw and batching", {.batching = true, .partialRedraw = true}, "engine, batching"},
};

void measureFrames(const std::string& title, int movingCount) {
    ShownField<PlainField> plain;
    // Taken before anything is measured; the other fields have to show this picture.
    const zel_testing::Picture expected = plain.getPicture();
    std::vector<Row> rows{plain.makeRow(callForEach, movingCount)};
    const auto addRow = [&](auto& field, const std::string& name, const std::string& reference) {
        // The comparison has no tolerance, and a difference ends the group before its table is
        // measured, so times are compared for equal pictures.
        if (field.getPicture() != expected)
            throw std::runtime_error(name + " draws another picture");
        rows.push_back(field.makeRow(name, movingCount, reference));
    };

    ShownField<MergedPlainField> merged;
    addRow(merged, oneCall, callForEach);
    // Rows keep referring to their fields, and separate allocation keeps those in place as the
    // vector grows.
    std::vector<std::unique_ptr<ShownField<EngineField>>> fields;
    for (const auto& [name, settings, reference] : variants)
        addRow(*fields.emplace_back(std::make_unique<ShownField<EngineField>>(settings)), name, reference);
    measure(title, rows);
}

// Each call builds its fields anew, so no table starts from rectangles that another has moved.
const Group group("frames", "a thousand rectangles, by the engine and by plain OpenGL ES", [] {
    measureFrames("A frame, idle", 0);
    measureFrames("A frame, one moves", 1);
    measureFrames("A frame, all move", rectangleCount);
});

} // namespace

} // namespace benchmark
