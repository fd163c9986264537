package com.corvane.android.sdk.zel.base;

/** A 4 by 4 matrix, stored row by row, that acts on column vectors. */
public class QEMatrix4f extends QEFloatValue {
    /** All zero, which is not the identity. */
    public QEMatrix4f() {
        super(16);
    }

    /** Copies the first 16 components. */
    public QEMatrix4f(float[] components) {
        super(16, components);
    }

    /** A new identity matrix. */
    public static QEMatrix4f identity() {
        return new QEMatrix4f(new float[] {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
    }
}
