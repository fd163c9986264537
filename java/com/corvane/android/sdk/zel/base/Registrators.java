package com.corvane.android.sdk.zel.base;

import java.util.ArrayList;
import java.util.List;

/** Keeps every registrator alive, since the engine holds them weakly, and knows the one in use. */
final class Registrators {
    private static final List<QERegistrator> ALL = new ArrayList<>();
    private static volatile QERegistrator newest;

    private Registrators() {}

    static synchronized void prepare() {
        if (newest == null) {
            new CountingRegistrator();
        }
    }

    /** Null while the engine uses its default registry. */
    static QERegistrator getNewest() {
        return newest;
    }

    static synchronized void add(QERegistrator registrator) {
        ALL.add(registrator);
        newest = registrator;
    }

    /** If it is the one in use, the library's own takes its place. */
    static synchronized void remove(QERegistrator registrator) {
        ALL.removeIf(other -> other == registrator);
        if (newest == registrator) {
            newest = null;
            prepare();
        }
    }
}
