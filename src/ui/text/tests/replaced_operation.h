#pragma once

// Replaces one operation of the process's Skia table for the length of a scope.

#include "ui/text/bridges/skia_interface.h"

#include <type_traits>
#include <utility>

namespace Mirath::UIEngine {

template <typename Operation>
class ReplacedOperation {
public:
    ReplacedOperation(Operation Skia::SkiaInterface::*member, std::type_identity_t<Operation> replacement)
        : slot(const_cast<Skia::SkiaInterface*>(Skia::getSkiaInterface())->*member),
          original(std::exchange(slot, replacement)) {}
    ~ReplacedOperation() { slot = original; }

private:
    Operation& slot;
    const Operation original;
};

} // namespace Mirath::UIEngine
