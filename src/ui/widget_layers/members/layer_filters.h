#pragma once

// The filters of a widget layer, and what its partner has yet to hear of them. It keeps the layer among the
// listeners of each. Part of the layer; UI thread only.

#include "core/system/non_copyable.h"
#include "ui/visual_layers/filter.h"

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

namespace Mirath::UIEngine {

class LayerFilters : private System::NonCopyable {
public:
    LayerFilters(System::Listener<FilterChangeCommand*>& filterListener,
                 System::Listener<FilterPropertyChangeCommand*>& propertyListener)
        : filterListener(filterListener), propertyListener(propertyListener) {}
    ~LayerFilters() { clear(); }

    [[nodiscard]] const std::vector<SmartPtr<Filter>>& getAll() const { return filters; }
    [[nodiscard]] SmartPtr<FilterPass> findPass(uint32_t id) const;

    // False when it was there already.
    bool add(const SmartPtr<Filter>& filter);
    // False when it was not there.
    bool remove(SmartPtr<Filter> filter);
    void clear();
    // Its passes have other properties than before. False when the layer does not have it.
    bool noteChange(const Filter* filter);
    void noteValueChange(uint32_t passId, const std::string& name, const SmartPtr<Property>& property);

    // The two steps of a synchronisation, in this order.
    void handOverValues(VisualLayer& partner);
    void handOverPasses(VisualLayer& partner);

private:
    [[nodiscard]] Filter::Passes getPasses() const;

    System::Listener<FilterChangeCommand*>& filterListener;
    System::Listener<FilterPropertyChangeCommand*>& propertyListener;
    std::vector<SmartPtr<Filter>> filters;
    std::vector<SmartPtr<Filter>> filterChanges;
    std::map<uint32_t, std::unordered_map<std::string, SmartPtr<Property>>> filterPassPropertyChanges;
    Filter::Passes handedOver; // the partner's passes are copies of these
};

} // namespace Mirath::UIEngine
