#pragma once

// Filters and their passes: handles that share the engine's objects with the layers that use them. UI thread
// only.

#include "api/render/handles.h"
#include "ui/visual_layers/filter.h"

#include <cstdint>

namespace Qenx {

class FilterPass : public HandleOf<Mirath::UIEngine::FilterPass> {
public:
    // For an empty pointer a new pass without alpha blending.
    explicit FilterPass(const SmartPtr<Native>& pass)
        : HandleOf(pass ? makeHandle(pass) : makeHandleOfNew<Native>(false)) {}
};

class Filter : public HandleOf<Mirath::UIEngine::Filter> {
public:
    // For an empty pointer a new filter without passes.
    explicit Filter(const SmartPtr<Native>& filter)
        : HandleOf(filter ? makeHandle(filter) : makeHandleOfNew<Native>()) {}
};

// By it an animation finds the pass among those of a layer. 0 for an empty handle.
[[nodiscard]] inline std::uint32_t getFilterPassId(const FilterPass& pass) {
    return pass.get() != nullptr ? requireNative<Mirath::UIEngine::FilterPass>(pass).getId() : 0;
}

} // namespace Qenx
