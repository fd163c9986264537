package com.corvane.android.sdk.zel.base;

/** A vector of four floats: x, y, z, w. */
public class QEVector4f extends QEFloatValue {
    /** All zero. */
    public QEVector4f() {
        super(4);
    }

    /** Copies the first 4 components. */
    public QEVector4f(float[] components) {
        super(4, components);
    }

    /** With these components. */
    public QEVector4f(float x, float y, float z, float w) {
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
