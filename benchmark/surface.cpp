// Frames of a thousand layers on a surface, from the change until it is in the window, beside plain OpenGL ES
// that also swaps.

#include "benchmark/frames/plain_field.h"
#include "benchmark/frames/shown_field.h"
#include "benchmark/group.h"
#include "testing/engine/layer_window.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

#include <algorithm>
#include <cstdio>
#include <list>

namespace benchmark {

namespace {

using namespace Mirath::UIEngine;
using zel_testing::Drawing;

constexpr const char* plainName = "plain OpenGL ES, a draw call for each";

// A window with one image layer for each rectangle, drawn by the engine in the given way. It also
// collects the surface's own statistics of each frame, which printPhases sums up after the
// measurement.
class LayerField {
public:
    LayerField(const char* name, Drawing drawing, bool partialRedraw)
        : name(name), stage({.width = width, .height = height, .drawing = drawing}) {
        stage.surface->setPartialUpdateEnabled(partialRedraw);
        // Partial redraw is set up in the first frame, which the fixture has begun, and after a suspension.
        stage.surface->suspend();
        stage.surface->resume();
        for (int i = 0; i < rectangleCount; ++i) {
            layers.push_back(stage.add<WidgetLayerImage>(getPosition(i), {rectangleSize, rectangleSize}));
            // The number goes into the bits from 12 upwards, so each layer has its own colour:
            // layer 1 gets 0xFF0010FF and layer 999 gets 0xFF3E70FF.
            layers.back()->setColor(Mirath::Image::Color(0xFF0000FF | uint32_t(i) << 12));
        }
        // The first picture with all layers is finished here, so its cost stays out of the
        // measured frames.
        stage.waitUntilDrawn();
    }

    [[nodiscard]] Row makeRow(int movingCount) {
        return {.name = name, .step = [this, movingCount] { drawFrame(movingCount); }};
    }

    // Prints the median of each phase over all frames so far, those of the warming-up round
    // included. The phases stand in the order of the headings in measureSurfaces. At least one
    // frame must have been drawn, as the middle element is read without a check.
    void printPhases() const {
        std::printf("  %-48s", name);
        for (const auto phase : {&FrameStatistics::redrawCanvasesRate, &FrameStatistics::uiSyncRate,
                                 &FrameStatistics::animationRate, &FrameStatistics::renderSyncRate,
                                 &FrameStatistics::renderingRate}) {
            std::vector<FrameStatistics> sorted = statistics;
            std::ranges::sort(sorted, {}, phase);
            // The statistics are rates a second, so the median is turned into a time: 2,000 a
            // second become 500 microseconds.
            std::printf("%12.0f", 1e6 / sorted[sorted.size() / 2].*phase);
        }
        std::printf("\n");
    }

private:
    [[nodiscard]] Vector2f getPosition(int layer) const {
        // Elements 3 and 7 are the x and y of the translation. The layers so follow the same path
        // as the plain rectangles, though in window units and without the projection.
        const Matrix4f place = getPlace(layer, frame);
        return {place[3], place[7]};
    }

    void drawFrame(int movingCount) {
        ++frame;
        for (int i = 0; i < movingCount; ++i)
            layers[std::size_t(i)]->setPosition(getPosition(i));
        // The step ends only when the frame is drawn, so the time covers the work of whichever
        // thread draws it.
        stage.waitUntilDrawn();
        statistics.push_back(stage.surface->getFpsInformation());
    }

    const char* const name;
    zel_testing::LayerWindow stage;
    std::vector<SmartPtr<WidgetLayerImage>> layers;
    std::vector<FrameStatistics> statistics; // of each frame
    int frame = 0;
};

void measureSurfaces(const std::string& title, int movingCount) {
    ShownField<PlainField> plain;
    // The plain row comes first and no row names a reference, so every ratio is to plain OpenGL
    // ES.
    std::vector<Row> table{plain.makeSwappingRow(plainName, movingCount)};
    // The rows point to their fields; a list never moves its elements when more are added.
    std::list<LayerField> fields;
    fields.emplace_back("render thread", Drawing::OnRenderThread, false);
    fields.emplace_back("render thread, partial redraw", Drawing::OnRenderThread, true);
    fields.emplace_back("timer", Drawing::OnTimer, false);
    fields.emplace_back("timer, partial redraw", Drawing::OnTimer, true);
    for (LayerField& field : fields)
        table.push_back(field.makeRow(movingCount));
    measure(title, table);

    std::printf("%-50s%12s%12s%12s%12s%12s\n", "Its phases, in microseconds", "canvases", "to visual",
                "animation", "to scene", "rendering");
    // The statistics are gathered by the steps, so this must come after measure.
    for (const LayerField& field : fields)
        field.printPhases();
}

const Group group("surface", "a thousand layers on a surface, with both controllers", [] {
    const zel_testing::JavaVm vm(zel_testing::JavaVm::Checks::Off);
    measureSurfaces("A surface's frame, idle", 0);
    measureSurfaces("A surface's frame, one moves", 1);
    measureSurfaces("A surface's frame, all move", rectangleCount);
});

} // namespace

} // namespace benchmark
