package com.corvane.android.sdk.zel.vi;

/** Hears on the UI thread which layers a ray has hit. */
public abstract class QEAsyncPickListener extends QEAsyncPickListenerBase {
    /** For subclasses. */
    protected QEAsyncPickListener() {}

    /** Parents come before their children. A layer that has no Java object, or no longer, is null. */
    public abstract void onCompleted(QELayer[] layers);

    /** @hidden */
    @Override
    public final void onCompleted(long[] addresses) {
        QELayer[] layers = new QELayer[addresses.length];
        for (int i = 0; i < layers.length; i++) {
            layers[i] = findRegistered(addresses[i], QELayer.class);
        }
        onCompleted(layers);
    }
}
