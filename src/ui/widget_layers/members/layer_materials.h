#pragma once

// The materials of a widget layer, and what its partner has yet to hear of them. It keeps the layer among the
// listeners of each. Part of the layer; UI thread only.

#include "core/system/non_copyable.h"
#include "scene_model/properties/material.h"
#include "ui/base/fwd.h"
#include "ui/widget_layers/members/change_code.h"

#include <functional>
#include <vector>

namespace Mirath::UIEngine {

class LayerMaterials : private System::NonCopyable {
public:
    using Listener = System::Listener<EngineModel::MaterialChangeCommand*>;

    struct Change {
        SmartPtr<Material> material;
        ChangeCode code = ChangeCode::Added;
    };

    explicit LayerMaterials(Listener& listener) : listener(listener) {}
    ~LayerMaterials();

    [[nodiscard]] const std::vector<SmartPtr<Material>>& getAll() const { return materials; }

    // False when it was there already; it then counts as changed.
    bool add(const SmartPtr<Material>& material);
    // False when there was none to remove.
    bool removeIf(const std::function<bool(const Material&)>& matches);
    // False when the layer does not have it.
    bool noteChange(const Material* material);

    [[nodiscard]] std::vector<Change> takeChanges();

private:
    void noteRemoval(const SmartPtr<Material>& material);

    Listener& listener;
    std::vector<SmartPtr<Material>> materials;
    std::vector<Change> materialChanges;
};

} // namespace Mirath::UIEngine
