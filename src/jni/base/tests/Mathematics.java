import com.corvane.android.sdk.zel.base.*;
import java.lang.reflect.*;
import java.util.*;
import testing.Check;

/** The base package's calculations, as an application calls them. */
final class Mathematics {
    private static final Map<Character, Class<?>> KINDS = Map.of('m', QEMatrix4f.class, 'q', QEQuaternion.class,
            '3', QEVector3f.class, '4', QEVector4f.class, 'b', QEBox3f.class, 'f', float.class, 'i', int.class);

    /**
     * Calls an operation such as "Matrix4f.rotate" with arguments of these kinds, cut from the numbers. Answers its
     * result, or without one its first argument.
     */
    static float[] call(String operation, String kinds, float[] numbers) throws ReflectiveOperationException {
        Class<?>[] types = kinds.chars().mapToObj(kind -> KINDS.get((char) kind)).toArray(Class<?>[]::new);
        Object[] arguments = new Object[types.length];
        for (int i = 0; i < types.length; i++) {
            arguments[i] = make(types[i], numbers);
            numbers = Arrays.copyOfRange(numbers, numbersOf(arguments[i]).length, numbers.length);
        }
        String[] names = operation.split("\\.");
        Object result = Class.forName("com.corvane.android.sdk.zel.base.QEQenx" + names[0])
                .getMethod(names[1], types).invoke(null, arguments);
        return numbersOf(result != null ? result : arguments[0]);
    }

    private static Object make(Class<?> type, float[] numbers) throws ReflectiveOperationException {
        if (type == int.class) {
            return (int) numbers[0];
        }
        return type == float.class ? (Object) numbers[0] : type.getConstructor(float[].class).newInstance(numbers);
    }

    private static float[] numbersOf(Object value) {
        return value instanceof Number number ? new float[] {number.floatValue()} : ((QEFloatValue) value).getData();
    }

    static void limitsAreInclusive() {
        float epsilon = Math.ulp(1f);
        for (int element = 0; element < 16; element++) {
            for (float error : new float[] {epsilon, -epsilon, 2 * epsilon, -2 * epsilon, Float.NaN}) {
                QEMatrix4f m = QEMatrix4f.identity();
                m.getData()[element] += error;
                Check.equal(Math.abs(error) == epsilon, QEQenxMatrix4f.isIdentity(m));
            }
        }
        for (float determinant : new float[] {0, epsilon, -epsilon, 2 * epsilon}) {
            QEMatrix4f m = QEMatrix4f.identity();
            m.getData()[0] = determinant;
            QEQenxMatrix4f.inverse(m);
            Check.equal(determinant > epsilon ? 1 / determinant : determinant, m.getData()[0]);
        }
        Check.equal(Math.PI, QEAngleConverter.deg2Rad(180));
        Check.equal(180.0, QEAngleConverter.rad2Deg(Math.PI));
    }

    /** Each value of each operation in turn is null or too short. */
    static void badValuesChangeNothing() throws ReflectiveOperationException {
        float[] numbers = {3, 1, 4, 1, 5, 9, 2, 6, 5, 3, 5, 8, 9, 7, 9, 3};
        Field data = QEFloatValue.class.getDeclaredField("data");
        data.setAccessible(true);
        int tried = 0;
        for (Class<?> type : List.of(QEQenxMatrix4f.class, QEQenxQuaternion.class, QEQenxBox3f.class)) {
            for (Method method : type.getDeclaredMethods()) {
                Class<?>[] types = method.getParameterTypes();
                for (int bad = 0; bad < types.length; bad++) {
                    if (types[bad].isPrimitive()) {
                        continue;
                    }
                    Object[] arguments = new Object[types.length];
                    for (int i = 0; i < types.length; i++) {
                        arguments[i] = make(types[i], numbers);
                    }
                    data.set(arguments[bad], Arrays.copyOf(numbers, numbersOf(arguments[bad]).length - 1));
                    checkRefused(ArrayIndexOutOfBoundsException.class, method, arguments);
                    arguments[bad] = null;
                    checkRefused(NullPointerException.class, method, arguments);
                    tried++;
                }
            }
        }
        Check.that(tried > 60, "only " + tried);
    }

    private static void checkRefused(Class<?> expected, Method method, Object[] arguments)
            throws IllegalAccessException {
        String before = method + Arrays.toString(arguments);
        try {
            method.invoke(null, arguments);
            throw new AssertionError("accepted: " + before);
        } catch (InvocationTargetException thrown) {
            Check.equal(expected, thrown.getCause().getClass());
        }
        Check.equal(before, method + Arrays.toString(arguments));
    }
}
