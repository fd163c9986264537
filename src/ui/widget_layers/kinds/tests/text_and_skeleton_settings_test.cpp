// What text and skeleton layers accept, answer and mark, without a surface.

#include "core/math/transform.h"
#include "testing/engine/layer_window.h"
#include "testing/engine/refusal.h"
#include "ui/animation/descriptions/animation_transaction.h"
#include "ui/visual_layers/kinds/skinning_rows.h"
#include "ui/widget_layers/kinds/widget_layer_skeleton.h"
#include "ui/widget_layers/kinds/widget_layer_text.h"

namespace Mirath::UIEngine {

namespace {

using namespace zel_testing;
using Image::Color;

// Tells whether the change sets any bit of the invalidation mask, which is cleared first so that
// earlier changes do not count.
bool marks(WidgetLayer& layer, const std::function<void()>& change) {
    layer.setInvalidationMask(0, false);
    change();
    return layer.getInvalidationMask() != 0;
}

// The first id becomes the root and the others its direct children, in the given order. An empty
// list gives a null tree.
SmartPtr<Bone> makeTree(std::initializer_list<int64_t> ids) {
    SmartPtr<Bone> root;
    for (const int64_t id : ids) {
        const SmartPtr<Bone> bone(new Bone(id, std::to_string(id)));
        if (root)
            root->addBone(bone);
        else
            root = bone;
    }
    return root;
}

const std::vector<Vector4f>& getRows(const WidgetLayer& layer) {
    return findSkinningRows(layer.getProperty("QEMatrixes"))->getArray();
}

} // namespace

// Destroying the manager takes away the typeface factory that the constructor needs.
TEST(TextSettings, ALayerNeedsATypefaceFactory) {
    const StartedEngine engine;
    VIEngineManager::destroy();
    EXPECT_THROW(WidgetLayerText(), Exception);
}

// The first list repeats the values that a new layer already has, which must leave it unmarked.
// Floats are compared with a small tolerance, so a shadow that is off by 1e-7 counts as the
// default one, even where it falls below zero.
TEST(TextSettings, OnlyAnotherValueMarksTheLayer) {
    const StartedEngine engine;
    WidgetLayerText layer;
    const std::function<void()> defaults[] = {
        [&] { layer.setText(""); },
        [&] { layer.setTextSize(10); },
        [&] { layer.setTypeface(WidgetLayerText::getTypefaceDefault()); },
        [&] { layer.setTextColor(Color(0xFF000000)); },
        [&] { layer.setMaxLinesCount(1); },
        [&] { layer.setTextGravity(0); },
        [&] { layer.setTextSelection(0, 0); },
        [&] { layer.setSelectionTextColor(Color(0xFF808080)); },
        [&] { layer.setSelectionBackgroundColor(Color(0x800000FF)); },
        [&] {
            layer.setShadow({1e-7F, 0}, Color(0xFF000000), -1e-7F, -1e-7F);
        },
    };
    for (const auto& change : defaults)
        EXPECT_FALSE(marks(layer, change)) << &change - defaults;

    // A text of one null character is not empty, so the length has to count in the comparison.
    EXPECT_TRUE(marks(layer, [&] { layer.setText({'\0'}); }));
    EXPECT_TRUE(marks(layer, [&] { layer.setTypeface({}); }));
    EXPECT_TRUE(marks(layer, [&] { layer.setTypeface(makeTypeface(Typeface::Bold)); }));
    // Just above the upper limit of 1, but within the tolerance: it is accepted and kept as given,
    // and setting 1 afterwards is no change.
    EXPECT_TRUE(marks(layer, [&] { layer.setShadow({}, Color(0xFF000000), 25, 1.0000001F); }));
    EXPECT_EQ(layer.getShadowThickness(), 1.0000001F);
    EXPECT_FALSE(marks(layer, [&] { layer.setShadowThickness(1); }));
}

TEST(TextSettings, ABadShadowIsRefusedAndChangesNothing) {
    const StartedEngine engine;
    WidgetLayerText layer;
    // Returns the message of the refusal and checks on the way that the refused call left the
    // layer unmarked.
    const auto refusal = [&](const std::function<void()>& change) {
        std::string text;
        EXPECT_FALSE(marks(layer, [&] { text = System::refusalOf(change); }));
        return text;
    };
    for (const float bad : {25.0001F, -0.001F, NAN, INFINITY}) {
        EXPECT_EQ(refusal([&] { layer.setShadowRadius(bad); }),
                  "WidgetLayerText::setShadowRadius: The radius should be in the range [0; 25].");
        EXPECT_EQ(
            refusal([&] {
                // Radius and thickness are both bad here, and the message shows that the radius is
                // checked first. The thickness cases below therefore use a good radius of 3.
                layer.setShadow({1, 1}, Color(1), bad, bad);
            }),
            "WidgetLayerText::setShadow: Invalid shadow radius. The radius should be in the range [0; 25].");
    }
    for (const float bad : {1.000001F, -0.001F, NAN}) {
        EXPECT_EQ(refusal([&] { layer.setShadowThickness(bad); }),
                  "WidgetLayerText::setShadowThickness: The thickness should be in the range [0; 1].");
        EXPECT_EQ(
            refusal([&] {
                layer.setShadow({1, 1}, Color(1), 3, bad);
            }),
            "WidgetLayerText::setShadow: Invalid thickness. The thickness should be in the range [0; 1].");
    }
}

// The end is the index of the last selected unit, start + length - 1, cut to the text: 1 and 3
// give 1 to 3. A length of zero gives an end equal to the start, and a start beyond the text moves
// to its last unit. With UINT64_MAX the plain sum would wrap around, yet the end must be 4.
TEST(TextSettings, TheSelectionsEndsStayInsideTheText) {
    const StartedEngine engine;
    WidgetLayerText layer;
    const std::tuple<const char*, uint64_t, uint64_t, uint64_t, uint64_t> cases[] = {
        {"ab\u00E9de", 3, 10, 3, 4},
        {"abcde", 1, 3, 1, 3},
        {"abcde", 2, 0, 2, 2},
        {"abcde", 9, 2, 4, 4},
        {"", 3, 3, 0, 0},
        {"abcde", 3, UINT64_MAX, 3, 4},
        {"\xF0\x9F\x98\x80!", 1, 9, 1, 2}, // a selection counts UTF-16 units
    };
    for (const auto& [text, start, length, first, last] : cases) {
        layer.setText(text);
        layer.setTextSelection(start, length);
        EXPECT_EQ(std::pair(layer.getSelectionStart(), layer.getSelectionEnd()), std::pair(first, last));
    }
}

// Each id up to the largest valid one takes three rows, whether or not a bone has it. Ids below 0
// or above 65535 do not count, so -1, 1, 65536 and INT64_MAX give 2 * 3 = 6 rows.
TEST(SkeletonSettings, TheMatricesHaveRowsUpToTheLargestValidId) {
    WidgetLayerSkeleton layer;
    const std::pair<SmartPtr<Bone>, std::size_t> cases[] = {
        {makeTree({0}), 3},
        {makeTree({-1, 1, 65536, INT64_MAX}), 6},
        {makeTree({-3}), 0},
        {makeTree({65535}), 3 * 65536},
        {{}, 0},
    };
    for (const auto& [tree, count] : cases) {
        layer.setSkeleton(tree);
        EXPECT_EQ(getRows(layer).size(), count);
    }

    const SmartPtr<Bone> tree = makeTree({0, 5, 1});
    // getBone() takes a position among the children, so this is the bone with id 5. Its rows are
    // 15 to 17, and row 16 carries the y offset of 8. Row 6 belongs to id 2, which no bone has,
    // and stays zero.
    tree->getBone(0)->setLocalTransform(Math::translation({7, 8, 9}));
    Animations::AnimationTransaction transaction;
    transaction.setDuration(Duration::fromMilliseconds(100));
    transaction.begin();
    // Set inside a transaction with a duration, to see that a skeleton's matrices take effect
    // without an animation.
    layer.setSkeleton(tree);
    transaction.end();
    EXPECT_EQ(layer.getAnimationsCount(), 0U);
    ASSERT_EQ(getRows(layer).size(), 18U);
    EXPECT_EQ(getRows(layer)[16], Vector4f(0, 1, 0, 8));
    EXPECT_EQ(getRows(layer)[6], Vector4f());
}

TEST(SkeletonSettings, ItHearsOnlyOfItsPresentTree) {
    const SmartPtr<Bone> former = makeTree({0, 1});
    const SmartPtr<Bone> tree = makeTree({0, 1});
    auto layer = std::make_unique<WidgetLayerSkeleton>();
    layer->setSkeleton(former);
    layer->setSkeleton(tree);
    EXPECT_FALSE(marks(*layer, [&] { layer->setSkeleton(tree); }));
    EXPECT_FALSE(marks(*layer, [&] { former->getBone(0)->addBone(makeTree({2})); }));
    EXPECT_TRUE(marks(*layer, [&] { tree->getBone(0)->addBone(makeTree({2})); }));
    // The new bone only marks the layer at first. The property still has the six rows for ids 0
    // and 1, and none yet for id 2.
    EXPECT_EQ(getRows(*layer).size(), 6U);
    layer.reset();
    tree->removeAllBones(); // would call the layer that has ended
}

} // namespace Mirath::UIEngine
