package com.corvane.android.sdk.zel.base;

/**
 * Asks for a collection when native objects take twice what the last one has left. The collector sees some bytes of
 * each, and would let dropped ones fill the memory.
 */
final class Population {
    /** Not above the heap's own: a desktop's Java machine allows bitmaps, which layers keep, no more than that. */
    static final long SMALLEST_LIMIT = Math.min(100_000_000, Runtime.getRuntime().maxMemory());

    private static long limit = SMALLEST_LIMIT;
    private static boolean hasCollected; // since then

    private Population() {}

    /** In bytes. Engine objects that hold much are counted, whoever keeps them. */
    static native long getNativeMemory();

    /** A proxy is made. Where none are made, none are dropped. */
    static void grow() {
        if (isCollectionDue(getNativeMemory())) {
            // Not on this thread: where the collector works beside the others, only the caller waits for it.
            Thread collector = new Thread(System::gc, "QECollection");
            collector.setDaemon(true);
            collector.start();
        }
    }

    static synchronized boolean isCollectionDue(long bytes) {
        if (hasCollected) {
            limit = Math.max(SMALLEST_LIMIT, Math.min(limit, 2 * bytes));
        }
        if (bytes < limit) {
            return false;
        }
        limit = 2 * bytes; // as if all survived, until some have ended that did not
        hasCollected = false;
        return true;
    }

    /**
     * A collected proxy has ended. Only that shows how much is needed: what the application deletes it may soon make
     * anew. What the object held may go with a later frame, so the next proxies see what is left.
     */
    static synchronized void shrink(long freed) {
        hasCollected |= freed > 0;
    }
}
