package com.corvane.android.sdk.zel.base;

/** A rotation as a quaternion: x, y, z, and the scalar part w. */
public class QEQuaternion extends QEFloatValue {
    /** The identity, which turns nothing. */
    public QEQuaternion() {
        this(0, 0, 0, 1);
    }

    /** Copies the first 4 components. */
    public QEQuaternion(float[] components) {
        super(4, components);
    }

    /** With these components. */
    public QEQuaternion(float x, float y, float z, float w) {
        super(4, x, y, z, w);
    }

    /** Its x, component 0. */
    public float getX() {
        return data[0];
    }

    /** Its y, component 1. */
    public float getY() {
        return data[1];
    }

    /** Its z, component 2. */
    public float getZ() {
        return data[2];
    }

    /** Its w, component 3. */
    public float getW() {
        return data[3];
    }
}
