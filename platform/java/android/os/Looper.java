package android.os;

import java.util.concurrent.DelayQueue;
import java.util.concurrent.Delayed;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.atomic.AtomicLong;

/** Runs on one thread, one after the other, what handlers post to it from any thread. */
public final class Looper {
    private static final ThreadLocal<Looper> LOOPERS = new ThreadLocal<>();
    private static volatile Looper mainLooper;

    private final Thread thread = Thread.currentThread();
    private final DelayQueue<Task> tasks = new DelayQueue<>();
    private volatile boolean quitting;

    private Looper() {}

    public static void prepare() {
        if (LOOPERS.get() != null) {
            throw new RuntimeException("Only one Looper may be created per thread");
        }
        LOOPERS.set(new Looper());
    }

    public static void prepareMainLooper() {
        prepare();
        mainLooper = myLooper();
    }

    public static Looper getMainLooper() {
        return mainLooper;
    }

    public static Looper myLooper() {
        return LOOPERS.get();
    }

    /** Runs this thread's tasks until {@link #quit}. */
    public static void loop() {
        Looper looper = myLooper();
        if (looper == null) {
            throw new RuntimeException("No Looper; Looper.prepare() wasn't called on this thread.");
        }
        while (!looper.quitting) {
            looper.runNext(Long.MAX_VALUE);
        }
    }

    /**
     * Runs at most one task and waits no longer than this for it to fall due. Not the platform's: with it a
     * test turns the loop by hand.
     */
    public boolean runNext(long timeoutMillis) {
        try {
            Task task = tasks.poll(timeoutMillis, TimeUnit.MILLISECONDS);
            if (task == null) {
                return false;
            }
            task.work.run();
            return true;
        } catch (InterruptedException interrupted) {
            // A loop has no caller to stop for; what waits in it still has to run.
            return false;
        }
    }

    /** Drops what is posted and ends the loop; later posts are refused. */
    public void quit() {
        quitting = true;
        tasks.clear();
        tasks.add(new Task(null, () -> {}, Task.FRONT));
    }

    public Thread getThread() {
        return thread;
    }

    public boolean isCurrentThread() {
        return Thread.currentThread() == thread;
    }

    boolean post(Handler handler, Runnable work, long delayMillis) {
        return !quitting && tasks.add(new Task(handler, work, Task.timeAfter(delayMillis)));
    }

    boolean postAtFront(Handler handler, Runnable work) {
        return !quitting && tasks.add(new Task(handler, work, Task.FRONT));
    }

    /** Withdraws a handler's posts of some work, or all its posts when work is null. */
    void remove(Handler handler, Runnable work) {
        tasks.removeIf(task -> task.handler == handler && (work == null || task.work == work));
    }

    private static final class Task implements Delayed {
        static final long FRONT = -1;
        private static final long START = System.nanoTime();
        private static final AtomicLong COUNT = new AtomicLong();

        final Handler handler;
        final Runnable work;
        private final long time;
        /** Keeps tasks of one time in the order they were posted, and the newest first at the front. */
        private final long order;

        Task(Handler handler, Runnable work, long time) {
            this.handler = handler;
            this.work = work;
            this.time = time;
            long count = COUNT.incrementAndGet();
            order = time == FRONT ? -count : count;
        }

        static long timeAfter(long delayMillis) {
            long now = System.nanoTime() - START;
            long delay = TimeUnit.MILLISECONDS.toNanos(Math.max(delayMillis, 0));
            return delay > Long.MAX_VALUE - now ? Long.MAX_VALUE : now + delay;
        }

        @Override
        public long getDelay(TimeUnit unit) {
            return unit.convert(time - (System.nanoTime() - START), TimeUnit.NANOSECONDS);
        }

        @Override
        public int compareTo(Delayed delayed) {
            Task other = (Task) delayed;
            return time != other.time ? Long.compare(time, other.time) : Long.compare(order, other.order);
        }
    }
}
