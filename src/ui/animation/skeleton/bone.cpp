/*
 * Builds, changes and searches the tree of bones. Each attachment or removal is made twice, in the
 * list of children and in the scene graph's group nodes, and then reported to the listeners.
 * Attaching runs its checks first and changes the tree only afterwards. Lookups, collecting and
 * the test for clashes all share one walk, `findFirst`.
 */
#include "ui/animation/skeleton/bone.h"

#include "core/runtime/exception.h"
#include "scene_model/nodes/group.h"
#include "ui/base/exception.h"
#include "ui/base/tree_levels.h"

#include <algorithm>
#include <atomic>
#include <utility>

namespace Mirath::UIEngine {

Bone::Bone(std::int64_t id, std::string name) : node(new EngineModel::Group), id(id), name(std::move(name)) {
    static std::atomic<std::uint64_t> count = 0;
    // Each bone gets its own upper half, and the lower 32 bits are left for its changes: the third
    // bone made starts at 3 * 2^32. The counter is atomic because threads may make bones at the
    // same time.
    revision = ++count << changeBits;
}

Bone::Bone(const Bone& source) : Bone(source.id, source.name) {
    // Records which state of the source was copied; the delegated constructor has already given
    // the copy a revision of its own.
    copiedRevision = source.revision;
    bindPoseLocal = source.bindPoseLocal;
    bindPoseWorldInverse = source.bindPoseWorldInverse;
    setLocalTransform(source.getLocalTransform());
}

Bone::~Bone() {
    // Children may be shared and live on, so they must not keep a pointer to this bone.
    removeAllBones();
}

SmartPtr<Bone> Bone::clone(bool deep) const {
    // The children are cloned one by one below, because the copy constructor leaves them out.
    const SmartPtr<Bone> copy(new Bone(*this));
    if (deep)
        for (const SmartPtr<Bone>& child : children)
            copy->addBone(child->clone(true));
    return copy;
}

const SmartPtr<Bone>& Bone::getBone(std::size_t index) const {
    if (index >= children.size())
        throw Exception("Index is bigger than Bones container size");
    return children[index];
}

std::size_t Bone::getBoneIndex(const Bone* bone) const {
    if (bone == nullptr)
        throw Runtime::NullPointerException("Bone::getBoneIndex error: bone's pointer is NULL!");
    for (std::size_t index = 0; index < children.size(); ++index)
        if (children[index].get() == bone)
            return index;
    throw Exception("Bone is not in the container");
}

Bone* Bone::getTopLevelParent() {
    Bone* top = this;
    while (top->parent != nullptr)
        top = top->parent;
    return top;
}

bool Bone::isDescendantOf(const Bone* other) const {
    for (const Bone* bone = this; bone != nullptr; bone = bone->parent)
        if (bone == other)
            return true;
    return false;
}

SmartPtr<Bone> Bone::share() const {
    return parent != nullptr ? parent->getBone(parent->getBoneIndex(this)) : self.lock();
}

void Bone::addBone(const SmartPtr<Bone>& bone, std::size_t position) {
    if (!bone)
        throw Runtime::NullPointerException(
            "Bone::addBone error: bone's smart pointer is empty, dereference imposible!");
    // True for this bone and for each one above it; attaching any of them here would close a
    // cycle.
    if (isDescendantOf(bone.get()))
        throw Exception("Impossible to insert bone itself to itself");
    std::size_t levels = 0;
    // Counts this bone and all above it: 1 for a root, 2 for its child.
    for (const Bone* above = this; above != nullptr; above = above->parent)
        ++levels;
    checkTreeLevels(
        *bone, levels, [](const Bone& each) -> auto& { return each.children; });
    // Asked of the root, since ids and names have to be unique in the whole tree and not just
    // below this bone.
    if (!getTopLevelParent()->checkUnique(bone.get()))
        throw Exception(
            "Impossible to insert bone. Bone or its children with the same id or name already exists.");

    // The caller's pointer may be the entry that the previous parent is about to drop.
    const SmartPtr<Bone> added = bone;
    // Only after the checks, so that a refusal leaves the bone where it was. It also precedes the
    // clamp of the position, as a move within one parent shortens the list: with children A, B, C,
    // adding A at 3 first leaves B, C, then clamps 3 to 2 and gives B, C, A.
    if (added->parent != nullptr)
        added->parent->removeBone(added);
    position = std::min(position, children.size());
    children.insert(children.begin() + static_cast<std::ptrdiff_t>(position), added);
    added->parent = this;
    // The same position keeps the group's children in the order of the bones.
    node->insertChild(added->node, position);
    tellListeners(*added, BoneChangeListener::Attached);
}

void Bone::removeBone(std::size_t index) {
    // This reference keeps the bone alive until the listeners have heard, even if the list held
    // the last other one.
    const SmartPtr<Bone> removed = getBone(index);
    children.erase(children.begin() + static_cast<std::ptrdiff_t>(index));
    node->removeChild(removed->node);
    removed->parent = nullptr;
    tellListeners(*removed, BoneChangeListener::Detached);
}

void Bone::removeAllBones() {
    // Runs over a copy, so the loop does not depend on the list staying unchanged during the
    // calls. The list itself is cleared only after the last call.
    for (const SmartPtr<Bone>& child : std::vector(children)) {
        child->parent = nullptr;
        tellListeners(*child, BoneChangeListener::Detached);
    }
    children.clear();
    node->removeAllChildren();
}

void Bone::tellListeners(Bone& bone, BoneChangeListener::Change change) const {
    // First every listener is given to the subtree or taken from it, and only then is the first
    // one called. The calls use this bone's own list, so a listener still hears of a subtree that
    // it has just been taken from.
    listeners.forEach<BoneChangeListener>([&](BoneChangeListener& listener) {
        if (change == BoneChangeListener::Attached)
            bone.addListener(&listener);
        else if (change == BoneChangeListener::Detached)
            bone.removeListener(&listener);
    });
    listeners.forEach<BoneChangeListener>(
        [&](BoneChangeListener& listener) { listener.onBoneChanged(&bone, change); });
}

// Parents before their children, and without recursion: a skeleton may be one long chain.
template <typename Predicate>
Bone* Bone::findFirst(const Predicate& matches) {
    std::vector<Bone*> waiting{this};
    while (!waiting.empty()) {
        Bone* const bone = waiting.back();
        waiting.pop_back();
        if (matches(*bone))
            return bone;
        // Pushed in reverse, so that the first child is popped first. A root with children A and
        // B, where A has a child A1, is visited as root, A, A1, B.
        for (auto child = bone->children.rbegin(); child != bone->children.rend(); ++child)
            waiting.push_back(child->get());
    }
    return nullptr;
}

Bone* Bone::findBoneById(const std::int64_t& wanted) {
    return findFirst([&](const Bone& bone) { return bone.id == wanted; });
}

Bone* Bone::findBoneByName(const std::string& wanted) {
    return findFirst([&](const Bone& bone) { return bone.name == wanted; });
}

void Bone::collectBones(std::vector<Bone*>& bones) {
    // The predicate matches nothing, so the walk covers the whole subtree and its result is of no
    // use.
    findFirst([&](Bone& bone) {
        bones.push_back(&bone);
        return false;
    });
}

bool Bone::checkUnique(Bone* candidate) {
    const auto clashes = [this](const Bone& added) {
        // Finding the added bone itself is no clash, which lets a bone move within its own tree.
        // Equal ids with different names clash, and so do equal names with different ids.
        const Bone* const namesake =
            findFirst([&](const Bone& bone) { return bone.id == added.id || bone.name == added.name; });
        return namesake != nullptr && namesake != &added;
    };
    // A null candidate counts as not unique.
    return candidate != nullptr && candidate->findFirst(clashes) == nullptr;
}

void Bone::addListener(BoneChangeListener* listener) {
    listeners.add(listener);
    // Each bone has its own entry for the listener, so a change is reported without a walk up the
    // tree.
    for (const SmartPtr<Bone>& child : children)
        child->addListener(listener);
}

void Bone::removeListener(BoneChangeListener* listener) {
    for (const SmartPtr<Bone>& child : children)
        child->removeListener(listener);
    listeners.remove(listener);
}

} // namespace Mirath::UIEngine
