package com.corvane.android.sdk.zel.base;

/** A 3 by 3 matrix, stored row by row, that acts on column vectors. */
public class QEMatrix3f extends QEFloatValue {
    /** All zero, which is not the identity. */
    public QEMatrix3f() {
        super(9);
    }

    /** Copies the first 9 components. */
    public QEMatrix3f(float[] components) {
        super(9, components);
    }

    /** A new identity matrix. */
    public static QEMatrix3f identity() {
        return new QEMatrix3f(new float[] {1, 0, 0, 0, 1, 0, 0, 0, 1});
    }
}
