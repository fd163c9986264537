package com.corvane.android.sdk.zel.base;

/** An axis-aligned box: x, y, z of its minimum corner, then of its maximum corner. */
public class QEBox3f extends QEFloatValue {
    /** All zero. */
    public QEBox3f() {
        super(6);
    }

    /** Copies the first 6 components. */
    public QEBox3f(float[] components) {
        super(6, components);
    }

    /** Between these corners. */
    public QEBox3f(QEVector3f minimum, QEVector3f maximum) {
        super(6, minimum.getX(), minimum.getY(), minimum.getZ(), maximum.getX(), maximum.getY(), maximum.getZ());
    }

    /** A copy of the minimum corner. */
    public QEVector3f getMinimum() {
        return new QEVector3f(data[0], data[1], data[2]);
    }

    /** A copy of the maximum corner. */
    public QEVector3f getMaximum() {
        return new QEVector3f(data[3], data[4], data[5]);
    }
}
