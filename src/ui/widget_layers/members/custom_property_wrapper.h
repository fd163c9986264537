#pragma once

// The values that animatable properties had after their last plain change of this frame: an implicit
// animation starts there. Slot 0 is the layer's own; another is the id of a filter pass. Part of
// a widget layer; UI thread only.

#include "ui/base/fwd.h"

#include <string>
#include <vector>

namespace Mirath::UIEngine {

class CustomPropertyWrapper {
public:
    // A property of a kind that can't be animated only makes it forget the name.
    void registerPropertyValue(const std::string& name, Property& property, uint32_t slot);
    // The same for a new value of the same property. What changes in one frame mostly does in the next, so
    // its clone is kept for that when the value is forgotten.
    void updatePropertyValue(const std::string& name, Property& property);
    // Empty when none is remembered.
    [[nodiscard]] const SmartPtr<Property>& find(const std::string& name, uint32_t slot) const;

    [[nodiscard]] const void* getBusyMemory() const { return values.data(); }

    void erase(const std::string& name, uint32_t slot);
    void eraseSlot(uint32_t slot);
    void forgetOwn();
    void eraseAllButOwn();

private:
    struct Value {
        uint32_t slot = 0;
        std::string name;
        SmartPtr<Property> clone;
        bool isReused = false;
        bool isForgotten = false;
    };

    std::vector<Value> values; // a frame's few
};

} // namespace Mirath::UIEngine
