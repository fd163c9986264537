#pragma once

// A filter is a list of passes; each is a material whose program reads the picture so far from "QETexture".
// Applications and widget layers share them on the UI thread; visual layers get copies of the passes.

#include "scene_model/properties/material.h"
#include "ui/base/fwd.h"

#include <vector>

namespace Mirath::UIEngine {

// What the frame buffers of a layer's filters have besides colour.
struct FilterOptions {
    enum Code : uint32_t { Depth = 0, Stencil = 1, DepthAndStencil = 2, None = 3 };
};

class FilterPass : public Material {
public:
    explicit FilterPass(bool alphaBlending) { setAlphaBlendingEnabled(alphaBlending); }

    void setAlphaBlendingEnabled(bool enabled);
    [[nodiscard]] bool isAlphaBlendingEnabled() const;

    // These two concern the picture of the layer's content, so only those of the first pass count.
    FilterPass& setMipmapGeneration(bool enabled);
    [[nodiscard]] bool isMipmapGenerationEnabled() const { return mipmapGeneration; }
    FilterPass& setStaticContentEnabled(bool enabled);
    [[nodiscard]] bool isStaticContentEnabled() const { return staticContent; }

private:
    bool mipmapGeneration = false;
    bool staticContent = false;
};

// Commands live only for the call that they are handed to.
struct FilterChangeCommand {
    enum Code : uint32_t { PassAdded = 0, PassRemoved = 2 };

    Filter* filter = nullptr;
    FilterPass* pass = nullptr;
    uint32_t command = PassAdded;
};

struct FilterPropertyChangeCommand {
    Filter* filter = nullptr;
    Material* material = nullptr; // the pass
    Property* property = nullptr;
    uint32_t change = 0; // a MaterialChangeCommand::ChangeType
};

class Filter : public System::Listener<EngineModel::MaterialChangeCommand*>,
               public System::ListenerHolder<FilterChangeCommand*>,
               public System::ListenerHolder<FilterPropertyChangeCommand*> {
public:
    using Passes = std::vector<SmartPtr<FilterPass>>;

    Filter() = default;
    Filter(const Filter&) = delete;
    Filter& operator=(const Filter&) = delete;
    ~Filter() override;

    using System::ListenerHolder<FilterChangeCommand*>::addListener;
    using System::ListenerHolder<FilterChangeCommand*>::removeListener;
    using System::ListenerHolder<FilterPropertyChangeCommand*>::addListener;
    using System::ListenerHolder<FilterPropertyChangeCommand*>::removeListener;

    // These ignore what they cannot do: no pass, one that is there already, one that is not there.
    void addFilterPass(const SmartPtr<FilterPass>& pass);
    void removeFilterPass(SmartPtr<FilterPass> pass);
    void removeFilterPass(std::size_t index);

    [[nodiscard]] SmartPtr<FilterPass> getFilterPass(std::size_t index) const;
    [[nodiscard]] std::size_t getFilterPassCount() const { return passes.size(); }
    [[nodiscard]] Passes::const_iterator begin() const { return passes.begin(); }
    [[nodiscard]] Passes::const_iterator end() const { return passes.end(); }

    // One object, filled with new copies of the passes at each call. They share only textures and what is not
    // copyable, so changing them changes neither this filter nor what the thread that draws reads.
    [[nodiscard]] SmartPtr<Filter> getEditableCopy();

    void onNotify(EngineModel::MaterialChangeCommand* command) override;

private:
    void announce(FilterPass& pass, uint32_t command);

    Passes passes;
    SmartPtr<Filter> editableCopy;
};

} // namespace Mirath::UIEngine
