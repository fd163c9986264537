// The kinds of animation.

%{
#include "api/animation/animation_factory.h"
%}

// An animation as a result is an object of its own class.
PROXY_RESULT(Qenx::Animation, QEAnimation, createJavaAnimation)

%typemap(javaimports) Qenx::TransitionAnimation "import com.corvane.android.sdk.zel.render.*;"
%typemap(javacode) Qenx::TransitionAnimation %{
  /** A wave of turning strips runs across the page: upright ones in the directions 0 and 1, else level ones. */
  public static final int TYPE_CURTAIN = 0;
  /** The old page folds in two and is pushed out: to the right, left, up or down in the directions 0 to 3. */
  public static final int TYPE_FOLDING = 1;
  /** The new page glides onto the old one from a corner, like a sheet dropped on a desk. */
  public static final int TYPE_COVER_WITH_NEXT_PAGE = 2;
  /** The pages are faces of a cube that twists as it turns: to the left in the directions 1 and 2, else right. */
  public static final int TYPE_CUBE = 3;
  /** Half of the page turns like the leaf of a book: to the right, left, up or down in the directions 0 to 3. */
  public static final int TYPE_CURVE = 4;
  /** The old page fades out while the new one fades in. */
  public static final int TYPE_FADE_IN_OUT = 5;
  /** A sheet with the new page on its back turns over about its level centre line. */
  public static final int TYPE_FLIP = 6;
  /** The pages step back onto a wall and slide: the new one from the left in the directions 0 and 2, else right. */
  public static final int TYPE_GALLERY = 7;
  /** The pages swing about their lower corners: counter-clockwise in the directions 0 and 2, else clockwise. */
  public static final int TYPE_PIVOT = 8;
  /** The pages are faces of a box that turns: to the left in the directions 1 and 3, else to the right. */
  public static final int TYPE_ROTATE_CUBE = 9;
  /** The new page grows out of the middle of the old one. */
  public static final int TYPE_SCALE = 10;
  /** The tiles of the old page fly closer and fade, while those of the new one come up from behind. */
  public static final int TYPE_THROUGH = 11;
  /** The pages cross-fade under rings of water. */
  public static final int TYPE_WAVE = 12;
  /** A soft edge wipes the old page off: to the right, left, up or down in the directions 0 to 3. */
  public static final int TYPE_WIPE = 13;
%}

%define KEY_FRAMES(ARGUMENT, RESULT)
public:
    /** Sets the value at the start, the key frame at 0. Without one, it starts from the value that the layer has. */
    void setStartValue(ARGUMENT value);
    /** What setStartValue was given, whatever the key frames are by now. */
    RESULT getStartValue() const;
    /** Sets the value at the end, the key frame at 1. */
    void setEndValue(ARGUMENT value);
    /** What setEndValue was given, whatever the key frames are by now. */
    RESULT getEndValue() const;
    /** Sets the value at a fraction of the duration, in place of any that it had there; false outside 0 to 1. */
    bool addKeyFrame(float time, ARGUMENT value);
    /** Removes the key frame of exactly that time; false without one. */
    bool removeKeyFrame(float time);
%enddef

namespace Qenx {

/**
 * Runs copies of several animations, together or one after the other. It takes as long as they need. Defer the start of
 * the group, not of a member, which would lose its end.
 */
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
    /** Removes the member at this index; false beyond the last. */
    bool removeAnimation(unsigned int index);
};

/** Shows the frames of a layer's image in turn. They are of one size, and numbered row by row from 0. */
class SpriteAnimation : public Animation {
public:
    /** The size of the whole image, above 0. Indices that the sheet no longer has are reset. */
    void setSourceSize(float width, float height);
    /** The size of the whole image; zeros at first. */
    Vector2f getSourceSize() const;
    /** The size of one frame, above 0. Indices that the sheet no longer has are reset. */
    void setFrameSize(float width, float height);
    /** The size of one frame; zeros at first. */
    Vector2f getFrameSize() const;
    /** Shows this frame at that part of the duration; false outside 0 to 1. */
    bool addKeyFrame(int index, float time);
    /** Removes the key frame of exactly that time; false without one. */
    bool removeKeyFrame(float time);
    /** The frame at the start. */
    void setStartIndex(int index);
    /** The frame at the start; 0 unless it was set. */
    int getStartIndex() const;
    /** The frame at the end. */
    void setEndIndex(int index);
    /** The frame at the end; the sheet's last unless it was set. */
    int getEndIndex() const;
};

/**
 * Turns a layer's old content into its new one with an effect: add it to the layer, and change the content in the same
 * turn of the message loop. It cannot be a member of a group.
 */
class TransitionAnimation : public Animation {
public:
    /** The TYPE that it was made with. */
    int getTransitionType() const;
    /** The direction that it was made with. */
    int getTransitionDirection() const;
    SYNCHRONIZED_START
    /**
     * Whether the pages are blended with what lies below them. Without that, a cross-fade leaves the old page whole
     * under the new one.
     */
    void enableAlphaBlending(bool enabled);
    /** Whether the pages are blended with what lies below them; true at first. */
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
    /** How much the bone of this id follows the clip; 1 unless it was set. */
    float getBoneWeight(unsigned int bone) const;
    /** The weights by id, as far as the clip or a setter has named bones. */
    std::vector<float> getBonesWeights() const;
    /** Gives a bone whose weight is 0 the weight 1. */
    void enableBone(unsigned int bone);
    /** Gives the bone the weight 0. */
    void disableBone(unsigned int bone);
    /** Whether its weight is above 0. */
    bool isBoneEnabled(unsigned int bone) const;
    /** The weight of the whole animation among those that run with it. What is negative or not finite counts as 0. */
    void setWeight(float weight);
    /** The weight of the whole animation; 1 at first. */
    float getWeight() const;
    /** Fades in over the running animation of this id, within that time. */
    void setAnimationToBlend(unsigned int animationId, int milliseconds);
    /** The id of the animation that it fades in over; -1 at first. */
    unsigned int getAnimationToBlendId() const;
    /** The milliseconds in which it fades in; 0 at first. */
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
    /** The name of the target at this index; throws beyond the last. */
    std::string getTargetName(unsigned int index) const;
    /** The milliseconds in which it fades in over the pose animations that run. */
    void setTimeToBlend(int milliseconds);
    /** The milliseconds in which it fades in; 0 at first. */
    int getTimeToBlend() const;
};

} // namespace Qenx
