/**
 * Animations, which the thread that draws runs without the UI thread's help.
 *
 * <p>An <b>implicit</b> animation is a change inside a {@link QEAnimationTransaction}: the layer has the new value at
 * once, and its picture glides there. An <b>explicit</b> one comes from {@link QEAnimationFactory}, with key frames,
 * repeats and groups, and moves the picture alone. So do page transitions, sprites, and the clips that pose a skeleton
 * of {@link QEBone}s.
 *
 * <pre>{@code
 * QEAnimationTransaction glide = new QEAnimationTransaction();
 * glide.setDuration(300);
 * glide.begin();
 * layer.setPosition(200, 40);
 * glide.end();
 *
 * QEFloatAnimation fade = QEAnimationFactory.createOpacityAnimation();
 * fade.setEndValue(0.5f);
 * fade.setDuration(300);
 * layer.addAnimation(fade);
 * }</pre>
 *
 * <p>{@link QETimingFunctionFactory} has the curves that ease both, and a {@link QEAnimationListenerBase} hears of
 * their ends.
 */
package com.corvane.android.sdk.zel.animation;
