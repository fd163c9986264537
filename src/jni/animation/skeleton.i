// Bones, their poses, and the clips that skeletal and pose animations play.

%{
#include "api/animation/skeleton/animation_clip.h"
#include "api/animation/skeleton/bone.h"
%}

// A pose is a value, not a handle: its proxy owns a copy.
%typemap(out) Qenx::BoneParams %{
  guard(jenv, [&] { $result = reinterpret_cast<jlong>(new Qenx::BoneParams(std::move($1))); }); %}

%define KEY_FRAME_CLIP(CLASS, ARGUMENT, RESULT)
    /** Without key frames. */
    CLASS(const std::string& name, int milliseconds);
    /** Sets the value at a fraction of the duration; false outside 0 to 1. Throws once it is completed. */
    bool addKeyFrame(float time, ARGUMENT value);
    /** Removes the key frame of exactly that time; false without one. Throws once it is completed. */
    bool removeKeyFrame(float time);
    /** Whether a key frame has exactly that time. */
    bool findKeyFrame(float time) const;
    /** A copy of the value at exactly that time; throws without one. */
    RESULT getKeyFrame(float time) const;
    /** Ends all changes, as making an animation of it does. */
    void complete();
%enddef

%define POSE_GETTER(NAME, WHAT)
%extend {
    /** The WHAT of this bone and of all below it, as a new pose. */
    BoneParams NAME() const {
        Qenx::BoneParams pose;
        $self->NAME(pose);
        return pose;
    }
}
%enddef

namespace Qenx {

/** The pose of a skeleton: a rotation, a translation and a scale at the id of each bone, from 0 to 65,535. */
class BoneParams {
public:
    /** Without entries. */
    BoneParams();
    /** With this many entries that move nothing. */
    BoneParams(int count);
    /** Without translation and scaling. */
    BoneParams(const std::vector<Qenx::Quaternion>& rotations);
    /** Without scaling; the shorter array is filled up. */
    BoneParams(const std::vector<Qenx::Quaternion>& rotations, const std::vector<Qenx::Vector3f>& translations);
    /** The arrays keep their lengths. */
    BoneParams(const std::vector<Qenx::Quaternion>& rotations, const std::vector<Qenx::Vector3f>& translations,
               const std::vector<Qenx::Vector3f>& scales);
    /** A copy of the rotations. */
    std::vector<Qenx::Quaternion> getRotations() const;
    /** A copy of the translations. */
    std::vector<Qenx::Vector3f> getTranslations() const;
    /** A copy of the scales. */
    std::vector<Qenx::Vector3f> getScales() const;
    /** Sets the rotation of the bone with this id. The pose grows up to it. */
    void setRotation(int bone, const Quaternion& rotation);
    /** Sets the translation of the bone with this id. The pose grows up to it. */
    void setTranslation(int bone, const Vector3f& translation);
    /** Sets the scale of the bone with this id. The pose grows up to it. */
    void setScale(int bone, const Vector3f& scale);
};

/** A name and a duration; its subclasses add the key frames. */
class AnimationClip {
public:
    /** One that no animation can play. */
    AnimationClip(const std::string& name, int milliseconds);
    /** The name that it was made with. */
    std::string getName() const;
    /** Its length in milliseconds. */
    int getDuration() const;
    GET_HANDLE
};

/** The poses through which a skeletal animation passes. */
class ClipBoneParams : public AnimationClip {
public:
    KEY_FRAME_CLIP(ClipBoneParams, const BoneParams&, BoneParams)
};

/** The weights through which one target of a pose animation passes. */
class PoseAnimationClip : public AnimationClip {
public:
    KEY_FRAME_CLIP(PoseAnimationClip, float, float)
    /** Whether it refuses changes. */
    bool isCompleted() const;
};

/** A joint of a skeleton. It keeps its children alive, but not its parent. Lookups answer new objects. */
class Bone {
public:
    /** The id is its index in poses. Ids and names are unique within a skeleton. */
    Bone(int id, const std::string& name);
    /** The id that it was made with. */
    int getId() const;
    /** The name that it was made with. */
    std::string getName() const;
    /** Takes the child from its parent and appends it. */
    void addBone(const Bone& child);
    /** Takes the child from its parent and inserts it, at the end for an index beyond. */
    void addBone(const Bone& child, unsigned int index);
    /** Removes this child; throws for another bone. */
    void removeBone(const Bone& child);
    /** Removes the child at this index; throws beyond the last. */
    void removeBone(unsigned int index);
    /** Removes every child. */
    void removeAllBones();
    /** The number of children. */
    int getBonesCount() const;
    /** The child at this index; throws beyond the last. */
    Bone getBone(unsigned int index) const;
    /** The index of this child; throws for another bone. */
    int getBoneIndex(const Bone& child) const;
    /** Its parent; null for a root. */
    Bone getParent() const;
    /** The root, which may be this bone. */
    Bone getTopLevelParent() const;
    /** The bone with this id, this one or one below it; or null. */
    Bone findBoneById(int id) const;
    /** The bone of this name, this one or one below it; or null. */
    Bone findBoneByName(const std::string& name) const;

    /** Places the bone within its parent. */
    void setLocalTransform(const Matrix4f& transform);
    /** Places this bone and all below it within their parents. */
    void setLocalTransform(const BoneParams& pose);
    /** The place within the parent. */
    Matrix4f getLocalTransform() const;
    POSE_GETTER(getLocalTransformParams, local transforms)

    /** Places the bone within the skeleton's space, where it stays when its parent moves, unless an animation runs. */
    void setWorldTransform(const Matrix4f& transform);
    /** Places this bone and all below it within the skeleton's space. */
    void setWorldTransform(const BoneParams& pose);
    /** The place within the skeleton's space. */
    Matrix4f getWorldTransform() const;
    POSE_GETTER(getWorldTransformParams, world transforms)

    /** Moves the bone from its bind pose, within its parent. */
    void setLocalOffsetTransform(const Matrix4f& offset);
    /** Moves this bone and all below it from their bind poses, within their parents. */
    void setLocalOffsetTransform(const BoneParams& pose);
    /** How far it is from its bind pose, within its parent. */
    Matrix4f getLocalOffsetTransform() const;
    POSE_GETTER(getLocalOffsetTransformParams, local offsets)

    /** Moves the bone from its bind pose, within the skeleton's space. */
    void setWorldOffsetTransform(const Matrix4f& offset);
    /** Moves this bone and all below it from their bind poses, within the skeleton's space. */
    void setWorldOffsetTransform(const BoneParams& pose);
    /** How far it is from its bind pose, within the skeleton's space: the matrix that moves the skin. */
    Matrix4f getWorldOffsetTransform() const;
    POSE_GETTER(getWorldOffsetTransformParams, world offsets)

    /** The place within the skeleton's space at which the skin is not deformed. */
    Matrix4f getBindPose() const;
    POSE_GETTER(getBindPoseParams, bind poses)
    /** Makes the present places of this bone and all below it their bind poses. */
    void setupBindPose();
    /** Sets the bind poses of this bone and all below it back to the identity. */
    void resetBindPose();
    GET_HANDLE
};

} // namespace Qenx
