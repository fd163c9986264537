#pragma once

// The named properties of a widget layer, and what happened to them since the last synchronisation. The
// built-in ones come first, and are plain values until somebody asks for their objects. It keeps the layer
// among the listeners of each object for as long as it is used. Part of the layer; UI thread only.

#include "core/system/listener.h"
#include "core/system/non_copyable.h"
#include "scene_model/properties/property_holder.h"
#include "ui/base/layer_values.h"
#include "ui/widget_layers/members/change_code.h"

#include <forward_list>
#include <string>
#include <utility>
#include <vector>

namespace Mirath::UIEngine {

class LayerPropertyList : private System::NonCopyable {
public:
    struct Change {
        std::string name;
        SmartPtr<Property> property; // empty when it was removed
        ChangeCode code = ChangeCode::Added;
    };

    explicit LayerPropertyList(System::Listener<Property*>& listener) : listener(listener) {}
    ~LayerPropertyList() { clear(); }

    // Before any other property is added.
    void addImageValues() { builtInCount = LayerValue::countOfImageLayers; }

    // The size for an unknown name.
    [[nodiscard]] std::size_t indexOf(const std::string& name) const;
    [[nodiscard]] std::size_t size() const { return builtInCount + others.size(); }
    // These throw for an index beyond the end. An empty pointer for a plain value.
    [[nodiscard]] const std::string& getName(std::size_t index) const;
    [[nodiscard]] const SmartPtr<Property>& getObject(std::size_t index) const;
    // Whether any object has ever had two names.
    [[nodiscard]] bool mayHaveAliases() const { return hadAliases; }

    [[nodiscard]] bool isPlain(std::size_t index) const {
        return index < builtInCount && (plain & LayerValue::bitOf(uint32_t(index))) != 0;
    }
    [[nodiscard]] const LayerValues& getValues() const { return values; }
    template <auto member>
    void setValue(const LayerValue::TypeOf<member>& value) {
        values.*member = value;
        changedValues |= LayerValue::bitOf(LayerValue::placeOf<member>);
    }
    // From now on the value lives in an object. True when the partner has yet to get it.
    bool makeObject(std::size_t index);
    // The places of the values that were set since the last call, also where they have become objects.
    [[nodiscard]] uint32_t takeChangedValues() { return std::exchange(changedValues, 0); }
    // Those of them that are to be handed over as they are.
    [[nodiscard]] uint32_t findPlain(uint32_t changed) const {
        return changed & plain & (LayerValue::bitOf(builtInCount) - 1) &
               ~LayerValue::bitOf(LayerValue::batchingGroup);
    }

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
    [[nodiscard]] bool hasChanged(const std::string& name) const;
    void clearChanges();
    [[nodiscard]] const void* getBusyMemory() const { return propertyChanges.data(); }

private:
    using Entry = EngineModel::PropertyHolder::Entry;

    [[nodiscard]] SmartPtr<Property>* findObject(std::size_t index);
    [[nodiscard]] bool holds(const Property& property) const;
    [[nodiscard]] Change* findChange(const std::string& name);
    void note(const std::string& name, const SmartPtr<Property>& property, ChangeCode code);
    void listen(Property& property);
    void stopListeningIfUnused(Property& property);

    System::Listener<Property*>& listener;
    LayerValues values;
    uint32_t plain = ~0U;
    uint32_t changedValues = ~0U;
    uint32_t builtInCount = LayerValue::countOfOthers;
    bool hadAliases = false;
    std::forward_list<std::pair<std::size_t, SmartPtr<Property>>> builtIn; // those that are objects
    std::vector<Entry> others;                                             // in the order of their coming
    std::vector<Change> propertyChanges;                                   // one for each name at most
    std::vector<SmartPtr<Property>> otherUses;
};

// What a built-in property is while nobody has replaced it.
[[nodiscard]] SmartPtr<Property> makeBuiltInProperty(uint32_t place, const LayerValues& values);

} // namespace Mirath::UIEngine
