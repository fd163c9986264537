/*
 * Edits a layer's lists of materials and filters, and marks them invalid so that the next
 * synchronisation hands them to the visual partner. Materials need little more than the mark.
 * Filter passes also have remembered values and implicit animations, keyed by pass id and property
 * name, which must follow a pass when it comes or goes. Changes made inside a held material or
 * filter arrive through the onNotify overloads.
 */
#include "ui/widget_layers/widget_layer.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Mirath::UIEngine {

void WidgetLayer::addMaterial(const SmartPtr<Material>& material) {
    if (!material)
        return;
    materials.add(material);
    MaterialInvalidator::invalidate();
}

void WidgetLayer::removeMaterial(const SmartPtr<Material>& material) {
    // Compared by address, which is taken before the removal starts: `material` may be a reference
    // into this very list, as when removeMaterial(index) passes on what getMaterial returned.
    if (materials.removeIf([removed = material.get()](const Material& held) { return &held == removed; }))
        MaterialInvalidator::invalidate();
}

void WidgetLayer::removeMaterial(std::size_t index) {
    // An index out of range is ignored here, whereas getMaterial throws.
    if (index < getMaterialsCount())
        removeMaterial(getMaterial(index));
}

void WidgetLayer::removeAllMaterials() {
    materials.removeIf([](const Material&) { return true; });
    MaterialInvalidator::invalidate();
}

void WidgetLayer::removeMaterialsByTechnicName(const std::string& technic) {
    // The name is captured as a copy, because `technic` may belong to a material that goes in this
    // same removal.
    materials.removeIf([technic](const Material& held) { return held.getTechnicName() == technic; });
    MaterialInvalidator::invalidate();
}

const SmartPtr<Material>& WidgetLayer::getMaterial(std::size_t index) const {
    if (index >= getMaterialsCount())
        throw Exception("Can not get material, index is out of range");
    // A reference into the list, so it must not be kept across an addition or removal.
    return materials.getAll()[index];
}

std::vector<SmartPtr<Material>> WidgetLayer::getMaterialsByTechnicName(const std::string& technic) const {
    std::vector<SmartPtr<Material>> found;
    std::ranges::copy_if(
        materials.getAll(), std::back_inserter(found),
        [&technic](const SmartPtr<Material>& held) { return held->getTechnicName() == technic; });
    return found;
}

SmartPtr<Material> WidgetLayer::findMaterialById(uint32_t materialId) const {
    const auto found = std::ranges::find(materials.getAll(), materialId, &Material::getId);
    return found != materials.getAll().end() ? *found : nullptr;
}

// Changes of a material are never animated by themselves, so its values need not be remembered. A new value
// ends the partner's animation. One that waits for the synchronisation stays: it may begin at that value.
void WidgetLayer::onNotify(EngineModel::MaterialChangeCommand* command) {
    MaterialInvalidator::invalidate();
    if (command->changeType != EngineModel::MaterialChangeCommand::PropertyChanged || !animations.isUsed())
        return;
    // The search goes on after a match, since one property may stand under several names and
    // animations are kept per name.
    for (const auto& [propertyName, property] : *command->material) {
        if (property.get() == command->property)
            animations.stopRunning({command->material->getId(), propertyName});
    }
}

void WidgetLayer::addFilter(const SmartPtr<Filter>& filter) {
    if (!filter)
        return;
    // The passes are adopted only if the list reports the filter as added; the mark is set either
    // way.
    if (filters.add(filter)) {
        for (const SmartPtr<FilterPass>& pass : *filter)
            adoptPass(*pass);
    }
    FilterInvalidator::invalidate();
}

// One that the partner still has may be moving on there, unless it has got a plain value since.
void WidgetLayer::adoptPass(const FilterPass& pass) {
    // Three cases: without a twin on the partner, or with one that is behind a plain value, the
    // value is remembered and a leftover implicit animation is dropped. If the property is left to
    // animations, or its twin is not behind, both stay untouched and the motion can go on.
    for (const auto& [propertyName, property] : pass) {
        const SmartPtr<Property> twin =
            visualLayer ? visualLayer->getProperty(propertyName, pass.getId()) : EngineModel::EMPTY_PROPERTY;
        if (twin && (property->isLeftToAnimations() || !twin->isBehind(*property)))
            continue;
        customPropertyWrapper.registerPropertyValue(propertyName, *property, pass.getId());
        dropImplicitAnimation({pass.getId(), propertyName});
    }
}

// Or they would go on when the pass comes back.
void WidgetLayer::dropAnimationsOfLostPasses() {
    // The methods here that can take a pass away set the filter mark, so without it there is
    // nothing to look for.
    if (!FilterInvalidator::isInvalid())
        return;
    std::erase_if(implicitlyAnimated, [this](const SlotProperty& animated) {
        // Slot 0 holds the layer's own properties, which do not depend on any filter.
        if (animated.first == 0 || findFilterPassById(animated.first))
            return false;
        static_cast<void>(animations.supersede(animated)); // nobody hears of a pass's
        return true;
    });
}

void WidgetLayer::removeFilter(const SmartPtr<Filter>& filter) {
    if (filters.remove(filter))
        FilterInvalidator::invalidate();
}

void WidgetLayer::removeFilter(std::size_t index) {
    if (index < getFilterCount())
        removeFilter(getFilter(index));
}

void WidgetLayer::removeAllFilters() {
    filters.clear();
    FilterInvalidator::invalidate();
}

SmartPtr<Filter> WidgetLayer::getFilter(std::size_t index) const {
    if (index >= getFilterCount())
        throw Exception("Can not get filter, index is out of range");
    // Returned as a copy, so removeFilter(index) still holds the filter while the list lets go of
    // it.
    return filters.getAll()[index];
}

void WidgetLayer::onNotify(FilterChangeCommand* command) {
    // An added pass is adopted like those of a new filter. For a removed one only the remembered
    // values go now; its animations wait for dropAnimationsOfLostPasses at the synchronisation,
    // which finds them because the mark is set below.
    if (command->command == FilterChangeCommand::PassAdded)
        adoptPass(*command->pass);
    else if (command->command == FilterChangeCommand::PassRemoved)
        customPropertyWrapper.eraseSlot(command->pass->getId());
    FilterInvalidator::invalidate();
}

void WidgetLayer::setFilterFrameBufferSize(float width, float height) {
    if (Vector2f(width, height) == filterFrameBufferSize)
        return;
    filterFrameBufferSize = {width, height};
    // From here on a resize of the layer leaves this size alone, as onPropertyChanged asks this
    // flag.
    customFilterFrameBufferSize = true;
    FilterInvalidator::invalidate();
}

void WidgetLayer::resetFilterFrameBufferSize() {
    if (getSize() == filterFrameBufferSize)
        return;
    // Takes the layer's present size, and with the flag cleared later resizes are followed again.
    // onPropertyChanged also comes through here on each such resize.
    filterFrameBufferSize = getSize();
    customFilterFrameBufferSize = false;
    FilterInvalidator::invalidate();
}

void WidgetLayer::setFiltersOptions(uint32_t options) {
    // The exchange stores the new options and yields the old ones, so setting equal options causes
    // no synchronisation work.
    if (std::exchange(filtersOptions, options) != options)
        FilterInvalidator::invalidate();
}

} // namespace Mirath::UIEngine
