// From a file to pixels: a strip that two bones bend.

#include "scene_import/tests/scene_events.h"
#include "scene_model/geometry/buffer_holders.h"
#include "scene_model/geometry/geometry_holder.h"
#include "ui/geometry/shapes/static_geometry_generator.h"
#include "ui/widget_layers/kinds/widget_layer_image.h"
#include "ui/widget_layers/kinds/widget_layer_skeleton.h"
#include "ui/widget_layers/tests/layer_kit.h"

namespace Mirath::ModelImporter {
namespace {

using namespace zel_testing::scene_file;
using namespace EngineModel;
using namespace UIEngine;

// Six corners in pairs along a strip from x 8 to 56 and from y 12 to 20; the middle pair at x 30
// is the joint.
const std::vector<float> corners{8, 12, 0, 8, 20, 0, 30, 12, 0, 30, 20, 0, 56, 12, 0, 56, 20, 0};
const std::vector<uint16_t> triangles{0, 1, 2, 2, 1, 3, 2, 3, 4, 4, 3, 5};
// One weight for each corner: the left pair follows the arm alone, the right pair the hand alone,
// the joint both by half.
const std::vector<float> weightsOfSecond{0, 0, 0.5, 0.5, 1, 1};
// A turn about z, given as x, y, z, w: 0.5 and 0.866 are the sine and cosine of 30 degrees, half
// of the 60 it turns.
const Math::Quaternionf bend{0, 0, 0.5, 0.866};

// Bones first, then weights.
std::array<std::vector<float>, 2> makeInfluences(std::size_t count) {
    // Each corner gets `count` values, at least two, with zeros after the second. For 4, a joint
    // corner has the bones 0, 1, 0, 0 and the weights 0.5, 0.5, 0, 0.
    std::array<std::vector<float>, 2> streams;
    for (const float weight : weightsOfSecond) {
        streams[0].insert(streams[0].end(), {0, 1});
        streams[1].insert(streams[1].end(), {1 - weight, weight});
        for (std::vector<float>& stream : streams)
            stream.resize(stream.size() + count - 2);
    }
    return streams;
}

SmartPtr<Geometry> makeStrip() {
    const auto indices = make<IndexBufferHolder>(PrimitiveType::Triangles, BufferDataType::UnsignedShort,
                                                 BufferUsage::StaticDraw);
    indices->setSize(triangles.size());
    std::ranges::copy(triangles, static_cast<uint16_t*>(indices->getBuffer()));
    const auto strip = make<GeometryHolder>(SmartPtr<IndexBuffer>(indices));
    const auto [bones, weights] = makeInfluences(4);
    for (const auto& [name, values] :
         {std::pair("QEPositions", corners), {"QEBones", bones}, {"QEWeights", weights}}) {
        // Values for six corners: 18 positions make 3 components each, 24 bones or weights make 4.
        const auto buffer =
            make<VertexBufferHolder>(values.size() / 6, BufferDataType::Float, BufferUsage::StaticDraw);
        buffer->setVertexCount(6);
        std::ranges::copy(values, static_cast<float*>(buffer->getBuffer()));
        strip->addBuffer(name, buffer);
    }
    return strip;
}

SmartPtr<Bone> makeSkeleton() {
    const auto root = make<Bone>(0, "arm");
    root->addBone(make<Bone>(1, "hand"));
    // Offsets by bone index: the arm at (8, 16), the hand 22 further right at (30, 16), on the
    // joint. They must be set before the bind pose is taken from them.
    root->setLocalTransform(BoneParams({}, {{8, 16, 0}, {22, 0, 0}}));
    root->setupBindPose();
    return root;
}

// Both strips pass through the same layers, so only the clip, the bones or the geometry can make
// the pictures differ.
Picture drawEndOf(const SmartPtr<SkeletalClip>& clip, const SmartPtr<Bone>& bones,
                  const SmartPtr<Geometry>& strip) {
    LayerWindow stage;
    const auto skeleton = stage.add<WidgetLayerSkeleton>({0, 0}, {64, 64});
    skeleton->setSkeleton(bones);
    const auto skin = stage.add<WidgetLayerImage>({0, 0}, {1, 1}, skeleton.get());
    skin->setColor(Image::Color(0xFFFF0000));
    skin->setGeometryGenerator(make<StaticGeometryGenerator>(strip));
    const auto animation = make<Animations::SkeletalAnimation>(clip);
    animation->setPropertyType(Animations::PropertyType::BoneParams);
    skeleton->addAnimation(animation);
    return drawAtRest(stage, {skeleton});
}

TEST(SkinnedSceneFile, BendsWithTwoInfluencesAsAStripMadeByHandWithFour) {
    const auto [bones, weights] = makeInfluences(2);
    const Bytes strip =
        geometry(triangles, corners, Bytes(5) + u8(1) + u8(2) + floats(bones) + floats(weights));
    const Transform bent{.rotation = {bend.x, bend.y, bend.z, bend.w}};
    SceneEvents file;
    file.read(
        header() + materials(material("m")) +
        objects(node("n", {},
                     meshes(mesh("strip", 0, strip)) +
                         objects(bone(0, "arm", {.translation = {8, 16, 0}},
                                      bone(1, "hand", {.translation = {22, 0, 0}}))) +
                         animations(skeletalAnimation("bend", 0.02F, 2, {{0, {{}, {}}}, {1, {{}, bent}}})))));
    const Picture imported = drawEndOf(file.clip, file.skeleton, file.geometry);

    const auto clip = make<SkeletalClip>("bend", ms(20));
    clip->addKeyFrame(0, BoneParams(2));
    clip->addKeyFrame(1, BoneParams({Math::Quaternionf::identity(), bend}));
    // The two extra influences weigh nothing, so the pictures must agree. Two strips that both
    // stayed straight would agree as well, which the pixels below rule out.
    EXPECT_TRUE(samePicture(drawEndOf(clip, makeSkeleton(), makeStrip()), imported));
    // The tip has turned downwards by 60 degrees.
    EXPECT_EQ(imported.at(41, 35), (Pixel{255, 0, 0, 255}));
    // This point of the straight strip lies 22 to the right of the hand at (30, 16). The turn
    // takes it to x = 30 + 22 * 0.5 = 41 and y = 16 + 22 * 0.866 = 35, the pixel checked above.
    EXPECT_EQ(imported.at(52, 16), Pixel{});
}

} // namespace
} // namespace Mirath::ModelImporter
