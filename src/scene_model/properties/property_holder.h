#pragma once

// A named set of properties, the base of materials. Entries are few and are searched one by one; whoever
// needs them all walks the holder from begin() to end(). Not locked: its owner serialises access.

#include "scene_model/fwd.h"
#include "scene_model/properties/property_name.h"

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace Mirath::EngineModel {

// For getters that answer by reference.
inline const SmartPtr<Property> EMPTY_PROPERTY;

class PropertyHolder {
public:
    struct Entry {
        PropertyName name;
        SmartPtr<Property> property;

        [[nodiscard]] const std::string& getName() const { return name; }
    };

    PropertyHolder();
    // Copies share the properties, the id and the revision.
    PropertyHolder(const PropertyHolder& source) = default;
    PropertyHolder& operator=(const PropertyHolder& source) = delete;
    virtual ~PropertyHolder() = default;

    // An empty pointer for a name that the holder does not have.
    [[nodiscard]] virtual const SmartPtr<Property>& getProperty(const std::string& name) const;
    [[nodiscard]] virtual const SmartPtr<Property>& getProperty(std::size_t index) const;
    [[nodiscard]] virtual std::size_t getPropertyCount() const { return entries.size(); }
    [[nodiscard]] virtual const std::string& getPropertyName(std::size_t index) const;

    // Replaces the property of that name or appends a new entry.
    virtual bool setProperty(const std::string& name, const SmartPtr<Property>& property);
    // The last entry takes the place of the removed one. False when there was nothing to remove.
    virtual bool removeProperty(const std::string& name);
    virtual bool removeProperty(std::size_t index);
    virtual void clear();

    // For a new copy: puts in each property's place what `exchange` gives for it, and tells nobody.
    template <typename Exchange>
    void exchangeProperties(Exchange exchange) {
        for (Entry& entry : entries)
            entry.property = exchange(entry.property);
    }

    [[nodiscard]] uint32_t getId() const { return id; }

    // Grows whenever the holder has other properties than before. As long as it stays, plain pointers to them
    // hold: the renderer keeps some.
    [[nodiscard]] uint64_t getRevision() const { return revision; }

    [[nodiscard]] std::vector<Entry>::const_iterator begin() const { return entries.begin(); }
    [[nodiscard]] std::vector<Entry>::const_iterator end() const { return entries.end(); }

private:
    void append(const Entry& entry);
    void revise();
    [[nodiscard]] std::size_t find(const std::string& name) const;

    std::vector<Entry> entries;
    uint32_t id;
    uint64_t revision = 0;
};

[[nodiscard]] inline bool operator==(const PropertyHolder& a, const PropertyHolder& b) {
    return a.getId() == b.getId();
}

// Shares the source's property of that name with the target, if the source has one.
void transferProperty(const std::string& name, const PropertyHolder& source, PropertyHolder& target);
// The same, but what the source does not have, the target loses.
void synchronizeProperty(const std::string& name, const PropertyHolder& source, PropertyHolder& target);

} // namespace Mirath::EngineModel
