package com.corvane.android.sdk.zel.base;

/** A vector of two ints: x, y. */
public class QEVector2i extends QEIntValue {
    /** All zero. */
    public QEVector2i() {
        super(2);
    }

    /** Copies the first 2 components. */
    public QEVector2i(int[] components) {
        super(2, components);
    }

    /** With these components. */
    public QEVector2i(int x, int y) {
        super(2, x, y);
    }

    /** Its x, component 0. */
    public int getX() {
        return data[0];
    }

    /** Its y, component 1. */
    public int getY() {
        return data[1];
    }
}
