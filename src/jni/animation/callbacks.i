// What animations call in Java: timing functions, interpolators, listeners and the receivers of their values.

%{
#include "api/animation/callbacks/animation_listener.h"
#include "api/animation/callbacks/timing_function.h"
#include "jni/animation/value_interpolator_holder.h"
%}

%rename(QEAnimationListenerBase) Qenx::AnimationListener;
%rename(onSpriteRect) Qenx::VisualValueReceiver::onTextureBaseRect;
%rename(onContentRect) Qenx::VisualValueReceiver::onTextureRect;
%rename(onContentRectScale) Qenx::VisualValueReceiver::onTextureRectScale;

%feature("director") AnimationValueInterpolatorHolder;
%feature("director") Qenx::AnimationTimingFunction;
%feature("director") Qenx::VisualValueReceiver;
%feature("director") Qenx::AnimationListener;

// The two interpolators have their base at their own address, so only Java is told of it.
%nodefaultdtor Qenx::AnimationValueInterpolator;
%typemap(javaclassmodifiers) Qenx::AnimationValueInterpolator "public abstract class"
%typemap(javabase) AnimationValueInterpolatorHolder, Qenx::LinearValueInterpolator "QEAnimationValueInterpolator"

%define INTERPOLATE
    /** The number at the fraction t of the way from start to end. */
    float interpolate(float t, float start, float end);
    /** The vector at the fraction t of the way from start to end. */
    Qenx::Vector2f interpolate(float t, const Qenx::Vector2f& start, const Qenx::Vector2f& end);
    /** The vector at the fraction t of the way from start to end. */
    Qenx::Vector3f interpolate(float t, const Qenx::Vector3f& start, const Qenx::Vector3f& end);
    /** The vector at the fraction t of the way from start to end. */
    Qenx::Vector4f interpolate(float t, const Qenx::Vector4f& start, const Qenx::Vector4f& end);
    /** The rotation at the fraction t of the way from start to end. */
    Qenx::Quaternion interpolate(float t, const Qenx::Quaternion& start, const Qenx::Quaternion& end);
%enddef

namespace Qenx {

/** Computes the value between two key frames. Extend QEAnimationValueInterpolatorHolder for one of your own. */
class AnimationValueInterpolator {};

} // namespace Qenx

/**
 * An interpolator written in Java, called on the thread that drives the frames; t may lie outside 0 to 1. A
 * subclass overrides the method for each type that it meets, and never calls that method of this class.
 */
class AnimationValueInterpolatorHolder {
public:
    /** For subclasses. */
    AnimationValueInterpolatorHolder();
    virtual ~AnimationValueInterpolatorHolder();
    INTERPOLATE
    /** For numbers, the frames of sprites and the weights of poses. */
    virtual float interpolateF(float t, float start, float end) = 0;
    /** For vectors of two, from (x0, y0) to (x1, y1). */
    virtual Qenx::Vector2f interpolate2F(float t, float x0, float y0, float x1, float y1) = 0;
    /** For vectors of three, from (x0, y0, z0) to (x1, y1, z1). */
    virtual Qenx::Vector3f interpolate3F(float t, float x0, float y0, float z0, float x1, float y1, float z1) = 0;
    /** For vectors of four, from (x0, y0, z0, w0) to (x1, y1, z1, w1). */
    virtual Qenx::Vector4f interpolate4F(float t, float x0, float y0, float z0, float w0,
                                         float x1, float y1, float z1, float w1) = 0;
    /** For rotations, from (x0, y0, z0, w0) to (x1, y1, z1, w1). */
    virtual Qenx::Quaternion interpolateQ(float t, float x0, float y0, float z0, float w0,
                                          float x1, float y1, float z1, float w1) = 0;
};

namespace Qenx {

/** Interpolates along the straight line, and rotations along the shorter arc. It does not clamp. */
class LinearValueInterpolator {
public:
    /** It has no settings. */
    LinearValueInterpolator();
    INTERPOLATE
};

/** Eases an animation's progress: one of QETimingFunctionFactory, or a subclass. */
class AnimationTimingFunction {
public:
    /** For subclasses, which are called on the thread that drives the frames. */
    AnimationTimingFunction();
    virtual ~AnimationTimingFunction();
    /** The eased progress for a linear one from 0 to 1. An override never calls this method of this class. */
    virtual float getInterpolationTime(float t) = 0;
};

/** Is shown an animation's value by a listener. Every method that is not overridden calls onOther. */
class VisualValueReceiver {
public:
    /** For subclasses. */
    VisualValueReceiver();
    virtual ~VisualValueReceiver();
    /** The value is a position. */
    virtual void onPosition(const Vector3f& value);
    /** The value is the pivot of the position. */
    virtual void onPositionPivot(const Vector3f& value);
    /** The value is a rotation. */
    virtual void onRotation(const Quaternion& value);
    /** The value is the pivot of the rotation. */
    virtual void onRotationPivot(const Vector3f& value);
    /** The value is a scale. */
    virtual void onScale(const Vector3f& value);
    /** The value is the pivot of the scale. */
    virtual void onScalePivot(const Vector3f& value);
    /** The value is a size. */
    virtual void onSize(const Vector2f& value);
    /** The value is an opacity. */
    virtual void onOpacity(float value);
    /** The value is a sprite's frame: left, top, right and bottom, in parts of the sheet. */
    virtual void onTextureBaseRect(const Vector4f& value);
    /** The value is a content rectangle. */
    virtual void onTextureRect(const Vector4f& value);
    /** The value is the scale of the content rectangle. */
    virtual void onTextureRectScale(const Vector2f& value);
    /** The value is the parameter of a geometry generator. */
    virtual void onGeometryGeneratorParam(float value);
    /** The value is that of the property of this name. */
    virtual void onCustomProperty(const std::string& name, float value);
    /** The value is that of the property of this name. */
    virtual void onCustomProperty(const std::string& name, const Vector2f& value);
    /** The value is that of the property of this name. */
    virtual void onCustomProperty(const std::string& name, const Vector3f& value);
    /** The value is that of the property of this name. */
    virtual void onCustomProperty(const std::string& name, const Vector4f& value);
    /** The value is that of the property of this name. */
    virtual void onCustomProperty(const std::string& name, const std::vector<Qenx::Vector3f>& values);
    /** The value is that of the property of this name. */
    virtual void onCustomProperty(const std::string& name, const std::vector<Qenx::Quaternion>& values);
    /** The value is of another kind. Bones and the weights of poses are not shown at all. */
    virtual void onOther();
};

/**
 * Hears on the UI thread how animations get on, each by the id that its layer or group gave it. It is not collected
 * while an animation has it.
 *
 * <p>A run ends with one of onFinished, onCancelled and onDiscarded, also when its surface ends. Nothing tells the end
 * of an animation that another of the same property replaces in the turn of the message loop in which it was added or
 * while its surface draws nothing, and of what is left when its layer is deleted.
 *
 * <p>The animations of a layer that is hidden itself take no steps, though their time runs on. Until the layer shows,
 * their listeners hear only of removals.
 */
class AnimationListener {
public:
    /** For subclasses. */
    AnimationListener();
    virtual ~AnimationListener();
    /** The animation has taken its first step. */
    virtual void onStarted(int animationId);
    /** A further cycle has begun: once less than the repeat count. */
    virtual void onRepeated(int animationId);
    /** The animation was stopped before its end. */
    virtual void onCancelled(int animationId);
    /** The animation has reached its end. */
    virtual void onFinished(int animationId);
    /** The animation was stopped before its first step. */
    virtual void onDiscarded(int animationId);
    /** Shows the receiver the value of the event being told, before it returns; nothing before any event. */
    void getCurrentValue(VisualValueReceiver& receiver) const;
};

} // namespace Qenx
