import android.app.Application;
import android.content.Context;
import android.content.res.AssetManager;
import android.graphics.*;
import android.os.Looper;
import android.view.Surface;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.QERenderModuleConstants;
import com.corvane.android.sdk.zel.vi.QESurfaceConfiguration;
import java.io.*;
import java.lang.reflect.*;
import java.nio.ByteBuffer;
import java.util.*;
import java.util.function.Function;

/** Draws arguments: mostly plausible ones, which get a call past its checks, and among them the odd ones. */
final class Values {
    private static final String ASSETS = System.getenv("ZEL_ASSETS");
    private static final List<String> FILES = List.of("gradient.ktx", "gradient.dds", "gradient.astc", "font.ttf", "whole.scene");
    private static final List<String> NAMES = List.of("a", "b", "QEPositions", "QETextureCoords", "QENormals", "QETexture", "QEColor",
            "Hello, wide\nworld", "sans-serif", "void main() { gl_Position = vec4(0.0); }", "void main() { gl_FragColor = vec4(1.0); }");
    private static final List<String> ODD_TEXTS = List.of("", " ", "\n\n", "\0", "a\0b", "\ud800", "\udc00x", "\uffff", "%s%n%s", "../..", "/",
            "\ud83d\ude00\u200d\u0301", "\u202e\u0645\u0631\u062d\u0628\u0627 a \u05e9\u05dc", "\u0915\u094d\u0937\u4e2d", "long ".repeat(600));
    private static final List<String> PROPERTY_NAMES = Arrays.stream(QERenderModuleConstants.class.getFields())
            .map(Values::valueOf).filter(String.class::isInstance).map(String.class::cast).sorted().toList();

    private static final List<InputStream> STREAMS = new ArrayList<>();

    private final Random random;
    private final Function<Class<?>, Object> objects;
    /** The share of odd values, from 0 to 1. */
    double oddness;

    /** The function supplies the library's proxies. */
    Values(Random random, Function<Class<?>, Object> objects) {
        this.random = random;
        this.objects = objects;
    }

    /** A call that refuses a stream leaves it open. */
    static void closeStreams() throws IOException {
        for (InputStream stream : STREAMS) {
            stream.close();
        }
        STREAMS.clear();
    }

    boolean isOdd() {
        return random.nextDouble() < oddness;
    }

    <T> T oneOf(List<T> choices) {
        return choices.get(random.nextInt(choices.size()));
    }

    Object draw(Class<?> type) {
        if (type.isPrimitive()) {
            return primitive(type);
        }
        if (isOdd() && random.nextInt(4) == 0) {
            return null;
        }
        try {
            return type.isArray() ? array(type.getComponentType()) : object(type);
        } catch (IOException | ReflectiveOperationException failure) {
            throw new AssertionError(failure);
        }
    }

    private Object primitive(Class<?> type) {
        return switch (type.getName()) {
            case "void" -> null;
            case "boolean" -> random.nextBoolean();
            case "byte" -> (byte) integer();
            case "short" -> (short) integer();
            case "char" -> (char) integer();
            case "int" -> integer();
            case "long" -> isOdd() ? oneOf(List.of(Long.MIN_VALUE, Long.MAX_VALUE, -1L, 1L << 32)) : (long) integer();
            case "float" -> real();
            default -> isOdd() ? oneOf(List.of(Double.MAX_VALUE, -Double.MAX_VALUE, Double.MIN_VALUE)) : (double) real();
        };
    }

    private int integer() {
        return isOdd() ? oneOf(List.of(0, 1, -1, 16_000, 100_000, Integer.MIN_VALUE, Integer.MAX_VALUE)) : random.nextInt(oneOf(List.of(2, 4, 4, 16, 64)));
    }

    private float real() {
        if (isOdd()) {
            return oneOf(List.of(0f, 1f, -1f, 16_000f, 100_000f, Float.MAX_VALUE, -Float.MAX_VALUE, Float.MIN_VALUE, Float.NaN,
                    Float.POSITIVE_INFINITY, Float.NEGATIVE_INFINITY));
        }
        return random.nextFloat() * oneOf(List.of(1, 40));
    }

    private Object array(Class<?> element) {
        int length = isOdd() ? random.nextInt(2) : oneOf(element.isPrimitive() ? List.of(2, 3, 4, 12, 16, 48) : List.of(1, 2, 4));
        Object array = Array.newInstance(element, length);
        Values elements = isOdd() ? this : new Values(random, objects);
        for (int i = 0; i < length; i++) {
            Array.set(array, i, elements.draw(element));
        }
        return array;
    }

    private Object object(Class<?> type) throws IOException, ReflectiveOperationException {
        if (type == String.class || type == CharSequence.class) {
            return oneOf(isOdd() ? ODD_TEXTS : oneOf(List.of(NAMES, NAMES, PROPERTY_NAMES, FILES)));
        } else if (type.isEnum()) {
            return oneOf(List.of(type.getEnumConstants()));
        } else if (QEFloatValue.class.isAssignableFrom(type) || QEIntValue.class.isAssignableFrom(type) || type == QERay.class) {
            return value(Api.isAbstract(type) ? (type == QEIntValue.class ? QEVector2i.class : QEVector3f.class) : type);
        } else if (type == Rect.class) {
            return new Rect(integer(), integer(), 4 + integer() - (isOdd() ? 4 : 0), 4 + integer() - (isOdd() ? 4 : 0));
        } else if (type == RectF.class) {
            return new RectF(real(), real(), 20 + real(), 20 + real());
        } else if (type == Bitmap.class) {
            return bitmap();
        } else if (type == Surface.class) {
            return window();
        } else if (type == QESurfaceConfiguration.class) {
            return configuration();
        } else if (type == Context.class) {
            return new Application();
        } else if (type == Looper.class) {
            return Looper.myLooper();
        } else if (type == AssetManager.class) {
            return new AssetManager(ASSETS);
        } else if (type == InputStream.class || type == Closeable.class) {
            return stream(type);
        } else if (type == ByteBuffer.class) {
            return isOdd() ? ByteBuffer.allocate(4) : ByteBuffer.allocateDirect(random.nextInt(64));
        } else if (type == Map.class) {
            return map();
        }
        return objects.apply(type == Object.class ? QEProxy.class : type);
    }

    private Object value(Class<?> type) throws ReflectiveOperationException {
        Object value = type.getConstructor().newInstance();
        Object data = value instanceof QERay ray ? ray.data : type.getMethod("getData").invoke(value);
        for (int i = 0; i < Array.getLength(data); i++) {
            Array.set(data, i, primitive(data.getClass().getComponentType()));
        }
        return value;
    }

    private Bitmap bitmap() {
        Bitmap bitmap = Bitmap.createBitmap(oneOf(List.of(1, 3, 8, 33)), oneOf(List.of(1, 8, 8, 20)),
                isOdd() ? oneOf(List.of(Bitmap.Config.values())) : Bitmap.Config.ARGB_8888);
        if (isOdd() && random.nextBoolean()) {
            bitmap.recycle();
        }
        return bitmap;
    }

    private Surface window() {
        Surface window = (Surface) objects.apply(Surface.class);
        if (window != null && isOdd()) {
            window.release();
        }
        return window;
    }

    private QESurfaceConfiguration configuration() throws IllegalAccessException {
        QESurfaceConfiguration configuration = new QESurfaceConfiguration();
        configuration.mSeparateThreads = random.nextBoolean();
        for (Field field : QESurfaceConfiguration.class.getFields()) {
            if (isOdd() && random.nextBoolean()) {
                field.set(configuration, primitive(field.getType()));
            }
        }
        return configuration;
    }

    private InputStream stream(Class<?> type) throws IOException {
        if (isOdd() && random.nextBoolean()) {
            return new ByteArrayInputStream(new byte[3]);
        }
        String name = oneOf(FILES);
        InputStream stream = type == Closeable.class ? new FileInputStream(new File(ASSETS, name)) : new AssetManager(ASSETS).open(name);
        STREAMS.add(stream);
        if (isOdd()) {
            stream.close();
        }
        return stream;
    }

    private Map<Object, Object> map() {
        Map<Object, Object> map = new LinkedHashMap<>();
        for (int left = random.nextInt(3); left > 0; left--) {
            map.put(draw(String.class), draw(isOdd() ? Object.class : com.corvane.android.sdk.zel.animation.QEAnimationClip.class));
        }
        return map;
    }

    private static Object valueOf(Field constant) {
        try {
            return constant.get(null);
        } catch (IllegalAccessException failure) {
            throw new AssertionError(failure);
        }
    }
}
