package com.corvane.android.sdk.zel.base;

import java.lang.ref.WeakReference;
import java.util.HashMap;
import java.util.Map;

/**
 * The library's own registrator. It counts additions to the management list, so that a late removal on the render
 * thread cannot undo an addition that the UI thread has made since.
 */
final class CountingRegistrator extends QERegistrator {
    /** Static: a registrator is in use before its own fields are set. Also the lock. */
    private static final Map<Long, Entry> ENTRIES = new HashMap<>();

    private static final class Entry extends WeakReference<Object> {
        int holds;
        /** Set while there are holds. */
        Object held;

        Entry(Object proxy) {
            super(proxy);
        }
    }

    @Override
    public boolean Register(Object object, long address) {
        synchronized (ENTRIES) {
            Entry known = ENTRIES.get(address);
            if (known == null || known.get() != object) {
                ENTRIES.put(address, new Entry(object));
            }
            return true;
        }
    }

    @Override
    public boolean Deregister(long address) {
        synchronized (ENTRIES) {
            return ENTRIES.remove(address) != null;
        }
    }

    @Override
    public boolean AddToManagementList(long address) {
        synchronized (ENTRIES) {
            Entry entry = ENTRIES.get(address);
            if (entry == null) {
                return false;
            }
            entry.held = entry.get();
            entry.holds++;
            return true;
        }
    }

    @Override
    public boolean RemoveFromManagementList(long address) {
        synchronized (ENTRIES) {
            Entry entry = ENTRIES.get(address);
            if (entry == null || entry.holds == 0) {
                return false;
            }
            if (--entry.holds == 0) {
                entry.held = null;
            }
            return true;
        }
    }

    @Override
    public Object GetObjectByPointer(long address) {
        synchronized (ENTRIES) {
            Entry entry = ENTRIES.get(address);
            return entry == null ? null : entry.get();
        }
    }
}
