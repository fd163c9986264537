package com.corvane.android.sdk.zel.runtime;

/**
 * Calls a native timer back on the thread of its {@link PendingCalls}. The native side calls every method here,
 * from any thread.
 */
public final class QETimerAndroid {
    private final PendingCalls calls;
    private PendingCalls.Call scheduled;

    public QETimerAndroid(long timer) {
        calls = new PendingCalls(() -> nativeInvokeCallback(timer));
    }

    /** Withdraws every call-back. The timer goes on using this object after it cancels a call. */
    public void release() {
        calls.clear();
    }

    /** Replaces the scheduled call-back. */
    public synchronized void invokeImpl(long delayMillis) {
        calls.remove(scheduled);
        scheduled = calls.add(delayMillis);
    }

    /** Adds a call-back as soon as possible, whatever is scheduled. */
    public void forceInvokeImpl() {
        calls.add(0);
    }

    private native void nativeInvokeCallback(long timer);
}
