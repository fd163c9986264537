package com.corvane.android.sdk.zel.base;

import java.util.Arrays;

/** A ray through a scene, and what it may hit. */
public class QERay {
    /** x, y, z of the origin, then of the direction. The library puts a new array here when it changes a ray. */
    public float[] data = new float[6];
    /** Only objects whose visibility mask shares a bit with this one are hit. */
    public long mObjectVisibilityMask = -1;
    /** Whether an object's triangles are tested, or only its box. */
    public boolean mIsGeometryIntersect;

    /** Origin and direction are zero. */
    public QERay() {}

    /** Copies the first 6 components. */
    public QERay(float[] components) {
        if (components == null) {
            throw new NullPointerException("Array is null");
        }
        System.arraycopy(components, 0, data, 0, data.length);
    }

    /** From this origin in this direction. */
    public QERay(QEVector3f origin, QEVector3f direction) {
        System.arraycopy(origin.getData(), 0, data, 0, 3);
        System.arraycopy(direction.getData(), 0, data, 3, 3);
    }

    /** The components themselves: writing to the array changes this ray. */
    public float[] getData() {
        return data;
    }

    /** A copy of the origin. */
    public QEVector3f getOrigin() {
        return new QEVector3f(data);
    }

    /** A copy of the direction. */
    public QEVector3f getDirection() {
        return new QEVector3f(Arrays.copyOfRange(data, 3, 6));
    }
}
