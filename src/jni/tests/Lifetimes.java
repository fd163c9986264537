import android.os.Looper;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.probe.*;
import java.lang.ref.WeakReference;
import java.util.*;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.locks.LockSupport;
import testing.Check;

/** Who keeps a proxy alive, and where and when its native object ends. */
final class Lifetimes {
    private static void collectTenTimes() {
        for (int i = 0; i < 10; i++) {
            Check.collectGarbage();
        }
    }

    private static void onOtherThread(Runnable action) {
        CompletableFuture.runAsync(action, work -> new Thread(work).start()).join();
    }

    static void callbackLivesAsLongAsTheEngineHoldsIt() {
        QEEngine.addHolder(new Upcalls.Good());
        QEEngine.addHolder(QEEngine.getCallback());
        collectTenTimes();
        Check.equal(9f, QEEngine.call(3));
        Check.equal(1, ((Upcalls.Good) QEEngine.getCallback()).calls);
        Check.equal(0, QECallback.getEndedCount());
        QEEngine.dropHolders();
        Check.eventually(() -> QECallback.getEndedCount() == 1, "it ends once nobody holds it");
    }

    static void deletingWaitsForACallOnAnotherThread() {
        CompletableFuture<Void> entered = new CompletableFuture<>();
        CompletableFuture<Integer> endedMeanwhile = new CompletableFuture<>();
        QECallback callback = new QECallback() {
            @Override
            public float onFloat(float value) {
                entered.complete(null);
                while (QEProxy.getCPtr(this) != 0) {
                    Thread.yield();
                }
                LockSupport.parkNanos(100_000_000); // time for a wrong ending
                endedMeanwhile.complete(getEndedCount());
                return 0;
            }
        };
        QEEngine.addHolder(callback);
        QEEngine.startCalling();
        entered.join();
        callback.delete();
        Check.equal(0, endedMeanwhile.getNow(-1));
        Check.that(QEEngine.stopCalling() > 0, "it was called");
        checkOrphan();
    }

    static void callbackDeletesItself() {
        class SelfDeleting extends QECallback {
            @Override
            public float onFloat(float value) {
                delete();
                return 5;
            }
        }
        QEEngine.addHolder(new SelfDeleting());
        Check.equal(5f, QEEngine.call(3));
        Check.equal(1, QECallback.getEndedCount());
        checkOrphan();

        QEEngine.addHolder(new SelfDeleting());
        QEEngine.startCalling();
        Check.eventually(() -> QECallback.getEndedCount() == 2, "it ends on the UI thread");
        Check.that(QEEngine.stopCalling() > 0, "it was called");
        checkOrphan();
    }

    private static void checkOrphan() {
        Check.equal(3f, QEEngine.call(3));
        Check.equal(null, QEEngine.getCallback());
        QEEngine.dropHolders();
    }

    static void proxiesEndOnTheUiThread() {
        QEToken first = new QEToken(1);
        QEToken second = first.share();
        first.delete();
        first.delete();
        new QEToken(QEProxy.getCPtr(second), false).delete();
        Check.equal(1, second.getId());
        second.delete();
        Check.equal(new int[] {1}, QEToken.takeEndedIds());
        Check.equal(null, QEToken.getEmpty());

        for (int batch = 0; batch < 2; batch++) {
            List<QEToken> tokens = List.of(new QEToken(2), new QEToken(3), new QEToken(4));
            onOtherThread(() -> tokens.forEach(QEToken::delete));
            Crossings.refused("Object is null", tokens.get(0)::getId);
            Check.equal(new int[0], QEToken.takeEndedIds());
            Check.that(Looper.myLooper().runNext(0) && !Looper.myLooper().runNext(0), "one message for all");
            Check.equal(new int[] {2, 3, 4}, QEToken.takeEndedIds());
        }

        QEToken keeper = new QEToken(5);
        keeper.keep("key", new QEToken(6));
        keeper.keep("key", new QEToken(7));
        awaitEnd(6);
        collectTenTimes();
        Check.equal(new int[0], QEToken.takeEndedIds());
        keeper.keep("key", null);
        awaitEnd(7);
        keeper.getId();
    }

    private static void awaitEnd(int id) {
        Check.eventually(() -> Arrays.equals(new int[] {id}, QEToken.takeEndedIds()), id + " ends, on this thread");
    }

    /** Of a method that renderers call in a frame. It reads its argument when it has begun. */
    static void aCallUnderWayPutsOffTheEnd() {
        QEToken token = new QEToken(5);
        CompletableFuture<Void> begun = new CompletableFuture<>();
        CompletableFuture<Void> deleted = new CompletableFuture<>();
        CompletableFuture<Integer> sum = CompletableFuture.supplyAsync(() -> token.addX(new QEVector2i(2, 0) {
            @Override
            public int[] getData() {
                begun.complete(null);
                deleted.join();
                return super.getData();
            }
        }), work -> new Thread(work).start());
        begun.join();
        token.delete();
        Crossings.refused("Object is null", () -> token.addX(new QEVector2i(1, 0)));
        Check.equal(new int[0], QEToken.takeEndedIds());
        deleted.complete(null);
        Check.equal(7, sum.join());
        Check.that(Looper.myLooper().runNext(0), "the call has sent the end here");
        Check.equal(new int[] {5}, QEToken.takeEndedIds());
    }

    static void proxiesEndAfterTheLooperHasQuit() {
        onOtherThread(new QEToken(1)::delete); // its message is on the way, and is lost
        Looper.myLooper().quit();
        Check.equal(new int[0], QEToken.takeEndedIds());
        onOtherThread(new QEToken(2)::delete);
        Check.equal(new int[] {-1, -2}, QEToken.takeEndedIds());
    }

    static void firstContextNamesTheUiThread() {
        QEToken token = new QEToken(1);
        onOtherThread(token::delete); // waits for the main looper so far
        onOtherThread(() -> {
            Looper.prepare();
            QEProxy.setUiLooper(Looper.myLooper());
            QEProxy.setUiLooper(Looper.getMainLooper());
            Check.that(Looper.myLooper().runNext(0), "what waits moves to the new thread");
            new QEToken(2).delete();
        });
        Check.equal(new int[] {-1, -2}, QEToken.takeEndedIds());
    }

    static void ownRegistratorCountsAdditions() {
        QEProxy.prepare();
        QERegistrator registrator = RegistratorInUse.get();
        Check.that(!registrator.AddToManagementList(8), "an unknown address");
        Object object = new Object();
        WeakReference<Object> weak = new WeakReference<>(object);
        registrator.Register(object, 8);
        Check.that(!registrator.RemoveFromManagementList(8), "a removal at zero");
        registrator.AddToManagementList(8);
        registrator.AddToManagementList(8);
        registrator.RemoveFromManagementList(8);
        object = null;
        collectTenTimes();
        Check.that(weak.get() != null && registrator.GetObjectByPointer(8) == weak.get(), "one addition is left");
        registrator.Deregister(8);
        Check.equal(null, registrator.GetObjectByPointer(8));
        Check.eventually(() -> weak.get() == null, "deregistering lets go");
    }

    /** Leaves out the management list, and throws when a native object ends. */
    private static final class Careless extends QERegistrator {
        final List<Object> heard = new ArrayList<>();

        @Override
        public boolean Register(Object object, long address) {
            return heard.addAll(List.of(object, address));
        }

        @Override
        public boolean Deregister(long address) {
            heard.add(-address);
            throw new IllegalStateException("careless");
        }

        @Override
        public Object GetObjectByPointer(long address) {
            return heard.get(heard.indexOf(address) - 1);
        }
    }

    static void applicationsRegistratorTakesOver() {
        WeakReference<Careless> weak = new WeakReference<>(new Careless());
        collectTenTimes();
        Careless registrator = weak.get();
        QECallback callback = new QECallback();
        long address = QEProxy.getCPtr(callback);
        Crossings.failed("Attempted to invoke pure virtual method Qenx::MemoryRegistrator::AddToManagementList.",
                () -> QEEngine.addHolder(callback));
        Check.equal(callback, QEEngine.getCallback());
        callback.delete();
        Check.equal(List.of(callback, address, -address), registrator.heard);
        Check.equal(1, QECallback.getEndedCount());

        registrator.delete();
        QECallback later = new Upcalls.Good();
        QEEngine.addHolder(later);
        Check.equal(later, QEEngine.getCallback()); // the library's own registrator is back
        QEEngine.dropHolders();
        later.delete();
        Check.equal(3, registrator.heard.size());
    }
}
