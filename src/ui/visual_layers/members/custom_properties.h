#pragma once

// The properties of a layer besides its default ones, and what its material has yet to hear of them. Part of
// the layer, under the model lock as it is.

#include "scene_model/properties/property.h"
#include "ui/base/fwd.h"

#include <string>
#include <vector>

namespace Mirath::UIEngine {

class CustomProperties {
public:
    enum class Change : uint8_t { None, Added, Changed, Removed };

    struct Entry {
        std::string name;
        SmartPtr<Property> value; // empty once it is removed
        Change waiting = Change::None;
    };

    // Empty when there is none of that name.
    [[nodiscard]] const SmartPtr<Property>& get(const std::string& name) const;
    // What the material does not have yet stays an addition, whatever its value becomes.
    void set(const std::string& name, const SmartPtr<Property>& value, Change change);

    // `visit` must not change the properties.
    template <typename Visit>
    void forEachWaiting(Visit visit) const {
        for (const Entry& entry : entries) {
            if (entry.waiting != Change::None)
                visit(entry);
        }
    }
    void dropWaiting();

private:
    std::vector<Entry> entries; // few, and each name once
};

} // namespace Mirath::UIEngine
