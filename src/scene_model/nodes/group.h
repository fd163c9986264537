#pragma once

// Groups own their children, in order, and pass transformation changes down to them. Scenes and gate groups
// are groups that visitors tell apart. Not locked, as nodes.

#include "scene_model/nodes/node.h"
#include "scene_model/nodes/visitor.h"

#include <cstddef>
#include <vector>

namespace Mirath::EngineModel {

class Group : public Node {
public:
    // Without children there is no box, not a box around the origin.
    Group() { boundingBoxDirty = true; }
    // Children that live on have no parent any more.
    ~Group() override;

    void accept(Visitor& visitor) override { visitor.onGroup(*this); }
    void setLocalTransformation(const Math::Matrix4f& transformation) override;
    void setWorldTransformation(const Math::Matrix4f& transformation) override;
    // Around the boxes of all children; undefined when none has one.
    [[nodiscard]] const BoundingBox& getBoundingBox() const override;
    bool setParent(Group* group) override;
    bool resetParent(Group* group) override;
    void parentTransformationChanged(Group* group) override;
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::Group"; }

    // A child leaves its previous group. False for an empty pointer, a node that is already a child, the
    // group itself and its ancestors, and for an index beyond the end.
    virtual bool addChild(const SmartPtr<Node>& child);
    virtual bool insertChild(const SmartPtr<Node>& child, std::size_t index);
    virtual bool removeChild(const SmartPtr<Node>& child);
    virtual void removeAllChildren();
    [[nodiscard]] virtual std::size_t getChildCount() const { return children.size(); }
    virtual bool removeChildAt(std::size_t index);
    // The index must be below the count.
    [[nodiscard]] virtual const SmartPtr<Node>& getChild(std::size_t index) const { return children[index]; }
    [[nodiscard]] virtual SmartPtr<Node>& getChild(std::size_t index) { return children[index]; }
    // The count, for a node that is no child.
    [[nodiscard]] virtual std::size_t getChildIndex(const Node* child) const;

    // Tells the ancestors too, up to the first that knows already.
    virtual void invalidateBoundingBox();
    virtual void updateBoundingBox() const;

private:
    void notifyChildren();

    std::vector<SmartPtr<Node>> children;
};

// The root of a scene, whose given transformation is that of the world.
class Scene : public Group {
public:
    Scene() { mode = TransformationMode::World; }

    void accept(Visitor& visitor) override { visitor.onScene(*this); }
};

// Drawn once for each opening: the renderer closes the gate as it walks through.
class GateGroup : public Group {
public:
    void accept(Visitor& visitor) override { visitor.onGateGroup(*this); }
    [[nodiscard]] const char* getTypeName() const override { return "Mirath::EngineModel::GateGroup"; }

    void open() { gate = true; }
    void close() { gate = false; }
    [[nodiscard]] bool isOpen() const { return gate; }

private:
    bool gate = true;
};

// Finds out whether a child is of a kind that has a box: cameras and lights are not.
class BoundBoxVisitor : public Visitor {
public:
    void onNode(Node& /*node*/) override { found = true; }
    void onGroup(Group& /*group*/) override { found = true; }
    void onGateGroup(GateGroup& /*group*/) override { found = true; }
    void onScene(Scene& /*scene*/) override { found = true; }
    void onDrawable(Drawable& /*drawable*/) override { found = true; }

    [[nodiscard]] bool isFound() const { return found; }

private:
    bool found = false;
};

} // namespace Mirath::EngineModel
