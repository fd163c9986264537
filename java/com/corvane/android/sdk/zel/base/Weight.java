package com.corvane.android.sdk.zel.base;

/** Native memory that several proxies may hold: it counts until the last of them has let go. Any thread may call. */
final class Weight {
    private long bytes;
    private int holders = 1;

    Weight(long bytes) {
        this.bytes = bytes;
        Population.add(bytes);
    }

    synchronized void set(long newBytes) {
        if (holders > 0) {
            Population.add(newBytes - bytes);
            bytes = newBytes;
        }
    }

    synchronized Weight hold() {
        ++holders;
        return this;
    }

    synchronized void release(boolean isCollected) {
        if (--holders == 0) {
            Population.remove(bytes, isCollected);
        }
    }
}
