package com.corvane.android.sdk.zel.vi;

/** Hears on the UI thread when a layer begins to have animations, and when it has none left. */
public abstract class QELayerAnimationListener extends QELayerAnimationListenerBase {
    /** For subclasses. */
    protected QELayerAnimationListener() {}

    /** The layer had no animations and now has. */
    public void onStarted(QELayer layer) {}

    /** The layer's last animation has ended. */
    public void onFinished(QELayer layer) {}

    /** @hidden */
    @Override
    public final void onStarted(long address) {
        onStarted(findRegistered(address, QELayer.class));
    }

    /** @hidden */
    @Override
    public final void onFinished(long address) {
        onFinished(findRegistered(address, QELayer.class));
    }
}
