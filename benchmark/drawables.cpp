// What the engine itself spends on a drawable in small and large scenes: the OpenGL ES functions do nothing.

#include "benchmark/frames/emptied_functions.h"
#include "benchmark/frames/engine_field.h"
#include "benchmark/frames/shown_field.h"
#include "benchmark/group.h"

#include <memory>
#include <utility>

namespace benchmark {

namespace {

void measureDrawables(const std::string& title, EngineField::Settings settings,
                      const std::vector<int>& counts = {1000, 10000, 50000}) {
    // The rows refer to the fields, so each is allocated separately: its address stays the same
    // while the vector grows.
    std::vector<std::unique_ptr<ShownField<EngineField>>> fields;
    std::vector<Row> rows;
    for (const int count : counts) {
        settings.count = count;
        auto& field = *fields.emplace_back(std::make_unique<ShownField<EngineField>>(settings));
        const std::string name = std::to_string(count) + " drawables";
        rows.push_back(field.makeRow(name + ", idle", 0));
        rows.back().units = count;
        // The smallest scene is the reference, here "1000 drawables, all move" for the default
        // counts. The text has to match that row's name.
        rows.push_back(field.makeRow(name + ", all move", count,
                                     std::to_string(counts.front()) + " drawables, all move"));
        rows.back().units = count;
        static_cast<void>(field.getPicture()); // the driver links the program
    }
    // Comes after the pictures, which need the real functions. As the last of the fields'
    // neighbours to be declared before measuring, it is destroyed before them, so they are torn
    // down with the functions loaded again.
    const EmptiedFunctions emptied;
    measure(title, rows);
}

const Group group("drawables", "the engine alone, for each drawable of small and large scenes", [] {
    measureDrawables("A drawable", {});
    measureDrawables("A drawable, batching", {.batching = true});
    measureDrawables("A drawable, partial redraw", {.partialRedraw = true});
    // The counts are half of the default ones, and each drawable gets a group number of its own.
    measureDrawables("A drawable in a batching group of its own", {.batching = true, .groupForEach = true},
                     {500, 5000, 25000});
});

} // namespace

} // namespace benchmark
