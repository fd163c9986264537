import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.probe.*;
import java.nio.ByteBuffer;
import java.util.*;
import testing.Check;

/** Arguments, results and exceptions on their way through an export. */
final class Crossings {
    static void valuesComeBackAsTheyWent() {
        Check.equal(new QEVector3i(1, -2, 3), QEEcho.ints(new QEVector3i(1, -2, 3)));
        QEVector2f changed = new QEVector2f(1, 2);
        QEEcho.negate(changed, changed); // a constant argument that was copied back would undo it
        Check.equal(new QEVector2f(-1, -2), changed);

        QEMatrix2f overriding = new QEMatrix2f() {
            @Override
            public float[] getData() {
                return new float[] {1, 2, 3, 4};
            }
        };
        Check.equal(new QEMatrix2f[] {new QEMatrix2f(overriding.getData()), QEMatrix2f.identity()},
                QEEcho.matrices(new QEMatrix2f[] {overriding, QEMatrix2f.identity()}));
        QEVector2i[] many = new QEVector2i[500];
        Arrays.setAll(many, i -> new QEVector2i(i, -i));
        Check.equal(many, QEEcho.intVectors(many));
        Check.equal(new QEVector2i[0], QEEcho.intVectors(new QEVector2i[0]));
        Check.equal(new float[] {1, 2}, QEEcho.floats(new float[] {1, 2}));
        Check.equal(new float[0], QEEcho.floats(new float[0]));
        String[] texts = {"", "a\0b", "\u00e4\u20ac\ud83d\ude00", "\ud83d alone"};
        Check.equal(texts, QEEcho.texts(texts));

        QERay ray = new QERay(new QEVector3f(1, 2, 3), new QEVector3f(4, 5, 6));
        float[] oldData = ray.data;
        QERay before = QEEcho.reverse(ray);
        Check.equal(new Object[] {oldData, -1L, false}, fieldsOf(before));
        Check.equal(new Object[] {new float[] {4, 5, 6, 1, 2, 3}, 0L, true}, fieldsOf(ray));

        ByteBuffer buffer = (ByteBuffer) QEEcho.createBuffer(4);
        Check.equal(0x01020304, buffer.getInt());
        Check.equal(0, ((ByteBuffer) QEEcho.createBuffer(0)).capacity());
        Check.equal("ARGB_8888 0 1", QEEcho.describeFormat("ARGB_8888"));
        Check.equal("RGB_565 1 7", QEEcho.describeFormat("RGB_565"));
    }

    private static Object[] fieldsOf(QERay ray) {
        return new Object[] {ray.data, ray.mObjectVisibilityMask, ray.mIsGeometryIntersect};
    }

    static void anyBytesBecomeAString() {
        Map<String, int[]> cases = Map.of(
                "\ud83d\ude00\udbff\udfff", new int[] {0xF0, 0x9F, 0x98, 0x80, 0xF4, 0x8F, 0xBF, 0xBF},
                "a\0\0b", new int[] {'a', 0, 0xC0, 0x80, 'b'},
                "\ufffda\ufffd", new int[] {0x80, 'a', 0xFF},
                "\ufffd\ufffdb\ufffd\ufffd", new int[] {0xE2, 0x82, 'b', 0xF0, 0x9F}, // cut short
                "\ufffd".repeat(5), new int[] {0xC1, 0x81, 0xE0, 0x81, 0x81}, // overlong
                "\ufffd".repeat(4), new int[] {0xF4, 0x90, 0x80, 0x80}); // beyond Unicode
        cases.forEach((text, bytes) -> Check.equal(text, QEEcho.bytes(bytes)));
    }

    static void textsArriveInUtf8() {
        Map<String, int[]> cases = Map.of(
                "a\u00e4\ud55c", new int[] {'a', 0xC3, 0xA4, 0xED, 0x95, 0x9C},
                "\ud83d\ude00\udbff\udfff!", new int[] {0xF0, 0x9F, 0x98, 0x80, 0xF4, 0x8F, 0xBF, 0xBF, '!'},
                "\0\ude00\ud83d", new int[] {0xC0, 0x80, 0xED, 0xB8, 0x80, 0xED, 0xA0, 0xBD}, // no pair
                "\ud83d\ud83d\ude00", new int[] {0xED, 0xA0, 0xBD, 0xF0, 0x9F, 0x98, 0x80});
        cases.forEach((text, bytes) -> {
            Check.equal(bytes, QEEcho.bytesOf(text));
            Check.equal(text, QEEcho.text(text));
        });
        Check.equal("\ud83d\ude00=1 ", QEEcho.describe(Map.of("\ud83d\ude00", new QEToken(1))));
    }

    static void everyKindOfMapIsRead() {
        Map<String, QEToken> one = Collections.singletonMap("\u00e4", new QEToken(1));
        for (Map<?, ?> map : List.of(one, new Hashtable<>(one), new HashMap<>(one), Map.copyOf(one))) {
            Check.equal("\u00e4=1 ", QEEcho.describe(map));
        }
        Map<String, QEToken> many = new TreeMap<>();
        StringBuilder expected = new StringBuilder();
        for (int id = 100; id < 300; id++) {
            many.put("k" + id, new QEToken(id));
            expected.append("k" + id + "=" + id + " ");
        }
        Check.equal(expected.toString(), QEEcho.describe(many));
        Check.equal("", QEEcho.describe(Map.of()));
    }

    static void badArgumentsAreRefused() {
        QEToken token = new QEToken(1);
        QEToken deleted = new QEToken(2);
        deleted.delete();
        refused("Object is null", deleted::getId);
        refused("Qenx::Token const & reference is null", () -> token.addId(null));
        refused("Qenx::Token const & reference is null", () -> token.addId(deleted));
        refused("Qenx::Callback & reference is null", () -> QEEngine.addHolder(null));
        refused("null string", () -> QEEcho.text(null));
        refused("Array is null", () -> QEEcho.ints(null));
        refused("Array is null", () -> QEEcho.floats(null));
        refused("Array is null", () -> QEEcho.texts(null));
        refused("Array is null", () -> QEEcho.matrices(null));
        refused("Array element is null", () -> QEEcho.texts(new String[] {"a", null}));
        refused("Array element is null", () -> QEEcho.intVectors(new QEVector2i[] {new QEVector2i(), null}));
        refused("Object is null", () -> QEEcho.reverse(null));
        refused("Map is null", () -> QEEcho.describe(null));
        refused("Map key is null", () -> QEEcho.describe(Collections.singletonMap(null, token)));
        refused("Map key is null", () -> QEEcho.describe(Map.of(1, token)));
        refused("Map value is null", () -> QEEcho.describe(Collections.singletonMap("a", null)));
        refused("Object is null", () -> QEEcho.describe(Map.of("a", new QECallback())));
        refused("Object is null", () -> QEEcho.describe(Map.of("a", deleted)));

        for (float[] data : new float[][] {null, {1, 2, 3}}) {
            Class<? extends Throwable> type =
                    data == null ? NullPointerException.class : ArrayIndexOutOfBoundsException.class;
            QERay ray = new QERay();
            ray.data = data;
            Check.fails(type, null, () -> QEEcho.reverse(ray));
            Check.equal(new Object[] {data, -1L, false}, fieldsOf(ray));
            Check.fails(type, null, () -> QEEcho.matrices(new QEMatrix2f[] {new QEMatrix2f() {
                @Override
                public float[] getData() {
                    return data;
                }
            }}));
        }
        failed("ZEL Exception: Object is null", () -> QEEcho.describeFormat(null));
        failed("ZEL Exception: Unsupported bitmap format", () -> QEEcho.describeFormat("ALPHA_8"));
        failed(null, () -> QEEcho.createBuffer(1L << 31));
    }

    static void nativeExceptionsReplaceAPendingOne() {
        refused("ZEL Exception: Module: Core::Runtime Message: Widget is null", () -> QEEngine.fail(0));
        failed("ZEL Exception: Module: Core::Runtime Message: Too late", () -> QEEngine.fail(1));
        failed("ZEL Exception: Message: composed", () -> QEEngine.fail(2));
        failed("ZEL Exception: Name \ufffd\ud83d\ude00", () -> QEEngine.fail(3));
        failed("ZEL Exception: Unknown exception!", () -> QEEngine.fail(4));
        Check.fails(ArithmeticException.class, "earlier", () -> QEEngine.fail(5));
    }

    static void refused(String message, Runnable action) {
        Check.fails(NullPointerException.class, message, action);
    }

    static void failed(String message, Runnable action) {
        Check.fails(RuntimeException.class, message, action);
    }
}
