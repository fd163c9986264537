// What an application does most with layers, from Java and beside the same from C++.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "jni/java_lookup.h"
#include "testing/engine/layer_window.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <functional>
#include <vector>

namespace benchmark {

namespace {

using namespace Mirath::UIEngine;
using namespace Qenx::JavaWrapper;

constexpr int side = 256;
constexpr int layerCount = 1'000;

constinit JavaClass callsClass("LayerCalls");

// The same as LayerCalls.java, on the engine's objects.
class EngineLayers {
public:
    EngineLayers() {
        // All start at the same spot; move spreads them out before they are measured or shown
        // apart.
        for (int i = 0; i < layerCount; ++i)
            layers.push_back(stage.add<WidgetLayerImage>({0, 0}, {4, 4}));
    }

    void move() {
        // Flips between 0 and 1, so that each call really changes every x and never repeats the
        // last position.
        turn ^= 1;
        for (int i = 0; i < layerCount; ++i)
            layers[std::size_t(i)]->setPosition(Vector2f(float(i % 40 * 6 + turn), float(i / 40 * 6)));
    }

    void draw() { stage.waitUntilDrawn(); }

    void moveAndDraw() {
        move();
        draw();
    }

    void makeAndDelete() {
        for (int i = 0; i < layerCount; ++i) {
            // The pointer goes out of scope at the end of each round, after the layer has left the
            // root, so its deletion is timed too. Nothing is drawn in between.
            const SmartPtr<WidgetLayer> layer(new WidgetLayer);
            stage.root().addLayer(layer);
            stage.root().removeLayer(layer);
        }
    }

private:
    zel_testing::LayerWindow stage{{.width = side, .height = side}};
    std::vector<SmartPtr<WidgetLayerImage>> layers;
    int turn = 0;
};

const Group group("vi", "layers from Java, beside the same from C++", [] {
    // Must outlive the Java reference and the engine's window below, hence the first place in the
    // block.
    const zel_testing::JavaVm vm(zel_testing::JavaVm::Checks::Off);
    JNIEnv* const env = vm.env();
    const jmethodID constructor = JavaMethod(callsClass, "<init>", "(II)V").get(env);
    const auto java = checkedRef(env, env->NewObject(callsClass.get(env), constructor, side, layerCount));
    const auto inJava = [&](const char* method) {
        // Captures env and the Java object by reference, so these functions may run only inside
        // this block, as they do in measure. The method's id is looked up once, ahead of the
        // timing.
        return [&, id = JavaMethod(callsClass, method, "()V").get(env)] {
            env->CallVoidMethod(java.get(), id);
            throwIfJavaExceptionPending(env);
        };
    };
    EngineLayers engine;

    // Each step finds both surfaces at rest.
    const auto drawBoth = [&, drawJava = inJava("draw")] {
        // Draws both whichever row follows, so that a frame still due on one surface cannot slow
        // the steps of the other.
        engine.draw();
        drawJava();
    };
    // Both rows get the same units, which turn the time of a step into the time of one operation;
    // for moveAndDraw the operation is a whole frame.
    const auto compare = [&](const char* title, void (EngineLayers::*native)(), const char* method,
                             double units) {
        measure(
            title,
            {{.name = "C++", .step = std::bind_front(native, &engine), .prepare = drawBoth, .units = units},
             {.name = "Java", .step = inJava(method), .prepare = drawBoth, .units = units}});
    };
    compare("setPosition on 1,000 shown layers, for each", &EngineLayers::move, "move", layerCount);
    compare("Frames that move 1,000 layers, one after the other", &EngineLayers::moveAndDraw, "moveAndDraw",
            1);
    compare("Making, adding, removing and deleting a layer", &EngineLayers::makeAndDelete, "makeAndDelete",
            layerCount);
    // Called once all measurements are done and while the reference is still held.
    inJava("close")();
});

} // namespace

} // namespace benchmark
