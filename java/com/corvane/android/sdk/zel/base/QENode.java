package com.corvane.android.sdk.zel.base;

import java.util.ArrayList;
import java.util.Collections;
import java.util.IdentityHashMap;
import java.util.List;
import java.util.Set;

/**
 * The Java object of a surface, a layer or a widget. It and its children keep each other alive, and with it lives what
 * it was given: listeners, generators, renderers.
 */
public abstract class QENode extends QEProxy {
    /** Not the proxy itself: applications lock that, also around call-backs. */
    private static final Object TREE_LOCK = new Object();

    private QENode adopter;
    private Set<QENode> adopted;

    /** The proxy of the native object at this address, which it ends if it owns it. */
    protected QENode(long address, boolean owns) {
        super(address, owns);
    }

    /** @hidden For the library: this node and the child now keep each other; whoever had the child lets it go. */
    public final void adopt(QENode child) {
        synchronized (TREE_LOCK) {
            child.leave();
            if (adopted == null) {
                adopted = Collections.newSetFromMap(new IdentityHashMap<>(4));
            }
            adopted.add(child);
            child.adopter = this;
        }
    }

    /** @hidden For the library: undoes {@link #adopt}. */
    public final void leave() {
        synchronized (TREE_LOCK) {
            if (adopter != null) {
                adopter.adopted.remove(this);
                adopter = null;
            }
        }
    }

    /** @hidden For the library: asks the engine whether this is the child's parent now. Neither is deleted. */
    protected boolean isEngineParentOf(QENode child) {
        return false;
    }

    /**
     * @hidden For the library: after the child may have left its parent, whoever has adopted it asks the engine, and
     * lets go if so. A deleted one cannot be asked: it leaves by itself when its engine object ends.
     */
    public static void disownIfGone(QENode child) {
        QENode parent = getCPtr(child) != 0 ? child.getAdopter() : null;
        if (getCPtr(parent) != 0 && !parent.isEngineParentOf(child)) {
            child.leave();
        }
    }

    /** @hidden For the library: the same for all children of a sort, after some that are not known have left. */
    public static void disownGone(QENode parent, Class<? extends QENode> sort) {
        parent.getAdopted(sort).forEach(QENode::disownIfGone);
    }

    /**
     * @hidden For the library: after an attempt to add the child. Call-backs may have moved it on, or have thrown when
     * it had left its old parent and not yet come to this one.
     */
    public static void adoptIfAdded(QENode parent, QENode child) {
        if (getCPtr(parent) == 0 || getCPtr(child) == 0) {
            return;
        }
        if (parent.isEngineParentOf(child)) {
            parent.adopt(child);
        } else {
            disownIfGone(child);
        }
    }

    /** A new list of the adopted children of this sort, in no order. Deleted ones are among them. */
    protected final <T extends QENode> List<T> getAdopted(Class<T> sort) {
        List<T> found = new ArrayList<>();
        synchronized (TREE_LOCK) {
            for (QENode child : adopted != null ? adopted : Set.<QENode>of()) {
                if (sort.isInstance(child)) {
                    found.add(sort.cast(child));
                }
            }
        }
        return found;
    }

    private QENode getAdopter() {
        synchronized (TREE_LOCK) {
            return adopter;
        }
    }

    @Override
    protected void finalize() {
        leave(); // its parent is collected with it
        super.finalize();
    }

    @Override
    final void end(long address) {
        if (getAdopter() != null) {
            tellOfEngineEnd(address);
        }
        super.end(address);
    }

    /** @hidden For the library: has {@link #onEngineEnd} called when the object that the engine has behind it ends. */
    protected void tellOfEngineEnd(long address) {}

    /** @hidden For the library: until then a deleted node may be on show, with its shape and its children. */
    public final void onEngineEnd() {
        if (getCPtr(this) == 0) {
            leave();
            letGo();
        }
    }

    @Override
    final void letGo() {
        synchronized (TREE_LOCK) {
            if (adopter != null) {
                return;
            }
            getAdopted(QENode.class).forEach(QENode::leave);
        }
        super.letGo();
    }
}
