package com.corvane.android.sdk.zel.base;

/** A vector of three floats: x, y, z. */
public class QEVector3f extends QEFloatValue {
    /** All zero. */
    public QEVector3f() {
        super(3);
    }

    /** Copies the first 3 components. */
    public QEVector3f(float[] components) {
        super(3, components);
    }

    /** With these components. */
    public QEVector3f(float x, float y, float z) {
        super(3, x, y, z);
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
}
