#include "renderer/tests/scene_collection.h"

#include <limits>

using namespace zel_testing;

namespace {

class ClipRectangles : public SceneCollection {
protected:
    enum Role { Start, Plain, End };

    // The layer is 10 away from a camera that sees as far to each side as forwards, so that one unit of it is
    // a tenth of half the viewport: 20 pixels across and 10 up, around (230, 120).
    ClipRectangles() {
        render.simpleClipping = true;
        camera->setProjection(
            perspective({.left = -1, .right = 1, .top = 1, .bottom = -1, .near = 1, .far = 99}));
        camera->setViewport({30, 20}, {400, 200});
    }

    void add(Role role, const BoundingBox& box = unitBox) {
        const SmartPtr<Drawable> drawable = makeDrawable(box);
        drawable->setSimpleClipStart(role == Start);
        drawable->setSimpleClipEnd(role == End);
        root->addChild(drawable);
    }

    const DrawState& collectState() { return *collect(*root, {camera.get()})[0]; }

    SmartPtr<Group> root{new Group};
};

BoundingBox layer(float left, float bottom, float right, float top) {
    return {{left, bottom, -10}, {right, top, -10}};
}

} // namespace

TEST_F(ClipRectangles, nest) {
    add(Plain);
    add(Start, layer(-4, -3, 2, 5));
    add(Plain);
    add(Start, layer(0, -9, 8, 1)); // reaches out of the one around it
    add(Plain);
    add(End);
    add(Plain);
    add(Start, layer(6, 6, 7, 7)); // has nothing in common with it
    add(End);
    add(End);
    add(End); // one too many
    add(Plain);

    const DrawState& state = collectState();
    EXPECT_EQ(state.clipRectangles,
              (std::vector<WindowBounds>{{.left = 150, .top = 170, .right = 270, .bottom = 90},
                                         {.left = 230, .top = 130, .right = 270, .bottom = 90},
                                         {.left = 350, .top = 190, .right = 370, .bottom = 180}}));
    std::vector<std::int32_t> indices;
    for (const DrawItem& item : state.items)
        indices.push_back(item.clipIndex);
    EXPECT_EQ(indices, (std::vector<std::int32_t>{-1, 0, 0, 1, 1, -1, 0, 2, -1, -1, -1, -1}));
}

// Nobody can tell what such regions cover: they must not hide anything.
TEST_F(ClipRectangles, areTheWholeViewportWhenTheirBoxIsNotSeenWhole) {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    add(Start, {{-1, -1, -10}, {1, 1, 5}});
    add(Start, BoundingBox::none());
    add(Start, layer(-infinity, -1, infinity, 1));
    for (const WindowBounds& area : collectState().clipRectangles)
        EXPECT_EQ(area, (WindowBounds{.left = 30, .top = 220, .right = 430, .bottom = 20}));
}
