#pragma once

// The rectangles as image layers that MovingLayers.java moves, on a surface with a render thread. UI thread.

#include "benchmark/frames/field.h"
#include "benchmark/table.h"
#include "jni/java_lookup.h"
#include "platform/window/native_window.h"
#include "testing/java_vm.h"
#include "testing/picture.h"

#include <chrono>

namespace benchmark {

class LayersInJava {
public:
    struct Settings {
        bool batching = false;
        bool partialRedraw = false;
        int count = rectangleCount;
        int windowWidth = width;
        int windowHeight = height;
    };

    // Returns with the first picture in the window.
    LayersInJava(const zel_testing::JavaVm& vm, const Settings& settings);
    ~LayersInJava();

    void add(int count);
    [[nodiscard]] Row makeRow(const std::string& name, int movingCount, const std::string& reference = {});
    [[nodiscard]] zel_testing::Picture getPicture() const;
    [[nodiscard]] std::uint64_t countFrames() const { return window->lastFrame().number; }

    // Turns the message loop for so long, and counts its messages.
    [[nodiscard]] int rest(std::chrono::milliseconds time) const;
    [[nodiscard]] std::int64_t getUsedJavaHeap() const;

private:
    JNIEnv* const env;
    const Mirath::Runtime::JavaLocalRef<jobject> layers;
    ANativeWindow* const window;
    int frame = 0;
};

} // namespace benchmark
