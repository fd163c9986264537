// Where bones are: their transformations, the bind pose and the skinning matrices.

#include "core/math/precise_inverse.h"
#include "core/math/transform.h"
#include "scene_model/nodes/group.h"
#include "ui/animation/skeleton/bone.h"

#include <cmath>

namespace Mirath::UIEngine {

using Math::Matrix4f;
using Math::preciseInverse;
using Math::Quaternionf;
using Math::Vector3f;

namespace {

Matrix4f getRotationMatrix(const BoneParams& pose, std::size_t index) {
    const Quaternionf rotation = pose.getRotation(index);
    // A rotation whose squared length is zero, or so small that 2 divided by it overflows a float,
    // counts as no rotation. With 1e-39 the quotient is 2e39, above the float maximum of about
    // 3.4e38.
    const bool isZero = std::isinf(2 / dot(rotation, rotation));
    return isZero ? Matrix4f::identity() : Math::rotation(rotation);
}

float getRowLength(const Matrix4f& transform, std::size_t row) {
    return length(Vector3f(transform(row, 0), transform(row, 1), transform(row, 2)));
}

// Scales the 3x3 part only. The fourth column is just added to: an x of 2 with a translation of 3
// and a scale of 10 becomes 5, not 50.
void translateAndScale(Matrix4f& transform, const BoneParams& pose, std::size_t index) {
    const Vector3f translation = pose.getTranslation(index);
    const Vector3f scale = pose.getScale(index);
    for (std::size_t row = 0; row < 3; ++row) {
        transform(row, 3) += translation[row];
        for (std::size_t column = 0; column < 3; ++column)
            transform(row, column) *= scale[row];
    }
}

Matrix4f compose(const BoneParams& pose, std::size_t index) {
    Matrix4f transform = Matrix4f::identity();
    applyBoneParams(transform, pose, index);
    return transform;
}

} // namespace

// Works in place, on top of what `transform` holds. Only the 3x3 part of the product is copied
// back, so a translation that is already there is not rotated.
void applyBoneParams(Matrix4f& transform, const BoneParams& pose, std::size_t index) {
    const Matrix4f rotated = getRotationMatrix(pose, index) * transform;
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 3; ++column)
            transform(row, column) = rotated(row, column);
    translateAndScale(transform, pose, index);
}

// Undoes compose, which scales the rows of a rotation: the length of a row is therefore its scale.
// A length has no sign, so a mirrored transform does not come back with a negative scale.
void decomposeTransform(const Matrix4f& transform, Quaternionf& rotation, Vector3f& translation,
                        Vector3f& scale) {
    Matrix4f unscaled;
    for (std::size_t row = 0; row < 3; ++row) {
        translation[row] = transform(row, 3);
        scale[row] = getRowLength(transform, row);
        for (std::size_t column = 0; column < 3; ++column)
            unscaled(row, column) = transform(row, column) / scale[row];
    }
    // A zero scale has made its row of `unscaled` a division by zero, from which no rotation can
    // be read.
    const bool collapsed = scale.x == 0 || scale.y == 0 || scale.z == 0;
    rotation = collapsed ? Quaternionf::identity() : Math::rotationOf(unscaled);
}

// `Self` is Bone or const Bone, so that setters and readers share one walk.
template <typename Self, typename Visit>
void Bone::visitParentsFirst(Self& bone, const Visit& visit) {
    visit(bone);
    for (const SmartPtr<Bone>& child : bone.children)
        visitParentsFirst<Self>(*child, visit);
}

template <typename Self, typename Visit>
void Bone::visitChildrenFirst(Self& bone, const Visit& visit) {
    for (const SmartPtr<Bone>& child : bone.children)
        visitChildrenFirst<Self>(*child, visit);
    visit(bone);
}

// One bone

void Bone::setLocalTransform(const Matrix4f& transform) {
    // follow compares revisions to learn whether the original has moved since it was copied; a
    // move that is not counted here would be missed.
    ++revision;
    node->setLocalTransformation(transform);
    tellListeners(*this, BoneChangeListener::Moved);
}

// For a bone placed in the world the result depends on where its parent is at the time of the
// call, so it must be read before the parent moves.
Matrix4f Bone::getLocalTransform() const {
    // The node's own inverse gives up on a small parent.
    if (isPlacedInWorld())
        return preciseInverse(node->getParentWorldTransformation()) * getWorldTransform();
    return node->getLocalTransformation();
}

void Bone::setWorldTransform(const Matrix4f& transform) {
    ++revision;
    node->setWorldTransformation(transform);
    tellListeners(*this, BoneChangeListener::Moved);
}

Matrix4f Bone::getWorldTransform() const {
    return node->getWorldTransformation();
}

bool Bone::isPlacedInWorld() const {
    return node->getTransformationMode() == EngineModel::TransformationMode::World;
}

void Bone::setLocalOffsetTransform(const Matrix4f& offset) {
    setLocalTransform(bindPoseLocal * offset);
}

Matrix4f Bone::getLocalOffsetTransform() const {
    return getLocalTransform() * preciseInverse(bindPoseLocal);
}

void Bone::setWorldOffsetTransform(const Matrix4f& offset) {
    setWorldTransform(getBindPose() * offset);
}

// This is the skinning matrix: the inverse bind pose takes a vertex into the space of the bone,
// and the world transform takes it to where the bone is now. A bone that still stands in its bind
// pose gives the identity, up to rounding.
Matrix4f Bone::getWorldOffsetTransform() const {
    return getWorldTransform() * bindPoseWorldInverse;
}

Matrix4f Bone::getBindPose() const {
    return preciseInverse(bindPoseWorldInverse);
}

// The subtree as a pose

void Bone::setLocalTransform(const BoneParams& pose) {
    // The bind pose plays no part here. A bone whose index lies beyond the arrays gets the
    // defaults, hence an identity local transform, instead of keeping its place.
    visitParentsFirst(*this, [&](Bone& bone) { bone.setLocalTransform(compose(pose, bone.getIndex())); });
}

void Bone::setWorldTransform(const BoneParams& pose) {
    visitParentsFirst(*this, [&](Bone& bone) { bone.setWorldTransform(compose(pose, bone.getIndex())); });
}

void Bone::setLocalOffsetTransform(const BoneParams& pose) {
    visitParentsFirst(*this, [&](Bone& bone) { bone.takePlaceIn(pose); });
}

// Gives a new place only to bones whose entry differs between the two poses. Children go first
// because a bone placed in the world derives its local transform from its parent's world
// transform, which must still be the old one. With parents first, the parent's move would end up
// as an offset of the child.
void Bone::changePose(const BoneParams& shown, const BoneParams& pose) {
    visitChildrenFirst(*this, [&](Bone& bone) {
        ++bone.revision; // also if it stays: a copy that was moved on comes back
        if (!pose.hasSameEntry(shown, bone.getIndex()))
            bone.takePlaceIn(pose);
        else if (bone.isPlacedInWorld())
            bone.setLocalTransform(bone.getLocalTransform()); // from now on it moves with its parent
    });
}

// The rotation acts in the bone's bind frame; translation and scale act in its parent's.
void Bone::takePlaceIn(const BoneParams& pose) {
    Matrix4f local = bindPoseLocal * getRotationMatrix(pose, getIndex());
    translateAndScale(local, pose, getIndex());
    setLocalTransform(local);
}

void Bone::setWorldOffsetTransform(const BoneParams& pose) {
    visitParentsFirst(*this,
                      [&](Bone& bone) { bone.setWorldOffsetTransform(compose(pose, bone.getIndex())); });
}

template <typename Decompose>
void Bone::readSubtree(BoneParams& pose, const Decompose& decompose) const {
    // Entries for ids that the subtree lacks stay as they were, or are filled with defaults where
    // the pose grows.
    visitParentsFirst(*this, [&](const Bone& bone) {
        // The setters would throw for such an id. Only this bone is left out; its children are
        // still visited.
        if (!BoneParams::isValidBoneId(bone.id))
            return;
        Quaternionf rotation;
        Vector3f translation;
        Vector3f scale;
        decompose(bone, rotation, translation, scale);
        const auto index = static_cast<int>(bone.id);
        pose.setRotation(index, rotation);
        pose.setTranslation(index, translation);
        pose.setScale(index, scale);
    });
}

// The getter is passed as a member pointer, so the five readers below differ only in the matrix
// they decompose.
void Bone::decomposeSubtree(BoneParams& pose, Matrix4f (Bone::*getTransform)() const) const {
    readSubtree(pose, [&](const Bone& bone, Quaternionf& rotation, Vector3f& translation, Vector3f& scale) {
        decomposeTransform((bone.*getTransform)(), rotation, translation, scale);
    });
}

void Bone::getLocalTransformParams(BoneParams& pose) const {
    decomposeSubtree(pose, &Bone::getLocalTransform);
}

void Bone::getWorldTransformParams(BoneParams& pose) const {
    decomposeSubtree(pose, &Bone::getWorldTransform);
}

void Bone::getLocalOffsetTransformParams(BoneParams& pose) const {
    decomposeSubtree(pose, &Bone::getLocalOffsetTransform);
}

void Bone::getWorldOffsetTransformParams(BoneParams& pose) const {
    decomposeSubtree(pose, &Bone::getWorldOffsetTransform);
}

void Bone::getBindPoseParams(BoneParams& pose) const {
    decomposeSubtree(pose, &Bone::getBindPose);
}

// Backwards through setLocalOffsetTransform.
void Bone::getPose(BoneParams& pose) const {
    readSubtree(pose, [](const Bone& bone, Quaternionf& rotation, Vector3f& translation, Vector3f& scale) {
        const Matrix4f& bind = bone.bindPoseLocal;
        Matrix4f local = bone.getLocalTransform();
        // takePlaceIn adds the translation to the fourth column of the bind pose, so a plain
        // difference gets it back.
        translation = {local(0, 3) - bind(0, 3), local(1, 3) - bind(1, 3), local(2, 3) - bind(2, 3)};
        // Row lengths lose the sign. If just one of the two matrices is mirrored, the product of
        // the determinants is negative, and the flip is put on x, whichever axis the pose flipped.
        const bool isMirrored = local.determinant() * bind.determinant() < 0;
        scale = {isMirrored ? -1.0F : 1.0F, 1, 1};
        for (std::size_t row = 0; row < 3; ++row) {
            const float bindLength = getRowLength(bind, row);
            // A rotation multiplied from the right keeps the row lengths of the bind pose, so the
            // quotient is the scale of the pose alone: a row of length 2 that is now 6 gives 3. A
            // bind row of length 0 tells nothing and counts as scale 1.
            scale[row] *= bindLength != 0 ? getRowLength(local, row) / bindLength : 1;
            for (std::size_t column = 0; column < 3; ++column)
                local(row, column) /= scale[row];
        }
        const bool collapsed = scale.x == 0 || scale.y == 0 || scale.z == 0;
        rotation = collapsed ? Quaternionf::identity() : Math::rotationOf(preciseInverse(bind) * local);
    });
}

// Copies

bool Bone::followTree(const Bone& original) {
    // Moves count up in the low `changeBits` bits, so these are shifted out; the bits above must
    // agree for this bone to pass as a copy of `original`.
    const bool isCopy = copiedRevision >> changeBits == original.revision >> changeBits;
    if (!isCopy || children.size() != original.children.size())
        return false;
    // Children follow before their parent, so a child that reads its own place still sees the old
    // parent. False can come late, when some subtrees have already followed.
    for (std::size_t i = 0; i < children.size(); ++i)
        if (!children[i]->followTree(*original.children[i]))
            return false;
    follow(original, this);
    return true;
}

void Bone::follow(const Bone& original, const Bone* shown) {
    // Equal revisions mean that the original has not moved since `shown` was copied, so the place
    // of `shown` is kept, with whatever was changed there since. This has to be read before
    // `copiedRevision` is overwritten below, as `shown` may be this very bone.
    const bool isUnmoved = shown != nullptr && shown->copiedRevision == original.revision;
    const Bone& place = isUnmoved ? *shown : original;
    // setupBindPose and resetBindPose do not count up `revision`, so the bind pose is copied even
    // for an unmoved bone.
    bindPoseLocal = original.bindPoseLocal;
    bindPoseWorldInverse = original.bindPoseWorldInverse;
    copiedRevision = original.revision;
    revision = isUnmoved ? shown->revision : revision + 1; // what copies `shown` stays as well
    const bool isInWorld = original.isPlacedInWorld();
    // The node is left alone if the place is its own already and it is placed in the same mode as
    // the original.
    const bool isThere = &place == this && isPlacedInWorld() == isInWorld;
    if (!isThere && isInWorld)
        node->setWorldTransformation(place.getWorldTransform());
    else if (!isThere)
        node->setLocalTransformation(place.getLocalTransform());

    if (parent != nullptr)
        return;
    // Only a bone without a parent gets here. The group stands in for the original's ancestors by
    // carrying their world transform, so the same local transform leads to the same place in the
    // world.
    if (!surroundings) {
        surroundings = SmartPtr<EngineModel::Group>::make();
        surroundings->addChild(node);
    }
    surroundings->setLocalTransformation(original.node->getParentWorldTransformation());
}

// The bind pose and the skinning matrices

void Bone::setupBindPose() {
    // The present place becomes the bind pose, which turns the skinning matrices into identities.
    // Listeners are told although no bone moves, as the skinning matrices change.
    visitParentsFirst(*this, [](Bone& bone) {
        bone.bindPoseLocal = bone.getLocalTransform();
        bone.bindPoseWorldInverse = preciseInverse(bone.getWorldTransform());
        bone.tellListeners(bone, BoneChangeListener::Moved);
    });
}

// With both matrices at identity, the skinning matrix of a bone is simply its world transform.
void Bone::resetBindPose() {
    visitParentsFirst(*this, [](Bone& bone) {
        bone.bindPoseLocal = bone.bindPoseWorldInverse = Matrix4f::identity();
        bone.tellListeners(bone, BoneChangeListener::Moved);
    });
}

// A bone takes three rows: id 2 fills rows[6] to rows[8]. If an ancestor and a descendant share an
// id, the ancestor writes last and wins.
void Bone::collectSkinningMatrices(std::vector<Math::Vector4f>& rows) const {
    visitChildrenFirst(*this, [&](const Bone& bone) {
        // The division drops an incomplete last group: seven rows have room for bones 0 and 1
        // only.
        if (!BoneParams::isValidBoneId(bone.id) || bone.getIndex() >= rows.size() / 3)
            return;
        const Matrix4f m = bone.getWorldOffsetTransform();
        for (std::size_t row = 0; row < 3; ++row)
            rows[3 * bone.getIndex() + row] = {m(row, 0), m(row, 1), m(row, 2), m(row, 3)};
    });
}

// Bones at or beyond `count` are passed over, and entries without a bone keep what the caller put
// there. Being transposed, a matrix has its translation in the fourth row.
void Bone::getSkinningMatrices(Matrix4f* matrices, std::size_t count) const {
    visitChildrenFirst(*this, [&](const Bone& bone) {
        if (bone.getIndex() < count)
            matrices[bone.getIndex()] = bone.getWorldOffsetTransform().transposed();
    });
}

// Unlike the overload above, this throws std::out_of_range if the vector is too short, possibly
// after other bones have been written.
void Bone::getSkinningMatrices(std::vector<Matrix4f>& matrices) const {
    visitChildrenFirst(*this, [&](const Bone& bone) {
        matrices.at(bone.getIndex()) = bone.getWorldOffsetTransform().transposed();
    });
}

// The size is checked bone by bone, so a missing entry throws when the bones visited earlier have
// already moved.
void Bone::setLocalTransforms(const std::vector<Matrix4f>& transforms) {
    visitParentsFirst(*this, [&](Bone& bone) { bone.setLocalTransform(transforms.at(bone.getIndex())); });
}

// Parents write first here, so with a shared id the descendant wins over its ancestor.
void Bone::getBindPoses(std::vector<Matrix4f>& poses) const {
    visitParentsFirst(*this, [&](const Bone& bone) { poses.at(bone.getIndex()) = bone.getBindPose(); });
}

} // namespace Mirath::UIEngine
