#pragma once

// One batching group as a single drawable, drawn with the material of the group's first member. Lives as long
// as the group is drawn in every frame. Render thread, context current.

#include "renderer/batching/merged_geometry.h"

#include <span>

namespace Mirath::EngineModel {
class Drawable;
class Material;
class TransformFeedbackProgramPropertyHolder;
template <typename T>
class TypedArrayProperty;
} // namespace Mirath::EngineModel

namespace Mirath::GraphicsEngine {

class RenderDrawableCache;
class RenderOpenGL;

class MergedDrawable {
public:
    // `program` moves the vertices to world space; without one they are moved while they are copied.
    MergedDrawable(RenderOpenGL& render, const MergeMember& leader, std::span<const MergeMember> members,
                   const System::SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>& program);
    ~MergedDrawable();

    // Whether it can be updated to these instead of being made anew.
    [[nodiscard]] bool canBecome(const MergeMember& leader, std::span<const MergeMember> members,
                                 bool movedByGPU) const;
    void update(std::span<const MergeMember> members);
    // Only the overlay of boxes needs it.
    void updateBox(std::span<const MergeMember> members);

    [[nodiscard]] RenderDrawableCache& getCache() const { return *cache; }

private:
    void
    addMovingMaterial(const System::SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>& program);
    bool updateMatrices(std::span<const MergeMember> members);

    MergedGeometry geometry;
    System::SmartPtr<EngineModel::Material> material;                           // the first member's, shared
    System::SmartPtr<EngineModel::TypedArrayProperty<Math::Matrix4f>> matrices; // for the program
    System::SmartPtr<EngineModel::Drawable> drawable;
    RenderDrawableCache* cache = nullptr; // the drawable's
    bool boxStale = true;
};

} // namespace Mirath::GraphicsEngine
