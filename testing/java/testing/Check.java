package testing;

import android.os.Looper;
import java.util.Arrays;
import java.util.Objects;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.TimeUnit;
import java.util.function.BooleanSupplier;

/** What the tests that are written in Java assert. A failure is an AssertionError, which JavaVm::run reports. */
public final class Check {
    private static final long PATIENCE_NANOS = 60_000_000_000L;

    private Check() {}

    public static void that(boolean condition, String what) {
        if (!condition) {
            throw new AssertionError(what);
        }
    }

    /** Arrays are compared by their elements. */
    public static void equal(Object expected, Object actual) {
        if (!Objects.deepEquals(expected, actual)) {
            throw new AssertionError("expected, actual: " + Arrays.deepToString(new Object[] {expected, actual}));
        }
    }

    /** The action throws exactly this class, with this message unless that is null. */
    public static void fails(Class<? extends Throwable> type, String message, Runnable action) {
        try {
            action.run();
        } catch (RuntimeException | Error thrown) {
            if (thrown.getClass() != type || (message != null && !message.equals(thrown.getMessage()))) {
                throw new AssertionError("expected " + type.getName() + ": " + message + ", got " + thrown, thrown);
            }
            return;
        }
        throw new AssertionError("expected " + type.getName() + ": " + message + ", got nothing");
    }

    /** One collection with its finalizers, and then what they have posted to this thread. */
    public static void collectGarbage() {
        System.gc();
        System.runFinalization();
        runPosted();
    }

    private static void runPosted() {
        Looper looper = Looper.myLooper();
        while (looper != null && looper.runNext(0)) {}
    }

    /** Ends every proxy that has become unreachable, so that the leak sanitizer sees only what is really lost. */
    public static void endDroppedProxies() throws InterruptedException {
        // The finalizer takes the newest object first, so a round's marker says only that the round before is queued.
        // runFinalization empties the queue, and the next marker says that the finalizer's own thread is done too.
        for (int round = 0; round < 4; round++) {
            CountDownLatch finalized = new CountDownLatch(1);
            new Object() {
                @Override
                @SuppressWarnings("deprecation")
                protected void finalize() {
                    finalized.countDown();
                }
            };
            do {
                System.gc();
            } while (!finalized.await(10, TimeUnit.MILLISECONDS));
            System.runFinalization();
            runPosted();
        }
    }

    /** Collects garbage until the condition holds. */
    public static void eventually(BooleanSupplier condition, String what) {
        long start = System.nanoTime();
        while (!condition.getAsBoolean()) {
            that(System.nanoTime() - start < PATIENCE_NANOS, what);
            collectGarbage();
        }
    }
}
