#pragma once

// One joint of a skeleton. A bone owns its children and is placed by a group node, which hangs below its
// parent's. Its id is its index in poses and in the skinning matrices. A tree has no lock and belongs to one
// thread at a time: the render side works on a deep clone.

#include "core/math/matrix.h"
#include "core/math/quaternion.h"
#include "core/system/pointer_list.h"
#include "scene_model/fwd.h"
#include "ui/animation/fwd.h"
#include "ui/animation/skeleton/bone_params.h"

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::UIEngine {

class Bone {
public:
    // Hears, in the middle of the operation, that a subtree came or went, or that one bone has got another
    // place or bind pose. It leaves the bones alone then, and removes itself before it ends.
    class BoneChangeListener {
    public:
        enum Change : uint32_t { Attached = 0, Moved = 1, Detached = 2 };

        virtual ~BoneChangeListener() = default;

        virtual void onBoneChanged(Bone* bone, unsigned change) = 0;
    };

    Bone(std::int64_t id, std::string name);
    // The copy has the same local transformation and bind pose, but no parent, children or listeners.
    Bone(const Bone& source);
    Bone& operator=(const Bone&) = delete;
    virtual ~Bone();

    [[nodiscard]] SmartPtr<Bone> clone(bool deep) const;
    [[nodiscard]] virtual const char* getClassName() const { return "Mirath::UIEngine::Bone"; }
    [[nodiscard]] const std::int64_t& getId() const { return id; }
    [[nodiscard]] const std::string& getName() const { return name; }

    // The tree (bone.cpp). What throws has changed nothing.

    [[nodiscard]] std::size_t getBonesCount() const { return children.size(); }
    [[nodiscard]] const SmartPtr<Bone>& getBone(std::size_t index) const;
    [[nodiscard]] std::size_t getBoneIndex(const Bone* bone) const;
    [[nodiscard]] std::size_t getBoneIndex(const SmartPtr<Bone>& bone) const {
        return getBoneIndex(bone.get());
    }
    [[nodiscard]] Bone* getParent() const { return parent; }
    void setParent(Bone* bone) { parent = bone; }
    [[nodiscard]] Bone* getTopLevelParent();
    // A bone counts as its own descendant.
    [[nodiscard]] bool isDescendantOf(const Bone* other) const;

    // A share of the bone: its parent's, or for a root the one that `setSelf` was given. Else empty.
    [[nodiscard]] SmartPtr<Bone> share() const;
    void setSelf(const SmartPtr<Bone>& owner) { self = owner; }

    // Takes the bone from its previous parent. Ids and names must stay unique in the tree.
    void addBone(const SmartPtr<Bone>& bone, std::size_t position);
    void addBone(const SmartPtr<Bone>& bone) { addBone(bone, getBonesCount()); }
    void removeBone(std::size_t index);
    void removeBone(const SmartPtr<Bone>& bone) { removeBone(getBoneIndex(bone)); }
    void removeAllBones();

    // Over this bone and its subtree, parents before their children.
    [[nodiscard]] Bone* findBoneById(const std::int64_t& wanted);
    [[nodiscard]] Bone* findBoneByName(const std::string& wanted);
    void collectBones(std::vector<Bone*>& bones);
    // Whether no bone of the candidate's subtree has the id or the name of another bone of this tree.
    [[nodiscard]] bool checkUnique(Bone* candidate);

    // For the whole subtree, and for what is attached to it later.
    void addListener(BoneChangeListener* listener);
    void removeListener(BoneChangeListener* listener);

    // One bone's transformations (bone_transforms.cpp). Offsets are relative to the bind pose; their getters
    // multiply from the other side than their setters.

    // Brings a copy and all below it up to date. False once the original has other bones.
    [[nodiscard]] bool followTree(const Bone& original);
    // For one bone. It comes to where `shown` is, itself or an earlier copy, unless the original was moved
    // since. Children go before their parents, so that what was placed in the world stays there.
    void follow(const Bone& original, const Bone* shown);

    void setLocalTransform(const Math::Matrix4f& transform);
    [[nodiscard]] Math::Matrix4f getLocalTransform() const;
    void setWorldTransform(const Math::Matrix4f& transform);
    [[nodiscard]] Math::Matrix4f getWorldTransform() const;
    // Whether it was last placed in the world, where it stays when its parent moves.
    [[nodiscard]] bool isPlacedInWorld() const;
    void setLocalOffsetTransform(const Math::Matrix4f& offset);
    [[nodiscard]] Math::Matrix4f getLocalOffsetTransform() const;
    void setWorldOffsetTransform(const Math::Matrix4f& offset);
    // The skinning matrix.
    [[nodiscard]] Math::Matrix4f getWorldOffsetTransform() const;
    // In the world.
    [[nodiscard]] Math::Matrix4f getBindPose() const;

    // The whole subtree as a pose. What a pose lacks counts as the identity; the getters skip bones whose ids
    // are not valid.

    void setLocalTransform(const BoneParams& pose);
    void setWorldTransform(const BoneParams& pose);
    void setLocalOffsetTransform(const BoneParams& pose);
    void setWorldOffsetTransform(const BoneParams& pose);
    void getLocalTransformParams(BoneParams& pose) const;
    void getWorldTransformParams(BoneParams& pose) const;
    void getLocalOffsetTransformParams(BoneParams& pose) const;
    void getWorldOffsetTransformParams(BoneParams& pose) const;
    void getBindPoseParams(BoneParams& pose) const;
    // The one that leaves all where it is when setLocalOffsetTransform gets it. It cannot tell every place: a
    // bone that is turned and stretched comes out distorted.
    void getPose(BoneParams& pose) const;
    // Leads from one pose to another: only bones that have another place in it move within their parents.
    void changePose(const BoneParams& shown, const BoneParams& pose);

    // Makes the subtree's present place its bind pose.
    void setupBindPose();
    void resetBindPose();

    // The first three rows of each skinning matrix, from 3 * id on; bones without room are skipped.
    void collectSkinningMatrices(std::vector<Math::Vector4f>& rows) const;
    // Transposed, at each id; bones without room are skipped.
    void getSkinningMatrices(Math::Matrix4f* matrices, std::size_t count) const;
    // These three throw std::out_of_range at the first id beyond the vector.
    void getSkinningMatrices(std::vector<Math::Matrix4f>& matrices) const;
    void setLocalTransforms(const std::vector<Math::Matrix4f>& transforms);
    void getBindPoses(std::vector<Math::Matrix4f>& poses) const;

private:
    template <typename Self, typename Visit>
    static void visitParentsFirst(Self& bone, const Visit& visit);
    template <typename Self, typename Visit>
    static void visitChildrenFirst(Self& bone, const Visit& visit);
    template <typename Predicate>
    Bone* findFirst(const Predicate& matches);

    // Also gives them to the subtree of a bone that comes, or takes them from one that goes.
    void tellListeners(Bone& bone, BoneChangeListener::Change change) const;
    // A negative id lies beyond the end of everything.
    [[nodiscard]] std::size_t getIndex() const { return static_cast<std::size_t>(id); }
    void takePlaceIn(const BoneParams& pose);
    template <typename Decompose>
    void readSubtree(BoneParams& pose, const Decompose& decompose) const;
    void decomposeSubtree(BoneParams& pose, Math::Matrix4f (Bone::*getTransform)() const) const;

    std::vector<SmartPtr<Bone>> children;
    Bone* parent = nullptr;
    System::WeakPtr<Bone> self;
    SmartPtr<EngineModel::Group> node;
    SmartPtr<EngineModel::Group> surroundings; // of a root that follows a branch: in place of the bones above
    const std::int64_t id;
    const std::string name;
    Math::Matrix4f bindPoseLocal = Math::Matrix4f::identity();
    Math::Matrix4f bindPoseWorldInverse = Math::Matrix4f::identity();
    System::PointerList listeners;
    // Grows with each transformation and pose. No two bones have the same, but for a copy and its successor.
    static constexpr unsigned changeBits = 32;
    std::uint64_t revision;
    std::uint64_t copiedRevision = 0; // the original's, or 0
};

// Scales are the lengths of the rows. With a row of zeros the rotation is the identity.
void decomposeTransform(const Math::Matrix4f& transform, Math::Quaternionf& rotation,
                        Math::Vector3f& translation, Math::Vector3f& scale);
// Rotates the upper left block, adds the translation and scales the block's rows, by what the pose has at the
// index. A zero quaternion does not rotate.
void applyBoneParams(Math::Matrix4f& transform, const BoneParams& pose, std::size_t index);

} // namespace Mirath::UIEngine
