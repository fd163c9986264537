package com.corvane.android.sdk.zel.vi;

import com.corvane.android.sdk.zel.ui.QEWidget;

/** Hears, inside traceRay, of each layer that the ray hits. */
public abstract class QETraceRayListener extends QETraceRayListenerBase {
    /** For subclasses. */
    protected QETraceRayListener() {}

    /** False ends the trace. Layers without a Java object are left out. */
    public abstract boolean onLayer(QELayer layer);

    /** No trace calls it. */
    public boolean onWidget(QEWidget widget) {
        return true;
    }

    /** No trace calls it. */
    @Override
    public void onCompleted() {}

    /** @hidden */
    @Override
    public final boolean onLayer(long address) {
        return onLayer(findRegistered(address, QELayer.class));
    }

    /** @hidden */
    @Override
    public final boolean onWidget(long address) {
        return onWidget(findRegistered(address, QEWidget.class));
    }
}
