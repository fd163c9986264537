package moons;

import com.corvane.android.sdk.zel.animation.QEAnimation;
import com.corvane.android.sdk.zel.animation.QEAnimationFactory;
import com.corvane.android.sdk.zel.animation.QEBone;
import com.corvane.android.sdk.zel.animation.QEBoneParams;
import com.corvane.android.sdk.zel.animation.QEClipBoneParams;
import com.corvane.android.sdk.zel.base.QEMatrix4f;
import com.corvane.android.sdk.zel.base.QEQenxMatrix4f;
import com.corvane.android.sdk.zel.base.QEQenxQuaternion;
import com.corvane.android.sdk.zel.base.QEVector3f;
import com.corvane.android.sdk.zel.render.QEGeometry;
import com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory;
import com.corvane.android.sdk.zel.vi.QELayerImage;
import com.corvane.android.sdk.zel.vi.QELayerSkeleton;

/** A flag that a chain of bones bends. A skeleton layer skins those of its children that have bones and weights. */
final class Pennant extends QELayerSkeleton {
    static final int HEIGHT = 36;
    private static final int LENGTH = 132;
    private static final int BONES = 12;
    private static final int POSES = 16;
    private static final double SAG = 0.025; // radians at each joint

    Pennant() {
        setSkeleton(spine());

        QELayerImage cloth = new QELayerImage(); // of size 1 by 1, so its mesh is in pixels
        cloth.setBitmap(Artwork.cloth(2 * LENGTH, 2 * HEIGHT), true);
        cloth.setGeometryGenerator(QEGeometryGeneratorFactory.createStaticGeometryGenerator(mesh()));
        addL(cloth);
    }

    void wave() {
        QEClipBoneParams clip = new QEClipBoneParams("wave", 1600);
        for (float pose = 0; pose <= POSES; pose++)
            clip.addKeyFrame(pose / POSES, poseAt(pose / POSES));
        QEAnimation wave = QEAnimationFactory.createSkeletalAnimation(clip);
        wave.setRepeatCount(QEAnimation.REPEAT_ENDLESSLY);
        addAnimation(wave);
    }

    /** Each bone hangs on the end of the one before. The bind pose is that in which the mesh is not bent. */
    private static QEBone spine() {
        QEMatrix4f step = QEMatrix4f.identity();
        QEQenxMatrix4f.translate(step, new QEVector3f((float) LENGTH / BONES, 0, 0));
        QEBone root = new QEBone(0, "hoist");
        for (int id = 1; id < BONES; id++) {
            QEBone bone = new QEBone(id, "bone " + id);
            root.findBoneById(id - 1).addBone(bone);
            bone.setLocalTransform(step);
        }
        root.setupBindPose();
        root.setLocalOffsetTransform(poseAt(0));
        return root;
    }

    /** A vertex follows up to four bones: here the two between whose starts it lies, the nearer one more. */
    private static QEGeometry mesh() {
        return new Grid(4 * BONES, 4)
                .with("QEPositions", (u, v) -> new double[] {u * LENGTH, (v - 0.5) * HEIGHT, 0})
                .with("QETextureCoords", (u, v) -> new double[] {u, v})
                .with("QEBones", (u, v) -> new double[] {Math.floor(place(u)), Math.ceil(place(u)), 0, 0})
                .with("QEWeights", (u, v) -> new double[] {1 - place(u) % 1, place(u) % 1, 0, 0})
                .toGeometry();
    }

    private static double place(double u) {
        return u * (BONES - 1);
    }

    /** A wave that runs outwards and grows. A pose turns each bone from its bind pose, within its parent. */
    private static QEBoneParams poseAt(float time) {
        QEBoneParams pose = new QEBoneParams(BONES);
        for (int id = 1; id < BONES; id++) {
            double bend = (0.09 + 0.02 * id) * Math.sin(0.62 * id - 2 * Math.PI * time) + SAG;
            pose.setRotation(id, QEQenxQuaternion.createRotationZ((float) bend));
        }
        return pose;
    }
}
