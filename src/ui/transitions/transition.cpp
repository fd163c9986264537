/*
 * Keeps the elements of a transition and their scene together, from creation through the steps of
 * each frame to the end. Setting a program storage rebuilds the elements while idle, update steps
 * them, and stop clears them. A null scene marks a transition that has ended for good, which
 * setProgramStorage and stop check before they touch it.
 */
#include "ui/transitions/transition.h"

#include "core/runtime/exception.h"
#include "scene_model/nodes/camera.h"
#include "scene_model/nodes/group.h"
#include "ui/base/exception.h"
#include "ui/transitions/transition_element.h"

namespace Mirath::UIEngine {

Transition::Transition(unsigned direction, const Duration& duration, bool aspectCorrect)
    : aspectCorrect(aspectCorrect),
      duration(duration),
      direction(direction),
      outputGroup(new EngineModel::Group),
      scene(new EngineModel::Scene),
      camera(new EngineModel::Camera) {
    if (duration.isNegative())
        throw Exception("Transition::constructor() Duration has negative value");
    setClearColor(0);
}

Transition::~Transition() = default;

void Transition::setProgramStorage(TransitionProgramPropertyStorage* storage) {
    // Stored before any return and before createElements, whose overrides can fetch it through
    // requireProgramStorage.
    programStorage = storage;
    if (running || !scene)
        return;
    removeElements();
    createElements();
}

TransitionProgramPropertyStorage* Transition::requireProgramStorage() const {
    if (programStorage == nullptr)
        throw Runtime::Exception(Runtime::Exception::IllegalState, "Material could not be created");
    return programStorage;
}

void Transition::addElement(const SmartPtr<TransitionElement>& element) {
    elements.push_back(element);
    scene->addChild(element->getNode());
}

// Those that have left `elements` still have their nodes in the scene.
void Transition::removeElements() {
    elements.clear();
    scene->removeAllChildren();
    // removeAllChildren has taken the camera out as well, so a started transition gets it back.
    if (started)
        scene->addChild(camera);
}

void Transition::setTexture(unsigned side, const SmartPtr<Property>& texture) {
    for (const auto& element : elements)
        element->setTexture(side, texture);
}

void Transition::addPendingCommand(const SmartPtr<TransitionCommand>& command) {
    pendingCommands.push_back(command);
}

void Transition::setClearColor(uint32_t argb) {
    if (camera)
        camera->setClearColor(Image::Color(argb));
}

Transition::Pages Transition::getPageCache(unsigned index) const {
    const auto found = pageCache.find(index);
    // An unknown index gives a pair of empty pointers.
    return found != pageCache.end() ? found->second : Pages();
}

void Transition::setPageCache(unsigned index, const Pages& pages) {
    if (reusable)
        pageCache.insert_or_assign(index, pages);
}

bool Transition::update(const Duration& now) {
    // The swap leaves elements empty, to be refilled in the same order: if only B of A, B and C
    // has no animations, A and C remain. This relies on stepBuffer being empty between calls.
    elements.swap(stepBuffer);
    for (const auto& element : stepBuffer) {
        if (element->animate(now))
            elements.push_back(element);
        // An element that was just dropped is committed too, so that a pending transform still
        // reaches its node.
        element->commit();
    }
    stepBuffer.clear();
    onFrame(now, elements.empty());
    return !elements.empty();
}

void Transition::shiftStartTime(const Duration& delta) {
    for (const auto& element : elements)
        element->shiftStartTime(delta);
}

void Transition::stop() {
    running = false;
    pendingCommands.clear();
    stepBuffer.clear();
    if (!scene)
        return;
    // Needs the scene, so it comes before the resets; a reusable transition keeps its scene,
    // camera and page cache.
    removeElements();
    if (reusable)
        return;
    // Takes out the camera that removeElements may have put back.
    scene->removeAllChildren();
    outputGroup.reset();
    scene.reset();
    camera.reset();
    pageCache.clear();
}

} // namespace Mirath::UIEngine
