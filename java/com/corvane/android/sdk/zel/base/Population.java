package com.corvane.android.sdk.zel.base;

/**
 * Counts the bytes of native memory that hang on proxies, and asks for a collection when there are many more than the
 * last one has left. The collector sees some bytes of each proxy, and would let dropped ones fill the memory.
 */
final class Population {
    static final long SMALLEST_LIMIT = 100_000_000;

    private static long living;
    private static long limit = SMALLEST_LIMIT;

    private Population() {}

    static void add(long bytes) {
        if (isCollectionDue(bytes)) {
            // Not on this thread: where the collector works beside the others, only the caller waits for it.
            Thread collector = new Thread(System::gc, "QECollection");
            collector.setDaemon(true);
            collector.start();
        }
    }

    static synchronized boolean isCollectionDue(long bytes) {
        living += bytes;
        if (living < limit) {
            return false;
        }
        limit = 2 * living; // as if all survived, until those that did not have ended
        return true;
    }

    /** Only a collection shows how much is needed. What the application deletes it may soon make anew. */
    static synchronized void remove(long bytes, boolean isCollected) {
        living -= bytes;
        if (isCollected) {
            limit = Math.max(SMALLEST_LIMIT, Math.min(limit, 2 * living));
        }
    }
}
