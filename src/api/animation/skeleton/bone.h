/*
 * Wraps the engine's bones for building a skeleton, searching it and posing it. Calls act on the
 * shared bone, so two handles to one bone see each other's changes. Bones that the engine returns
 * as plain pointers go through `share`, which turns them into owning handles. Transforms come as
 * matrices or as `BoneParams`, in the same set of calls for local, world and offset transforms.
 */
#pragma once

// One joint of a skeleton. Every handle shares its bone, and so keeps the bone's children alive, but not its
// parent. A tree belongs to one thread at a time.

#include "api/animation/skeleton/bone_params.h"
#include "api/render/handles.h"
#include "ui/animation/skeleton/bone.h"

#include <cstddef>
#include <string>

namespace Qenx {

class Bone : public HandleOf<UIEngine::Bone> {
public:
    // Stands for no bone, as lookups answer when they find none.
    Bone() = default;
    explicit Bone(const Handle& handle) : HandleOf(handle) {}
    // Id and name are given once, as this class has no setter for them. `findBoneById` and
    // `findBoneByName` search by them.
    Bone(int id, const std::string& name) : HandleOf(makeHandleOfNew<Native>(id, name)) {}

    [[nodiscard]] int getId() const { return int(native().getId()); }
    [[nodiscard]] std::string getName() const { return native().getName(); }

    void addBone(const Bone& child) { native().addBone(toNative<Native>(child)); }
    void addBone(const Bone& child, unsigned index) { native().addBone(toNative<Native>(child), index); }
    void removeBone(const Bone& child) { native().removeBone(toNative<Native>(child)); }
    void removeBone(unsigned index) { native().removeBone(std::size_t{index}); }
    void removeAllBones() { native().removeAllBones(); }

    [[nodiscard]] int getBonesCount() const { return int(native().getBonesCount()); }
    // The handle's const does not reach the bone: what a const lookup returns can still be used to
    // change the tree.
    [[nodiscard]] Bone getBone(unsigned index) const { return Bone(makeHandle(native().getBone(index))); }
    [[nodiscard]] int getBoneIndex(const Bone& child) const {
        return int(native().getBoneIndex(toNative<Native>(child)));
    }
    [[nodiscard]] Bone getParent() const { return share(native().getParent()); }
    // As a child does not keep its parent alive, whoever needs the whole tree should hold this
    // handle and not just one of a lower bone.
    [[nodiscard]] Bone getTopLevelParent() const { return share(native().getTopLevelParent()); }
    [[nodiscard]] Bone findBoneById(int id) const { return share(native().findBoneById(id)); }
    [[nodiscard]] Bone findBoneByName(const std::string& name) const {
        return share(native().findBoneByName(name));
    }

    // A matrix is this bone's; a pose is that of the whole subtree.
    void setLocalTransform(const Matrix4f& matrix) { native().setLocalTransform(matrix); }
    void setLocalTransform(const BoneParams& pose) { native().setLocalTransform(pose); }
    [[nodiscard]] Matrix4f getLocalTransform() const { return native().getLocalTransform(); }
    // The pose is filled in for the caller instead of returned, so one object can serve for many
    // reads. The other `Params` getters work the same way.
    void getLocalTransformParams(BoneParams& pose) const { native().getLocalTransformParams(pose); }

    void setWorldTransform(const Matrix4f& matrix) { native().setWorldTransform(matrix); }
    void setWorldTransform(const BoneParams& pose) { native().setWorldTransform(pose); }
    [[nodiscard]] Matrix4f getWorldTransform() const { return native().getWorldTransform(); }
    void getWorldTransformParams(BoneParams& pose) const { native().getWorldTransformParams(pose); }

    // The offset is a setting of its own beside the local transform, with its own getters; setting
    // one here does not go through the other's calls.
    void setLocalOffsetTransform(const Matrix4f& matrix) { native().setLocalOffsetTransform(matrix); }
    void setLocalOffsetTransform(const BoneParams& pose) { native().setLocalOffsetTransform(pose); }
    [[nodiscard]] Matrix4f getLocalOffsetTransform() const { return native().getLocalOffsetTransform(); }
    void getLocalOffsetTransformParams(BoneParams& pose) const {
        native().getLocalOffsetTransformParams(pose);
    }

    void setWorldOffsetTransform(const Matrix4f& matrix) { native().setWorldOffsetTransform(matrix); }
    void setWorldOffsetTransform(const BoneParams& pose) { native().setWorldOffsetTransform(pose); }
    [[nodiscard]] Matrix4f getWorldOffsetTransform() const { return native().getWorldOffsetTransform(); }
    void getWorldOffsetTransformParams(BoneParams& pose) const {
        native().getWorldOffsetTransformParams(pose);
    }

    // The bind pose has no setter that takes a matrix or a pose; it is changed only through
    // `setupBindPose` and `resetBindPose`.
    [[nodiscard]] Matrix4f getBindPose() const { return native().getBindPose(); }
    void getBindPoseParams(BoneParams& pose) const { native().getBindPoseParams(pose); }
    void setupBindPose() { native().setupBindPose(); }
    void resetBindPose() { native().resetBindPose(); }

private:
    // The engine's pointer does not own the bone, so `share` on the bone itself supplies the
    // ownership that a handle needs. Null, as for a search without a match, must be caught first,
    // since there is no bone to call; it becomes the empty `Bone`.
    static Bone share(const Native* bone) {
        return bone != nullptr ? Bone(makeHandle(bone->share())) : Bone();
    }
};

} // namespace Qenx
