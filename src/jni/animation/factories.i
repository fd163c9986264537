// Where animations and the ready-made timing functions come from.

%{
#include "api/animation/animation_factory.h"
#include "api/animation/callbacks/timing_function_factory.h"
#include "jni/animation/pose_clip_map.h"
%}

namespace Qenx { class PoseClipMap; }
%typemap(jni) const Qenx::PoseClipMap & "jobject"
%typemap(jtype) const Qenx::PoseClipMap & "Object"
%typemap(jstype) const Qenx::PoseClipMap & "java.util.Map<String, ? extends QEAnimationClip>"
%typemap(javain) const Qenx::PoseClipMap & "$javainput"
%typemap(in) const Qenx::PoseClipMap & (Qenx::PoseClipMap clips) %{
  $1 = &clips;
  if (!readPoseClips(jenv, $input, clips)) return $null; %}

%newobject Qenx::TimingFunctionFactory::createLinearTimingFunction;
%newobject Qenx::TimingFunctionFactory::createAccelerateTimingFunction;
%newobject Qenx::TimingFunctionFactory::createBounceEaseTimingFunction;
%newobject Qenx::TimingFunctionFactory::createCubicBezierTimingFunction;
%newobject Qenx::TimingFunctionFactory::createPredefinedTimingFunction;

%typemap(javacode) Qenx::TimingFunctionFactory %{
  /** For {@link #createAccelerateTimingFunction(int)}: begins slowly. */
  public static final int ACCELERATE = 0;
  /** For {@link #createAccelerateTimingFunction(int)}: ends slowly. */
  public static final int DECELERATE = 1;
  /** For {@link #createAccelerateTimingFunction(int)}: begins and ends slowly. */
  public static final int ACCELERATE_DECELERATE = 2;

  /** A Bezier curve begins slowly; a bounce comes at the start. */
  public static final int EASE_IN = 0;
  /** A Bezier curve ends slowly; a bounce comes at the end. */
  public static final int EASE_OUT = 1;
  /** A Bezier curve begins and ends slowly; bounces come at both ends. */
  public static final int EASE_IN_OUT = 2;
  /** A Bezier curve is fast at both ends and slow in the middle. There is no such bounce. */
  public static final int EASE_OUT_IN = 3;

  /** A predefined curve that begins slowly: 32% of the way at half the time. */
  public static final int SINE_IN_33 = 0;
  /** A predefined curve that ends slowly: 65% of the way at half the time. */
  public static final int SINE_OUT_33 = 1;
  /** A predefined curve that begins and ends slowly: 62% of the way at half the time. */
  public static final int SINE_IN_OUT_50 = 3;
  /** A predefined curve that begins and ends slowly: 67% of the way at half the time. */
  public static final int SINE_IN_OUT_60 = 4;
  /** A predefined curve that begins and ends slowly: 74% of the way at half the time. */
  public static final int SINE_IN_OUT_70 = 5;
  /** A predefined curve that begins and ends slowly: 80% of the way at half the time. */
  public static final int SINE_IN_OUT_80 = 6;
  /** A predefined curve that begins and ends slowly: 84% of the way at half the time. */
  public static final int SINE_IN_OUT_90 = 7;
  /** A predefined curve that begins fast: 74% of the way at half the time. */
  public static final int QUINT_OUT_50 = 8;
  /** A predefined curve that begins with a jump of 4%, and is 85% of the way at half the time. */
  public static final int QUINT_OUT_80 = 9;
%}

namespace Qenx {

/** Makes every kind of animation. They take 1500 milliseconds, or as long as their clips. */
struct AnimationFactory {
    /**
     * A page transition of a TYPE of {@link QETransitionAnimation}, in the direction 0. No layer accepts one of another
     * type.
     */
    static TransitionAnimation createTransitionAnimation(int type);
    /** A page transition of a TYPE of {@link QETransitionAnimation}, in one of the directions 0 to 3. */
    static TransitionAnimation createTransitionAnimation(int type, int direction);
    /** Animates the frames of a layer's image. */
    static SpriteAnimation createSpriteAnimation();
    /** An empty group, whose members run together or one after the other. */
    static GroupAnimation createGroupAnimation(bool parallel);
    /** Animates the bones of a skeleton layer. It completes the clip. */
    static SkeletalAnimation createSkeletalAnimation(const ClipBoneParams& clip);
    /**
     * Animates the weights of poses, from a {@link QEPoseAnimationClip} for each target's name, all of one duration. It
     * completes them.
     */
    static PoseAnimation createPoseAnimation(const PoseClipMap& clips);
    /** Animates the position. */
    static Vector3fAnimation createPositionAnimation();
    /** Animates the pivot of the position. */
    static Vector3fAnimation createPositionPivotAnimation();
    /** Animates the rotation. */
    static QuaternionAnimation createRotationAnimation();
    /** Animates the pivot of the rotation. */
    static Vector3fAnimation createRotationPivotAnimation();
    /** Animates the scale. */
    static Vector3fAnimation createScaleAnimation();
    /** Animates the pivot of the scale. */
    static Vector3fAnimation createScalePivotAnimation();
    /** Animates the size. */
    static Vector2fAnimation createSizeAnimation();
    /** Animates the opacity. Give a fade-in {@link QEAnimation#FILL_AFTER_END_VALUE}: cut off, it would stay faint. */
    static FloatAnimation createOpacityAnimation();
    /** Animates the parameter of the geometry generator. */
    static FloatAnimation createGeometryAnimation();
    /** Animates the content rectangle: the part of the picture that is shown. */
    static Vector4fAnimation createContentRectAnimation();
    /** Animates the scale of the content rectangle. */
    static Vector2fAnimation createContentRectScaleAnimation();
    /** Animates the property of this name, of a layer, a material or a filter pass. */
    static FloatAnimation createCustomFloatAnimation(const std::string& name);
    /** Animates the property of this name, of a layer, a material or a filter pass. */
    static Vector2fAnimation createCustomVector2fAnimation(const std::string& name);
    /** Animates the property of this name, of a layer, a material or a filter pass. */
    static Vector3fAnimation createCustomVector3fAnimation(const std::string& name);
    /** Animates the property of this name, of a layer, a material or a filter pass. */
    static Vector4fAnimation createCustomVector4fAnimation(const std::string& name);
    /** Animates the property of this name, of a layer, a material or a filter pass. */
    static Vector3fArrayAnimation createCustomVector3fArrayAnimation(const std::string& name);
    /** Animates the property of this name, of a layer, a material or a filter pass. */
    static QuaternionArrayAnimation createCustomQuaternionArrayAnimation(const std::string& name);
};

/** Makes the timing functions that the library computes itself. Animations keep the curve of a deleted one. */
struct TimingFunctionFactory {
    /** The progress as it is. */
    static AnimationTimingFunction* createLinearTimingFunction();
    /** ACCELERATE, DECELERATE or ACCELERATE_DECELERATE, with the factor 0.25. */
    static AnimationTimingFunction* createAccelerateTimingFunction(int type);
    /**
     * ACCELERATE, DECELERATE or ACCELERATE_DECELERATE, bent the more the larger the factor is. That is ignored from 1
     * on, for the last type from 0.5 on.
     */
    static AnimationTimingFunction* createAccelerateTimingFunction(int type, float factor);
    /** Bounces at the start, the end or both: EASE_IN, EASE_OUT or EASE_IN_OUT. Else null. */
    static AnimationTimingFunction* createBounceEaseTimingFunction(int type);
    /** The Bezier curve EASE_IN, EASE_OUT, EASE_IN_OUT or EASE_OUT_IN. */
    static AnimationTimingFunction* createCubicBezierTimingFunction(int type);
    /** The curve from (0, 0) to (1, 1) with these two control points. */
    static AnimationTimingFunction* createCubicBezierTimingFunction(float x1, float y1, float x2, float y2);
    /** The curve of a SINE or a QUINT constant; 2 is the same as 1. Null outside 0 to 9. */
    static AnimationTimingFunction* createPredefinedTimingFunction(int type);
};

} // namespace Qenx
