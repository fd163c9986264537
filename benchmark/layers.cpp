// What a tree of layers costs the UI thread, and one of their partners the thread that draws.

#include "benchmark/group.h"
#include "benchmark/table.h"
#include "testing/engine/layer_window.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"

namespace benchmark {

namespace {

using namespace Mirath::UIEngine;

constexpr std::size_t layerCount = 1000;

void measureLayers() {
    const zel_testing::JavaVm vm(zel_testing::JavaVm::Checks::Off);
    // With a timer no frame is drawn unless the message loop turns, so no render thread holds the lock.
    zel_testing::LayerWindow stage({.width = 400, .height = 250, .drawing = zel_testing::Drawing::OnTimer});
    std::vector<SmartPtr<WidgetLayerImage>> layers;
    for (std::size_t i = 0; i < layerCount; ++i)
        layers.push_back(stage.add<WidgetLayerImage>({float(i % 40 * 10), float(i / 40 * 10)}, {8, 8}));
    stage.waitUntilDrawn();

    const auto move = [&layers](std::size_t count) {
        for (std::size_t i = 0; i < count; ++i)
            layers[i]->setPosition(Vector2f(float(i % 40 * 10), float(i / 40 * 10)));
    };
    const auto synchronise = [&stage] { stage.surface->forceSynchronization(); };
    const SmartPtr<VisualLayer> partner = layers.front()->getVisualLayer();
    const auto search = [&stage] { static_cast<void>(stage.root().getLayerAtPoint({4, 4})); };
    measure(
        "1,000 image layers",
        {{"setPosition, the first of a layer in a frame", [&] { move(layerCount); }, synchronise, layerCount},
         {"synchronisation, one layer moved", synchronise,
          [&] {
              synchronise();
              move(1);
          }},
         {"synchronisation, all layers moved", synchronise, [&] { move(layerCount); }},
         {"the partner's synchronize, one layer moved", [&partner] { partner->synchronize(); },
          [&] {
              move(1);
              synchronise();
          }},
         {"getLayerAtPoint, the back-most", search, search}});
}

const Group group("layers", "1,000 image layers that move, are synchronised and are searched", measureLayers);

} // namespace

} // namespace benchmark
