/**
 * Widgets: what is shown, takes keys and has the focus.
 *
 * <p>A {@link QEWidget} is placed and animated as a layer is, and is made to be extended. {@link QEWidgetCanvas} draws
 * itself, {@link QEWidgetImage} shows a picture and {@link QEWidgetSurface} video frames; a {@link QEWidgetDecorator}
 * puts layers, a shape or a filter on any of them. The application hands each {@link QEKeyEvent} to the surface, which
 * gives it to the widget that has the focus, and moves the focus for arrow keys. A button that lights up:
 *
 * <pre>{@code
 * QEWidgetCanvas button = new QEWidgetCanvas(new QEVector2f(120, 40), Bitmap.Config.ARGB_8888) {
 *     public void onDraw(Canvas canvas) { canvas.drawColor(isInFocus() ? 0xFF3060C0 : 0xFF808080); }
 *     public void onFocusChanged() { invalidate(); }
 * };
 * button.setFocusable(true);
 * surface.addW(button);
 * surface.onKeyEvent(new QEKeyEvent(22, QEKeyEvent.ACTION_DOWN)); // the right arrow gives it the focus
 * }</pre>
 *
 * <p>Touches do not reach widgets from Java: ask the surface for the widget under one, with {@code getWidgetAtPoint}.
 */
package com.corvane.android.sdk.zel.ui;
