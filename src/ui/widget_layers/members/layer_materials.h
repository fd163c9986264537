#pragma once

// The materials of a widget layer. It keeps the layer among the listeners of each. Part of the layer; UI
// thread only.

#include "core/system/non_copyable.h"
#include "scene_model/properties/material.h"
#include "ui/base/fwd.h"

#include <functional>
#include <vector>

namespace Mirath::UIEngine {

class LayerMaterials : private System::NonCopyable {
public:
    using Listener = System::Listener<EngineModel::MaterialChangeCommand*>;

    explicit LayerMaterials(Listener& listener) : listener(listener) {}
    ~LayerMaterials();

    [[nodiscard]] const std::vector<SmartPtr<Material>>& getAll() const { return materials; }

    // Does nothing when it is there already.
    void add(const SmartPtr<Material>& material);
    // False when there was none to remove.
    bool removeIf(const std::function<bool(const Material&)>& matches);

    void handOver(VisualLayer& partner) const;
    // For a partner that has come from another surface with copies of all of them.
    void exchangeTwins(VisualLayer& partner) const;

private:
    Listener& listener;
    std::vector<SmartPtr<Material>> materials;
};

} // namespace Mirath::UIEngine
