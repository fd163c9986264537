import static com.corvane.android.sdk.zel.animation.QETimingFunctionFactory.*;
import static testing.Check.equal;
import static testing.Check.fails;

import com.corvane.android.sdk.zel.animation.*;
import com.corvane.android.sdk.zel.base.*;

/** Timing functions and interpolators, asked from Java. */
final class Curves {
    private Curves() {}

    private static void atHalf(double expected, QEAnimationTimingFunction function) {
        Kit.near(new float[] {function.getInterpolationTime(0.5f)}, (float) expected);
    }

    private static void atQuarter(double expected, QEAnimationTimingFunction function) {
        Kit.near(new float[] {function.getInterpolationTime(0.25f)}, (float) expected);
    }

    static void areChosenByTheirNumbers() {
        atQuarter(0.25, createLinearTimingFunction());
        atQuarter(0.0625, createAccelerateTimingFunction(ACCELERATE));
        atQuarter(0.5, createAccelerateTimingFunction(DECELERATE));
        atQuarter((1 - Math.tanh(1) / Math.tanh(2)) / 2, createAccelerateTimingFunction(ACCELERATE_DECELERATE));
        atHalf(0.0625, createAccelerateTimingFunction(ACCELERATE, 0.5f));
        atHalf(0.25, createAccelerateTimingFunction(ACCELERATE, 1)); // the factor is refused

        atHalf(0.234375, createBounceEaseTimingFunction(EASE_IN));
        atHalf(0.765625, createBounceEaseTimingFunction(EASE_OUT));
        atHalf(0.5, createBounceEaseTimingFunction(EASE_IN_OUT));

        atHalf(0.31536, createCubicBezierTimingFunction(EASE_IN));
        atHalf(0.68464, createCubicBezierTimingFunction(EASE_OUT));
        atHalf(0.3125, createCubicBezierTimingFunction(0.25f, 0, 0.75f, 0.5f));
        atHalf(0.8024, createCubicBezierTimingFunction(2, 2, 2, 2)); // the points are refused

        // The middles of the segments that hold 0.5, or their common end.
        double[] predefined = {0.32, 0.645, 0.645, 0.615, 0.6745, 0.7395, 0.8, 0.835, 0.742, 0.845};
        for (int type = 0; type < predefined.length; type++) {
            atHalf(predefined[type], createPredefinedTimingFunction(type));
        }
        equal(new Object[4], new Object[] {createBounceEaseTimingFunction(3), createBounceEaseTimingFunction(-1),
                createPredefinedTimingFunction(10), createPredefinedTimingFunction(-1)});
    }

    static void ofValuesGetTheirArgumentsInOrder() {
        QELinearValueInterpolator linear = new QELinearValueInterpolator();
        equal(5f, linear.interpolate(1.5f, 2, 4));
        QEVector2f a2 = new QEVector2f(1, 2), b2 = new QEVector2f(5, 10);
        QEVector3f a3 = Kit.vector(1, 2, 3), b3 = Kit.vector(5, 10, 15);
        QEVector4f a4 = new QEVector4f(1, 2, 3, 4), b4 = new QEVector4f(5, 10, 15, 20);
        float[] quarters = {2, 4, 2, 4, 6, 2, 4, 6, 8};
        Kit.near(Kit.flat(linear.interpolate(0.25f, a2, b2), linear.interpolate(0.25f, a3, b3),
                linear.interpolate(0.25f, a4, b4)), quarters);
        Kit.near(linear.interpolate(1 / 3f, new QEQuaternion(), new QEQuaternion(0, 0, 1, 0)).getData(),
                0, 0, 0.5f, 0.86603f);

        QEAnimationValueInterpolatorHolder own = new QEAnimationValueInterpolatorHolder() {
            @Override
            public QEVector2f interpolate2F(float t, float x0, float y0, float x1, float y1) {
                return new QEVector2f(linear.interpolate(t, x0, x1), linear.interpolate(t, y0, y1));
            }

            @Override
            public QEVector3f interpolate3F(float t, float x0, float y0, float z0, float x1, float y1, float z1) {
                return linear.interpolate(t, Kit.vector(x0, y0, z0), Kit.vector(x1, y1, z1));
            }

            @Override
            public QEVector4f interpolate4F(float t, float x0, float y0, float z0, float w0,
                    float x1, float y1, float z1, float w1) {
                return linear.interpolate(t, new QEVector4f(x0, y0, z0, w0), new QEVector4f(x1, y1, z1, w1));
            }

            @Override
            public QEQuaternion interpolateQ(float t, float x0, float y0, float z0, float w0,
                    float x1, float y1, float z1, float w1) {
                return t < 0 ? null : new QEQuaternion(interpolate4F(-t, x0, y0, z0, w0, x1, y1, z1, w1).getData());
            }
        };
        Kit.near(Kit.flat(own.interpolate(0.25f, a2, b2), own.interpolate(0.25f, a3, b3),
                own.interpolate(0.25f, a4, b4)), quarters);
        QEQuaternion from = new QEQuaternion(a4.getData()), to = new QEQuaternion(b4.getData());
        Kit.near(own.interpolate(1, from, to).getData(), -3, -6, -9, -12);
        fails(NullPointerException.class, "Array is null", () -> own.interpolate(-1, from, to));
        fails(RuntimeException.class,
                "Attempted to invoke pure virtual method AnimationValueInterpolatorHolder::interpolateF.",
                () -> own.interpolate(0.5f, 2, 4));
    }
}
