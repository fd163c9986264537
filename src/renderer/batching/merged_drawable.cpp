/*
 * Presents a group of draw items as one drawable whose geometry and matrices follow the members.
 * With a transform feedback program, a second material carries that program and an array of world
 * matrices; without one, the geometry already holds moved vertices. The buffers can't grow, so
 * canBecome has to hold before update gets a different set of members. An update that changes
 * something marks the box as stale, and updateBox works it out only then.
 */
#include "renderer/batching/merged_drawable.h"

#include "renderer/caches/cache_creation.h"
#include "renderer/caches/render_drawable_cache.h"
#include "scene_model/geometry/geometry_holder.h"
#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/material.h"
#include "scene_model/properties/program_property.h"
#include "scene_model/properties/render_state_properties.h"
#include "scene_model/properties/typed_array_property.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Mirath::GraphicsEngine {

using System::SmartPtr;

namespace {

using MatrixArray = EngineModel::TypedArrayProperty<Math::Matrix4f>;

// Members without a defined box are left out. If none has one, the result is still
// BoundingBox::none().
BoundingBox getWorldBox(std::span<const MergeMember> members) {
    BoundingBox all = BoundingBox::none();
    for (const MergeMember& member : members) {
        const BoundingBox box = member.item->drawable->getWorldBoundingBox();
        if (!box.isDefined())
            continue;
        // A number beside NaN is the smaller and the larger one.
        for (std::size_t axis = 0; axis < 3; ++axis) {
            all.minimum[axis] = std::fmin(all.minimum[axis], box.minimum[axis]);
            all.maximum[axis] = std::fmax(all.maximum[axis], box.maximum[axis]);
        }
    }
    return all;
}

} // namespace

MergedDrawable::MergedDrawable(RenderOpenGL& render, const MergeMember& leader,
                               std::span<const MergeMember> members,
                               const SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>& program)
    : geometry(members, bool(program)),
      material(leader.item->drawable->getMaterial(leader.source->getTechnicName())),
      drawable(new EngineModel::Drawable) {
    drawable->setGeometry(geometry.getModel());
    // This also creates `matrices`. Without a program that pointer stays empty, and canBecome and
    // update tell the two modes apart by it.
    if (program)
        addMovingMaterial(program);
    drawable->addMaterial(material);
    cache = &createCache(render, *drawable);
}

MergedDrawable::~MergedDrawable() = default;

void MergedDrawable::addMovingMaterial(
    const SmartPtr<EngineModel::TransformFeedbackProgramPropertyHolder>& program) {
    const SmartPtr<EngineModel::DiscardRasterizerProperty> discard(
        new EngineModel::DiscardRasterizerProperty);
    // This pass is there for the vertices that it writes, so nothing of it gets rasterized.
    discard->setDiscardRasterizerEnabled(true);
    matrices = SmartPtr<MatrixArray>(new EngineModel::TypedArrayPropertyHolder<MatrixArray>(0));

    const SmartPtr<EngineModel::Material> moving(new EngineModel::Material(material->getTechnicName()));
    moving->setProperty("QETransformFeedbackProgram", program);
    moving->setProperty("QEWorldMatrixes", matrices);
    moving->setProperty("QEDiscardRasterizer", discard);
    drawable->addMaterial(moving);
}

bool MergedDrawable::canBecome(const MergeMember& leader, std::span<const MergeMember> members,
                               bool movedByGPU) const {
    return leader.source->getMaterial() == material.get() && bool(matrices) == movedByGPU &&
           geometry.hasRoomFor(members);
}

void MergedDrawable::update(std::span<const MergeMember> members) {
    // Both results are stored before they are tested, because both steps have to run: joined in
    // one `||`, a change of the geometry would skip the matrices.
    const bool isWritten = geometry.update(members);
    const bool isMoved = matrices && updateMatrices(members);
    if (!isWritten && !isMoved)
        return;
    boxStale = true;
    drawable->addChangedTechnicName(material->getTechnicName());
}

void MergedDrawable::updateBox(std::span<const MergeMember> members) {
    // Reading the flag also clears it, so the members' boxes are gone through once per change,
    // however often this is called.
    if (!std::exchange(boxStale, false))
        return;
    geometry.getModel()->setBoundingBox(getWorldBox(members));
    drawable->setBoundingBoxDirty();
}

// They go up with every draw: vertices that only moved need no upload.
bool MergedDrawable::updateMatrices(std::span<const MergeMember> members) {
    std::vector<Math::Matrix4f>& array = matrices->getArray();
    const auto isSame = [](const Math::Matrix4f& matrix, const MergeMember& member) {
        return matrix.elements == member.item->world.elements;
    };
    // The lengths are compared as well: 3 stored matrices differ from 4 members even if the first
    // 3 match.
    if (std::ranges::equal(array, members, isSame))
        return false;
    array.clear();
    // The order has to be that of the members: the geometry gives the vertices of members[2] the
    // index 2, which is the third matrix here.
    for (const MergeMember& member : members)
        array.push_back(member.item->world);
    matrices->setCount(array.size());
    return true;
}

} // namespace Mirath::GraphicsEngine
