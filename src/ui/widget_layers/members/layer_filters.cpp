/*
 * Holds the filters of a layer, each once, and gives their passes to the visual partner as copies.
 * The passes are flattened in the order of the filters, then of the passes within each, so both
 * ways of handing over work on one list.
 */
#include "ui/widget_layers/members/layer_filters.h"

#include "ui/visual_layers/visual_layer.h"
#include "ui/widget_layers/members/partner_copies.h"

#include <algorithm>

namespace Mirath::UIEngine {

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
    // Checked before the listeners are attached, so a repeated filter does not get them again.
    if (std::ranges::count(filters, filter) != 0)
        return false;
    filters.push_back(filter);
    filter->addListener(&filterListener);
    filter->addListener(&propertyListener);
    return true;
}

// The filter is taken by value for a reason: `clear` passes a reference into the vector, which the
// erase would destroy. The copy also keeps the filter alive until both listeners are off.
bool LayerFilters::remove(SmartPtr<Filter> filter) {
    if (std::erase(filters, filter) == 0)
        return false;
    filter->removeListener(&filterListener);
    filter->removeListener(&propertyListener);
    return true;
}

void LayerFilters::clear() {
    while (!filters.empty())
        remove(filters.back());
}

void LayerFilters::handOver(VisualLayer& partner) const {
    handOverCopies(
        getPasses(), partner.getFilterPasses(), partner.getRenderSide(),
        [&partner](const auto& copies) { partner.setFilterPasses(copies); },
        [&partner](const auto& twin, const Property& original) { partner.takeNewest(twin, original); });
}

void LayerFilters::exchangeTwins(VisualLayer& partner) const {
    partner.setFilterPasses(renewCopies(getPasses(), partner.getFilterPasses(), partner.getRenderSide()));
}

} // namespace Mirath::UIEngine
