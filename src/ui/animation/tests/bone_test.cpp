/*
 * Poses bone trees and compares the results with the same mathematics done by GLM in double
 * precision, then checks ids, listeners and pose arrays on small hand-made trees. The
 * RandomSkeleton fixture builds its tree, rest pose and later poses from one seeded generator, so
 * adding or reordering a draw changes the data that follows. Its tests pose the bones through the
 * root or a clone of it, while getSkinning computes the expected matrices from the stored rest
 * pose and the parent links alone.
 */
#include "testing/engine/allocation_count.h"
#include "ui/animation/skeleton/bone.h"
#include "ui/animation/tests/stage.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <gtest/gtest.h>

#include <random>

namespace Mirath::UIEngine::Animations {
namespace {

using Math::Matrix4f;
using Math::Quaternionf;
using Math::Vector3f;
using Math::Vector4f;

glm::dvec3 toGlm(const Vector3f& v) {
    return {v.x, v.y, v.z};
}

// GLM's constructor takes w first, unlike Quaternionf as it is used here, so the order must not be
// made to match.
glm::dquat toGlm(const Quaternionf& q) {
    return {q.w, q.x, q.y, q.z};
}

// ASSERT_NEAR returns from this helper only: a matrix reports its first wrong element, and the
// calling test goes on.
void expectNear(const Matrix4f& a, const Matrix4f& b, float tolerance) {
    for (std::size_t i = 0; i < a.size(); ++i)
        ASSERT_NEAR(a[i], b[i], tolerance) << i;
}

// The loop follows the size of b, so a needs at least as many entries. A quaternion and its
// negative are the same rotation, hence the absolute value of the dot product; scales and
// translations must agree in sign too.
void expectNear(const BoneParams& a, const BoneParams& b) {
    for (std::size_t id = 0; id < b.rotations.size(); ++id) {
        EXPECT_NEAR(std::abs(dot(a.rotations[id], b.rotations[id])), 1, 1e-6);
        EXPECT_LT(length(a.scales[id] - b.scales[id]) + length(a.translations[id] - b.translations[id]),
                  1e-6);
    }
}

// Forty bones, each below a random earlier one, at rest in a random bind pose.
struct RandomSkeleton : testing::TestWithParam<float> {
    static constexpr int count = 40;

    RandomSkeleton() {
        for (int id = 0; id < count; ++id) {
            // The id equals the index in `bones`, and the parent is drawn from 0 to id - 1.
            // Parents therefore come before their children, which getSkinning needs.
            bones.push_back(make<Bone>(id, std::to_string(id)));
            if (id > 0)
                bones[random() % id]->addBone(bones[id]);
        }
        // Only the root is scaled by the parameter, which shrinks the whole skeleton in the world.
        rest.scales[0] *= GetParam();
        rest.translations[0] *= GetParam();
        // The rest transforms must be in place before setupBindPose, because the bind pose is
        // taken from the current transforms.
        bones[0]->setLocalTransform(rest);
        bones[0]->setupBindPose();
    }

    BoneParams makePose() {
        const auto any = [&] { return std::uniform_real_distribution<float>(-1, 1)(random); };
        BoneParams pose;
        for (int id = 0; id < count; ++id) {
            pose.setRotation(id, normalized(Quaternionf(any(), any(), any(), any())));
            pose.setTranslation(id, {any(), any(), any()});
            // Each factor stays within 0.8 and 1.2, so no bone collapses and the bind matrices can
            // be inverted.
            pose.setScale(id, Vector3f(1, 1, 1) + 0.2F * Vector3f(any(), any(), any()));
        }
        return pose;
    }

    // Scale, then `linear`; the translation apart.
    static glm::dmat4 affine(const glm::dvec3& scale, const glm::dmat3& linear,
                             const glm::dvec3& translation) {
        // GLM stores columns: the diagonal matrix on the left multiplies the rows of `linear`, and
        // column 3 then takes the translation unscaled.
        glm::dmat4 result(glm::dmat3(scale.x, 0, 0, 0, scale.y, 0, 0, 0, scale.z) * linear);
        result[3] = glm::dvec4(translation, 1);
        return result;
    }

    // Blends the two poses at t, puts the result on top of the rest pose and multiplies down the
    // tree. The offset rotation goes to the right of the rest matrix, the offset scale to its
    // left, and the translations add up. With an identity offset `moved` equals `atRest`, so the
    // skinning matrix is the identity.
    std::vector<glm::dmat4> getSkinning(const BoneParams& from, const BoneParams& to, double t) const {
        std::vector<glm::dmat4> bound, posed, skinning;
        for (int id = 0; id < count; ++id) {
            const glm::dmat4 atRest =
                affine(toGlm(rest.scales[id]), glm::mat3_cast(toGlm(rest.rotations[id])),
                       toGlm(rest.translations[id]));
            const glm::dquat turn =
                glm::normalize(glm::slerp(toGlm(from.rotations[id]), toGlm(to.rotations[id]), t));
            const glm::dmat4 moved = affine(glm::mix(toGlm(from.scales[id]), toGlm(to.scales[id]), t),
                                            glm::dmat3(atRest) * glm::mat3_cast(turn),
                                            glm::dvec3(atRest[3]) + glm::mix(toGlm(from.translations[id]),
                                                                             toGlm(to.translations[id]), t));
            // Indexing by the parent's id works because the parent's matrix was pushed in an
            // earlier round.
            bound.push_back(id == 0 ? atRest : bound[bones[id]->getParent()->getId()] * atRest);
            posed.push_back(id == 0 ? moved : posed[bones[id]->getParent()->getId()] * moved);
            skinning.push_back(posed[id] * glm::inverse(bound[id]));
        }
        return skinning;
    }

    // Must be declared before `rest`, whose initializer already draws from it.
    std::mt19937 random{5};
    BoneParams rest = makePose();
    std::vector<SmartPtr<Bone>> bones;
};

TEST_P(RandomSkeleton, PlaysAClipAsAnIndependentLibraryDoes) {
    const BoneParams keys[] = {makePose(), makePose(), makePose()};
    const auto clip = make<Clip<BoneParams>>("", ms(1000));
    for (int key = 0; key < 3; ++key)
        clip->addKeyFrame(key / 2.0F, keys[key]);
    const auto animation = make<SkeletalAnimation>(clip);
    animation->setPropertyType(PropertyType::BoneParams);
    Stage stage{BoneParams(count)};
    stage.add(animation);

    // The clone is posed rather than the original, so the rows also show that children, rest
    // transforms and bind poses were carried over.
    const SmartPtr<Bone> skeleton = bones[0]->clone(true);
    std::vector<Vector4f> rows(3 * count);
    for (int time = 0; time < 1000; time += 130) {
        stage.frameAt(time);
        // Counted after the frame, so that only applying the pose and collecting the rows must do
        // without allocations.
        const std::size_t allocations = zel_testing::getAllocationCount();
        skeleton->setLocalOffsetTransform(stage.shown.pose);
        skeleton->collectSkinningMatrices(rows);
        EXPECT_EQ(zel_testing::getAllocationCount(), allocations);

        // The keys lie at 0, 500 and 1000 ms. At 650 the pair is keys 1 and 2, and the fraction is
        // 150 / 500 = 0.3.
        const auto expected = getSkinning(keys[time / 500], keys[time / 500 + 1], time % 500 / 500.0);
        // Each bone fills three rows of four, while GLM is indexed by column first. For i = 29
        // this compares rows[7][1] with bone 2, column 1, row 1.
        for (int i = 0; i < 12 * count; ++i)
            ASSERT_NEAR(rows[i / 4][i % 4], expected[i / 12][i % 4][i / 4 % 3], 1e-4) << time << " " << i;
    }
}

TEST_P(RandomSkeleton, ReadsBackWhatWasSet) {
    Bone& root = *bones[0];
    BoneParams read;
    root.getLocalTransformParams(read);
    expectNear(read, rest);
    BoneParams pose = makePose();
    // A mirrored axis. The matrix alone does not tell which axis was flipped, yet the sign must
    // come back on x.
    pose.scales[3].x *= -1;
    root.setLocalOffsetTransform(pose);
    root.getPose(read);
    expectNear(read, pose);

    // Placed in the world at its bind pose, a bone has no offset.
    root.setLocalTransform(makePose());
    root.setWorldOffsetTransform(BoneParams());
    for (const SmartPtr<Bone>& bone : bones) {
        expectNear(bone->getWorldOffsetTransform(), Matrix4f::identity(), 1e-4F);
        expectNear(bone->getLocalOffsetTransform(), Matrix4f::identity(), 1e-4F);
    }
}

// A root scale of 0.001 multiplies the determinants of the world matrices by 1e-9, so an inverse
// that took small determinants for singular would fail here.
INSTANTIATE_TEST_SUITE_P(RootScales, RandomSkeleton, testing::Values(1.0F, 0.001F));

TEST(Bones, SkipIdsThatAreNoIndices) {
    const auto root = make<Bone>(-1, "negative"), huge = make<Bone>(2000000000, "huge");
    root->addBone(huge);
    huge->addBone(make<Bone>(1, "good"));
    huge->addBone(make<Bone>(2, "without room"));
    root->setLocalTransform(BoneParams({}, {{9, 9, 9}, {5, 0, 0}}));

    const Vector4f untouched(7, 7, 7, 7);
    // Seven rows hold two whole bones, ids 0 and 1. No bone has id 0, so rows 0 to 2 stay
    // untouched; bone 1 fills rows 3 to 5; bone 2 would need rows 6 to 8 and is left out.
    std::vector<Vector4f> rows(7, untouched);
    root->collectSkinningMatrices(rows);
    EXPECT_EQ(rows,
              (std::vector<Vector4f>{
                  untouched, untouched, untouched, {1, 0, 0, 5}, {0, 1, 0, 0}, {0, 0, 1, 0}, untouched}));
    // The arrays grow to three entries for ids 0 to 2, and the huge id does not count towards
    // their size.
    BoneParams pose;
    root->getWorldTransformParams(pose);
    EXPECT_EQ(pose.translations, (std::vector<Vector3f>{{0, 0, 0}, {5, 0, 0}, {0, 0, 0}}));

    std::vector<Matrix4f> matrices(3);
    // With a pointer and a size, unsuitable ids are skipped; the overloads that take the vector
    // throw for them.
    root->getSkinningMatrices(matrices.data(), matrices.size());
    EXPECT_EQ(matrices[1][12], 5);
    EXPECT_THROW(root->getSkinningMatrices(matrices), std::out_of_range);
    EXPECT_THROW(root->getBindPoses(matrices), std::out_of_range);
    EXPECT_THROW(root->setLocalTransforms(matrices), std::out_of_range);
}

TEST(Bones, ZerosDoNotRotate) {
    Bone bone(0, "");
    // The zero y scale makes the matrix singular, and setupBindPose must still take it over
    // unchanged.
    bone.setLocalTransform(BoneParams({Quaternionf()}, {}, {{2, 0, 2}}));
    EXPECT_EQ(bone.getLocalTransform(), (Matrix4f{2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 1}));
    BoneParams pose;
    bone.getLocalTransformParams(pose);
    EXPECT_EQ(pose.rotations[0], Quaternionf::identity());
    bone.setupBindPose();
    EXPECT_EQ(bone.getBindPose(), bone.getLocalTransform());
}

TEST(Bones, ListenersFollowMovedSubtrees) {
    struct Listener : Bone::BoneChangeListener {
        void onBoneChanged(Bone* bone, unsigned change) override {
            heard += (change == Attached ? "+" : change == Detached ? "-" : "~") + bone->getName();
        }
        std::string heard;
    } listener;
    const auto root = make<Bone>(0, "r");
    root->addListener(&listener);
    // Registered twice, the listener must still hear each event once.
    root->addListener(&listener);
    root->addBone(make<Bone>(1, "a"));
    // An index past the end appends, so b becomes child 1.
    root->addBone(make<Bone>(2, "b"), 10);
    // The arguments are entries of the lists that shrink.
    root->addBone(root->getBone(1), 0);
    root->getBone(0)->addBone(root->getBone(1));
    EXPECT_EQ(std::exchange(listener.heard, ""), "+a+b-b+b-a+a");
    root->setLocalTransform(BoneParams({}, {{1, 0, 0}, {2, 0, 0}, {4, 0, 0}}));
    // The chain is now r, b, a, with x translations 1 + 4 + 2 = 7. Here the translation sits at
    // element 3, in the skinning matrices above at element 12.
    EXPECT_EQ(root->findBoneByName("a")->getWorldTransform()[3], 7);
    root->setWorldOffsetTransform(root->getWorldTransform());
    root->setupBindPose();
    EXPECT_EQ(std::exchange(listener.heard, ""), "~r~b~a~r~r~b~a");

    // Holds b after its parent lets go of it. Without the root's 1, a ends at 4 + 2 = 6, and the
    // root's listener no longer hears what happens below b.
    const SmartPtr<Bone> detached = root->getBone(0);
    root->removeBone(root->getBone(0));
    EXPECT_EQ(detached->findBoneById(1)->getWorldTransform()[3], 6);
    detached->removeAllBones();
    EXPECT_EQ(listener.heard, "-b");
}

TEST(Bones, PosesGrowAllTheirArrays) {
    BoneParams pose({}, {}, std::vector<Vector3f>(5));
    // Rotations and translations grow to 3 while the longer scales keep their 5. The next setter
    // brings the shorter arrays up to 5 as well, although it writes index 0.
    pose.setTranslation(2, {1, 2, 3});
    EXPECT_EQ((std::array{pose.rotations.size(), pose.translations.size(), pose.scales.size()}),
              (std::array<std::size_t, 3>{3, 3, 5}));
    pose.setScale(0, {});
    EXPECT_EQ(pose.rotations, std::vector(5, Quaternionf::identity()));
}

} // namespace
} // namespace Mirath::UIEngine::Animations
