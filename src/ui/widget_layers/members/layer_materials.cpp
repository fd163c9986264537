/*
 * Holds the materials of a layer, each once, listens to them and gives them to the visual partner
 * as copies.
 */
#include "ui/widget_layers/members/layer_materials.h"

#include "core/system/add_once.h"
#include "ui/visual_layers/visual_layer.h"
#include "ui/widget_layers/members/partner_copies.h"

namespace Mirath::UIEngine {

LayerMaterials::~LayerMaterials() {
    // Materials are shared and may outlive the layer, so they must not keep a pointer to its
    // listener.
    for (const SmartPtr<Material>& material : materials)
        material->removeListener(&listener);
}

void LayerMaterials::add(const SmartPtr<Material>& material) {
    System::addOnce(materials, material);
    material->addListener(&listener);
}

bool LayerMaterials::removeIf(const std::function<bool(const Material&)>& matches) {
    // The predicate also takes the listener off, which works because std::erase_if asks exactly
    // once for each element of a vector. The result is true when at least one material matched.
    return 0 != std::erase_if(materials, [&](const SmartPtr<Material>& material) {
               if (!matches(*material))
                   return false;
               material->removeListener(&listener);
               return true;
           });
}

void LayerMaterials::handOver(VisualLayer& partner) const {
    handOverCopies(
        materials, partner.getMaterials(), partner.getRenderSide(),
        [&partner](const auto& copies) { partner.setMaterials(copies); },
        [&partner](const auto& twin, const Property& original) { partner.takeNewest(twin, original); });
}

void LayerMaterials::exchangeTwins(VisualLayer& partner) const {
    partner.setMaterials(renewCopies(materials, partner.getMaterials(), partner.getRenderSide()));
}

} // namespace Mirath::UIEngine
