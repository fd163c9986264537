#pragma once

// Filters and their passes: handles that share the engine's objects with the layers that use them. UI thread
// only.

#include "api/render/material.h"
#include "ui/visual_layers/filter.h"

#include <cstddef>
#include <cstdint>

namespace Qenx {

class FilterPass : public MaterialOf<UIEngine::FilterPass> {
public:
    explicit FilterPass(bool alphaBlending = false) : MaterialOf(makeHandleOfNew<Native>(alphaBlending)) {}
    // For an empty pointer a new pass without alpha blending.
    explicit FilterPass(const SmartPtr<Native>& pass)
        : MaterialOf(pass ? makeHandle(pass) : makeHandleOfNew<Native>(false)) {}

    void setAlphaBlendingEnabled(bool enabled) { native().setAlphaBlendingEnabled(enabled); }
    [[nodiscard]] bool isAlphaBlendingEnabled() const { return native().isAlphaBlendingEnabled(); }
    void setMipmapGeneration(bool enabled) { native().setMipmapGeneration(enabled); }
    [[nodiscard]] bool isMipmapGenerationEnabled() const { return native().isMipmapGenerationEnabled(); }
    void setStaticContentEnabled(bool enabled) { native().setStaticContentEnabled(enabled); }
    [[nodiscard]] bool isStaticContentEnabled() const { return native().isStaticContentEnabled(); }
};

class Filter : public HandleOf<UIEngine::Filter> {
public:
    Filter() : HandleOf(makeHandleOfNew<Native>()) {}
    // For an empty pointer a new filter without passes.
    explicit Filter(const SmartPtr<Native>& filter)
        : HandleOf(filter ? makeHandle(filter) : makeHandleOfNew<Native>()) {}

    void addFilterPass(const FilterPass& pass) {
        native().addFilterPass(toNative<UIEngine::FilterPass>(pass));
    }
    void removeFilterPass(const FilterPass& pass) {
        native().removeFilterPass(toNative<UIEngine::FilterPass>(pass));
    }
    void removeFilterPass(std::uint32_t index) { native().removeFilterPass(std::size_t(index)); }
    [[nodiscard]] FilterPass getFilterPass(std::uint32_t index) const {
        return FilterPass(native().getFilterPass(index));
    }
    [[nodiscard]] std::uint32_t getFilterPassCount() const { return native().getFilterPassCount(); }
    // All clones of one filter are one object, which each call fills anew.
    [[nodiscard]] Filter clone() const { return Filter(native().getEditableCopy()); }
};

// By it an animation finds the pass among those of a layer. 0 for an empty handle.
[[nodiscard]] inline std::uint32_t getFilterPassId(const FilterPass& pass) {
    return pass.get() != nullptr ? requireNative<Mirath::UIEngine::FilterPass>(pass).getId() : 0;
}

} // namespace Qenx
