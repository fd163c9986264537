import static testing.Check.equal;
import static testing.Check.that;

import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import java.util.*;
import java.util.function.*;

/** Bones, poses, clips and their animations. */
final class Skeletons {
    private Skeletons() {}

    static void keepEveryBoneThatALookupAnswered() {
        QEBone root = new QEBone(0, "root"), arm = new QEBone(1, "arm"), hand = new QEBone(7, "hand");
        root.addBone(arm);
        root.addBone(new QEBone(2, "leg"), 0);
        arm.addBone(hand);
        equal(List.of(2, 1, "leg"), List.of(root.getBonesCount(), root.getBoneIndex(arm), root.getBone(0).getName()));
        equal(new Object[3], new Object[] {root.getParent(), arm.findBoneById(2), root.findBoneByName("tail")});

        QEBone top = hand.getTopLevelParent(), parent = hand.getParent(), found = root.findBoneById(7);
        equal(List.of(root.getHandle(), arm.getHandle(), hand.getHandle()),
                List.of(top.getHandle(), parent.getHandle(), found.getHandle()));
        List.of(root, arm, hand).forEach(QEProxy::delete);
        equal("root", top.getName());
        top.addBone(top.findBoneByName("hand"));
        equal(List.of(3, 0), List.of(top.getBonesCount(), parent.getBonesCount()));
        top.removeBone(0);
        top.removeBone(parent);
        equal(7, top.getBone(0).getId());
        top.delete();
        equal(null, found.getParent());
        parent.addBone(found);
        parent.removeAllBones();
        equal(found.getHandle(), found.getTopLevelParent().getHandle());
    }

    private record Place(BiConsumer<QEBone, QEMatrix4f> set, BiConsumer<QEBone, QEBoneParams> setPose,
            Function<QEBone, QEMatrix4f> get, Function<QEBone, QEBoneParams> getPose, float worldX) {}

    private static QEMatrix4f shift(float x) {
        return new QEMatrix4f(new float[] {1, 0, 0, x, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
    }

    /** The child was bound at 10 within a parent at 100, which has moved on to 1000. It is then placed at 1. */
    static void arePlacedInFourWays() {
        List<Place> places = List.of(
                new Place(QEBone::setLocalTransform, QEBone::setLocalTransform,
                        QEBone::getLocalTransform, QEBone::getLocalTransformParams, 1001),
                new Place(QEBone::setWorldTransform, QEBone::setWorldTransform,
                        QEBone::getWorldTransform, QEBone::getWorldTransformParams, 1),
                new Place(QEBone::setLocalOffsetTransform, QEBone::setLocalOffsetTransform,
                        QEBone::getLocalOffsetTransform, QEBone::getLocalOffsetTransformParams, 1011),
                new Place(QEBone::setWorldOffsetTransform, QEBone::setWorldOffsetTransform,
                        QEBone::getWorldOffsetTransform, QEBone::getWorldOffsetTransformParams, 111));
        for (Place place : places) {
            QEBone parent = new QEBone(0, "parent"), child = new QEBone(1, "child");
            parent.addBone(child);
            parent.setLocalTransform(shift(100));
            child.setLocalTransform(shift(10));
            parent.setupBindPose();
            parent.setLocalTransform(shift(1000));

            place.set.accept(child, shift(1));
            Kit.near(child.getWorldTransform().getData(), shift(place.worldX).getData());
            Kit.near(place.get.apply(child).getData(), shift(1).getData());
            QEBoneParams pose = place.getPose.apply(child);
            Kit.near(Kit.flat(pose.getTranslations()), 0, 0, 0, 1, 0, 0);
            pose.setTranslation(1, Kit.vector(2, 0, 0));
            place.setPose.accept(child, pose);
            Kit.near(child.getWorldTransform().getData(), shift(place.worldX + 1).getData());

            Kit.near(Kit.flat(parent.getBindPoseParams().getTranslations()), 100, 0, 0, 110, 0, 0);
            parent.resetBindPose();
            Kit.near(child.getBindPose().getData(), shift(0).getData());
        }
    }

    private static List<Integer> lengthsOf(QEBoneParams pose) {
        return List.of(pose.getRotations().length, pose.getTranslations().length, pose.getScales().length);
    }

    static void havePosesThatGrow() {
        QEQuaternion[] turn = {new QEQuaternion(1, 2, 3, 4)};
        QEVector3f[] two = {Kit.vector(1, 2, 3), Kit.vector(4, 5, 6)};
        equal(List.of(1, 1, 1), lengthsOf(new QEBoneParams(turn)));
        equal(List.of(1, 0, 2), lengthsOf(new QEBoneParams(turn, new QEVector3f[0], two)));
        equal(65536, new QEBoneParams(65536).getScales().length);

        QEBoneParams pose = new QEBoneParams(turn, two);
        pose.setScale(2, Kit.vector(7, 8, 9));
        pose.setRotation(1, new QEQuaternion(5, 6, 7, 8));
        Kit.near(Kit.flat(pose.getRotations()), 1, 2, 3, 4, 5, 6, 7, 8, 0, 0, 0, 1);
        Kit.near(Kit.flat(pose.getTranslations()), 1, 2, 3, 4, 5, 6, 0, 0, 0);
        Kit.near(Kit.flat(pose.getScales()), 1, 1, 1, 1, 1, 1, 7, 8, 9);
    }

    static void areAnimatedByClips() {
        QEClipBoneParams walk = new QEClipBoneParams("walk", 400);
        QEBoneParams pose = new QEBoneParams(3);
        that(walk.addKeyFrame(0.5f, pose) && walk.addKeyFrame(1, pose) && !walk.addKeyFrame(2, pose), "the times");
        pose.setScale(9, Kit.vector(1, 1, 1));
        walk.getKeyFrame(0.5f).setScale(9, Kit.vector(1, 1, 1));
        equal(List.of(3, 3, 3), lengthsOf(walk.getKeyFrame(0.5f)));
        that(walk.removeKeyFrame(1) && !walk.findKeyFrame(1) && walk.findKeyFrame(0.5f), "the keys");

        QESkeletalAnimation walking = QEAnimationFactory.createSkeletalAnimation(walk);
        walking.setBoneWeight(1, 0.25f);
        walking.disableBone(0);
        walking.disableBone(4);
        walking.enableBone(0);
        walking.setWeight(3);
        walking.setAnimationToBlend(12, 34);
        Kit.near(walking.getBonesWeights(), 1, 0.25f, 1, 1, 0);
        equal(List.of(0.25f, false, true, 3f, 12, 34), List.of(walking.getBoneWeight(1), walking.isBoneEnabled(4),
                walking.isBoneEnabled(1000), walking.getWeight(), walking.getAnimationToBlendId(), walking.getTimeToBlend()));

        // The clips may have one name; the targets come in the order of their bytes.
        QEPoseAnimationClip smile = new QEPoseAnimationClip("clip", 300), frown = new QEPoseAnimationClip("clip", 300);
        smile.addKeyFrame(0.5f, 0.75f);
        QEPoseAnimation face = QEAnimationFactory.createPoseAnimation(Map.of("lächeln😀", smile, "frown", frown));
        face.setClip("blink", new QEPoseAnimationClip("late", 5));
        face.setTimeToBlend(-20);
        equal(List.of(3, 300, -20, "lächeln😀", frown.getHandle(), 0.75f, true),
                List.of(face.getClipsCount(), face.getDuration(), face.getTimeToBlend(), face.getTargetName(1),
                        face.getClip(0).getHandle(), face.getClip("lächeln😀").getKeyFrame(0.5f), smile.isCompleted()));
        equal(null, face.getClip("missing"));
        QEPoseAnimationClip late = face.getClip(2);
        face.delete();
        equal(List.of("late", 5, false), List.of(late.getName(), late.getDuration(), late.isCompleted()));
    }
}
