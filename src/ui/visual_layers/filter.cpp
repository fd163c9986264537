/*
 * Keeps the ordered passes of a filter and tells listeners what happens to them. The filter
 * listens to each pass from its adding until its removal or the filter's own end, and forwards the
 * pass's property changes with the filter named as well.
 */
#include "ui/visual_layers/filter.h"

#include "scene_model/properties/render_state_properties.h"
#include "scene_model/textures/texture_property.h"
#include "ui/base/exception.h"
#include "ui/base/layer_property_names.h"

#include <algorithm>

namespace Mirath::UIEngine {

namespace {

// Blending is itself a property, so the copy starts without it and gets it in the loop if the
// source has it. The two flags are not properties and have to be carried over one by one.
SmartPtr<FilterPass> makeIndependentCopy(const FilterPass& source) {
    SmartPtr<FilterPass> copy(new FilterPass(false));
    copy->setMipmapGeneration(source.isMipmapGenerationEnabled());
    copy->setStaticContentEnabled(source.isStaticContentEnabled());
    for (const auto& [name, property] : source) {
        const bool shared =
            !property->isCopyable() || dynamic_cast<EngineModel::TextureProperty*>(property.get()) != nullptr;
        copy->setProperty(name, shared ? property : property->clone());
    }
    return copy;
}

} // namespace

void FilterPass::setAlphaBlendingEnabled(bool enabled) {
    if (enabled)
        setProperty(PROPERTY_NAME_ALPHA_BLEND, SmartPtr<Property>(new EngineModel::AlphaBlendProperty));
    else
        removeProperty(PROPERTY_NAME_ALPHA_BLEND);
}

bool FilterPass::isAlphaBlendingEnabled() const {
    return static_cast<bool>(getProperty(PROPERTY_NAME_ALPHA_BLEND));
}

FilterPass& FilterPass::setMipmapGeneration(bool enabled) {
    mipmapGeneration = enabled;
    return *this;
}

FilterPass& FilterPass::setStaticContentEnabled(bool enabled) {
    staticContent = enabled;
    return *this;
}

// Passes are shared and may outlive the filter; one that kept this listener would notify a
// destroyed object.
Filter::~Filter() {
    for (const SmartPtr<FilterPass>& pass : passes)
        pass->removeListener(this);
}

void Filter::addFilterPass(const SmartPtr<FilterPass>& pass) {
    if (!pass || std::ranges::count(passes, pass) != 0)
        return;
    passes.push_back(pass);
    pass->addListener(this);
    announce(*pass, FilterChangeCommand::PassAdded);
}

// By value, because callers hand in an element of `passes` itself, and a reference to it would
// point into the vector while that is being erased from.
void Filter::removeFilterPass(SmartPtr<FilterPass> pass) {
    if (!pass || std::ranges::count(passes, pass) == 0)
        return;
    // Told while the pass is still in the list; an added one is told once it is in, so listeners
    // find it there both times.
    announce(*pass, FilterChangeCommand::PassRemoved);
    pass->removeListener(this);
    std::erase(passes, pass);
}

void Filter::removeFilterPass(std::size_t index) {
    if (index < passes.size())
        removeFilterPass(passes[index]);
}

SmartPtr<FilterPass> Filter::getFilterPass(std::size_t index) const {
    if (index >= passes.size())
        throw Exception("You are trying to get filter pass with wrong position");
    return passes[index];
}

// Pass by pass, since layers may be showing the copy.
SmartPtr<Filter> Filter::getEditableCopy() {
    if (!editableCopy)
        editableCopy.reset(new Filter);
    // The object outlives the call, so edits made to it since the last one are dropped here.
    while (!editableCopy->passes.empty())
        editableCopy->removeFilterPass(editableCopy->passes.back());
    for (const SmartPtr<FilterPass>& pass : passes)
        editableCopy->addFilterPass(makeIndependentCopy(*pass));
    return editableCopy;
}

void Filter::onNotify(EngineModel::MaterialChangeCommand* change) {
    ListenerHolder<FilterPropertyChangeCommand*>::forEachListener([&](auto& listener) {
        // Built anew for each listener, since the pointer lets a listener change it.
        FilterPropertyChangeCommand command{this, change->material, change->property, change->changeType};
        listener.onNotify(&command);
    });
}

void Filter::announce(FilterPass& pass, uint32_t code) {
    ListenerHolder<FilterChangeCommand*>::forEachListener([&](auto& listener) {
        FilterChangeCommand command{this, &pass, code};
        listener.onNotify(&command);
    });
}

} // namespace Mirath::UIEngine
