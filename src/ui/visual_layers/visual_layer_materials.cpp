// The application's own materials, which are drawn after the layer's, and the programs that are generated for
// them and for it.

#include "ui/visual_layers/visual_layer.h"

#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/program_property.h"
#include "ui/base/layer_property_names.h"
#include "ui/base/pass_on.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

#include <algorithm>

namespace Mirath::UIEngine {

namespace {

template <typename Holder>
const SmartPtr<Property>& findProperty(const std::vector<SmartPtr<Holder>>& holders, uint32_t id,
                                       const std::string& name) {
    // A missing id yields the shared empty property, so that a reference can be returned in either
    // case.
    const auto holder = std::ranges::find(holders, id, [](const auto& held) { return held->getId(); });
    return holder != holders.end() ? (*holder)->getProperty(name) : EngineModel::EMPTY_PROPERTY;
}

} // namespace

const SmartPtr<Property>& VisualLayer::getProperty(const std::string& name, uint32_t ownerId) const {
    // Id 0 means the layer itself. Other ids are sought among the filter passes first and then
    // among the materials, so a pass wins if both have a match.
    if (ownerId == 0)
        return getProperty(name);
    const SmartPtr<Property>& ofPass = findProperty(getFilterPasses(), ownerId, name);
    return ofPass ? ofPass : findProperty(materials, ownerId, name);
}

void VisualLayer::takeNewest(const SmartPtr<Property>& twin, const Property& original) const {
    if (!original.isLeftToAnimations())
        twin->follow(original);
    else if (const SmartPtr<VisualLogic> logic = visualLogic.lock()) // else the next surface's
        logic->getOwedValues().add(twin, original);
}

void VisualLayer::setAnimatedValue(const std::string& name, const Property& value, uint32_t ownerId,
                                   bool isImplicit) {
    const SmartPtr<Property>& animated = getProperty(name, ownerId);
    if (!animated)
        return;
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    // The owed values may refuse the write. Without a logic there is nobody to ask, and the value
    // is assigned directly.
    if (logic && !logic->getOwedValues().letWrite(*animated, isImplicit))
        return;
    failures.guard("an animated value", [&] { animated->assign(value); });
    // The owner may be a filter pass or a material, and the lookup does not tell which, so both
    // are invalidated.
    FilterInvalidator::invalidate();
    MaterialInvalidator::invalidate();
}

void VisualLayer::setMaterials(const std::vector<SmartPtr<Material>>& copies) {
    // Compared before the assignment, and joined with the old flag so that an equal list does not
    // wipe out a change still waiting to be applied.
    materialsChanged |= copies != materials;
    materials = copies;
    materialDirty = true; // programs depend on some values
    MaterialInvalidator::invalidate();
}

void VisualLayer::applyMaterialChanges() {
    // This comes first because it may set materialsChanged, and the drawn materials made below
    // take the rows it finds.
    borrowSkinningRows();
    failures.guard("a value for a layer's materials", [this] { passValuesOn(materials, renderSide); });
    // Without a drawable the flag stays set, so the materials are added once there is one.
    if (!drawable || !materialsChanged)
        return;
    drawable->removeAllMaterials();
    // The layer's material has to be at index 0 and the others in list order, since
    // generatePrograms() pairs them by index.
    drawable->addMaterial(material);
    for (const SmartPtr<Material>& copy : materials) {
        const SmartPtr<Material> drawn = makeDrawnMaterial(*copy);
        if (skinningRows)
            drawn->setProperty(PROPERTY_NAME_MATRIXES, skinningRows);
        drawable->addMaterial(drawn);
    }
    materialsChanged = false;
}

// A skeleton's rows stand in front of the layer's own and of those of its materials.
void VisualLayer::borrowSkinningRows() {
    SmartPtr<Property> rows = parent != nullptr ? parent->getSkinningRows() : SmartPtr<Property>();
    if (rows == skinningRows)
        return;
    skinningRows = rows;
    // The drawn materials are made anew to gain or lose the rows, and the programs are chosen
    // again because the set of properties may differ.
    materialsChanged = materialDirty = true;
    // When the skeleton's rows go away, the layer's own property of that name takes their place
    // again, if it has one.
    if (const SmartPtr<Property>& own = getProperty(PROPERTY_NAME_MATRIXES); own && !rows)
        rows = passOn(own, renderSide);
    if (rows)
        material->setCustomProperty(PROPERTY_NAME_MATRIXES, rows);
    else
        material->removeCustomProperty(PROPERTY_NAME_MATRIXES);
}

// It watches its properties, so its drawables hear of each new value.
SmartPtr<Material> VisualLayer::makeDrawnMaterial(const Material& copy) const {
    SmartPtr<Material> drawn(new Material(copy.getTechnicName()));
    drawn->setGLES30Required(copy.isGLES30Required());
    for (const auto& [name, property] : copy)
        drawn->setProperty(name, passOn(property, renderSide));
    return drawn;
}

void VisualLayer::update() {
    if (programSet || !generatesPrograms || !drawable || !materialDirty || !drawable->getGeometry())
        return;
    if (materialsChanged) // a step before has failed, so the drawable still has others
        return;
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    if (!logic)
        return;
    generatePrograms(*logic);
    // Cleared only after the programs are in place; each early return above leaves it set for the
    // next update.
    materialDirty = false;
}

void VisualLayer::generatePrograms(VisualLogic& logic) {
    const SmartPtr<Geometry> geometry = drawable->getGeometry();
    material->setProgram(logic.getProgram(*material, *geometry));
    for (std::size_t i = 1; i < drawable->getMaterials().size(); ++i) { // the first is the layer's
        // Two materials make three in the drawable: index 1 belongs to materials[0] and index 2 to
        // materials[1]. The lists must therefore be in step, which update() ensures by returning
        // while materialsChanged is set.
        if (materials[i - 1]->getProperty(PROPERTY_NAME_PROGRAM))
            continue; // the application's own
        Material& drawn = *drawable->getMaterials()[i];
        const SmartPtr<Property> program = logic.getProgram(drawn, *geometry);
        // An unchanged program is not set again, as the drawables would hear of it as a new value.
        if (program != drawn.getProperty(PROPERTY_NAME_PROGRAM))
            drawn.setProperty(PROPERTY_NAME_PROGRAM, program);
    }
}

} // namespace Mirath::UIEngine
