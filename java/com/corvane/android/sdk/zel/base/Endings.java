package com.corvane.android.sdk.zel.base;

import android.os.Handler;
import android.os.Looper;
import java.util.ArrayList;
import java.util.List;

/** Brings the ending of native objects to the UI thread, from whichever thread deletes or finalizes a proxy. */
final class Endings {
    private static volatile Looper uiLooper;
    /** While it is not empty, one message for all of it is on its way. */
    private static List<Runnable> waiting = new ArrayList<>();

    private Endings() {}

    static synchronized void setUiLooper(Looper looper) {
        if (uiLooper != null || looper == null) {
            return;
        }
        uiLooper = looper;
        if (!waiting.isEmpty()) {
            post(looper);
        }
    }

    static Looper getUiLooper() {
        return uiLooper;
    }

    static void run(Runnable ending) {
        if (mayEndHere()) {
            ending.run();
        } else if (!enqueue(ending)) {
            runWaiting();
        }
    }

    private static Looper getLooper() {
        Looper looper = uiLooper;
        return looper != null ? looper : Looper.getMainLooper();
    }

    private static boolean mayEndHere() {
        Looper looper = getLooper();
        return looper == null || looper.getThread() == Thread.currentThread() || !looper.getThread().isAlive();
    }

    /** False when the looper has quit, and nobody will come for it. */
    private static synchronized boolean enqueue(Runnable ending) {
        waiting.add(ending);
        return waiting.size() > 1 ? !hasQuit(getLooper()) : post(getLooper());
    }

    /** Then the message that was on its way is lost. A looper says so only when it is given another one. */
    private static boolean hasQuit(Looper looper) {
        Handler handler = new Handler(looper);
        Runnable question = () -> {};
        boolean accepted = handler.post(question);
        handler.removeCallbacks(question);
        return !accepted;
    }

    private static boolean post(Looper looper) {
        return new Handler(looper).post(() -> {
            // Or the first context has named another thread since, which has got a message of its own.
            if (mayEndHere()) {
                runWaiting();
            }
        });
    }

    private static synchronized List<Runnable> takeWaiting() {
        List<Runnable> taken = waiting;
        waiting = new ArrayList<>();
        return taken;
    }

    private static void runWaiting() {
        for (Runnable ending : takeWaiting()) {
            try {
                ending.run();
            } catch (RuntimeException failure) {
                // Whoever deleted the proxy has gone on, and the others must still end.
                failure.printStackTrace();
            }
        }
    }
}
