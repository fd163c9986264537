// Surfaces beside and after each other that show the same objects. ZEL_SEED chooses another run of the random
// one, ZEL_SECONDS a longer one.

#include "testing/run_settings.h"
#include "ui/frame/tests/stage.h"
#include "ui/widget_layers/tests/random_tree.h"

namespace Mirath::UIEngine {

namespace {

// One surface after the other, each with the layers that the one before has left.
class Place {
public:
    Place(SharedObjects& shared, unsigned seed) : tree(shared, seed), shared(shared) {}

    void open(const SurfaceOptions& newOptions) {
        options = newOptions;
        stage.emplace(options);
        stage->surface->setPartialUpdateEnabled(true); // the picture that is made anew is drawn as a whole
        tree.setRoot(stage->root());
    }

    // Returns what it showed, which may go on anywhere.
    std::vector<Layer> close(bool emptiesTree) {
        std::vector<Layer> shown;
        for (std::size_t i = 0; i < stage->root().getLayersCount(); ++i)
            shown.push_back(stage->root().getLayer(i));
        if (emptiesTree)
            stage->root().removeAllLayers();
        stage.reset();
        return shown;
    }

    void resize(int width, int height) {
        options.width = width;
        options.height = height;
        if (!options.offscreen)
            stage->window->setSize(width, height);
        stage->surface->setSize({float(width), float(height)});
    }

    // Whether it shows something else than the last time.
    bool expectSameAsAnew() {
        tree.settle();
        const Picture shown = draw(*stage, tree.layers);
        LayerWindow anew(options);
        TreeCopy(shared.stock).copyChildren(stage->root(), anew.root());
        EXPECT_TRUE(samePicture(draw(anew, {}), shown))
            << (options.offscreen ? "off-screen" : "in a window")
            << (options.drawing == Drawing::OnTimer ? ", on the timer" : ", on a render thread");
        return std::exchange(last, shown) != shown;
    }

    RandomTree tree;

private:
    Picture draw(LayerWindow& window, const std::vector<Layer>& layers) const {
        const Picture drawn = drawAtRest(window, layers);
        return options.offscreen ? shoot(window.root()) : drawn;
    }

    SharedObjects& shared;
    SurfaceOptions options;
    std::optional<LayerWindow> stage;
    Picture last;
};

class Town {
public:
    explicit Town(unsigned seed) : dice(seed) {
        for (unsigned i = 0; i < 4; ++i) {
            places.push_back(std::make_unique<Place>(shared, seed + i));
            open(*places.back(), i);
            places.back()->tree.fill();
        }
    }

    // Returns how many surfaces show another picture than before.
    int playRound() {
        for (int step = 0; step < 100; ++step) {
            dice.oneOf(places)->tree.change();
            if (dice.oneIn(8))
                vm.runFor(1ms);
            if (dice.oneIn(16))
                places[dice.below(3)]->resize(40 + int(dice.below(30)), 40 + int(dice.below(30)));
            if (dice.oneIn(50))
                replace(dice.below(places.size()));
        }
        return int(
            std::ranges::count_if(places, [](const auto& place) { return place->expectSameAsAnew(); }));
    }

private:
    // Three windows, and the last one off-screen.
    void open(Place& place, std::size_t index) {
        place.open(
            {.drawing = dice.oneIn(3) ? Drawing::OnTimer : Drawing::OnRenderThread, .offscreen = index == 3});
    }

    void replace(std::size_t index) {
        Place& place = *places[index];
        const std::vector<Layer> shown = place.close(dice.oneIn(2));
        open(place, index);
        for (const Layer& layer : shown)
            place.tree.moveTo(dice.oneOf(places)->tree, layer);
        place.tree.fill();
    }

    const zel_testing::JavaVm vm;
    Dice dice;
    SharedObjects shared;
    std::vector<std::unique_ptr<Place>> places;
};

// Its first drawing ends when the test says so, or when the test waits for it.
struct HeldRenderer : ColorRenderer {
    HeldRenderer() : ColorRenderer({0, 0, 0, 255}) {}

    void draw() override {
        entered = true;
        for (int left = 30'000; left > 0 && !released; --left)
            std::this_thread::sleep_for(1ms);
        gaveUp = !released;
        ColorRenderer::draw();
    }

    std::atomic<bool> entered = false;
    std::atomic<bool> released = false;
    std::atomic<bool> gaveUp = false;
};

} // namespace

TEST(SurfacesTogetherThreads, ShowWhatASurfaceShowsThatIsMadeAnew) {
    const auto seed = unsigned(readSetting("ZEL_SEED", 1));
    Town town(seed);
    const Duration start = Duration::monotonicNow();
    const auto isWithin = [start](int seconds) {
        return Duration::monotonicNow() < start + Duration::fromSeconds(seconds);
    };
    int otherPictures = 0;
    int round = 0;
    for (; round == 0 || (round < 10 && isWithin(30)) || isWithin(readSetting("ZEL_SECONDS", 0)); ++round) {
        otherPictures += town.playRound();
        ASSERT_FALSE(testing::Test::HasFailure()) << "ZEL_SEED=" << seed << ", round " << round;
    }
    if (round >= 10) { // fewer, as a busy machine plays, cannot tell
        EXPECT_GT(otherPictures, 2 * round) << "the four surfaces show too little";
    }
}

TEST(SurfacesTogetherThreads, NeverLetTheApplicationWaitForAFrame) {
    HeldRenderer renderer;
    SharedObjects shared;
    CellTexture& texture = shared.stock.textures.front();
    Cells white;
    white.colors.fill({255, 255, 255, 255});
    texture.paint(white);
    Stage held;
    Stage other;
    std::vector<SmartPtr<Tile>> tiles;
    held.add<WidgetLayerOGL>({20, 20}, {8, 8}, nullptr, &renderer, 0U); // below the tile, wherever that is
    for (Stage* const stage : {&held, &other}) {
        tiles.push_back(stage->addTile({0, 0, 32, 32}, Color(0xFFFFFFFF)));
        tiles.back()->setTexture(texture.get());
        tiles.back()->addMaterial(shared.materials.front());
    }
    ASSERT_TRUE(held.vm.runUntil([&] { return renderer.entered.load(); }, patience));

    for (const auto& tile : tiles)
        tile->setPosition(Vector2f(10, 10));
    texture.paint(5, {0, 255, 0, 255});
    write(shared.materials.front()->getProperty("tint"), Vector4f(1, 0, 0, 1));
    held.surface->forceSynchronization();
    other.surface->forceSynchronization();
    const Picture shown = other.draw();
    renderer.released = true;
    EXPECT_TRUE(samePicture(shown, held.draw()));
    EXPECT_FALSE(renderer.gaveUp);
}

} // namespace Mirath::UIEngine
