package com.corvane.android.sdk.zel.base;

/** A vector of two floats: x, y. */
public class QEVector2f extends QEFloatValue {
    /** All zero. */
    public QEVector2f() {
        super(2);
    }

    /** Copies the first 2 components. */
    public QEVector2f(float[] components) {
        super(2, components);
    }

    /** With these components. */
    public QEVector2f(float x, float y) {
        super(2, x, y);
    }

    /** Its x, component 0. */
    public float getX() {
        return data[0];
    }

    /** Its y, component 1. */
    public float getY() {
        return data[1];
    }
}
