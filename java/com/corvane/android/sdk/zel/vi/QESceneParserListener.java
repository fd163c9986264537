package com.corvane.android.sdk.zel.vi;

import com.corvane.android.sdk.zel.animation.QEAnimationClip;
import com.corvane.android.sdk.zel.animation.QEBone;
import com.corvane.android.sdk.zel.animation.QEClipBoneParams;
import com.corvane.android.sdk.zel.animation.QEPoseAnimationClip;
import com.corvane.android.sdk.zel.base.QEMatrix4f;
import com.corvane.android.sdk.zel.render.QEGeometry;

/**
 * Hears what a scene file holds, in the file's order, inside {@link QESceneImporter#load}. A mesh is a node of its
 * own; lights give no event. All objects are the listener's to keep. Unless overridden, it takes every node and
 * material and does nothing.
 */
public abstract class QESceneParserListener extends QESceneParserListenerBase {
    /** For subclasses. */
    protected QESceneParserListener() {}

    @Override
    public void onCamera(QESceneNode.QECameraInfo camera) {}

    @Override
    public boolean onNodeStart(String name, QEMatrix4f localTransform) {
        return true;
    }

    @Override
    public void onNodeEnd() {}

    @Override
    public boolean onMaterialStart(String name) {
        return true;
    }

    @Override
    public void onTexture(QESceneMaterialTextureTypes kind, String name) {}

    @Override
    public void onColor(QESceneMaterialColorTypes kind, int color) {}

    @Override
    public void onMaterialEnd() {}

    /** The root of a skeleton, with its bind pose set up. */
    public void onSkeleton(QEBone root) {}

    /** The geometry of the current mesh. */
    public void onGeometry(QEGeometry geometry) {}

    /** A completed clip, which is a {@link QEClipBoneParams}. */
    public void onSkeletalAnimation(QEAnimationClip clip) {}

    /** A shape towards which the current mesh can be blended. */
    public void onPoseTarget(String name, QEGeometry geometry) {}

    /** The weights of the target of this name: a completed clip, which is a {@link QEPoseAnimationClip}. */
    public void onPoseAnimation(String targetName, QEAnimationClip clip) {}

    /** @hidden */
    @Override
    public final void onSkeleton(long address) {
        onSkeleton(address == 0 ? null : new QEBone(address, true));
    }

    /** @hidden */
    @Override
    public final void onGeometry(long address) {
        onGeometry(address == 0 ? null : new QEGeometry(address, true));
    }

    /** @hidden */
    @Override
    public final void onSkeletalAnimation(long address) {
        onSkeletalAnimation(address == 0 ? null : new QEClipBoneParams(address, true));
    }

    /** @hidden */
    @Override
    public final void onPoseTarget(String name, long address) {
        onPoseTarget(name, address == 0 ? null : new QEGeometry(address, true));
    }

    /** @hidden */
    @Override
    public final void onPoseAnimation(String targetName, long address) {
        onPoseAnimation(targetName, address == 0 ? null : new QEPoseAnimationClip(address, true));
    }
}
