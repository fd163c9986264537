// From Java to the window: a program moves a thousand image layers and waits until the frame is shown, beside
// plain OpenGL ES that draws and swaps the same picture.

#include "benchmark/application/layers_in_java.h"
#include "benchmark/application/plain_sprites.h"
#include "benchmark/frames/emptied_functions.h"
#include "benchmark/frames/shown_field.h"
#include "benchmark/group.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <stdexcept>
#include <unistd.h>

namespace benchmark {

namespace {

using namespace std::chrono_literals;
using zel_testing::JavaVm;

constexpr const char* callForEach = "plain OpenGL ES, a draw call for each";
constexpr const char* oneCall = "plain OpenGL ES, one draw call";

// Only in a process that has not drawn yet does this include the start of the engine and of the driver.
void measureStart(const JavaVm& vm) {
    const auto start = std::chrono::steady_clock::now();
    const LayersInJava first(vm, {.count = 1});
    const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - start;
    std::printf("\nFrom new QEContext to the first picture, of one image layer: %.0f ms\n", passed.count());
}

void measureMemory(const JavaVm& vm) {
    const auto getAllocated = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
    constexpr int added = 5000;
    LayersInJava layers(vm, {.windowWidth = 1, .windowHeight = 1}); // in which the driver keeps no triangles
    const auto javaBefore = double(layers.getUsedJavaHeap());
    const double before = getAllocated();
    layers.add(added);
    const double native = getAllocated() - before;
    std::printf("One image layer that is shown: %.0f bytes, and %.0f on Java's heap\n", native / added,
                (double(layers.getUsedJavaHeap()) - javaBefore) / added);
}

std::string readFirstLine(const std::filesystem::path& file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

// How often the engine's threads have gone to sleep. Java and the driver give theirs other names.
long countSleeps() {
    const std::string key = "voluntary_ctxt_switches:";
    long count = 0;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        if (thread.path().filename() == std::to_string(gettid()) ||
            readFirstLine(thread.path() / "comm") != readFirstLine("/proc/self/comm"))
            continue;
        std::ifstream status(thread.path() / "status");
        for (std::string line; std::getline(status, line);)
            count += line.starts_with(key) ? std::stol(line.substr(key.size())) : 0;
    }
    if (count == 0)
        throw std::runtime_error("The render thread was not found.");
    return count;
}

void measureRest(const JavaVm& vm) {
    const LayersInJava layers(vm, {});
    static_cast<void>(layers.rest(200ms)); // the last frame ends
    const std::uint64_t frames = layers.countFrames();
    const long sleeps = countSleeps();
    const int messages = layers.rest(1s);
    std::printf(
        "A second in which nothing moves: %d frames, %ld wake-ups of the render thread, %d messages\n",
        int(layers.countFrames() - frames), countSleeps() - sleeps, messages);
}

// After one step of each, which is the same frame.
void compare(const std::vector<Row>& rows,
             const std::function<zel_testing::Picture(std::size_t)>& pictureOf) {
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (rows[i].prepare)
            rows[i].prepare();
        rows[i].step();
        constexpr int rounding = 1;
        if (const auto same = samePicture(pictureOf(0), pictureOf(i), rounding); !same)
            throw std::runtime_error(rows[i].name + " draws another picture: " + same.message());
    }
}

void measureFrames(const JavaVm& vm, const std::string& title, int movingCount) {
    ShownField<PlainSprites> plain;
    ShownField<MergedPlainSprites> merged;
    LayersInJava layers[] = {
        {vm, {}}, {vm, {.batching = true}}, {vm, {.batching = true, .partialRedraw = true}}};
    const std::vector<Row> table{
        plain.makeSwappingRow(callForEach, movingCount), merged.makeSwappingRow(oneCall, movingCount),
        layers[0].makeRow("layers", movingCount, callForEach),
        layers[1].makeRow("layers, batching", movingCount, oneCall),
        layers[2].makeRow("layers, batching and partial redraw", movingCount, oneCall)};
    compare(table, [&](std::size_t row) {
        return row == 0 ? plain.getShown() : row == 1 ? merged.getShown() : layers[row - 2].getPicture();
    });
    measure(title, table);
}

// In a window of one pixel, the swap costs next to nothing too.
void measureGrowth(const JavaVm& vm) {
    LayersInJava few(vm, {.count = 1'000, .windowWidth = 1, .windowHeight = 1});
    LayersInJava many(vm, {.count = 10'000, .windowWidth = 1, .windowHeight = 1});
    std::vector<Row> table{few.makeRow("1,000 layers", 1'000), many.makeRow("10,000 layers", 10'000)};
    table[0].units = 1'000;
    table[1].units = 10'000;
    const EmptiedFunctions emptied;
    measure("The engine alone, all move, for each layer", table);
}

const Group group("application", "a thousand image layers from Java to the window, beside plain OpenGL ES",
                  [] {
                      const JavaVm vm(JavaVm::Checks::Off);
                      measureStart(vm);
                      measureMemory(vm);
                      measureRest(vm);
                      measureFrames(vm, "From Java to the window, all move", rectangleCount);
                      measureFrames(vm, "From Java to the window, one moves", 1);
                      measureGrowth(vm);
                  });

} // namespace

} // namespace benchmark
