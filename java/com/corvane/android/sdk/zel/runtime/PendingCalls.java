package com.corvane.android.sdk.zel.runtime;

import android.os.Handler;
import android.os.Looper;
import com.corvane.android.sdk.zel.base.QEProxy;
import java.util.HashSet;
import java.util.Set;

/**
 * The call-backs that a native object has asked for and not yet had. They run on the UI thread, or before there
 * is a context on the thread that created this object, never inside the request. Any thread may ask for them or
 * withdraw them.
 */
final class PendingCalls {
    private final Handler handler;
    private final Runnable callback;
    private final Set<Call> calls = new HashSet<>();

    PendingCalls(Runnable callback) {
        Looper uiLooper = QEProxy.getUiLooper();
        handler = new Handler(uiLooper != null ? uiLooper : Looper.myLooper());
        this.callback = callback;
    }

    synchronized Call add(long delayMillis) {
        Call call = new Call();
        calls.add(call);
        handler.postDelayed(call, delayMillis);
        return call;
    }

    synchronized boolean contains(Call call) {
        return calls.contains(call);
    }

    synchronized void remove(Call call) {
        if (calls.remove(call)) {
            handler.removeCallbacks(call);
        }
    }

    synchronized void clear() {
        calls.forEach(handler::removeCallbacks);
        calls.clear();
    }

    /** The looper may already hold a call that another thread withdraws, so each asks again before it runs. */
    private synchronized boolean take(Call call) {
        return calls.remove(call);
    }

    final class Call implements Runnable {
        @Override
        public void run() {
            if (take(this)) {
                callback.run();
            }
        }
    }
}
