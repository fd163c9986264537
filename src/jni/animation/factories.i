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
  public static final int ACCELERATE = 0;
  public static final int DECELERATE = 1;
  public static final int ACCELERATE_DECELERATE = 2;

  public static final int EASE_IN = 0;
  public static final int EASE_OUT = 1;
  public static final int EASE_IN_OUT = 2;
  public static final int EASE_OUT_IN = 3;

  public static final int SINE_IN_33 = 0;
  public static final int SINE_OUT_33 = 1;
  public static final int SINE_IN_OUT_50 = 3;
  public static final int SINE_IN_OUT_60 = 4;
  public static final int SINE_IN_OUT_70 = 5;
  public static final int SINE_IN_OUT_80 = 6;
  public static final int SINE_IN_OUT_90 = 7;
  public static final int QUINT_OUT_50 = 8;
  public static final int QUINT_OUT_80 = 9;
%}

namespace Qenx {

/** Makes every kind of animation. They take 1500 milliseconds, or as long as their clips. */
struct AnimationFactory {
    /** With a TYPE of QETransitionAnimation, in the direction 0. No layer accepts one of another type. */
    static TransitionAnimation createTransitionAnimation(int type);
    /** The same in one of the directions 0 to 3. */
    static TransitionAnimation createTransitionAnimation(int type, int direction);
    /** Of the frames of a layer's image. */
    static SpriteAnimation createSpriteAnimation();
    /** An empty group, whose members run together or one after the other. */
    static GroupAnimation createGroupAnimation(bool parallel);
    /** Of a skeleton layer's bones. It completes the clip. */
    static SkeletalAnimation createSkeletalAnimation(const ClipBoneParams& clip);
    /** From a QEPoseAnimationClip for each target's name, all of one duration. It completes them. */
    static PoseAnimation createPoseAnimation(const PoseClipMap& clips);
    /** Of the position. */
    static Vector3fAnimation createPositionAnimation();
    /** Of the pivot of the position. */
    static Vector3fAnimation createPositionPivotAnimation();
    /** Of the rotation. */
    static QuaternionAnimation createRotationAnimation();
    /** Of the pivot of the rotation. */
    static Vector3fAnimation createRotationPivotAnimation();
    /** Of the scale. */
    static Vector3fAnimation createScaleAnimation();
    /** Of the pivot of the scale. */
    static Vector3fAnimation createScalePivotAnimation();
    /** Of the size. */
    static Vector2fAnimation createSizeAnimation();
    /** Of the opacity. */
    static FloatAnimation createOpacityAnimation();
    /** Of the parameter of the geometry generator. */
    static FloatAnimation createGeometryAnimation();
    /** Of the content rectangle. */
    static Vector4fAnimation createContentRectAnimation();
    /** Of the scale of the content rectangle. */
    static Vector2fAnimation createContentRectScaleAnimation();
    /** Of the property of this name. */
    static FloatAnimation createCustomFloatAnimation(const std::string& name);
    /** Of the property of this name. */
    static Vector2fAnimation createCustomVector2fAnimation(const std::string& name);
    /** Of the property of this name. */
    static Vector3fAnimation createCustomVector3fAnimation(const std::string& name);
    /** Of the property of this name. */
    static Vector4fAnimation createCustomVector4fAnimation(const std::string& name);
    /** Of the property of this name. */
    static Vector3fArrayAnimation createCustomVector3fArrayAnimation(const std::string& name);
    /** Of the property of this name. */
    static QuaternionArrayAnimation createCustomQuaternionArrayAnimation(const std::string& name);
};

/** Makes the timing functions that the library computes itself. Animations keep the curve of a deleted one. */
struct TimingFunctionFactory {
    /** The progress as it is. */
    static AnimationTimingFunction* createLinearTimingFunction();
    /** ACCELERATE, DECELERATE or ACCELERATE_DECELERATE, with the factor 0.25. */
    static AnimationTimingFunction* createAccelerateTimingFunction(int type);
    /** The factor says how strongly it bends; it is ignored from 1 on, for the last type from 0.5 on. */
    static AnimationTimingFunction* createAccelerateTimingFunction(int type, float factor);
    /** Bounces at the start, the end or both: EASE_IN, EASE_OUT or EASE_IN_OUT. Else null. */
    static AnimationTimingFunction* createBounceEaseTimingFunction(int type);
    /** EASE_IN, EASE_OUT, EASE_IN_OUT or EASE_OUT_IN. */
    static AnimationTimingFunction* createCubicBezierTimingFunction(int type);
    /** The curve from (0, 0) to (1, 1) with these two control points. */
    static AnimationTimingFunction* createCubicBezierTimingFunction(float x1, float y1, float x2, float y2);
    /** A SINE or a QUINT; 2 is the same as 1. Null outside 0 to 9. */
    static AnimationTimingFunction* createPredefinedTimingFunction(int type);
};

} // namespace Qenx
