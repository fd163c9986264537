package com.corvane.android.sdk.zel.vi;

import com.corvane.android.sdk.zel.base.QEMatrix4f;

/** The records in which a {@link QESceneParserListener} hears of a scene's nodes. */
public final class QESceneNode {
    private QESceneNode() {}

    /** A camera of a scene file. */
    public static class QECameraInfo {
        /** Its technic name. */
        public String mName;
        /** Its clear colour, as 0xAARRGGBB. */
        public int mColor;
        /** Its place in the world. */
        public QEMatrix4f mWorld;
        /** Its projection. */
        public QEMatrix4f mProjection;

        /** Without a name and without matrices. */
        public QECameraInfo() {}
    }
}
