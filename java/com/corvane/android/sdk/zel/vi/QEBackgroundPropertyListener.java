package com.corvane.android.sdk.zel.vi;

import com.corvane.android.sdk.zel.render.QEBitmapTexture2DProperty;

/** Gets the textures of {@link QESurface#enqueueTexture}, on the UI thread. A failed upload is only logged. */
public abstract class QEBackgroundPropertyListener extends QEBackgroundPropertyListenerBase {
    /** For subclasses. */
    protected QEBackgroundPropertyListener() {}

    /** The texture of the request with this id can be drawn at once, and is the listener's to keep. */
    public abstract void onFinish(QEBitmapTexture2DProperty texture, int id);

    /** @hidden */
    @Override
    public final void onFinish(long address, int id) {
        onFinish(address == 0 ? null : new QEBitmapTexture2DProperty(address, true), id);
    }
}
