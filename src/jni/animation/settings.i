// The settings that every animation has, and the transaction, which animates plain changes with its own.

%{
#include "api/animation/animation_transaction.h"
%}

PROXY_RESULT(Qenx::AnimationListener *getAnimationListener, QEAnimationListenerBase, getJavaObject)
PROXY_RESULT(Qenx::AnimationTimingFunction *getTimingFunction, QEAnimationTimingFunction, getJavaObject)
PROXY_RESULT(Qenx::AnimationTimingFunction *getDefaultTimingFunction, QEAnimationTimingFunction, getJavaObject)
PROXY_RESULT(Qenx::AnimationValueInterpolator *getValueInterpolator, QEAnimationValueInterpolator, getJavaObject)
PROXY_RESULT(Qenx::AnimationValueInterpolator *getDefaultValueInterpolator, QEAnimationValueInterpolator,
             getJavaObject)

%typemap(javacode) Qenx::Animation %{
  /** The repeat count of an animation that runs until it is removed. */
  public static final int REPEAT_ENDLESSLY = -1;

  /** From the start value to the end value. */
  public static final int DIRECTION_FORWARD = 0;
  /** From the end value to the start value. */
  public static final int DIRECTION_REVERSE = 1;

  /** The value that it has reached stays. A fade-in that may be cut off needs {@link #FILL_AFTER_END_VALUE}. */
  public static final int FILL_AFTER_NATURAL = 0;
  /** Afterwards the start value is shown. */
  public static final int FILL_AFTER_START_VALUE = 1;
  /** Afterwards the end value is shown, also after a cancellation. */
  public static final int FILL_AFTER_END_VALUE = 2;

  /** Its time runs on while the surface is suspended. Without a render thread, that is so for all four. */
  public static final int ON_SUSPEND_CONTINUE = 0;
  /** Its time stands still while the surface is suspended. */
  public static final int ON_SUSPEND_PAUSE = 1;
  /** It is cancelled when the surface is suspended, and its FILL_AFTER says what is shown. */
  public static final int ON_SUSPEND_CANCEL = 2;
  /** It jumps to its end when the surface is suspended. If it has not taken its first step, it is discarded. */
  public static final int ON_SUSPEND_FINISH = 3;
%}

%define SYNCHRONIZED_START
    /** Whether the start waits until the UI thread has heard that the animation is ready. */
    void setSynchronizedStartEnabled(bool enabled);
    /** Whether the start waits for the UI thread; false at first. */
    bool isSynchronizedStartEnabled() const;
%enddef

%define COMMON_SETTINGS
    /** The milliseconds of one cycle, the offset included; not negative. */
    void setDuration(int milliseconds);
    /** The milliseconds of one cycle; at first 1500, or those of the clips. */
    int getDuration() const;
    /** The milliseconds that each cycle waits at its start; not negative. */
    void setOffset(int milliseconds);
    /** The milliseconds that each cycle waits; 0 at first. */
    int getOffset() const;
    /** Who hears how it gets on; null removes the listener. */
    void setAnimationListener(AnimationListener* listener);
    /** The listener that was set; null without one, and once it is deleted. */
    AnimationListener* getAnimationListener() const;
    /** Eases the progress, which is linear at first. Null does not restore that: it sets a gentle S. */
    void setTimingFunction(AnimationTimingFunction* function);
    /** The function that was set; null without one, and once it is deleted. */
    AnimationTimingFunction* getTimingFunction() const;
    /** Who computes the values between key frames. They are linear at first, and after null. */
    void setValueInterpolator(AnimationValueInterpolator* interpolator);
    /** The interpolator that was set; null without one, and once it is deleted. */
    AnimationValueInterpolator* getValueInterpolator() const;
    /** Whether the time counts from the first frames that are drawn, so that slow ones skip nothing. */
    void setDeferredStartEnabled(bool enabled);
    /** Whether the time counts from the first frames that are drawn; false at first. */
    bool isDeferredStartEnabled() const;
    SYNCHRONIZED_START
    /** What happens when the surface is suspended or interrupted: an ON_SUSPEND of QEAnimation. */
    void setOnSuspendBehaviour(int behaviour);
    /** The ON_SUSPEND of {@link QEAnimation}; ON_SUSPEND_CONTINUE at first. */
    int getOnSuspendBehaviour() const;
    GET_HANDLE
%enddef

namespace Qenx {

/**
 * Describes an animation: {@link QEAnimationFactory} makes it, and {@code addAnimation} of a layer or a widget starts
 * it. What runs is a copy, which later changes do not reach. It moves the picture only: the layer's getters and hit
 * tests go on answering what its setters were given.
 */
class Animation {
public:
    COMMON_SETTINGS
    /** The number of cycles; below 1 they never end. */
    void setRepeatCount(int count);
    /** The number of cycles: 1 at first, {@link #REPEAT_ENDLESSLY} for every count below 1. */
    int getRepeatCount() const;
    /** Whether every second cycle runs backwards. */
    void setAutoReverseEnabled(bool enabled);
    /** Whether every second cycle runs backwards; false at first. */
    bool isAutoReverseEnabled() const;
    /** The most steps in a second; 0 for one in every frame. */
    void setFpsLimit(unsigned int limit);
    /** The most steps in a second; at first 0, for one in every frame. */
    unsigned int getFpsLimit() const;
    /** A DIRECTION; whatever is not forward is reverse. */
    void setDirection(int direction);
    /** The DIRECTION; forward at first. */
    int getDirection() const;
    /** Whether the start value is shown during the offset already. */
    void setFillBeforeEnabled(bool enabled);
    /** Whether the start value is shown during the offset; false at first. */
    bool isFillBeforeEnabled() const;
    /**
     * What stays after the end or a cancellation: a FILL_AFTER. Any other number is the natural one. An animation that
     * may be cut off, as by its page that leaves, needs {@link #FILL_AFTER_END_VALUE} to show its end all the same.
     * Some kinds do not heed it when they are cancelled: skeletal and pose animations just stop, the running members
     * of a group end as if their time were up, and a transition shows the new content.
     */
    void setFillAfterMode(int mode);
    /** The FILL_AFTER; the natural one at first. */
    int getFillAfterMode() const;
};

/** An animation of one property of a layer. */
class PropertyAnimation : public Animation {};

/**
 * Animates the changes of layers that a thread makes between begin and end. Transactions nest. The static methods
 * concern the changes that the calling thread makes outside of any: each thread has defaults of its own. The animation
 * of a layer that has never been on a surface waits until it is. Removing a layer from its parent cancels or discards
 * the animations in its subtree.
 *
 * <p>The getters answer the new value at once. When such an animation is stopped, by removeAnimation,
 * removeAllAnimations or a suspension, the layer stays where it stands then; set the value again to show it.
 *
 * <p>What glides, of layers as of widgets: position, rotation, scale, size and their pivots; the opacity; the content
 * rectangle with its scale and pivot; the colour of an image; the parameter of the geometry generator; a camera's clear
 * colour, projection parameters, viewport and scissors. So do the numbers, vectors and rotations in a property object
 * that a layer or a filter pass has, when the object is written. Every other change is made at once, and no listener
 * hears of it.
 */
class AnimationTransaction {
public:
    /** It is not open yet. */
    AnimationTransaction();
    /** Opens it on the calling thread. */
    bool begin();
    /** Closes the calling thread's innermost transaction; false when there is none. */
    bool end();
    COMMON_SETTINGS
    /** The id of the last animation that a change under this transaction made; -1 before. */
    unsigned int getCurrentAnimationId() const;

    /** Whether changes outside of transactions are animated, with the defaults. */
    static void setDefaultEnabled(bool enabled);
    /** Whether changes outside of transactions are animated; false at first. */
    static bool getDefaultEnabled();
    /** As {@link #setDuration}, for the defaults. */
    static void setDefaultDuration(int milliseconds);
    /** The default duration in milliseconds; 0 at first. */
    static int getDefaultDuration();
    /** As {@link #setOffset}, for the defaults. */
    static void setDefaultOffset(int milliseconds);
    /** The default offset in milliseconds; 0 at first. */
    static int getDefaultOffset();
    /** As {@link #setOnSuspendBehaviour}, for the defaults. */
    static void setDefaultOnSuspendBehaviour(int behaviour);
    /** The default ON_SUSPEND of {@link QEAnimation}; ON_SUSPEND_CONTINUE at first. */
    static int getDefaultOnSuspendBehaviour();
    /** As {@link #setTimingFunction}, for the defaults. */
    static void setDefaultTimingFunction(AnimationTimingFunction* function);
    /** The default function that was set, or null. */
    static AnimationTimingFunction* getDefaultTimingFunction();
    /** As {@link #setValueInterpolator}, for the defaults. */
    static void setDefaultValueInterpolator(AnimationValueInterpolator* interpolator);
    /** The default interpolator that was set, or null. */
    static AnimationValueInterpolator* getDefaultValueInterpolator();
    /** As {@link #setDeferredStartEnabled}, for the defaults. */
    static void setDefaultDeferredStartEnabled(bool enabled);
    /** Whether the defaults defer the start; false at first. */
    static bool isDefaultDeferredStartEnabled();
    /** As {@link #setSynchronizedStartEnabled}, for the defaults. */
    static void setDefaultSynchronizedStartEnabled(bool enabled);
    /** Whether the defaults have the start wait for the UI thread; false at first. */
    static bool isDefaultSynchronizedStartEnabled();
};

} // namespace Qenx
