#pragma once

// The filters of a widget layer. It keeps the layer among the listeners of each. Part of the layer; UI thread
// only.

#include "core/system/non_copyable.h"
#include "ui/visual_layers/filter.h"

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

    void handOver(VisualLayer& partner) const;
    // For a partner that has come from another surface with copies of all of them.
    void exchangeTwins(VisualLayer& partner) const;

private:
    [[nodiscard]] Filter::Passes getPasses() const;

    System::Listener<FilterChangeCommand*>& filterListener;
    System::Listener<FilterPropertyChangeCommand*>& propertyListener;
    std::vector<SmartPtr<Filter>> filters;
};

} // namespace Mirath::UIEngine
