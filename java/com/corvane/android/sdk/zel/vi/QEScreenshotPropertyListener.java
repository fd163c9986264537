package com.corvane.android.sdk.zel.vi;

import com.corvane.android.sdk.zel.render.QETexture2DAttachmentProperty;

/** Gets a screenshot as a texture, on the UI thread. */
public abstract class QEScreenshotPropertyListener extends QEScreenshotPropertyListenerBase {
    /** For subclasses. */
    protected QEScreenshotPropertyListener() {}

    /** The texture is the listener's to keep. */
    public abstract void onCompleted(QETexture2DAttachmentProperty texture);

    /** @hidden */
    @Override
    public final void onCompleted(long address) {
        onCompleted(address == 0 ? null : new QETexture2DAttachmentProperty(address, true));
    }
}
