/*
 * Checks how nodes in a tree of groups derive their transformations and bounding boxes, and how
 * groups take, order and release children. The tests build small trees, change a node or one of
 * its ancestors and then ask another node, so a change has to travel through the tree before the
 * answer is right. The closing test does this over thousands of random steps and compares the
 * answers with a simple recursive model. The helpers at the top supply boxes, invertible matrices
 * and comparisons with a tolerance.
 */
#include "core/math/transform.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/group.h"
#include "scene_model/nodes/light_source.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <random>
#include <vector>

namespace Mirath::EngineModel {

namespace {

using Math::Matrix4f;
using Math::Vector3f;

// A node with a box of its own.
class BoxNode : public Node {
public:
    // Fills the inherited field directly. The box is in the node's own coordinates, so the groups
    // above have to carry it through the transformations.
    BoxNode(const Vector3f& minimum, const Vector3f& maximum) { boundingBox = {minimum, maximum}; }
};

SmartPtr<Node> makeBox(const Vector3f& minimum, const Vector3f& maximum) {
    return SmartPtr<Node>(new BoxNode(minimum, maximum));
}

// The tolerance is absolute and suits the small coordinates used here. Boxes far from the origin
// would need a wider one, because the spacing of floats grows with their size.
void expectBox(const BoundingBox& box, const Vector3f& minimum, const Vector3f& maximum) {
    for (size_t axis = 0; axis < 3; ++axis) {
        EXPECT_NEAR(box.minimum[axis], minimum[axis], 1e-4F) << "axis " << axis;
        EXPECT_NEAR(box.maximum[axis], maximum[axis], 1e-4F) << "axis " << axis;
    }
}

// The result can be inverted, which a parent must be before a world transformation can be turned
// into a local one. No scale falls below 0.5, and the fixed fourth component of 1 keeps the
// quaternion from having zero length.
Matrix4f randomTransformation(std::mt19937& random) {
    std::uniform_real_distribution<float> value(-3, 3);
    std::uniform_real_distribution<float> scale(0.5F, 2);
    return Math::translation({value(random), value(random), value(random)}) *
           Math::rotation({value(random), value(random), value(random), 1}) *
           Math::scaling({scale(random), scale(random), scale(random)});
}

// In double precision, so that only the tested matrices are rounded.
void expectProduct(const Matrix4f& a, const Matrix4f& b, const Matrix4f& expected) {
    for (size_t row = 0; row < 4; ++row)
        for (size_t column = 0; column < 4; ++column) {
            double sum = 0;
            for (size_t k = 0; k < 4; ++k)
                sum += double(a(row, k)) * double(b(k, column));
            EXPECT_NEAR(sum, expected(row, column), 2e-5) << row << ", " << column;
        }
}

// Writes down which operation a node was handed to.
class KindVisitor : public Visitor {
public:
    void onNode(Node&) override { kind = "node"; }
    void onGroup(Group&) override { kind = "group"; }
    void onGateGroup(GateGroup&) override { kind = "gate group"; }
    void onScene(Scene&) override { kind = "scene"; }
    void onCamera(Camera&) override { kind = "camera"; }
    void onDirectionalLightSource(DirectionalLightSource&) override { kind = "directional light"; }
    void onPointLightSource(PointLightSource&) override { kind = "point light"; }
    void onSpotLightSource(SpotLightSource&) override { kind = "spot light"; }

    // Stays empty if no visit is reached, and that matches none of the expected kinds.
    std::string kind;
};

} // namespace

TEST(Node, EveryKindHasItsVisitAndItsTypeName) {
    struct Case {
        SmartPtr<Node> node;
        const char* kind;
        const char* typeName;
    };
    // Type names are coarser than visits: a Scene is visited as a scene but gives the name of
    // Group, and the lights give the name of Node. A plain LightSource has no visit of its own and
    // arrives at onNode.
    const Case cases[] = {
        {SmartPtr<Node>(new Node), "node", "Mirath::EngineModel::Node"},
        {SmartPtr<Node>(new Group), "group", "Mirath::EngineModel::Group"},
        {SmartPtr<Node>(new GateGroup), "gate group", "Mirath::EngineModel::GateGroup"},
        {SmartPtr<Node>(new Scene), "scene", "Mirath::EngineModel::Group"},
        {SmartPtr<Node>(new Camera), "camera", "Mirath::EngineModel::Camera"},
        {SmartPtr<Node>(new LightSource), "node", "Mirath::EngineModel::Node"},
        {SmartPtr<Node>(new DirectionalLightSource), "directional light", "Mirath::EngineModel::Node"},
        {SmartPtr<Node>(new PointLightSource), "point light", "Mirath::EngineModel::Node"},
        {SmartPtr<Node>(new SpotLightSource), "spot light", "Mirath::EngineModel::Node"},
    };
    for (const Case& expected : cases) {
        // A new visitor for each case, so that a kind left over from the case before cannot hide a
        // missing visit.
        KindVisitor visitor;
        expected.node->accept(visitor);
        EXPECT_EQ(visitor.kind, expected.kind);
        EXPECT_STREQ(expected.node->getTypeName(), expected.typeName);
    }
}

TEST(Node, DerivesTheTransformationThatWasNotGiven) {
    std::mt19937 random(7);
    for (int round = 0; round < 50; ++round) {
        const SmartPtr<Group> root(new Group);
        const SmartPtr<Group> middle(new Group);
        const SmartPtr<Node> leaf(new Node);
        ASSERT_TRUE(root->addChild(middle));
        ASSERT_TRUE(middle->addChild(leaf));
        const Matrix4f inRoot = randomTransformation(random);
        const Matrix4f given = randomTransformation(random);
        // The root has not been given a transformation yet, so what is local to it here is also
        // the world transformation of the middle group.
        middle->setLocalTransformation(inRoot);

        leaf->setLocalTransformation(given);
        expectProduct(inRoot, given, leaf->getWorldTransformation());

        // What is fixed in the world stays there and moves within its parent, at any distance from the
        // change.
        leaf->setWorldTransformation(given);
        // The local matrix is now the derived one: the inverse of the parent's world
        // transformation times the given matrix. Multiplying by the parent again must lead back to
        // what was given.
        expectProduct(inRoot, leaf->getLocalTransformation(), given);
        root->setLocalTransformation(randomTransformation(random));
        expectProduct(middle->getWorldTransformation(), leaf->getLocalTransformation(), given);
        // Compared exactly, unlike the products: a given matrix has to come back as it was stored,
        // not recomputed through the parent with rounding.
        EXPECT_EQ(leaf->getWorldTransformation().elements, given.elements);

        // Without a parent, local and world are the same, so the local matrix must now be exactly
        // the given one and not the value derived under the old parent.
        middle->removeChild(leaf);
        EXPECT_EQ(leaf->getLocalTransformation().elements, given.elements);
    }
}

TEST(Node, MovesWithADistantAncestorUnlessASceneLiesBetween) {
    const SmartPtr<Group> root(new Group);
    const SmartPtr<Group> group(new Group);
    const SmartPtr<Scene> scene(new Scene);
    const SmartPtr<Node> inGroup(new Node);
    const SmartPtr<Node> inScene(new Node);
    root->addChild(group);
    root->addChild(scene);
    group->addChild(inGroup);
    scene->addChild(inScene);
    // Element 3 is the translation along x. With the root at 1 the node in the group stands at 1,
    // while the scene stays at 0 in the world and so has to be at -1 within the root. The second
    // value, 2, shows that answers already asked for are derived again.
    for (const float x : {1.0F, 2.0F}) {
        root->setLocalTransformation(Math::translation({x, 0, 0}));
        EXPECT_EQ(inGroup->getWorldTransformation()[3], x);
        EXPECT_EQ(inScene->getWorldTransformation()[3], 0);
        EXPECT_EQ(scene->getLocalTransformation()[3], -x);
    }
}

TEST(Node, UsesASingularParentInPlaceOfItsInverse) {
    const SmartPtr<Group> parent(new Group);
    const SmartPtr<Node> node(new Node);
    parent->addChild(node);
    // The zero scale along z leaves this matrix without an inverse, so no local matrix could lead
    // back to the given world position. The parent's matrix itself then takes the place of the
    // inverse, which puts the translation at (2, 3, 0).
    parent->setLocalTransformation(Math::scaling({2, 3, 0}));
    node->setWorldTransformation(Math::translation({1, 1, 1}));
    EXPECT_EQ(node->getLocalTransformation(), Math::scaling({2, 3, 0}) * Math::translation({1, 1, 1}));
}

TEST(Node, IgnoresGroupsThatAreNotItsParent) {
    Group stranger;
    const SmartPtr<Group> parent(new Group);
    const SmartPtr<Node> node(new Node);
    parent->addChild(node);
    // Both calls name a group the node does not belong to. Neither may detach it or mark it as out
    // of date, which the checks below confirm.
    EXPECT_FALSE(node->resetParent(&stranger));
    node->parentTransformationChanged(&stranger);
    // Setting the present parent again succeeds without a second entry in the group's list.
    EXPECT_TRUE(node->setParent(parent.get()));
    EXPECT_EQ(node->getParent(), parent.get());
    EXPECT_EQ(parent->getChildCount(), 1);
    EXPECT_TRUE(node->isUpToDate());
    // Even the identity counts as a change here: storing a matrix is enough to leave the node out
    // of date.
    node->setLocalTransformation(Matrix4f::identity());
    EXPECT_FALSE(node->isUpToDate());
}

TEST(Node, TransformedBoxEnclosesTheCorners) {
    const Matrix4f turned = Math::translation({10, 0, 0}) * Math::rotation({0, 0, 1, 1}); // a quarter turn
    // The quarter turn takes (x, y) to (-y, x), and then x moves by 10. So x runs from 10 - 6 = 4
    // to 10 - 2 = 8, y takes over the old x range 1 to 4, and z stays at 3 to 8.
    expectBox(transformBox({{1, 2, 3}, {4, 6, 8}}, turned), {4, 1, 3}, {8, 4, 8});

    BoundingBox undefined{{1, 2, 3}, {4, 6, 8}};
    // One undefined component makes the whole box undefined. Such a box is returned untouched, so
    // its minimum x stays 1 instead of following the turn.
    undefined.maximum.y = BoundingBox::none().maximum.y;
    const BoundingBox same = transformBox(undefined, turned);
    EXPECT_EQ(same.minimum.x, 1);
    EXPECT_FALSE(same.isDefined());
}

TEST(Group, BoxEnclosesTheChildrenThatHaveOne) {
    const SmartPtr<Group> group(new Group);
    EXPECT_FALSE(group->getBoundingBox().isDefined());

    // Cameras and lights answer with the group's own box, which must not be asked for while it is made.
    for (const SmartPtr<Node>& boxless : {SmartPtr<Node>(new Camera), SmartPtr<Node>(new LightSource),
                                          SmartPtr<Node>(new SpotLightSource), SmartPtr<Node>(new Group)})
        group->addChild(boxless);
    EXPECT_FALSE(group->getBoundingBox().isDefined());

    group->addChild(makeBox({0, 0, 0}, {1, 1, 1}));
    group->addChild(makeBox({2, 2, 2}, {3, 3, 3}));
    expectBox(group->getBoundingBox(), {0, 0, 0}, {3, 3, 3});
    // Children 0 and 1 are the camera and the light added first, not the two boxes, which sit at 4
    // and 5. That is why they answer with the group's box.
    expectBox(group->getChild(0)->getBoundingBox(), {0, 0, 0}, {3, 3, 3});
    expectBox(group->getChild(1)->getLocalBoundingBox(), {0, 0, 0}, {3, 3, 3});

    // A plain node counts as a point at its position. Moved to (-5, 0, 9), it widens the box to -5
    // along x and to 9 along z.
    const SmartPtr<Node> point(new Node);
    group->addChild(point);
    point->setLocalTransformation(Math::translation({-5, 0, 9}));
    expectBox(group->getBoundingBox(), {-5, 0, 0}, {3, 3, 9});
}

TEST(Group, BoxFollowsChangesAnywhereBelow) {
    const SmartPtr<Group> root(new Group);
    const SmartPtr<Group> middle(new Group);
    const SmartPtr<Node> box = makeBox({0, 0, 0}, {1, 1, 1});
    root->addChild(middle);
    // The root is asked before and after the following changes, so an answer it kept from earlier
    // would show up as a wrong box.
    EXPECT_FALSE(root->getBoundingBox().isDefined());
    middle->addChild(box);
    expectBox(root->getBoundingBox(), {0, 0, 0}, {1, 1, 1});
    box->setLocalTransformation(Math::translation({1, 0, 0}));
    expectBox(root->getBoundingBox(), {1, 0, 0}, {2, 1, 1});
    middle->setLocalTransformation(Math::translation({0, 1, 0}));
    expectBox(root->getBoundingBox(), {1, 1, 0}, {2, 2, 1});
    // Fixed in the world, the box leaves its place in the groups when they move.
    box->setWorldTransformation(Matrix4f::identity());
    // A group's box is in its own coordinates, before its own transformation. The middle group
    // stands at y = 1, so a box at 0 to 1 in the world lies at -1 to 0 within it.
    expectBox(middle->getBoundingBox(), {0, -1, 0}, {1, 0, 1});
    root->setLocalTransformation(Math::translation({0, 0, 4}));
    expectBox(middle->getBoundingBox(), {0, -1, -4}, {1, 0, -3});
    middle->removeAllChildren();
    EXPECT_FALSE(root->getBoundingBox().isDefined());
}

TEST(Group, KeepsTheOrderOfItsChildren) {
    const SmartPtr<Group> group(new Group);
    const SmartPtr<Node> a(new Node);
    const SmartPtr<Node> b(new Node);
    const SmartPtr<Node> c(new Node);
    EXPECT_TRUE(group->addChild(a));
    // An index equal to the count appends. The order goes from a to a, b and, with c put in front,
    // to c, a, b.
    EXPECT_TRUE(group->insertChild(b, 1));
    EXPECT_TRUE(group->insertChild(c, 0));
    EXPECT_EQ(group->getChildIndex(c.get()), 0);
    EXPECT_EQ(group->getChildIndex(b.get()), 2);

    EXPECT_FALSE(group->removeChildAt(3));
    EXPECT_TRUE(group->removeChildAt(0));
    EXPECT_EQ(c->getParent(), nullptr);
    EXPECT_FALSE(group->removeChild(c));
    // A node that is not a child gets the number of children as its index, here 2, so callers must
    // compare with the count before using the result.
    EXPECT_EQ(group->getChildIndex(c.get()), 2);
    EXPECT_EQ(group->getChildIndex(b.get()), 1);
}

TEST(Group, RefusesWhatWouldBreakTheTree) {
    const SmartPtr<Group> group(new Group);
    const SmartPtr<Group> inner(new Group);
    const SmartPtr<Group> other(new Group);
    const SmartPtr<Node> node(new Node);
    group->addChild(inner);
    other->addChild(node);
    EXPECT_FALSE(group->addChild({}));
    EXPECT_FALSE(group->addChild(inner)) << "already a child";
    EXPECT_FALSE(group->addChild(group));
    EXPECT_FALSE(inner->addChild(group)) << "an ancestor";
    // The group has one child, so 1 would be the last valid index. The refusal has to come before
    // the node is taken from its present group, as the checks below show.
    EXPECT_FALSE(group->insertChild(node, 2)) << "beyond the end";
    EXPECT_EQ(node->getParent(), other.get());
    EXPECT_EQ(other->getChildCount(), 1);
    EXPECT_EQ(group->getChildCount(), 1);
}

TEST(Group, TakesAChildThroughTheReferenceOfItsPreviousGroup) {
    const SmartPtr<Group> from(new Group);
    const SmartPtr<Group> to(new Group);
    from->addChild(makeBox({1, 1, 1}, {1, 1, 1}));
    from->addChild(makeBox({2, 2, 2}, {2, 2, 2}));
    expectBox(from->getBoundingBox(), {1, 1, 1}, {2, 2, 2});
    // The argument comes out of the list that the call itself shortens, so the group must hold on
    // to the child before removing it there. Afterwards index 0 of the old group is the second
    // box.
    ASSERT_TRUE(to->addChild(from->getChild(0)));
    expectBox(to->getBoundingBox(), {1, 1, 1}, {1, 1, 1});
    expectBox(from->getBoundingBox(), {2, 2, 2}, {2, 2, 2});
    ASSERT_TRUE(to->addChild(from->getChild(0)));
    EXPECT_EQ(from->getChildCount(), 0);
    EXPECT_EQ(to->getChild(1)->getParent(), to.get());
    // The same hazard within one group: the entry that is passed in is the one being removed.
    EXPECT_TRUE(to->removeChild(to->getChild(0)));
    expectBox(to->getBoundingBox(), {2, 2, 2}, {2, 2, 2});
}

TEST(Group, ChildrenOutliveTheirGroup) {
    const SmartPtr<Node> child(new Node);
    {
        Group group;
        group.addChild(child);
        group.setLocalTransformation(Math::translation({1, 2, 3}));
        // Asking here makes the child derive its place from the group. When the group ends, that
        // value must go too, and the child returns to the identity it had by itself.
        EXPECT_EQ(child->getWorldTransformation()[3], 1);
    }
    EXPECT_EQ(child->getParent(), nullptr);
    EXPECT_EQ(child->getWorldTransformation(), Matrix4f::identity());
}

// Against transformations that are found anew from what was given, for groups that move, stand still, change
// their parents and end, while any of them is asked at any time.
TEST(Group, RandomTreesStandWhereTheirTransformationsSay) {
    // The model's record of one group: the matrix last given to it and whether that was meant for
    // the world or for the parent. Parents are not recorded but read from the groups.
    struct Place {
        SmartPtr<Group> group{new Group};
        Matrix4f given = Matrix4f::identity();
        bool isWorld = false;
    };
    std::mt19937 random(11);
    // Gives 0 to count - 1, so count must be positive. The standard fixes the numbers of mt19937,
    // so the seed yields the same steps with any standard library.
    const auto draw = [&random](int count) { return int(random() % unsigned(count)); };
    // Whole numbers, so that nothing is rounded.
    const auto drawTransformation = [&draw] {
        // Mirroring by -1 is its own inverse, so inverses stay whole numbers as well and the
        // matrices can be compared exactly.
        const float mirrored = draw(2) != 0 ? -1.0F : 1.0F;
        return draw(3) == 0
                   ? Matrix4f::identity()
                   : Math::translation({float(draw(9)), float(draw(9)), 0}) * Math::scaling({mirrored, 1, 1});
    };
    std::vector<Place> places(10);
    // Climbs until a group is fixed in the world or has no parent, then multiplies downwards. The
    // search cannot fail, because the groups are linked only among the ten places.
    const std::function<Matrix4f(const Group*)> findWorld = [&](const Group* group) {
        const auto place = std::ranges::find(places, group, [](const Place& one) { return one.group.get(); });
        const Group* const parent = group->getParent();
        return place->isWorld || parent == nullptr ? place->given : findWorld(parent) * place->given;
    };
    for (int step = 0; step < 20'000; ++step) {
        Place& place = places[std::size_t(draw(10))];
        const int action = draw(8);
        // Needed before action 0 replaces the group: the parent would otherwise hold a reference
        // and keep the old group alive in the tree. Action 1 stops after the removal.
        if (Group* const parent = place.group->getParent(); parent != nullptr && action < 2)
            parent->removeChild(place.group);
        if (action == 0)
            place = {}; // its children live on
        else if (action == 2 || action == 3)
            places[std::size_t(draw(10))].group->addChild(place.group);
        // Actions 5 to 7 give a local matrix and clear the mark. Lower ones leave it as it is,
        // since a change of parent does not alter what was given. An addChild refused for a cycle
        // needs no handling, as the model reads the actual parent.
        place.isWorld = action == 4 || (place.isWorld && action < 4);
        if (action == 4)
            place.group->setWorldTransformation(place.given = drawTransformation());
        else if (action > 4)
            place.group->setLocalTransformation(place.given = drawTransformation());

        // One group is asked per step, so the others stay out of date for a while and later
        // changes meet trees that are partly derived.
        const Group& asked = *places[std::size_t(draw(10))].group;
        const Matrix4f world = findWorld(&asked);
        ASSERT_EQ(asked.getWorldTransformation(), world) << "step " << step;
        ASSERT_EQ(asked.getParentWorldTransformation() * asked.getLocalTransformation(), world)
            << "step " << step;
    }
}

} // namespace Mirath::EngineModel
