// What several surfaces show at once belongs to the application: it may change while each of them draws.

#include "scene_model/textures/graphic_buffer_texture_2d_property.h"
#include "ui/frame/tests/stage.h"
#include "ui/widget_layers/tests/tinted.h"

namespace Mirath::UIEngine {

namespace {

constexpr int side = 32;

// One object of each kind that layers take copies of.
struct SharedObjects {
    SharedObjects() {
        filter->addFilterPass(pass);
        picture->setGraphicBuffer(makeFlat(8, 0));
    }

    Layer showOn(Stage& stage) const {
        Layer all = stage.add({0, 0}, {side, side});
        const auto layer = stage.addTile({0, 0, side, side}, blue, all.get());
        layer->setProperty("weights", weights);
        layer->addMaterial(material);
        layer->addFilter(filter);
        stage.addTile({0, 0, side / 2, side / 2}, Color(0xFFFFFFFF), all.get())->setTexture(picture);
        return all;
    }

    // Other values, of other sizes, and properties that come and go.
    void change(int step) const {
        const std::vector<float> values(std::size_t(2 + step * 37 % 5000), float(step % 10) / 10);
        weights->setArray(values);
        passWeights->setArray(values);
        material->setProperty("tint", makeProperty(Vector4f(float(step % 5) / 5, 0, 1, 1)));
        material->setProperty("more", make<Weights>(values));
        if (step % 3 == 0)
            material->removeProperty("more");
        if (step % 4 == 0)
            picture->setGraphicBuffer(makeFlat(8 + step % 5, step));
        else
            picture->addPatch({makeFlat(4, step), step % 4, step % 3});
    }

    static SmartPtr<GraphicBuffer> makeFlat(int size, int step) {
        const SmartPtr<GraphicBuffer> buffer = makeBuffer(size, size);
        std::memset(buffer->lock(), step % 200 + 50, buffer->getSize());
        return buffer;
    }

    const SmartPtr<EngineModel::GraphicBufferTexture2DProperty> picture =
        make<EngineModel::GraphicBufferTexture2DProperty>();
    const Tinted tinted;
    const SmartPtr<Weights> weights = make<Weights>(std::vector{1.0F, 0.0F});
    const SmartPtr<Weights> passWeights = make<Weights>(std::vector{1.0F, 0.0F});
    const SmartPtr<Material> material = tinted.makeMaterial({0, 1, 0, 1});
    const SmartPtr<Filter> filter = make<Filter>();
    const SmartPtr<FilterPass> pass = [this] {
        const SmartPtr<FilterPass> made = tinted.makePass({0, 0, 1, 1});
        made->setProperty("weights", passWeights);
        return made;
    }();
};

TEST(SharedObjectsThreads, ChangeWhileTwoSurfacesDrawThem) {
    const SurfaceOptions options{.width = side, .height = side};
    const SharedObjects shared;
    Layer moved[2]; // from a surface that has ended
    {
        Stage former(options);
        for (Layer& layer : moved)
            layer = shared.showOn(former);
        former.waitUntilDrawn();
    }
    Stage first(options);
    Stage second(options);
    first.root().addLayer(moved[0]);
    second.root().addLayer(moved[1]);
    shared.showOn(first);
    shared.showOn(second);
    const auto hasDrawn = [](const Stage& stage) { return stage.surface->watch->frames >= 1000; };
    for (int step = 0; !hasDrawn(first) || !hasDrawn(second); ++step) {
        shared.change(step);
        first.surface->forceSynchronization();
        second.surface->forceSynchronization();
    }
    EXPECT_TRUE(samePicture(first.draw(), second.draw()));
}

} // namespace

} // namespace Mirath::UIEngine
