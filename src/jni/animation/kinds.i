// The kinds of animation.

%{
#include "api/animation/animation_factory.h"
%}

// An animation as a result is an object of its own class.
PROXY_RESULT(Qenx::Animation, QEAnimation, createJavaAnimation)

%typemap(javaimports) Qenx::TransitionAnimation "import com.corvane.android.sdk.zel.render.*;"
%typemap(javacode) Qenx::TransitionAnimation %{
  public static final int TYPE_CURTAIN = 0;
  public static final int TYPE_FOLDING = 1;
  public static final int TYPE_COVER_WITH_NEXT_PAGE = 2;
  public static final int TYPE_CUBE = 3;
  public static final int TYPE_CURVE = 4;
  public static final int TYPE_FADE_IN_OUT = 5;
  public static final int TYPE_FLIP = 6;
  public static final int TYPE_GALLERY = 7;
  public static final int TYPE_PIVOT = 8;
  public static final int TYPE_ROTATE_CUBE = 9;
  public static final int TYPE_SCALE = 10;
  public static final int TYPE_THROUGH = 11;
  public static final int TYPE_WAVE = 12;
  public static final int TYPE_WIPE = 13;
%}

%define KEY_FRAMES(ARGUMENT, RESULT)
public:
    /** Also the key frame at 0. Without one, the animation starts from the value that the layer has. */
    void setStartValue(ARGUMENT value);
    /** What setStartValue was given, whatever the key frames are by now. */
    RESULT getStartValue() const;
    /** Also the key frame at 1. */
    void setEndValue(ARGUMENT value);
    /** What setEndValue was given, whatever the key frames are by now. */
    RESULT getEndValue() const;
    /** Replaces a key frame of that time, which is a part of the duration; false outside 0 to 1. */
    bool addKeyFrame(float time, ARGUMENT value);
    /** False when no key frame has exactly that time. */
    bool removeKeyFrame(float time);
%enddef

namespace Qenx {

/** Runs copies of several animations, together or one after the other. It takes as long as they need. */
class GroupAnimation : public Animation {
public:
    /** Whether the members run together. */
    bool isParallel() const;
    /** Appends a copy and answers its id. Throws for a transition. */
    unsigned int addAnimation(const Animation& animation);
    /** Inserts a copy and answers its id; -1 for a transition and for an index above the count. */
    unsigned int insertAnimation(unsigned int index, const Animation& animation);
    /** The number of members. */
    unsigned int getAnimationCount() const;
    /** A new object of the member itself, of its own class; of QEPropertyAnimation for those of arrays. */
    Animation getAnimation(unsigned int index) const;
    /** Removes every member. */
    void removeAllAnimations();
    /** False beyond the last member. */
    bool removeAnimation(unsigned int index);
};

/** Shows the frames of a layer's image in turn. They are of one size, and numbered row by row from 0. */
class SpriteAnimation : public Animation {
public:
    /** The size of the whole image, above 0. Indices that the sheet no longer has are reset. */
    void setSourceSize(float width, float height);
    /** Zeros at first. */
    Vector2f getSourceSize() const;
    /** The size of one frame, above 0. Indices that the sheet no longer has are reset. */
    void setFrameSize(float width, float height);
    /** Zeros at first. */
    Vector2f getFrameSize() const;
    /** Shows this frame at that part of the duration; false outside 0 to 1. */
    bool addKeyFrame(int index, float time);
    /** False when no key frame has exactly that time. */
    bool removeKeyFrame(float time);
    /** The frame at the start. */
    void setStartIndex(int index);
    /** 0 unless it was set. */
    int getStartIndex() const;
    /** The frame at the end. */
    void setEndIndex(int index);
    /** The sheet's last frame unless it was set. */
    int getEndIndex() const;
};

/** Turns a layer's old content into its new one with an effect. It cannot be a member of a group. */
class TransitionAnimation : public Animation {
public:
    /** The TYPE that it was made with. */
    int getTransitionType() const;
    /** The direction that it was made with. */
    int getTransitionDirection() const;
    SYNCHRONIZED_START
    /** Whether the pages are drawn with blending. */
    void enableAlphaBlending(bool enabled);
    /** True at first. */
    bool isAlphaBlendingEnabled() const;
    /** A texture to show instead of the old content; null takes it away. */
    void overrideSourceTexture(const Property* texture);
    /** A texture to show instead of the new content; null takes it away. */
    void overrideTargetTexture(const Property* texture);
};

/** Moves a number through key frames. */
class FloatAnimation : public PropertyAnimation { KEY_FRAMES(float, float) };

/** Moves a vector of two through key frames. */
class Vector2fAnimation : public PropertyAnimation { KEY_FRAMES(const Vector2f&, Vector2f) };

/** Moves a vector of three through key frames. */
class Vector3fAnimation : public PropertyAnimation { KEY_FRAMES(const Vector3f&, Vector3f) };

/** Moves a vector of four through key frames. */
class Vector4fAnimation : public PropertyAnimation { KEY_FRAMES(const Vector4f&, Vector4f) };

/** Moves a rotation through key frames. */
class QuaternionAnimation : public PropertyAnimation { KEY_FRAMES(const Quaternion&, Quaternion) };

/** Moves an array of vectors through key frames. Between two of them it is as long as the shorter. */
class Vector3fArrayAnimation : public PropertyAnimation {
    KEY_FRAMES(const std::vector<Qenx::Vector3f>&, std::vector<Qenx::Vector3f>)
};

/** Moves an array of rotations through key frames. Between two of them it is as long as the shorter. */
class QuaternionArrayAnimation : public PropertyAnimation {
    KEY_FRAMES(const std::vector<Qenx::Quaternion>&, std::vector<Qenx::Quaternion>)
};

/** Moves the bones of a skeleton layer through a clip. Those that run on one layer are blended. */
class SkeletalAnimation : public PropertyAnimation {
public:
    /** How much the bone of this id follows the clip, cut to 0 to 1. */
    void setBoneWeight(unsigned int bone, float weight);
    /** 1 unless it was set. */
    float getBoneWeight(unsigned int bone) const;
    /** The weights by id, as far as the clip or a setter has named bones. */
    std::vector<float> getBonesWeights() const;
    /** Gives a bone whose weight is 0 the weight 1. */
    void enableBone(unsigned int bone);
    /** Gives the bone the weight 0. */
    void disableBone(unsigned int bone);
    /** Whether its weight is above 0. */
    bool isBoneEnabled(unsigned int bone) const;
    /** The weight of the whole animation among those that run with it. */
    void setWeight(float weight);
    /** 1 at first. */
    float getWeight() const;
    /** Fades in over the running animation of this id, within that time. */
    void setAnimationToBlend(unsigned int animationId, int milliseconds);
    /** -1 at first. */
    unsigned int getAnimationToBlendId() const;
    /** In milliseconds; 0 at first. */
    int getTimeToBlend() const;
};

/** Moves the weights of a geometry's pose targets, each through a clip of its own. */
class PoseAnimation : public PropertyAnimation {
public:
    /** Replaces the clip of this target, or adds one. It is not completed, and its duration does not count. */
    void setClip(const std::string& targetName, const PoseAnimationClip& clip);
    /** A new object of the target's clip, or null. */
    PoseAnimationClip getClip(const std::string& targetName) const;
    /** A new object of the clip; throws beyond the last. */
    PoseAnimationClip getClip(unsigned int index) const;
    /** The number of targets. */
    int getClipsCount() const;
    /** Throws beyond the last. */
    std::string getTargetName(unsigned int index) const;
    /** The milliseconds in which it fades in over the pose animations that run. */
    void setTimeToBlend(int milliseconds);
    /** 0 at first. */
    int getTimeToBlend() const;
};

} // namespace Qenx
