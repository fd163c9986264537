package com.corvane.android.sdk.zel.base;

/** A vector of four ints: x, y, z, w. */
public class QEVector4i extends QEIntValue {
    /** All zero. */
    public QEVector4i() {
        super(4);
    }

    /** Copies the first 4 components. */
    public QEVector4i(int[] components) {
        super(4, components);
    }

    /** With these components. */
    public QEVector4i(int x, int y, int z, int w) {
        super(4, x, y, z, w);
    }

    /** Its x, component 0. */
    public int getX() {
        return data[0];
    }

    /** Its y, component 1. */
    public int getY() {
        return data[1];
    }

    /** Its z, component 2. */
    public int getZ() {
        return data[2];
    }

    /** Its w, component 3. */
    public int getW() {
        return data[3];
    }
}
