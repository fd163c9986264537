package com.corvane.android.sdk.zel.base;

import android.os.Looper;
import java.util.ArrayList;
import java.util.Collections;
import java.util.HashMap;
import java.util.IdentityHashMap;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.concurrent.atomic.AtomicLongFieldUpdater;

/**
 * The Java object of a native one. The native object ends with {@link #delete}, or else some time after its
 * proxy has become unreachable; in both cases on the UI thread.
 */
public abstract class QEProxy {
    private static final AtomicLongFieldUpdater<QEProxy> ADDRESS =
            AtomicLongFieldUpdater.newUpdater(QEProxy.class, "swigCPtr");
    /** Not the proxy itself: applications lock that, also around call-backs. */
    private static final Object KEPT_LOCK = new Object();

    /** The native object's address; 0 once it is deleted. */
    protected volatile long swigCPtr;

    private final boolean owns;
    private final QERegistrator registrator;
    private Map<Object, Object> kept;
    private QEProxy adopter;
    private Set<QEProxy> adopted;

    /** The proxy of the native object at this address, which it ends if it owns it. */
    protected QEProxy(long address, boolean owns) {
        this.owns = owns;
        registrator = owns && address != 0 ? Registrators.getNewest() : null;
        if (registrator != null) {
            registrator.Register(this, address);
        }
        // Last: if registering throws, the object is still its maker's to free.
        swigCPtr = address;
    }

    /** @hidden For the library: loads it, and installs its own registrator unless the application has made one. */
    public static void prepare() {
        Registrators.prepare();
    }

    /** @hidden For the library: names the UI thread, until then the main looper's. Only the first call counts. */
    public static void setUiLooper(Looper looper) {
        Endings.setUiLooper(looper);
    }

    /** @hidden For the library: the looper of the first context's thread; null before there is a context. */
    public static Looper getUiLooper() {
        return Endings.getUiLooper();
    }

    /** @hidden For the library: the registered proxy of this native address, or null; never a new one. */
    public static <T extends QEProxy> T findRegistered(long address, Class<T> type) {
        QERegistrator newest = Registrators.getNewest();
        Object proxy = newest != null && address != 0 ? newest.GetObjectByPointer(address) : null;
        return type.isInstance(proxy) ? type.cast(proxy) : null;
    }

    /** @hidden For the library: the native address of a proxy; 0 for null and for a deleted one. */
    public static long getCPtr(QEProxy proxy) {
        return proxy == null ? 0 : proxy.swigCPtr;
    }

    /** @hidden For the library: lets the engine find a proxy that does not own its object, until that object ends. */
    public static <T extends QEProxy> T registerBorrowed(T proxy) {
        QERegistrator newest = Registrators.getNewest();
        long address = getCPtr(proxy);
        if (newest != null && address != 0) {
            newest.Register(proxy, address);
        }
        return proxy;
    }

    /**
     * Keeps an object alive as long as this one, in place of the last one with this key, and returns it. Null
     * lets go. Any thread may call.
     */
    public final <T> T keep(Object key, T object) {
        synchronized (KEPT_LOCK) {
            if (object != null) {
                if (kept == null) {
                    kept = new HashMap<>();
                }
                kept.put(key, object);
            } else if (kept != null) {
                kept.remove(key);
            }
        }
        return object;
    }

    /** @hidden For the library: this proxy and the child now keep each other; whoever had the child lets it go. */
    public final void adopt(QEProxy child) {
        synchronized (KEPT_LOCK) {
            if (child.adopter != null) {
                child.adopter.disown(child);
            }
            if (adopted == null) {
                adopted = Collections.newSetFromMap(new IdentityHashMap<>(4));
            }
            adopted.add(child);
            child.adopter = this;
        }
    }

    /** @hidden For the library: undoes {@link #adopt}. Nothing happens for a child of somebody else. */
    public final void disown(QEProxy child) {
        synchronized (KEPT_LOCK) {
            if (child.adopter == this) {
                adopted.remove(child);
                child.adopter = null;
            }
        }
    }

    /** @hidden For the library: asks the engine whether this is the child's parent now. Neither is deleted. */
    protected boolean isEngineParentOf(QEProxy child) {
        return false;
    }

    /**
     * @hidden For the library: after the child may have left its parent, whoever has adopted it asks the engine, and
     * lets go if so. A deleted child cannot be asked, and a deleted parent is nobody's answer, though its children may
     * still be on show.
     */
    protected static void disownIfGone(QEProxy child) {
        QEProxy parent;
        synchronized (KEPT_LOCK) {
            parent = getCPtr(child) != 0 ? child.adopter : null;
        }
        if (getCPtr(parent) != 0 && !parent.isEngineParentOf(child)) {
            parent.disown(child);
        }
    }

    /** @hidden For the library: the same for all children of a sort, after one that is not known has left. */
    protected static void disownGone(QEProxy parent, Class<? extends QEProxy> sort) {
        parent.getAdopted(sort).forEach(QEProxy::disownIfGone);
    }

    /** @hidden For the library: after all children of a sort were removed, which takes the deleted ones too. */
    protected static void disownAll(QEProxy parent, Class<? extends QEProxy> sort) {
        for (QEProxy child : parent.getAdopted(sort)) {
            if (parent.swigCPtr != 0 && (getCPtr(child) == 0 || !parent.isEngineParentOf(child))) {
                parent.disown(child);
            }
        }
    }

    /**
     * @hidden For the library: after an attempt to add the child. Call-backs may have moved it on, or have thrown when
     * it had left its old parent and not yet come to this one.
     */
    protected static void adoptIfAdded(QEProxy parent, QEProxy child) {
        if (parent.swigCPtr == 0 || getCPtr(child) == 0) {
            return;
        }
        if (parent.isEngineParentOf(child)) {
            parent.adopt(child);
        } else {
            disownIfGone(child);
        }
    }

    /** A new list of the adopted children of this sort, in no order. Deleted ones are among them. */
    protected final <T extends QEProxy> List<T> getAdopted(Class<T> sort) {
        List<T> found = new ArrayList<>();
        synchronized (KEPT_LOCK) {
            for (QEProxy child : adopted != null ? adopted : Set.<QEProxy>of()) {
                if (sort.isInstance(child)) {
                    found.add(sort.cast(child));
                }
            }
        }
        return found;
    }

    /**
     * Ends the native object: at once on the UI thread, from any other when the UI thread gets to it. Every later
     * use of this proxy throws a NullPointerException; deleting it again does nothing.
     */
    public void delete() {
        long address = ADDRESS.getAndSet(this, 0);
        if (address != 0 && owns) {
            Endings.run(() -> end(address));
        }
    }

    /** Not a Cleaner: in its actions a director has lost its Java object already, here it has not. */
    @Override
    @SuppressWarnings("deprecation")
    protected void finalize() {
        // Until the UI thread gets to it, the engine may still call a listener, which must find its layer usable.
        if (swigCPtr != 0) {
            Endings.run(this::delete);
        }
    }

    /** Calls the class's own export that deletes a native object. */
    protected abstract void destroy(long address);

    private void end(long address) {
        try {
            // First: afterwards another thread may get the same address.
            if (registrator != null) {
                registrator.Deregister(address);
            }
        } catch (RuntimeException failure) {
            failure.printStackTrace();
        } finally {
            destroy(address);
        }
        synchronized (KEPT_LOCK) {
            // A child may still be on show, with its generator or renderer and its own children.
            if (adopter == null) {
                kept = null;
            }
        }
    }
}
