package com.corvane.android.sdk.zel.vi;

import android.graphics.Canvas;

/** Draws the picture of a canvas layer, on the UI thread before a frame. */
public abstract class QELayerCanvasRedrawListener extends QELayerCanvasRedrawListenerBase {
    /** For subclasses. */
    protected QELayerCanvasRedrawListener() {}

    /**
     * Gets the canvas layer's <b>parent</b>, not the layer itself; null when that has no Java object. It draws in
     * pixels of the whole bitmap, whatever the canvas scale and the area to redraw.
     */
    public abstract void onDraw(QELayer parent, Canvas canvas);

    /** @hidden */
    @Override
    public final void onDraw(long address, Canvas canvas) {
        onDraw(findRegistered(address, QELayer.class), canvas);
    }
}
