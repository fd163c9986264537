#include "ui/widget_layers/members/layer_filters.h"

#include "core/system/add_once.h"
#include "ui/base/pass_on.h"
#include "ui/visual_layers/visual_layer.h"

#include <algorithm>
#include <utility>

namespace Mirath::UIEngine {

namespace {

// Filters of their own for each command: a filter's lasting copy would change while it waits in the partner's
// queue. One is enough unless a pass comes twice, which no filter can hold.
std::vector<SmartPtr<Filter>> packPasses(const Filter::Passes& passes) {
    std::vector<SmartPtr<Filter>> packed;
    for (const SmartPtr<FilterPass>& pass : passes) {
        if (packed.empty() || std::ranges::count(*packed.back(), pass) != 0)
            packed.emplace_back(new Filter);
        packed.back()->addFilterPass(pass);
    }
    return packed;
}

} // namespace

SmartPtr<FilterPass> LayerFilters::findPass(uint32_t id) const {
    for (const SmartPtr<Filter>& filter : filters) {
        for (const SmartPtr<FilterPass>& pass : *filter) {
            if (pass->getId() == id)
                return pass;
        }
    }
    return nullptr;
}

Filter::Passes LayerFilters::getPasses() const {
    Filter::Passes passes;
    for (const SmartPtr<Filter>& filter : filters)
        passes.insert(passes.end(), filter->begin(), filter->end());
    return passes;
}

bool LayerFilters::add(const SmartPtr<Filter>& filter) {
    if (noteChange(filter.get()))
        return false;
    filters.push_back(filter);
    filter->addListener(&filterListener);
    filter->addListener(&propertyListener);
    noteChange(filter.get()); // it may have left in this frame, and changed unheard
    return true;
}

bool LayerFilters::remove(SmartPtr<Filter> filter) {
    if (std::erase(filters, filter) == 0)
        return false;
    std::erase(filterChanges, filter);
    filter->removeListener(&filterListener);
    filter->removeListener(&propertyListener);
    return true;
}

void LayerFilters::clear() {
    while (!filters.empty())
        remove(filters.back());
}

bool LayerFilters::noteChange(const Filter* filter) {
    const auto held = std::ranges::find(filters, filter, &SmartPtr<Filter>::get);
    if (held == filters.end())
        return false;
    System::addOnce(filterChanges, *held);
    return true;
}

void LayerFilters::noteValueChange(uint32_t passId, const std::string& name,
                                   const SmartPtr<Property>& property) {
    filterPassPropertyChanges[passId].insert_or_assign(name, property);
}

void LayerFilters::handOverValues(VisualLayer& partner) {
    for (auto& [passId, values] : std::exchange(filterPassPropertyChanges, {})) {
        // A property that the pass has lost since must not overwrite its successor.
        const SmartPtr<FilterPass> pass = findPass(passId);
        std::erase_if(values, [&pass](const auto& value) {
            return !pass || pass->getProperty(value.first) != value.second;
        });
        for (auto& value : values)
            value.second = passOn(value.second);
        partner.setFilterPassProperties(passId, values);
    }
}

// The partner copies a filter now, not when it changed, so it is told of the result and not of the steps.
void LayerFilters::handOverPasses(VisualLayer& partner) {
    const std::vector<SmartPtr<Filter>> changed = std::exchange(filterChanges, {});
    const Filter::Passes passes = getPasses();
    if (passes == handedOver) {
        for (const SmartPtr<Filter>& filter : changed)
            partner.updateFilter(filter);
        return;
    }
    for (const SmartPtr<Filter>& filter : packPasses(std::exchange(handedOver, passes)))
        partner.removeFilter(filter);
    for (const SmartPtr<Filter>& filter : packPasses(passes))
        partner.addFilter(filter);
}

} // namespace Mirath::UIEngine
