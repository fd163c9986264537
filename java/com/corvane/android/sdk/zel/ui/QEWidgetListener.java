package com.corvane.android.sdk.zel.ui;

import com.corvane.android.sdk.zel.base.QEMatrix4f;
import com.corvane.android.sdk.zel.base.QEQuaternion;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.base.QEVector3f;

/**
 * Hears of widgets on the UI thread. Each of QEWidget's three setters installs it for its own methods; one object may
 * serve all three, and many widgets.
 */
public abstract class QEWidgetListener extends QEWidgetListenerBase {
    /** For subclasses. */
    protected QEWidgetListener() {}

    /** Its size has really changed. */
    public void onSizeChanged(QEWidget widget, QEVector2f size) {}

    /** Its position was set. */
    public void onPositionChanged(QEWidget widget, QEVector3f position) {}

    /** Its rotation was set. */
    public void onRotationChanged(QEWidget widget, QEQuaternion rotation) {}

    /** Its scale was set. */
    public void onScaleChanged(QEWidget widget, QEVector3f scale) {}

    /** Its local transform was set. */
    public void onLocalTransformChanged(QEWidget widget, QEMatrix4f transform) {}

    /** Its opacity was set; the value is from 0 to 1. */
    public void onOpacityChanged(QEWidget widget, float opacity) {}

    /** It had no animations and now has. */
    public void onStarted(QEWidget widget) {}

    /** Its last animation has ended. */
    public void onFinished(QEWidget widget) {}

    /** A key for the widget that has the focus, before its own onKeyEvent. True consumes it. The event is only lent. */
    public boolean onKeyEvent(QEKeyEvent event, QEWidget widget) {
        return false;
    }

    /** @hidden */
    @Override
    public final void onSizeChanged(long address, QEVector2f size) {
        onSizeChanged(find(address), size);
    }

    /** @hidden */
    @Override
    public final void onPositionChanged(long address, QEVector3f position) {
        onPositionChanged(find(address), position);
    }

    /** @hidden */
    @Override
    public final void onRotationChanged(long address, QEQuaternion rotation) {
        onRotationChanged(find(address), rotation);
    }

    /** @hidden */
    @Override
    public final void onScaleChanged(long address, QEVector3f scale) {
        onScaleChanged(find(address), scale);
    }

    /** @hidden */
    @Override
    public final void onLocalTransformChanged(long address, QEMatrix4f transform) {
        onLocalTransformChanged(find(address), transform);
    }

    /** @hidden */
    @Override
    public final void onOpacityChanged(long address, float opacity) {
        onOpacityChanged(find(address), opacity);
    }

    /** @hidden */
    @Override
    public final void onStarted(long address) {
        onStarted(find(address));
    }

    /** @hidden */
    @Override
    public final void onFinished(long address) {
        onFinished(find(address));
    }

    /** @hidden */
    @Override
    public final boolean onKeyEvent(QEKeyEvent event, long address) {
        return onKeyEvent(event, find(address));
    }

    private static QEWidget find(long address) {
        return findRegistered(address, QEWidget.class);
    }
}
