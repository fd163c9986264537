#pragma once

// An engine object that the application makes and fills, with a count of what it takes. Java's proxy of it
// owns it, or whatever else has it. One thread at a time.

#include "core/system/native_memory.h"

namespace Qenx {

template <typename Object>
class Counted final : public Object {
public:
    using Object::Object;

    // Does nothing for one that the engine has made.
    static void setMemory(Object& object, std::uint64_t bytes) {
        if (auto* const counted = dynamic_cast<Counted*>(&object))
            counted->memory.set(std::int64_t(bytes));
    }

private:
    Mirath::System::NativeMemory memory;
};

} // namespace Qenx
