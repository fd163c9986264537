package com.corvane.android.sdk.zel.base;

/**
 * Counts layers and widgets, and asks for a collection when there are many more than the last one has left. Each holds
 * some 20 KB behind a proxy of a few bytes: the collector sees only these, and would let dropped ones fill the memory.
 */
final class Population {
    /** Some 100 MB. */
    static final int SMALLEST_LIMIT = 5000;

    private static int living;
    private static int limit = SMALLEST_LIMIT;

    private Population() {}

    static void add() {
        if (isCollectionDue()) {
            // Not on this thread: where the collector works beside the others, only the caller waits for it.
            Thread collector = new Thread(System::gc, "QECollection");
            collector.setDaemon(true);
            collector.start();
        }
    }

    static synchronized boolean isCollectionDue() {
        if (++living < limit) {
            return false;
        }
        limit = 2 * living; // as if all survived, until those that did not have ended
        return true;
    }

    /** Only a collection shows how many are needed. What the application deletes it may soon make anew. */
    static synchronized void remove(boolean isCollected) {
        --living;
        if (isCollected) {
            limit = Math.max(SMALLEST_LIMIT, Math.min(limit, 2 * living));
        }
    }
}
