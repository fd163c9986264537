#pragma once

// Whatever has a place in the scene: a transformation, a box and a parent group, which owns it. Nodes are not
// locked, not even for reading (getters bring derived values up to date): the draw controller gives one
// thread at a time access to a scene.

#include "core/math/matrix.h"
#include "core/math/quaternion.h"
#include "core/system/bounding_box.h"
#include "core/system/listener.h"
#include "core/system/non_copyable.h"
#include "scene_model/fwd.h"

#include <atomic>
#include <cstdint>
#include <memory>

namespace Mirath::GraphicsEngine {
class Render; // what a modification may ask: the viewport and the frustum of the camera being drawn
}

namespace Mirath::EngineModel {

// Which transformation of a node was given; the other one is derived from it and from the parent.
enum class TransformationMode : uint32_t { World = 0, Local = 1 };

class Node : private System::NonCopyable {
public:
    Node();
    virtual ~Node() = default;

    // Calls the visitor's operation of the node's own kind, never those of its children.
    virtual void accept(Visitor& visitor);

    [[nodiscard]] virtual const Math::Matrix4f& getLocalTransformation() const;
    virtual void setLocalTransformation(const Math::Matrix4f& transformation);
    [[nodiscard]] virtual const Math::Matrix4f& getWorldTransformation() const;
    virtual void setWorldTransformation(const Math::Matrix4f& transformation);

    // In the node's own, in its parent's and in world space. An undefined box stands for none.
    [[nodiscard]] virtual const BoundingBox& getBoundingBox() const;
    [[nodiscard]] virtual BoundingBox getLocalBoundingBox() const;
    [[nodiscard]] virtual BoundingBox getWorldBoundingBox() const;

    // Leaves the old parent's children. Only groups call it, when they take the node in.
    virtual bool setParent(Group* group);
    // The parent lets the node go. False when `group` is not the parent.
    virtual bool resetParent(Group* group);
    virtual void parentTransformationChanged(Group* group);
    virtual void invalidateParentBoundingBox();
    virtual const Math::Matrix4f& updateLocalTransformation() const;
    virtual const Math::Matrix4f& updateWorldTransformation() const;

    // Whether the node counts in its group's box.
    [[nodiscard]] virtual bool hasBoundingBox() const { return true; }
    [[nodiscard]] virtual const char* getTypeName() const { return "Mirath::EngineModel::Node"; }

    [[nodiscard]] Group* getParent() const { return parent; }
    [[nodiscard]] bool isParent(const Group* group) const { return parent == group; }
    [[nodiscard]] Math::Matrix4f getParentWorldTransformation() const;
    [[nodiscard]] TransformationMode getTransformationMode() const { return mode; }

    void setTransformationModification(const SmartPtr<TransformationModification>& modification) {
        transformationModification = modification;
    }
    [[nodiscard]] const SmartPtr<TransformationModification>& getTransformationModification() const {
        return transformationModification;
    }

    // For loops that look ahead: what a move writes besides the node. Null for one that never left its
    // parent.
    [[nodiscard]] const void* getMatricesMemory() const { return matrices.get(); }

    // Whether somebody has taken over the last change; every change of the node clears it.
    [[nodiscard]] bool isUpToDate() const { return upToDate; }
    void setUpToDate() { upToDate = true; }
    void markChanged() { upToDate = false; }

protected:
    // For the kinds that can be copied: the given transformation with its mode, the box and the modification.
    // The derived transformations are out of date afterwards; parent and children stay.
    void copyNodeState(const Node& source);

    Group* parent = nullptr;
    mutable BoundingBox boundingBox;
    TransformationMode mode = TransformationMode::Local;
    mutable bool localDirty = false;
    mutable bool worldDirty = false;
    mutable std::atomic<bool> boundingBoxDirty = false; // geometries set it on the application's thread

private:
    struct Matrices {
        Math::Matrix4f given = Math::Matrix4f::identity();
        Math::Matrix4f derived = Math::Matrix4f::identity(); // the other one
    };

    void giveTransformation(TransformationMode newMode, const Math::Matrix4f& transformation);
    [[nodiscard]] const Math::Matrix4f& getGivenTransformation() const;
    [[nodiscard]] Matrices& obtainMatrices() const;
    // The one that depends on the parent.
    void invalidateDerivedTransformation();

    bool upToDate = true;
    // Most nodes stand where their parents do: they have no matrices, and show that of an ancestor.
    mutable const Math::Matrix4f* worldTransformation; // in local mode, unless it is dirty
    mutable std::unique_ptr<Matrices> matrices;        // null: the given one is the identity
    SmartPtr<TransformationModification> transformationModification;
};

// Encloses the transformed box by an affine transformation; an undefined box stays as it is.
[[nodiscard]] BoundingBox transformBox(const BoundingBox& box, const Math::Matrix4f& transformation);

// Changes the matrices with which one node is drawn. Shared by nodes; called on the render thread.
class TransformationModification : private System::NonCopyable {
public:
    virtual ~TransformationModification() = default;

    // `world` is the node's own; `modifiedWorld`, `cameraWorld` and `projection` are what it is drawn with.
    virtual bool modify(GraphicsEngine::Render& context, const Math::Matrix4f& world,
                        Math::Matrix4f& modifiedWorld, Math::Matrix4f& cameraWorld,
                        Math::Matrix4f& projection) = 0;
    // Whether the renderer applies it in its second pass over the nodes, not in its first.
    [[nodiscard]] virtual bool isAppliedLate() const = 0;
};

// What a camera can follow. Both notify their listeners with themselves when their value has changed.
class MovableObject : public System::ListenerHolder<MovableObject*> {
public:
    virtual void setPosition(const Math::Vector3f& position) = 0;
    [[nodiscard]] virtual Math::Vector3f getPosition() const = 0;
};

class RotatableObject : public System::ListenerHolder<RotatableObject*> {
public:
    virtual void setRotation(const Math::Quaternionf& rotation) = 0;
    [[nodiscard]] virtual Math::Quaternionf getRotation() const = 0;
};

} // namespace Mirath::EngineModel
