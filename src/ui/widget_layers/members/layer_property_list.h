#pragma once

// The named properties of a widget layer, and what happened to them since the last synchronisation. It keeps
// the layer among the listeners of each for as long as it is used. Part of the layer; UI thread only.

#include "core/system/listener.h"
#include "core/system/non_copyable.h"
#include "scene_model/properties/property_holder.h"
#include "ui/base/fwd.h"
#include "ui/widget_layers/members/change_code.h"

#include <string>
#include <vector>

namespace Mirath::UIEngine {

class LayerPropertyList : private System::NonCopyable {
public:
    using Entry = EngineModel::PropertyHolder::Entry;

    struct Change {
        std::string name;
        SmartPtr<Property> property; // empty when it was removed
        ChangeCode code = ChangeCode::Added;
    };

    explicit LayerPropertyList(System::Listener<Property*>& listener) : listener(listener) {}
    ~LayerPropertyList() { clear(); }

    // An empty pointer for an unknown name.
    [[nodiscard]] const SmartPtr<Property>& find(const std::string& name) const;
    // The size for an unknown name.
    [[nodiscard]] std::size_t indexOf(const std::string& name) const;
    // Throws for an index beyond the end.
    [[nodiscard]] const Entry& at(std::size_t index) const;
    [[nodiscard]] std::size_t size() const { return properties.size(); }

    // Whether any object has ever had two names.
    [[nodiscard]] bool mayHaveAliases() const { return hadAliases; }

    // False when the name had this very object.
    bool set(const std::string& name, const SmartPtr<Property>& property);
    void remove(std::size_t index);
    void clear();
    void noteValueChange(const std::string& name, const SmartPtr<Property>& property) {
        note(name, property, ChangeCode::Changed);
    }

    // Uses that are not in the list, as an image layer's texture is. They come in pairs.
    void addUse(const SmartPtr<Property>& property);
    void removeUse(const SmartPtr<Property>& property);

    [[nodiscard]] const std::vector<Change>& getChanges() const { return propertyChanges; }
    void clearChanges();
    [[nodiscard]] const void* getBusyMemory() const { return propertyChanges.data(); }

private:
    [[nodiscard]] Change* findChange(const std::string& name);
    void note(const std::string& name, const SmartPtr<Property>& property, ChangeCode code);
    void listen(Property& property);
    void stopListeningIfUnused(Property& property);

    System::Listener<Property*>& listener;
    std::vector<Entry> properties;       // in the order of their coming
    std::vector<Change> propertyChanges; // one for each name at most
    bool hadAliases = false;
    std::vector<SmartPtr<Property>> otherUses;
};

} // namespace Mirath::UIEngine
