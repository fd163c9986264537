// The application's own materials, which are drawn after the layer's, and the programs that are generated for
// them and for it.

#include "ui/visual_layers/visual_layer.h"

#include "scene_model/nodes/drawable.h"
#include "scene_model/properties/program_property.h"
#include "ui/base/layer_property_names.h"
#include "ui/frame/visual_logic.h"
#include "ui/visual_layers/materials/ui_material.h"

#include <algorithm>

namespace Mirath::UIEngine {

namespace {

// Gives a pass or a material a value for a property that it has. True when the value took the property's
// place.
bool applyValue(Material& holder, const std::string& name, const SmartPtr<Property>& value) {
    const SmartPtr<Property> held = holder.getProperty(name);
    if (!held)
        return false;
    if (!held->isCopyable() || !value->isCopyable()) {
        value->touch();
        return held != value && holder.setProperty(name, value);
    }
    held->getCachedCopy()->assign(*value); // the one that is drawn
    if (held != value)
        held->assign(*value);
    return false;
}

} // namespace

void VisualLayer::postMaterial(const SmartPtr<Material>& extra, Change change) {
    pendingMaterialCommands.push_back({extra->getCachedCopy(), change});
    materialDirty = true; // refreshing the copy has dropped a generated program
    MaterialInvalidator::invalidate();
}

void VisualLayer::setMaterialProperty(uint32_t materialId, const std::string& name,
                                      const SmartPtr<Property>& value) {
    if (!value || findMaterial(materialId) == nullptr)
        return;
    pendingMaterialProperties[materialId].insert_or_assign(name, value);
    MaterialInvalidator::invalidate();
}

void VisualLayer::setMaterialProperties(uint32_t materialId, const PropertyMap& values) {
    for (const auto& [name, value] : values)
        setMaterialProperty(materialId, name, value);
}

void VisualLayer::setPropertyOfMaterials(const std::string& name, const SmartPtr<Property>& value) {
    for (const SmartPtr<Material>& extra : materials)
        registerPropertyValue(name, value, extra->getId());
    for (const Command<Material>& command : pendingMaterialCommands)
        registerPropertyValue(name, value, command.subject->getId());
}

SmartPtr<Material> VisualLayer::getMaterial(std::size_t index) const {
    return index < materials.size() ? materials[index] : nullptr;
}

void VisualLayer::applyMaterialChanges() {
    for (const Command<Material>& command : pendingMaterialCommands)
        applyMaterialCommand(command);
    pendingMaterialCommands.clear();

    for (const SmartPtr<Material>& extra : materials)
        materialDirty |= applyQueuedValues(*extra, pendingMaterialProperties);
    pendingMaterialProperties.clear();

    if (!drawable)
        return;
    // The drawn copies do not watch their properties: this is also what tells partial redraw of a new value.
    drawable->removeAllMaterials();
    drawable->addMaterial(material);
    for (const SmartPtr<Material>& extra : materials)
        drawable->addMaterial(extra->getCachedCopy());
}

void VisualLayer::applyMaterialCommand(const Command<Material>& command) {
    const uint32_t id = command.subject->getId();
    const auto isSame = [id](const SmartPtr<Material>& extra) { return extra->getId() == id; };
    if (command.change == Change::Changed) {
        std::ranges::replace_if(materials, isSame, command.subject);
        return;
    }
    std::erase_if(materials, isSame);
    if (command.change == Change::Added)
        materials.push_back(command.subject);
    else
        generatedPrograms.erase(id);
}

// True when the holder has other property objects afterwards.
bool VisualLayer::applyQueuedValues(Material& holder, const ValuesById& queued) {
    const auto values = queued.find(holder.getId());
    if (values == queued.end())
        return false;
    bool replaced = false;
    for (const auto& entry : values->second)
        failures.guard("a value for a layer's material",
                       [&] { replaced |= applyValue(holder, entry.first, entry.second); });
    return replaced;
}

void VisualLayer::update() {
    if (programSet || !generatesPrograms || !drawable || !materialDirty || !drawable->getGeometry())
        return;
    const SmartPtr<VisualLogic> logic = visualLogic.lock();
    if (!logic)
        return;
    generatePrograms(*logic);
    materialDirty = false;
    if (!materials.empty())
        applyMaterialChanges();
}

void VisualLayer::generatePrograms(VisualLogic& logic) {
    const SmartPtr<Geometry> geometry = drawable->getGeometry();
    material->setProgram(logic.getProgram(*material, *geometry));
    for (const SmartPtr<Material>& extra : materials) {
        const SmartPtr<Property> present = extra->getProperty(PROPERTY_NAME_PROGRAM);
        SmartPtr<Property>& generated = generatedPrograms[extra->getId()];
        if (present && present != generated)
            continue; // the application's own
        generated = logic.getProgram(*extra, *geometry);
        if (generated != present)
            extra->setProperty(PROPERTY_NAME_PROGRAM, generated);
    }
}

} // namespace Mirath::UIEngine
