package com.corvane.android.sdk.zel.base;

/** A 2 by 2 matrix, stored row by row, that acts on column vectors. */
public class QEMatrix2f extends QEFloatValue {
    /** All zero, which is not the identity. */
    public QEMatrix2f() {
        super(4);
    }

    /** Copies the first 4 components. */
    public QEMatrix2f(float[] components) {
        super(4, components);
    }

    /** A new identity matrix. */
    public static QEMatrix2f identity() {
        return new QEMatrix2f(new float[] {1, 0, 0, 1});
    }
}
