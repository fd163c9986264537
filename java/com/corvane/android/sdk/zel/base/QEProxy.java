package com.corvane.android.sdk.zel.base;

import android.os.Looper;
import java.util.HashMap;
import java.util.Map;
import java.util.concurrent.atomic.AtomicIntegerFieldUpdater;
import java.util.concurrent.atomic.AtomicLongFieldUpdater;
import java.util.concurrent.atomic.AtomicReferenceFieldUpdater;

/**
 * The Java object of a native one. The native object ends with {@link #delete}, or else some time after its
 * proxy has become unreachable; in both cases on the UI thread.
 */
public abstract class QEProxy {
    private static final AtomicLongFieldUpdater<QEProxy> ADDRESS =
            AtomicLongFieldUpdater.newUpdater(QEProxy.class, "swigCPtr");
    private static final AtomicIntegerFieldUpdater<QEProxy> CALLS =
            AtomicIntegerFieldUpdater.newUpdater(QEProxy.class, "calls");
    private static final AtomicReferenceFieldUpdater<QEProxy, Runnable> ENDING =
            AtomicReferenceFieldUpdater.newUpdater(QEProxy.class, Runnable.class, "ending");
    /** Not the proxy itself: applications lock that, also around call-backs. */
    private static final Object KEPT_LOCK = new Object();

    /** The native object's address; 0 once it is deleted. */
    protected volatile long swigCPtr;

    private final boolean owns;
    private final QERegistrator registrator;
    private Map<Object, Object> kept;
    private volatile boolean isCollected;
    /** Those under way that {@link #delete} on another thread must not disturb. */
    private volatile int calls;
    /** What the last of them is to start. */
    private volatile Runnable ending;

    /** The proxy of the native object at this address, which it ends if it owns it. */
    protected QEProxy(long address, boolean owns) {
        this.owns = owns;
        registrator = owns && address != 0 ? Registrators.getNewest() : null;
        if (registrator != null) {
            registrator.Register(this, address);
        }
        if (owns) {
            Population.grow();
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

    /**
     * Ends the native object: at once on the UI thread, from any other when the UI thread gets to it. Every later
     * use of this proxy throws a NullPointerException; deleting it again does nothing.
     */
    public void delete() {
        long address = ADDRESS.getAndSet(this, 0);
        if (address != 0 && owns) {
            ending = () -> end(address);
            endUnlessCalled();
        }
    }

    /**
     * @hidden For the library: a call that may come on another thread than delete begins. It counts itself before it
     * reads the address, and delete clears the address before it reads the count: one of the two sees the other.
     */
    protected final void beginCall() {
        CALLS.incrementAndGet(this);
    }

    /** @hidden For the library: such a call is over. */
    protected final void endCall() {
        CALLS.decrementAndGet(this);
        endUnlessCalled();
    }

    private void endUnlessCalled() {
        if (calls == 0 && ending != null) {
            Runnable own = ENDING.getAndSet(this, null);
            if (own != null) {
                Endings.run(own);
            }
        }
    }

    /** Not a Cleaner: in its actions a director has lost its Java object already, here it has not. */
    @Override
    @SuppressWarnings("deprecation")
    protected void finalize() {
        // Until the UI thread gets to it, the engine may still call a listener, which must find its layer usable.
        if (swigCPtr != 0) {
            isCollected = true;
            Endings.run(this::delete);
        }
    }

    /** Calls the class's own export that deletes a native object. */
    protected abstract void destroy(long address);

    void end(long address) {
        try {
            // First: afterwards another thread may get the same address.
            if (registrator != null) {
                registrator.Deregister(address);
            }
        } catch (RuntimeException failure) {
            failure.printStackTrace();
        } finally {
            long before = Population.getNativeMemory();
            destroy(address);
            if (isCollected) {
                Population.shrink(before - Population.getNativeMemory());
            }
        }
        letGo();
    }

    /** Nothing native needs what is kept any more. */
    void letGo() {
        synchronized (KEPT_LOCK) {
            kept = null;
        }
    }
}
