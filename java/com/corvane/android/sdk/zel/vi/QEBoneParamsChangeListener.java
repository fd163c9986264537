package com.corvane.android.sdk.zel.vi;

import com.corvane.android.sdk.zel.animation.QEBone;

/**
 * Hears of each pose that an animation gives a skeleton layer. It runs on the render thread, if there is one, under
 * the model lock: call no surface or layer from it, and do not wait for the UI thread.
 */
public abstract class QEBoneParamsChangeListener extends QEBoneParamsChangeListenerBase {
    /** For subclasses. */
    protected QEBoneParamsChangeListener() {}

    /**
     * The root of the posed bones, lent for the call and deleted afterwards. What you change in the bones counts for
     * this pose only.
     */
    public abstract void onBoneParamsChanged(QEBone root);

    /** @hidden */
    @Override
    public final void onBoneParamsChanged(long address) {
        QEBone root = new QEBone(address, false);
        try {
            onBoneParamsChanged(root);
        } finally {
            root.delete();
        }
    }
}
