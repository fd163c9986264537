package com.corvane.android.sdk.zel.base;

import java.util.Arrays;

/** A value of a fixed number of floats. The library copies what it is given, and never keeps the object. */
public abstract class QEFloatValue {
    final float[] data;

    QEFloatValue(int length) {
        data = new float[length];
    }

    QEFloatValue(int length, float... components) {
        this(length);
        setData(components);
    }

    /** @hidden For the library: the components of a value, or null for null. */
    public static float[] dataOf(QEFloatValue value) {
        return value == null ? null : value.getData();
    }

    /** The components themselves: writing to the array changes this value. */
    public float[] getData() {
        return data;
    }

    /** Copies as many components as this value has. */
    public final void setData(float... components) {
        if (components == null) {
            throw new NullPointerException("Array is null");
        }
        System.arraycopy(components, 0, data, 0, data.length);
    }

    /** Whether the other is of the same class and has exactly these components. */
    @Override
    public boolean equals(Object other) {
        return other != null && other.getClass() == getClass() && Arrays.equals(data, ((QEFloatValue) other).data);
    }

    /** Follows the components. */
    @Override
    public int hashCode() {
        return Arrays.hashCode(data);
    }

    /** The class and the components. */
    @Override
    public String toString() {
        return getClass().getSimpleName() + Arrays.toString(data);
    }
}
