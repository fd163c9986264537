package android.os;

/** Posts work to one thread's {@link Looper}; any thread may use it. */
public class Handler {
    private final Looper looper;

    /** A handler for the calling thread. */
    public Handler() {
        this(Looper.myLooper());
    }

    public Handler(Looper looper) {
        if (looper == null) {
            throw new RuntimeException(
                    "Can't create handler inside thread " + Thread.currentThread() + " that has not called Looper.prepare()");
        }
        this.looper = looper;
    }

    public final Looper getLooper() {
        return looper;
    }

    public final boolean post(Runnable work) {
        return postDelayed(work, 0);
    }

    public final boolean postDelayed(Runnable work, long delayMillis) {
        return looper.post(this, work, delayMillis);
    }

    public final boolean postAtFrontOfQueue(Runnable work) {
        return looper.postAtFront(this, work);
    }

    public final void removeCallbacks(Runnable work) {
        looper.remove(this, work);
    }
}
