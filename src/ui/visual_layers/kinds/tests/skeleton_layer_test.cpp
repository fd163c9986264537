// A strip that hangs on a chain of bones, held against skinning on the processor.

#include "core/math/rotations.h"
#include "core/math/transform.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "testing/engine/allocation_count.h"
#include "testing/engine/layer_window.h"
#include "ui/animation/descriptions/skeletal_animation.h"
#include "ui/animation/skeleton/bone_params_change_listener.h"
#include "ui/geometry/shapes/static_geometry_generator.h"
#include "ui/visual_layers/kinds/visual_layer_skeleton.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"
#include "ui/widget_layers/kinds/widget_layer_skeleton.h"

#include <atomic>
#include <complex>

namespace Mirath::UIEngine {

namespace {

using namespace zel_testing;
using namespace EngineModel;
using Point = std::complex<double>;
using Angles = std::array<float, 3>; // of each bone, about z

constexpr int side = 128;
constexpr Pixel red{255, 0, 0, 255};
constexpr Pixel white{255, 255, 255, 255};
// Real part x, imaginary part y, in pixels of the window. Multiplying by a unit complex number
// then turns a point, which keeps the expected skinning independent of the engine's matrices.
constexpr Point joints[] = {{10, 30}, {45, 30}, {80, 30}};

// A pair of vertices across the strip, between two bones.
struct Rib {
    float x;
    int first;
    int second;
    // The first bone gets the rest, 1 - weightOfSecond.
    float weightOfSecond;
};

// The rib at 80 hangs on bone 1 and the last bone. With two bones these are the same, so it moves
// rigidly; with three it bends halfway between bones 1 and 2. The ribs at 35 and 55 name bone 1,
// so boneCount must be at least 2.
std::vector<Rib> makeRibs(int boneCount) {
    const int last = boneCount - 1;
    return {{10, 0, 0, 0}, {35, 0, 1, 0.25F}, {55, 0, 1, 0.75F}, {80, 1, last, 0.5F}, {110, last, 0, 0}};
}

// The edges lie 8 pixels to either side of the joints, which all have y = 30.
Point getCorner(const Rib& rib, int edge) {
    return {rib.x, edge == 0 ? 22.0 : 38.0};
}

template <typename Vertex>
void addBuffer(GeometryHolder& geometry, const std::string& name, const std::vector<Vertex>& values) {
    const SmartPtr<VertexBufferHolder> buffer(
        new VertexBufferHolder(Vertex::size(), BufferDataType::Float, BufferUsage::StaticDraw));
    // The count is set before the copy, which writes that many vertices into the holder's memory.
    // Vertex must be made of nothing but floats, as the holder is told so.
    buffer->setVertexCount(values.size());
    std::ranges::copy(values, static_cast<Vertex*>(buffer->getBuffer()));
    geometry.addBuffer(name, buffer);
}

// Each rib gives two vertices, edge 0 before edge 1, so the five ribs make a zigzag of ten for the
// triangle strip. showsStrip builds its vertices in the same order and has to be changed along
// with this.
SmartPtr<GeometryGenerator> makeStrip(int boneCount) {
    std::vector<Vector3f> positions;
    std::vector<Vector4f> bones;
    std::vector<Vector4f> weights;
    for (const Rib& rib : makeRibs(boneCount)) {
        for (const int edge : {0, 1}) {
            positions.emplace_back(rib.x, float(getCorner(rib, edge).imag()), 0);
            bones.emplace_back(float(rib.first), float(rib.second), 0, 0);
            weights.emplace_back(1 - rib.weightOfSecond, rib.weightOfSecond, 0, 0);
        }
    }
    const SmartPtr<GeometryHolder> strip(new GeometryHolder(PrimitiveType::TriangleStrip));
    addBuffer(*strip, "QEPositions", positions);
    addBuffer(*strip, "QEBones", bones);
    addBuffer(*strip, "QEWeights", weights);
    return SmartPtr<GeometryGenerator>(new StaticGeometryGenerator(strip));
}

// Turns about the bone's own joint, then about each one above it.
Point moveWithBone(Point point, int bone, const Angles& angles) {
    // Works because a bone's parent has the number just below it. Going upwards lets every turn
    // use the joint's place in the bind pose. With angles {0, pi/2} the point (80, 30) on bone 1
    // turns about (45, 30) to (45, 65), and bone 0 leaves it there.
    for (; bone >= 0; --bone)
        point = joints[bone] + (point - joints[bone]) * std::polar(1.0, double(angles[bone]));
    return point;
}

bool isInStrip(const std::vector<Point>& vertices, Point point) {
    const auto isLeftOf = [&](Point from, Point to) {
        // The imaginary part of conj(a) * b is the cross product of a and b, and its sign tells
        // the side. From 0 to 1 with the point i it is 1, so i counts as left.
        return (std::conj(to - from) * (point - from)).imag() > 0;
    };
    // Each three neighbouring vertices form a triangle. Their winding alternates along a strip, so
    // a point is inside when it is on the same side of all three edges, whichever side that is.
    for (std::size_t i = 0; i + 2 < vertices.size(); ++i) {
        const Point* const v = &vertices[i];
        if (isLeftOf(v[0], v[1]) == isLeftOf(v[1], v[2]) && isLeftOf(v[1], v[2]) == isLeftOf(v[2], v[0]))
            return true;
    }
    return false;
}

// Pixels whose centres lie within a tenth of a pixel of an edge may be either.
testing::AssertionResult showsStrip(const Picture& shown, int boneCount, const Angles& angles,
                                    Pixel color = red) {
    // The expected vertices: each corner is moved by both of its bones and the two results are
    // mixed by weight, as linear blend skinning does it.
    std::vector<Point> vertices;
    for (const Rib& rib : makeRibs(boneCount)) {
        for (const int edge : {0, 1})
            vertices.push_back(
                moveWithBone(getCorner(rib, edge), rib.first, angles) * (1.0 - rib.weightOfSecond) +
                moveWithBone(getCorner(rib, edge), rib.second, angles) * double(rib.weightOfSecond));
    }
    // Starting from what was shown makes every pixel that is not decided below equal to itself in
    // the comparison.
    Picture expected = shown;
    for (int i = 0; i < side * side; ++i) {
        int inside = 0;
        // Four samples, each 0.1 pixel off the centre in x and y. All four inside demand the
        // strip's colour and none inside demands white; with one to three of them the pixel is
        // left as shown.
        for (const Point corner : {Point(0.4, 0.4), Point(0.4, 0.6), Point(0.6, 0.4), Point(0.6, 0.6)})
            inside += isInStrip(vertices, Point(i % side, i / side) + corner) ? 1 : 0;
        if (inside % 4 == 0)
            expected.set(i % side, i / side, inside == 4 ? color : white);
    }
    return samePicture(expected, shown);
}

// The id also picks the joint, so it must be 0, 1 or 2. A local transform is relative to the
// parent: bone 1 gets (45, 30) - (10, 30) = (35, 0), while the root keeps its place in the window.
SmartPtr<Bone> makeBone(int id) {
    const SmartPtr<Bone> bone(new Bone(id, "bone " + std::to_string(id)));
    const Point offset = joints[id] - (id > 0 ? joints[id - 1] : Point());
    bone->setLocalTransform(Math::translation({float(offset.real()), float(offset.imag()), 0}));
    return bone;
}

SmartPtr<Bone> makeChainOfTwo() {
    const SmartPtr<Bone> root = makeBone(0);
    root->addBone(makeBone(1));
    // Comes after the whole chain is built, so that the bind pose covers both bones and the unbent
    // strip belongs to it.
    root->setupBindPose();
    return root;
}

// Names all three bones even where the skeleton has two. Angles left out are 0, so
// makePose({0.4F}) turns only bone 0; the tests also use its getRotation(0) as a quick way to a
// rotation about z.
BoneParams makePose(const Angles& angles) {
    BoneParams pose;
    for (int bone = 0; bone < 3; ++bone)
        pose.setRotation(bone, Math::axisQuaternion(Math::Axis::Z, angles[bone]));
    return pose;
}

// The "QEMatrixes" of an application that bends a mesh itself.
SmartPtr<Property> makeRows(const Angles& angles) {
    const SmartPtr<Bone> chain = makeChainOfTwo();
    chain->setLocalOffsetTransform(makePose(angles));
    // The array is sized by the same chain that then fills it.
    std::vector<Vector4f> rows(countSkinningRows(chain.get()));
    chain->collectSkinningMatrices(rows);
    return SmartPtr<Property>(new TypedArrayPropertyHolder<SkinningRows>(rows));
}

// Goes from the bind pose to the given angles in 20 milliseconds. With the default repeat count it
// ends by itself, which animateTo waits for; tests that need it to keep running pass
// endlessRepeatCount.
SmartPtr<Animations::SkeletalAnimation> makeAnimation(const Angles& end, unsigned repeatCount = 0) {
    const SmartPtr<Animations::Clip<BoneParams>> clip(
        new Animations::Clip<BoneParams>("", Duration::fromMilliseconds(20)));
    clip->addKeyFrame(0, makePose({}));
    clip->addKeyFrame(1, makePose(end));
    const SmartPtr<Animations::SkeletalAnimation> animation(new Animations::SkeletalAnimation(clip));
    animation->setPropertyType(Animations::PropertyType::BoneParams);
    animation->setRepeatCount(repeatCount);
    return animation;
}

// Listens to poses and can also interfere with them: with a turn other than 0 it rotates the
// second bone from inside the callback. The counters are atomic because frames are made on another
// thread than the one the test runs on.
struct PoseCounter : BoneParamsChangeListener {
    void onBoneParamsChanged(const SmartPtr<Bone>& skeleton) override {
        // Kept as a bare address for comparison and not to be dereferenced later.
        root = skeleton.get();
        ++count;
        if (turn == 0)
            return;
        // Changes the tree that was handed to the callback, which is not the one the application
        // holds.
        Bone& second = *skeleton->getBone(0);
        second.setLocalTransform(second.getLocalTransform() *
                                 Math::rotation(makePose({turn}).getRotation(0)));
    }
    // The balance of the two calls shows whether anybody still holds the listener; the last test
    // waits for it to return to 0.
    void takeReference() override { ++references; }
    void dropReference() override { --references; }

    std::atomic<int> references = 0;
    std::atomic<const Bone*> root = nullptr;
    std::atomic<int> count = 0;
    // Not atomic, so it is set before the layer gets the listener.
    float turn = 0; // of the second bone, from where the pose has it
};

class SkeletonLayer : public testing::Test, private WidgetLayer::AnimationStateListener {
protected:
    SkeletonLayer() {
        stage.surface->getDefaultCamera()->setClearColor(Image::Color(0xFFFFFFFF));
        layer->setSkeleton(bones);
    }
    // The fixture itself is the listener, so the layer must let go of it before it is destroyed.
    ~SkeletonLayer() override { layer->setAnimationStateListener(nullptr); }

    // Its size is 1, so that its geometry is in pixels.
    SmartPtr<WidgetLayerImage> addStrip(WidgetLayer& parent, int boneCount) {
        const auto strip = stage.add<WidgetLayerImage>({0, 0}, {1, 1}, &parent);
        strip->setColor(Image::Color(0xFFFF0000));
        strip->setGeometryGenerator(makeStrip(boneCount));
        return strip;
    }

    // Plays one animation to its end and draws what remains. A bone given as unmovedBone is left
    // out of the animation and should keep the place it had.
    Picture animateTo(const Angles& angles, std::optional<unsigned> unmovedBone = {}) {
        // Reset before the animation is added; a true left by an earlier call would end the wait
        // at once.
        finished = false;
        layer->setAnimationStateListener(this);
        const SmartPtr<Animations::SkeletalAnimation> animation = makeAnimation(angles);
        if (unmovedBone)
            animation->disableBone(*unmovedBone);
        layer->addAnimation(animation);
        EXPECT_TRUE(stage.vm.runUntil([this] { return finished; }));
        return stage.draw();
    }

    // Members are destroyed in reverse order, which is why it stands before stage.
    PoseCounter poses; // outlives the layers
    LayerWindow stage{{.width = side, .height = side}};
    SmartPtr<Bone> bones = makeChainOfTwo();
    SmartPtr<WidgetLayerSkeleton> layer = stage.add<WidgetLayerSkeleton>({0, 0}, {side, side});

private:
    void onStarted(const SmartPtr<WidgetLayer>&) override {}
    void onFinished(const SmartPtr<WidgetLayer>&) override { finished = true; }

    bool finished = false;
};

using SkeletonLayerThreads = SkeletonLayer;

} // namespace

TEST_F(SkeletonLayer, BendsItsChildAlsoAfterABoneWasAdded) {
    const auto strip = addStrip(*layer, 2);
    layer->setBoneParamsChangeListener(&poses);
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {}));
    EXPECT_TRUE(showsStrip(animateTo({0.2F, 0.7F}), 2, {0.2F, 0.7F}));
    EXPECT_GT(poses.count, 0);
    // The listener gets a tree of the layer's own, not the application's bones.
    EXPECT_NE(poses.root, bones.get());
    layer->setBoneParamsChangeListener(nullptr);

    strip->setGeometryGenerator(makeStrip(3));
    stage.waitUntilDrawn(); // so that only the skeleton can ask for the next program
    bones->getBone(0)->addBone(makeBone(2));
    // Adding a bone changes the tree, so the bind pose is taken anew before the offsets that are
    // relative to it.
    bones->setupBindPose();
    bones->setLocalOffsetTransform(makePose({0.1F, 0.3F, 0.6F}));
    EXPECT_TRUE(showsStrip(stage.draw(), 3, {0.1F, 0.3F, 0.6F}));
    EXPECT_TRUE(showsStrip(animateTo({0.5F, 0.4F, -0.8F}), 3, {0.5F, 0.4F, -0.8F}));
}

TEST_F(SkeletonLayer, LaterChildrenAndTheirMaterialsGetThePose) {
    // The pose is reached while the layer has no child at all; a strip added afterwards must still
    // take it over.
    static_cast<void>(animateTo({0.3F, 0.5F}));
    addStrip(*layer, 2);
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.3F, 0.5F}));

    // A material and a skeleton in one frame, in which parent and child are synchronised in any order.
    for (int round = 0; round < 8; ++round) {
        layer->removeAllLayers();
        const auto strip = addStrip(*layer, 2);
        stage.waitUntilDrawn();
        const SmartPtr<Material> paint(new Material);
        paint->setProperty("QEColor", makeProperty(Vector4f(0, 0, 1, 1)));
        // The material brings empty rows under the very name the pose goes by, and the strip must
        // bend all the same.
        paint->setProperty("QEMatrixes", makeEmptySkinningRows());
        const SmartPtr<Bone> posed = makeChainOfTwo();
        posed->setLocalOffsetTransform(makePose({0.3F, 0.5F}));
        // Even rounds hand the skeleton over before and after the material, odd ones only after
        // it, so both orders of change end in one frame.
        if (round % 2 == 0)
            layer->setSkeleton(posed);
        strip->addMaterial(paint);
        layer->setSkeleton(posed);
        EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.3F, 0.5F}, {0, 0, 255, 255}));
    }
    // The strip of the last round is still there with its blue material.
    EXPECT_TRUE(showsStrip(animateTo({0.6F, -0.5F}), 2, {0.6F, -0.5F}, {0, 0, 255, 255}));
}

TEST_F(SkeletonLayer, ABoneStaysWhereAnimationsMovedItUntilTheApplicationMovesIt) {
    addStrip(*layer, 2);
    EXPECT_TRUE(showsStrip(animateTo({0.3F, 0.5F}), 2, {0.3F, 0.5F}));
    layer->setBoneParamsChangeListener(&poses);
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.3F, 0.5F})) << "another listener";
    bones->addBone(makeBone(2));
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.3F, 0.5F})) << "one more bone";

    Bone& moved = *bones->getBone(0);
    const auto turn = Math::rotation(makePose({0.2F}).getRotation(0));
    // The animation has not written into the application's bones, so bone 1 still stands in its
    // bind pose here. Its turn becomes 0.2 and not 0.5 + 0.2, while the untouched bone 0 keeps the
    // animated 0.3.
    moved.setLocalTransform(moved.getLocalTransform() * turn);
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.3F, 0.2F})) << "moved within its parent";
    EXPECT_TRUE(showsStrip(animateTo({0.1F, 0}, 1), 2, {0.1F, 0.2F})) << "an animation that leaves it out";
    bones->setLocalTransform(bones->getLocalTransform() * turn);
    // The root now stands at 0.2. Bone 1 has 0.2 + 0.2 = 0.4 in the world, and the further turn
    // makes that 0.6, which is 0.4 relative to its parent.
    moved.setWorldTransform(moved.getWorldTransform() * turn);
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.2F, 0.4F})) << "moved in the world";
    bones->setLocalTransform(bones->getLocalTransform() * turn);
    const Picture shown = stage.draw();
    // A clone starts without any of the layer's history, so an equal picture shows that the layer
    // had followed the bones correctly up to here.
    layer->setSkeleton(bones->clone(true));
    EXPECT_TRUE(samePicture(stage.draw(), shown)) << "a bone placed in the world, whose parent moves";
    layer->setSkeleton(makeChainOfTwo());
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {})) << "another skeleton";
}

TEST_F(SkeletonLayer, TheApplicationMovesABoneWhileAnAnimationMovesOthers) {
    addStrip(*layer, 2);
    // Both ends of this clip are the bind pose, so bone 0 is animated all the time without visibly
    // moving.
    const auto animation = makeAnimation({}, Animations::AnimationBase::endlessRepeatCount);
    animation->disableBone(1);
    layer->addAnimation(animation);
    stage.waitUntilDrawn();
    const Matrix4f turn = Math::rotation(makePose({0.4F}).getRotation(0));
    bones->getBone(0)->setLocalOffsetTransform(turn);
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0, 0.4F}));
    layer->removeAllAnimations();
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0, 0.4F}));

    // No pose can tell these places.
    for (const Vector3f& scale : {Vector3f(1, 0.5F, 1), Vector3f(1, 1, 0)}) {
        // The first scale squashes what hangs on bone 1 to half its height. The second makes the
        // matrix impossible to invert, though the strip, which is flat at z = 0, looks the same as
        // without it.
        bones->getBone(0)->setLocalOffsetTransform(turn * Math::scaling(scale));
        const Picture shown = stage.draw();
        EXPECT_TRUE(samePicture(animateTo({}, 1), shown)) << scale.y;
        // Changes nothing about where the bone is, only that it is now placed in the world instead
        // of within its parent.
        bones->getBone(0)->setWorldTransform(bones->getBone(0)->getWorldTransform());
        EXPECT_TRUE(samePicture(animateTo({}, 1), shown)) << "placed in the world, " << scale.y;
    }

    // These are the joints of the bind pose, so the strip is straight again. The animation of bone
    // 0 must then carry bone 1 along, although the application gave it a place in the world.
    bones->setWorldTransform(BoneParams({}, {{10, 30, 0}, {45, 30, 0}}));
    EXPECT_TRUE(showsStrip(animateTo({0.3F, 0}), 2, {0.3F, 0}))
        << "placed in the world, moves with its parent";
}

TEST_F(SkeletonLayer, WhatAListenerChangesCountsForOnePose) {
    addStrip(*layer, 2);
    poses.turn = 0.2F;
    layer->setBoneParamsChangeListener(&poses);
    // The pose has bone 1 at 0, and the listener adds its 0.2 to that.
    EXPECT_TRUE(showsStrip(animateTo({0.3F, 0}), 2, {0.3F, 0.2F}));
    // Sets the value the bone already has. It still counts as a move by the application, so bone 0
    // returns from 0.3 to 0, while the listener's 0.2 on bone 1 is neither lost nor added twice.
    bones->setLocalTransform(bones->getLocalTransform());
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0, 0.2F})) << "the application moves another bone";
    bones->addBone(makeBone(2));
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0, 0.2F})) << "one more bone";
    EXPECT_TRUE(showsStrip(animateTo({0.3F, 0}, 1), 2, {0.3F, 0.2F})) << "the next pose";
    layer->setBoneParamsChangeListener(nullptr);
    // Bone 1 is left out of this animation, yet it is back at 0: the listener's change did not
    // become part of the skeleton.
    EXPECT_TRUE(showsStrip(animateTo({0.3F, 0}, 1), 2, {0.3F, 0})) << "without a listener";
}

TEST_F(SkeletonLayer, FollowsWhatTheApplicationMovesAfterAnAnimation) {
    addStrip(*layer, 2);
    Bone& placed = *bones->getBone(0);
    placed.setWorldTransform(placed.getWorldTransform());
    static_cast<void>(animateTo({}, 1));
    bones->setLocalTransform(bones->getLocalTransform() * Math::rotation(makePose({0.4F}).getRotation(0)));
    const Picture shown = stage.draw();
    const SmartPtr<Bone> anew = bones->clone(true);
    layer->setSkeleton(anew);
    EXPECT_TRUE(samePicture(stage.draw(), shown)) << "a bone in the world stays";
    // Wherever the bones stand now becomes the place in which the strip is unbent, so no turn may
    // be left to see.
    anew->setupBindPose();
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {})) << "all that is the bind pose now";
}

TEST_F(SkeletonLayer, ABranchOfALargerTreeBendsAsInThatTree) {
    addStrip(*layer, 2);
    const SmartPtr<Bone> whole(new Bone(7, "above"));
    whole->setLocalTransform(Math::translation({8, -4, 0}));
    const SmartPtr<Bone> branch = makeBone(0);
    // Together with the bone above, (8, -4) + (2, 34) = (10, 30) is the first joint. The branch
    // therefore stands exactly where makeChainOfTwo has its root, though the layer is given only
    // the branch.
    branch->setLocalTransform(Math::translation({2, 34, 0}));
    branch->addBone(makeBone(1));
    whole->addBone(branch);
    whole->setupBindPose();
    Bone& placed = *branch->getBone(0);
    placed.setWorldTransform(placed.getWorldTransform());
    layer->setSkeleton(branch);
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {}));
    placed.setWorldTransform(placed.getWorldTransform() * Math::rotation(makePose({0.4F}).getRotation(0)));
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0, 0.4F})) << "a bone placed in the world";
    EXPECT_TRUE(showsStrip(animateTo({0.3F, 0.5F}), 2, {0.3F, 0.5F}));
}

TEST_F(SkeletonLayer, MovedBonesMakeNoNewTree) {
    constexpr int64_t count = 60;
    // The ids 2 to 59 all hang on the root and make 60 bones with the chain of two.
    for (int64_t id = 2; id < count; ++id)
        bones->addBone(SmartPtr<Bone>(new Bone(id, std::to_string(id))));
    const auto partner = SmartPtr<VisualLayerSkeleton>::make();
    // Every step moves the whole skeleton and hands it over again, with the visual layer used
    // alone and no window. The bound grows with the number of bones, so work that cost far more
    // per bone would exceed it.
    const std::size_t allocations = countAllocationsOfSteps([&](float x) {
        bones->setLocalTransform(BoneParams({}, std::vector(count, Math::Vector3f(x, 0, 0))));
        partner->setSkeleton(bones);
    });
    EXPECT_LT(allocations, 100 * count);
}

TEST_F(SkeletonLayer, BendsMaterialsHoweverTheyChangeAndLetsGoOfAMeshThatLeaves) {
    constexpr Pixel green{0, 255, 0, 255};
    constexpr Pixel blue{0, 0, 255, 255};
    for (const bool bendsItself : {false, true}) {
        // The bend the application gives the mesh itself. Under the skeleton its pose takes
        // precedence; once the strip is elsewhere, this one must come back.
        const Angles own{0, bendsItself ? -0.6F : 0};
        const auto strip = addStrip(*layer, 2);
        const SmartPtr<Material> paint(new Material);
        paint->setProperty("QEColor", makeProperty(Vector4f(0, 0, 1, 1)));
        if (bendsItself) {
            strip->setProperty("QEMatrixes", makeRows(own));
            paint->setProperty("QEMatrixes", makeRows(own));
        }
        EXPECT_TRUE(showsStrip(animateTo({0.3F, 0.5F}), 2, {0.3F, 0.5F}));
        strip->addMaterial(paint);
        EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.3F, 0.5F}, blue)) << "a new material";
        paint->setProperty("QEColor", makeProperty(Vector4f(0, 1, 0, 1)));
        EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.3F, 0.5F}, green)) << "another colour";

        // Moves the strip out of the skeleton layer while the material stays on it, so the
        // material's own rows have to be back. After the material is removed the strip's own
        // property is what counts.
        stage.root().addLayer(strip);
        EXPECT_TRUE(showsStrip(stage.draw(), 2, own, green)) << "a mesh that has left";
        strip->removeMaterial(paint);
        EXPECT_TRUE(showsStrip(stage.draw(), 2, own));
        stage.root().removeLayer(strip);
    }
}

TEST_F(SkeletonLayer, SurvivesShortArraysWildIdsAndTheLossOfItsSkeleton) {
    addStrip(*layer, 2);
    stage.waitUntilDrawn();
    // An array of size 1 is too short for the two bones; the layer must still bend its child.
    layer->setProperty("QEMatrixes", SmartPtr<Property>(new TypedArrayPropertyHolder<SkinningRows>(1)));
    EXPECT_TRUE(showsStrip(animateTo({0.2F, 0.7F}), 2, {0.2F, 0.7F}));

    // Ids that cannot serve as an index into an array of bones. The others must bend as if these
    // were not there.
    bones->addBone(SmartPtr<Bone>(new Bone(-1, "before")));
    bones->addBone(SmartPtr<Bone>(new Bone(INT64_MAX, "beyond")));
    EXPECT_TRUE(showsStrip(animateTo({0.4F, 0.1F}), 2, {0.4F, 0.1F}));

    layer->setSkeleton({});
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {}));
    // The animation has nothing to move but still has to report its end, or animateTo would fail
    // in its wait.
    EXPECT_TRUE(showsStrip(animateTo({1, 1}), 2, {}));
    // Changed while the layer does not have these bones; the pose counts from the moment they are
    // handed back.
    bones->setLocalOffsetTransform(makePose({0.5F, 0.5F}));
    layer->setSkeleton(bones);
    EXPECT_TRUE(showsStrip(stage.draw(), 2, {0.5F, 0.5F}));
}

TEST_F(SkeletonLayerThreads, BonesListenersAndLayersGoWhileTheyAreAnimated) {
    for (int round = 0; round < 20; ++round) {
        poses.count = 0;
        auto moving = stage.add<WidgetLayerSkeleton>({0, 0}, {side, side});
        const SmartPtr<Bone> chain = makeChainOfTwo();
        moving->setSkeleton(chain);
        moving->setBoneParamsChangeListener(&poses);
        addStrip(*moving, 2);
        moving->addAnimation(makeAnimation({1, 1, 1}, Animations::AnimationBase::endlessRepeatCount));
        // Waits for the first call, so that what follows happens in the midst of a running
        // animation.
        ASSERT_TRUE(stage.vm.runUntil([&] { return poses.count > 0; }));
        chain->getBone(0)->addBone(makeBone(2));
        stage.waitUntilDrawn();

        if (round % 2 == 0)
            moving->setBoneParamsChangeListener(nullptr);
        else
            stage.root().removeLayer(std::exchange(moving, {}));
        // Read after the listener or the layer was taken away: from here on no call may arrive,
        // even though frames are still drawn.
        const int heard = poses.count;
        std::this_thread::sleep_for(std::chrono::milliseconds(10)); // frames go on, the message loop does not
        EXPECT_EQ(poses.count, heard);
        EXPECT_TRUE(!moving || poses.references > 0); // the partner's
        if (moving)
            stage.root().removeLayer(std::exchange(moving, {}));
        // The tree is taken apart while the application still holds its root.
        chain->removeAllBones();
        stage.waitUntilDrawn();
    }
    // The last references are given back only while the message loop runs, hence a wait instead of
    // a plain comparison.
    EXPECT_TRUE(stage.vm.runUntil([&] { return poses.references == 0; }));
    EXPECT_TRUE(samePicture(Picture(side, side, white), stage.draw()));
}

} // namespace Mirath::UIEngine
