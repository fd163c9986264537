import static testing.Check.equal;

import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;
import java.util.*;

/** Bad input gets an exception and changes nothing. */
final class Refusals {
    private Refusals() {}

    private static void isNull(String text, Runnable... calls) {
        Kit.each(NullPointerException.class, text, calls);
    }

    private static void standard(String text, Runnable... calls) {
        Kit.each(RuntimeException.class, "ZEL Exception: " + text, calls);
    }

    private static void engine(String text, Runnable... calls) {
        standard("Module: Core::UIEngine Message: " + text, calls);
    }

    private static <T extends QEProxy> T deleted(T proxy) {
        proxy.delete();
        return proxy;
    }

    static void ofAnimationsChangeNothing() {
        QEVector3fAnimation move = QEAnimationFactory.createPositionAnimation();
        QEVector3fArrayAnimation points = QEAnimationFactory.createCustomVector3fArrayAnimation("points");
        QESpriteAnimation sprite = QEAnimationFactory.createSpriteAnimation();
        QEGroupAnimation group = QEAnimationFactory.createGroupAnimation(true);
        QEAnimationTransaction transaction = new QEAnimationTransaction();
        Kit.Listener listener = new Kit.Listener();
        move.setStartValue(Kit.vector(1, 2, 3));
        move.setAnimationListener(listener);
        QEVector3f shortVector = new QEVector3f() {
            @Override
            public float[] getData() {
                return new float[2];
            }
        };

        standard("Duration out of range", () -> move.setDuration(-1), () -> transaction.setDuration(-1),
                () -> QEAnimationTransaction.setDefaultDuration(-1));
        standard("Offset out of range", () -> move.setOffset(-1), () -> transaction.setOffset(-1),
                () -> QEAnimationTransaction.setDefaultOffset(-1));
        isNull("Object is null", () -> deleted(Kit.fade(1)).getDuration(),
                () -> move.setAnimationListener(deleted(new Kit.Listener())),
                () -> move.setTimingFunction(deleted(new Kit.Square())),
                () -> transaction.setValueInterpolator(deleted(new Kit.Halfway())));
        isNull("null string", () -> QEAnimationFactory.createCustomFloatAnimation(null));
        isNull("Array is null", () -> move.setStartValue(null), () -> points.addKeyFrame(0, null));
        isNull("Array element is null", () -> points.setStartValue(new QEVector3f[] {new QEVector3f(), null}));
        Kit.each(ArrayIndexOutOfBoundsException.class, null, () -> move.setStartValue(shortVector),
                () -> points.setStartValue(new QEVector3f[] {shortVector}));
        isNull("Qenx::VisualValueReceiver & reference is null", () -> listener.getCurrentValue(null));
        for (float size : new float[] {0, -1, Float.NaN, Float.POSITIVE_INFINITY}) {
            standard("Invalid (negative or zero) value of source size",
                    () -> sprite.setSourceSize(size, 1), () -> sprite.setSourceSize(1, size));
            standard("Invalid (negative or zero) value of frame size", () -> sprite.setFrameSize(size, 1));
        }
        isNull("Qenx::Animation const & reference is null",
                () -> group.addAnimation(null), () -> group.insertAnimation(0, deleted(Kit.fade(1))));
        engine("Can not add TransitionAnimation to Animation Group",
                () -> group.addAnimation(QEAnimationFactory.createTransitionAnimation(0)));
        standard("GroupAnimation::getAnimation(index) : Index out of bounds!",
                () -> group.getAnimation(0), () -> group.getAnimation(-1));

        Kit.near(Kit.flat(move.getStartValue(), sprite.getSourceSize(), sprite.getFrameSize()), 1, 2, 3, 0, 0, 0, 0);
        equal(List.of(1500, 0, listener, 0, 0), List.of(move.getDuration(), move.getOffset(),
                move.getAnimationListener(), points.getStartValue().length, group.getAnimationCount()));
    }

    @SuppressWarnings("unchecked")
    private static void pose(Object clip) {
        Map<String, ?> clips = Collections.singletonMap("target", clip);
        QEAnimationFactory.createPoseAnimation((Map<String, QEAnimationClip>) clips);
    }

    static void ofBonesAndClipsChangeNothing() {
        QEBoneParams pose = new QEBoneParams();
        for (int index : new int[] {-1, 65536}) {
            standard("Bone index " + index + " is out of range", () -> pose.setRotation(index, new QEQuaternion()),
                    () -> pose.setTranslation(index, new QEVector3f()), () -> pose.setScale(index, new QEVector3f()));
        }
        standard("Bone count -1 is out of range", () -> new QEBoneParams(-1));
        standard("Bone count 65537 is out of range", () -> new QEBoneParams(65537));
        equal(0, pose.getRotations().length);

        QEBone bone = new QEBone(0, "bone");
        isNull("Qenx::Bone const & reference is null", () -> bone.addBone(null), () -> bone.getBoneIndex(null));
        isNull("Qenx::BoneParams const & reference is null", () -> bone.setLocalTransform((QEBoneParams) null));
        engine("Index is bigger than Bones container size", () -> bone.getBone(-1), () -> bone.removeBone(0));
        engine("Impossible to insert bone itself to itself", () -> bone.addBone(bone.findBoneById(0)));

        QEClipBoneParams clip = new QEClipBoneParams("clip", 10);
        QEPoseAnimationClip weights = new QEPoseAnimationClip("weights", 10);
        engine("Key frame was not found.", () -> clip.getKeyFrame(0), () -> weights.getKeyFrame(0));
        isNull("Qenx::ClipBoneParams const & reference is null", () -> QEAnimationFactory.createSkeletalAnimation(null));
        isNull("Map is null", () -> QEAnimationFactory.createPoseAnimation(null));
        isNull("Map value is null",
                () -> pose(null), () -> pose(bone), () -> pose(deleted(new QEPoseAnimationClip("gone", 1))));
        standard("invalid animation clip type", () -> pose(clip), () -> pose(new QEAnimationClip("plain", 10)),
                () -> QEAnimationFactory.createPoseAnimation(Map.of("a", weights, "b", clip)),
                () -> QEAnimationFactory.createSkeletalAnimation(new QEClipBoneParams(QEProxy.getCPtr(weights), false)));
        equal(false, weights.isCompleted());

        QEPoseAnimation face = QEAnimationFactory.createPoseAnimation(Map.of());
        isNull("null string", () -> face.setClip(null, null));
        isNull("Qenx::PoseAnimationClip const & reference is null", () -> face.setClip("target", null));
        engine("PoseAnimation: Index out of bounds.", () -> face.getClip(0), () -> face.getTargetName(-1));
        engine("All of the animation clips must have to the same duration.",
                () -> QEAnimationFactory.createPoseAnimation(Map.of("a", weights, "b", new QEPoseAnimationClip("b", 20))));
        clip.complete();
        engine("Clip is completed!", () -> clip.addKeyFrame(2, pose), () -> clip.removeKeyFrame(0));
    }
}
