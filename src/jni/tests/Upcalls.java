import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.probe.*;
import testing.Check;

/** Calls from native code into Java, and what becomes of their failures. */
final class Upcalls {
    private static final String MISSING = "Attempted to invoke pure virtual method Qenx::Callback::onFloat.";

    static class Good extends QECallback {
        int calls;

        @Override
        public float onFloat(float value) {
            calls++;
            return value * value;
        }

        @Override
        public QEVector3f onVector(QEVector3f value) {
            calls++;
            return new QEVector3f(2 * value.getX(), 2 * value.getY(), 2 * value.getZ());
        }

        @Override
        public int onSequence(QEQuaternion[] values, String text) {
            Check.equal(new QEQuaternion[] {new QEQuaternion(), new QEQuaternion(1, 2, 3, 4)}, values);
            Check.equal("\ud83d\ude00", text);
            return 13 + super.onSequence(values, text);
        }
    }

    private static final class GivesNull extends QECallback {
        @Override
        public QEVector3f onVector(QEVector3f value) {
            return null;
        }
    }

    private static QECallback throwing(String message) {
        return new QECallback() {
            @Override
            public QEVector3f onVector(QEVector3f value) {
                throw new IllegalStateException(message);
            }
        };
    }

    static void failuresOnANativeThreadSpareTheNextCall() {
        Check.equal("", QEEngine.callInTurn(new Good(), new GivesNull(), new GivesNull(), throwing("no"), 2000));
    }

    static void failuresReachTheCallerOfTheExport() {
        Good good = new Good();
        Crossings.failed(MISSING, () -> new QECallback().onFloat(0));
        Crossings.failed(MISSING, () -> new GivesNull().onFloat(0));
        Crossings.failed(MISSING, () -> QEEngine.callBoth(new GivesNull(), good, false));
        Check.equal(1, good.calls);
        Crossings.refused("Array is null", () -> QEEngine.callBoth(good, new GivesNull(), false));
        Crossings.failed(MISSING, () -> QEEngine.callBoth(new GivesNull(), new GivesNull(), false));
        Crossings.failed("ZEL Exception: no", () -> QEEngine.callBoth(new GivesNull(), throwing("no"), false));
        Crossings.failed("ZEL Exception: Could not get exception message in JavaExceptionMessage",
                () -> QEEngine.callBoth(good, throwing(null), false));

        good.calls = 0;
        Check.fails(ArithmeticException.class, "earlier", () -> QEEngine.callBoth(new GivesNull(), good, true));
        Check.equal(1, good.calls);

        // The innermost export gets it, and the outer one nothing.
        QEEngine.callBoth(new QECallback() {
            @Override
            public float onFloat(float value) {
                Crossings.failed(MISSING, () -> QEEngine.callBoth(new GivesNull(), good, false));
                return 0;
            }
        }, good, false);
    }

    static void floatsCostNoAllocationAndNoLookUp() {
        Good good = new Good();
        QEEngine.addHolder(good);
        Check.equal(0, QEEngine.countCostOfCalls());
        Check.equal(1001, good.calls);
        QEEngine.dropHolders();
    }
}
