package com.corvane.android.sdk.zel.vi;

/** Hears, inside traceRay, of each layer that the ray hits. */
public abstract class QETraceRayListener extends QETraceRayListenerBase {
    /** For subclasses. */
    protected QETraceRayListener() {}

    /** False ends the trace. Layers without a Java object are left out. */
    public abstract boolean onLayer(QELayer layer);

    /** No trace calls it. */
    @Override
    public void onCompleted() {}

    @Override
    public final boolean onLayer(long address) {
        return onLayer(findRegistered(address, QELayer.class));
    }
}
