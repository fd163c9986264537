package com.corvane.android.sdk.zel.base;

/** A vector of three ints: x, y, z. */
public class QEVector3i extends QEIntValue {
    /** All zero. */
    public QEVector3i() {
        super(3);
    }

    /** Copies the first 3 components. */
    public QEVector3i(int[] components) {
        super(3, components);
    }

    /** With these components. */
    public QEVector3i(int x, int y, int z) {
        super(3, x, y, z);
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
}
