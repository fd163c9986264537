package com.corvane.android.sdk.zel.runtime;

/**
 * Calls a native invoker back on the thread of its {@link PendingCalls}. The native side calls every method here,
 * from any thread.
 */
public final class QEInvokerAndroid {
    private final PendingCalls calls;
    private PendingCalls.Call requested;

    public QEInvokerAndroid(long invoker) {
        calls = new PendingCalls(() -> nativeInvokeCallback(invoker));
    }

    /** Withdraws every call-back. */
    public void release() {
        calls.clear();
    }

    /** Requests that come before their call-back share it. */
    public synchronized void invokeImpl() {
        if (!calls.contains(requested)) {
            requested = calls.add(0);
        }
    }

    /** Every forced request has a call-back of its own. */
    public void forceInvokeImpl() {
        calls.add(0);
    }

    private native void nativeInvokeCallback(long invoker);
}
