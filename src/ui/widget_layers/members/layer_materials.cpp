#include "ui/widget_layers/members/layer_materials.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

LayerMaterials::~LayerMaterials() {
    for (const SmartPtr<Material>& material : materials)
        material->removeListener(&listener);
}

bool LayerMaterials::add(const SmartPtr<Material>& material) {
    if (noteChange(material.get()))
        return false;
    materials.push_back(material);
    materialChanges.push_back({material, ChangeCode::Added});
    material->addListener(&listener);
    return true;
}

bool LayerMaterials::removeIf(const std::function<bool(const Material&)>& matches) {
    return 0 != std::erase_if(materials, [&](const SmartPtr<Material>& material) {
               if (!matches(*material))
                   return false;
               material->removeListener(&listener);
               noteRemoval(material);
               return true;
           });
}

void LayerMaterials::noteRemoval(const SmartPtr<Material>& material) {
    const auto oldest = std::ranges::find(materialChanges, material, &Change::material);
    const bool partnerHasIt = oldest == materialChanges.end() || oldest->code != ChangeCode::Added;
    std::erase_if(materialChanges, [&material](const Change& change) { return change.material == material; });
    if (partnerHasIt)
        materialChanges.push_back({material, ChangeCode::Removed});
}

bool LayerMaterials::noteChange(const Material* material) {
    const auto held = std::ranges::find(materials, material, &SmartPtr<Material>::get);
    if (held == materials.end())
        return false;
    const auto newest =
        std::ranges::find(materialChanges.rbegin(), materialChanges.rend(), *held, &Change::material);
    if (newest == materialChanges.rend() || newest->code != ChangeCode::Changed)
        materialChanges.push_back({*held, ChangeCode::Changed});
    return true;
}

std::vector<LayerMaterials::Change> LayerMaterials::takeChanges() {
    return std::exchange(materialChanges, {});
}

} // namespace Mirath::UIEngine
