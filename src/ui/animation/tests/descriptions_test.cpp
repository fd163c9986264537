/*
 * Checks the objects that describe animations, without playing them: which input they refuse and
 * with what text, what copies share, and how clips, sprite sheets, groups and bone weights derive
 * their values. Refusals are collected in a table of operations and expected messages, run one
 * after the other on the same few clips and bones. The last test pairs each built-in property with
 * each animated type and lets a visitor tell which kind of value was made.
 */
#include "testing/engine/refusal.h"
#include "ui/animation/descriptions/transition_animation.h"
#include "ui/animation/skeleton/bone.h"
#include "ui/animation/tests/stage.h"

#include <gtest/gtest.h>

#include <climits>

namespace Mirath::UIEngine::Animations {
namespace {

using Math::Vector4f;

void validate(Duration duration, unsigned count) {
    AnimationBase animation;
    animation.setDuration(duration);
    animation.setRepeatCount(count);
    animation.validate();
}

TEST(Descriptions, RefuseBadInput) {
    const auto completed = make<Clip<float>>("", ms(1));
    // From here on the clip takes no changes; the cases below use it for that and for its 1 ms
    // duration, which differs from the 2 ms of `longer`.
    completed->complete();
    const auto longer = make<Clip<float>>("", ms(2));
    const auto transition = make<AnimationBase>();
    transition->setType(AnimationType::Transition);
    const auto root = make<Bone>(0, "root"), child = make<Bone>(1, "child"),
               stranger = make<Bone>(2, "stranger");
    root->addBone(child);
    // Only the name of this grandchild clashes with the tree, so adding `stranger` must search its
    // children too. The bone named "other" clashes by its id alone.
    stranger->addBone(make<Bone>(3, "root"));
    const char* const clash =
        "Impossible to insert bone. Bone or its children with the same id or name already exists.";

    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] { validate(Duration(), 1); }, "nothing was thrown"},
        {[] { validate(Duration(-1), 1); }, "Negative animation duration is not allowed"},
        {[] { validate(Duration(), 2); }, "Zero animation duration is not allowed for repeated animation"},
        {[] { (void)PropertyAnimation::getPropertyName(12); }, "Invalid property type value"},
        {[] { (void)PropertyAnimation::getPropertyName(-1); }, "Invalid property type value"},
        {[&] { completed->addKeyFrame(7, 0); }, "Clip is completed!"},
        {[&] { completed->removeKeyFrame(0); }, "Clip is completed!"},
        {[&] { (void)completed->getKeyFrame(0); }, "Key frame was not found."},
        {[] { AnimationGroup().addAnimation({}); }, "Can not add null to Animation Group"},
        {[&] { AnimationGroup().addAnimation(transition); },
         "Can not add TransitionAnimation to Animation Group"},
        {[] { SkeletalAnimation(nullptr); }, "Could not create SkeletalAnimation. Clip is null."},
        {[&] {
             // The name appears twice, but an entry without a clip does not count, so this is
             // accepted.
             PoseAnimation({{"a", nullptr}, {"a", longer}});
         },
         "nothing was thrown"},
        {[&] {
             PoseAnimation({{"a", longer}, {"a", longer}});
         },
         "List of the animation clips must have to the unique clip names."},
        {[&] {
             PoseAnimation({{"a", completed}, {"b", longer}});
         },
         "All of the animation clips must have to the same duration."},
        {[] { (void)PoseAnimation().getTargetName(0); }, "PoseAnimation: Index out of bounds."},
        {[] { BoneParams().setScale(-1, {}); }, "BoneParams: the index of a bone must not be negative"},
        {[&] { root->addBone({}); },
         "Bone::addBone error: bone's smart pointer is empty, dereference imposible!"},
        {[&] { child->addBone(root); }, "Impossible to insert bone itself to itself"},
        {[&] { child->addBone(make<Bone>(0, "other")); }, clash},
        {[&] { child->addBone(stranger); }, clash},
        {[&] { root->removeBone(1); }, "Index is bigger than Bones container size"},
        {[&] { root->removeBone(SmartPtr<Bone>()); }, "Bone::getBoneIndex error: bone's pointer is NULL!"},
        {[&] { root->removeBone(stranger); }, "Bone is not in the container"},
    };
    // The operations share their objects, so a case that wrongly succeeds can change the result of
    // later ones.
    for (const auto& [operation, text] : cases)
        EXPECT_EQ(System::refusalOf(operation), text);

    SkeletalAnimation skeletal(make<Clip<BoneParams>>("", ms(1)));
    try {
        // The argument arrives as 4294967295, and the message must show it as the signed -1.
        // Without an exception the next line records the failure.
        skeletal.disableBone(unsigned(-1)); // as Java's -1 arrives
        ADD_FAILURE();
    } catch (const std::out_of_range& refusal) {
        EXPECT_STREQ(refusal.what(), "Bone index -1 is out of range");
    }
    EXPECT_THROW(skeletal.setBoneWeight(65536, 1), std::out_of_range);
    // An index this large must be refused before the arrays grow to reach it.
    EXPECT_THROW(BoneParams().setRotation(2000000000, {}), std::out_of_range);
    EXPECT_FALSE(TransitionAnimation(1, ms(1)).prepare(nullptr));
}

TEST(Descriptions, ClonesAreIndependentAndAssignmentShares) {
    FloatAnimation source("x");
    source.setEndValue(1);
    // Taken before the changes below, so the clone keeps the zero duration and the single key of
    // the end value.
    const SmartPtr<FloatAnimation> clone(source.clone());
    AnimationBase assigned;
    // Assignment shares the description: the duration set on the source afterwards is seen here as
    // well.
    assigned = source;
    source.setDuration(ms(5));
    source.addKeyFrame(0.5F, 3);
    EXPECT_EQ(clone->getDuration(), Duration());
    EXPECT_EQ(clone->getClip()->getKeyFrames().size(), 1U);
    EXPECT_EQ(assigned.getDuration(), ms(5));

    const auto open = make<Clip<float>>("", ms(1)), taken = make<Clip<float>>("", ms(1));
    PoseAnimation pose({{"taken", taken}});
    pose.setClip("open", open);
    // The copy keeps the very clip that was given to the constructor, but gets its own version of
    // the one added by setClip, so the key added below does not reach it.
    const PoseAnimation copy(pose);
    open->addKeyFrame(0, 1);
    EXPECT_EQ(copy.getClip("taken"), taken);
    EXPECT_TRUE(copy.getClip("open")->getKeyFrames().empty());
    // A null clip removes the entry, and "open" moves up to index 0.
    pose.setClip("taken", nullptr);
    EXPECT_EQ(pose.getTargetName(0), "open");
}

TEST(Descriptions, ClipsKeepKeysSortedAndExtrapolate) {
    FloatAnimation animation("x");
    const auto at = [&](float progress) {
        // Starts as NaN, which equals nothing, so an evaluation that leaves the value unwritten
        // fails the comparison.
        float value = NAN;
        animation.evaluate(value, progress);
        return value;
    };
    // Without keys the value is 0; with a single key, as below, it is that key's value everywhere.
    EXPECT_EQ(at(0.3F), 0);
    for (const float time : {-0.01F, 1.01F, NAN})
        EXPECT_FALSE(animation.addKeyFrame(time, 1));
    animation.addKeyFrame(0.5F, 99);
    EXPECT_EQ(at(0.1F), 99);
    // Added out of order, and the key at 0.5 replaces the 99 from before.
    for (const auto [time, value] : {std::array{0.75F, 0.0F}, {0.25F, 10.0F}, {0.5F, 20.0F}})
        animation.addKeyFrame(time, value);
    EXPECT_FALSE(animation.hasStartKeyFrame());
    // Beyond the keys the nearest segment is extended. Before 0.25 the slope is 40, so 0 gives 10
    // - 0.25 * 40 = 0; after 0.75 it is -80, so 1 gives -20.
    for (const auto [progress, value] :
         {std::array{0.0F, 0.0F}, {0.375F, 15.0F}, {0.5F, 20.0F}, {1.0F, -20.0F}})
        EXPECT_EQ(at(progress), value);
    // Removal needs the exact time; the neighbouring float does not match. Without the middle key,
    // 0.5 lies halfway between 10 and 0.
    EXPECT_FALSE(animation.removeKeyFrame(std::nextafter(0.5F, 0.0F)));
    EXPECT_TRUE(animation.removeKeyFrame(0.5F));
    EXPECT_EQ(at(0.5F), 5);
}

TEST(Descriptions, SpritesFollowTheirSheet) {
    SpriteAnimation sprite;
    EXPECT_EQ(sprite.getFrameRect(3), Vector4f(0, 0, 1, 1));
    sprite.setSourceSize(512, 256);
    sprite.setFrameSize(128, 128);
    // The sheet holds 4 columns and 2 rows, so the last of the 8 frames has index 7.
    EXPECT_EQ(sprite.getEndIndex(), 7U);
    Vector4f rect;
    // 0.8 * 7 = 5.6 selects frame 5, in column 1 of row 1. The rectangle gives left, top, right
    // and bottom as fractions of the sheet.
    sprite.evaluate(rect, 0.8F);
    EXPECT_EQ(rect, Vector4f(0.25F, 0.5F, 0.5F, 1));

    sprite.setStartIndex(4);
    sprite.setEndIndex(5);
    // Each row holds a frame width and the range expected after it. At 64 there are 16 frames and
    // the chosen 4 to 5 remains; at 256 there are 4, so it falls back to the whole sheet, which
    // 128 then widens to 7. The tiny width saturates at INT_MAX, which is 2 to the 31st as a
    // float. At 600 no frame fits, and the end is -1.
    const std::array<float, 3> resizes[] = {
        {64, 4, 5}, {256, 0, 3}, {128, 0, 7}, {1e-30F, 0, 0x1p31F}, {600, 0, -1}};
    for (const auto& [frameWidth, start, end] : resizes) {
        sprite.setFrameSize(frameWidth, 128);
        EXPECT_EQ(sprite.getStartIndex(), start);
        // The index is unsigned, so the cast through int is needed to see -1.
        EXPECT_EQ(static_cast<float>(static_cast<int>(sprite.getEndIndex())), end);
    }
    // The rectangle is not cut off at the edge of the sheet: column 1 begins at 600 of 512 pixels.
    EXPECT_EQ(sprite.getFrameRect(1), Vector4f(600 / 512.0F, 0, 1200 / 512.0F, 0.5F));
}

TEST(Descriptions, GroupsTakeTheTimeOfTheirMembers) {
    Stage stage;
    const auto twice = stage.number("x", 0, 1, 300);
    twice->setRepeatCount(2);
    const auto group = stage.group(GroupMode::Parallel, {twice, stage.number("y", 0, 1, 500)});
    group->setOffset(ms(50));
    // Returns -1 where the group refuses to be prepared, so that one comparison covers both
    // outcomes.
    const auto prepared = [&] { return group->prepare(nullptr) ? group->getDuration() : Duration(-1); };
    // The longer member decides: 2 * 300 = 600 ms, plus the offset of 50.
    EXPECT_EQ(prepared(), ms(650));
    // An unknown mode plays the members one after the other: 600 + 500 + 50 = 1150 ms.
    // computeDuration leaves out the offset and gives 1100000.
    group->setGroupMode(7);
    EXPECT_EQ(prepared(), ms(1150));
    EXPECT_EQ(group->computeDuration(), 1100000);

    twice->setDuration(Duration::max());
    // The group has two members, so index 2 still appends while 3 is refused and inserts nothing.
    EXPECT_EQ(group->insertAnimation(3, twice), AnimationBase::getInvalidId());
    group->insertAnimation(2, twice);
    // The sum stops at the maximum and does not wrap round. One endless member, as added below,
    // makes the group last INT_MAX units.
    EXPECT_EQ(prepared(), Duration::max());
    twice->setRepeatCount(AnimationBase::endlessRepeatCount);
    group->addAnimation(twice);
    EXPECT_EQ(prepared(), Duration(INT_MAX));
    group->removeAllAnimations();
    EXPECT_EQ(prepared(), Duration(-1));
}

TEST(Descriptions, BoneWeightsGrowAndClamp) {
    Stage stage;
    const auto animation = stage.skeletal(0, 1, 10);
    // Weights are clamped to 0 and 1, with NaN taken as 0, and the skipped bone 2 is filled in
    // with 1.
    animation->setBoneWeight(0, 0.4F);
    animation->setBoneWeight(1, -1);
    animation->setBoneWeight(3, 2.5F);
    animation->disableBone(4);
    animation->setBoneWeight(5, NAN);
    // Enabling brings the disabled bone 4 back to 1, but leaves the 0.4 of bone 0 alone and does
    // not lengthen the list for bone 20.
    for (const unsigned bone : {0, 4, 20})
        animation->enableBone(bone);
    EXPECT_EQ(animation->getBonesWeights(), (std::vector<float>{0.4F, 0, 1, 1, 1, 0}));
}

// Records which visit method a value calls. The name stays empty if none is called, which matches
// no expected kind.
struct KindNamer : VisualValueVisitor {
#define ZEL_NAME(kind, T)                                                                                    \
    void visit##kind(const T&) override {                                                                    \
        name = #kind;                                                                                        \
    }
    ZEL_NAME(Position, Math::Vector3f)
    ZEL_NAME(PositionPivot, Math::Vector3f)
    ZEL_NAME(Rotation, Math::Quaternionf)
    ZEL_NAME(RotationPivot, Math::Vector3f)
    ZEL_NAME(Scale, Math::Vector3f)
    ZEL_NAME(ScalePivot, Math::Vector3f)
    ZEL_NAME(Size, Math::Vector2f)
    ZEL_NAME(Opacity, float)
    ZEL_NAME(GeometryGeneratorParam, float)
    ZEL_NAME(TextureRect, Vector4f)
    ZEL_NAME(TextureRectScale, Math::Vector2f)
    ZEL_NAME(TextureRectScalePivot, Math::Vector2f)
#undef ZEL_NAME
    void visitOther() override {
        name = "other";
    }
    std::string name;
};

TEST(Descriptions, BuiltInValuesAreKnownByNameAndType) {
    // The order must follow the numeric property types, because the loop uses one index for both.
    const char* const kinds[] = {"Position",
                                 "PositionPivot",
                                 "Rotation",
                                 "RotationPivot",
                                 "Scale",
                                 "ScalePivot",
                                 "Size",
                                 "Opacity",
                                 "GeometryGeneratorParam",
                                 "TextureRect",
                                 "TextureRectScale",
                                 "TextureRectScalePivot"};
    for (int type = 0; type < 12; ++type) {
        const std::string& name = PropertyAnimation::getPropertyName(type);
        const auto expectKind = [&](int valueType, const SmartPtr<VisualValue>& value) {
            KindNamer namer;
            // Visiting a clone also checks that cloning keeps the kind. Only the property's own
            // value type reaches its special visit method; the same name with another type counts
            // as "other".
            value->clone()->accept(namer);
            EXPECT_EQ(namer.name,
                      valueType == PropertyAnimation::getValueTypeOfProperty(type) ? kinds[type] : "other")
                << name << " as a " << PropertyAnimation::getValueTypeName(valueType);
        };
#define ZEL_EXPECT(code, T) expectKind(ValueType::code, makeVisualValue(name, T{}));
        // Expands ZEL_EXPECT once for each animated type, with a default value of that type.
        ZEL_ANIMATED_TYPES(ZEL_EXPECT)
#undef ZEL_EXPECT
    }
}

} // namespace
} // namespace Mirath::UIEngine::Animations
