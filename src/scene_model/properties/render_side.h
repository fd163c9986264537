#pragma once

// Tells the surfaces apart for the twins of properties: each surface draws with twins of its own. Owned by
// what stands between a surface's two sides. Any thread.

#include "core/system/non_copyable.h"

#include <cstdint>

namespace Mirath::EngineModel {

class RenderSide : private System::NonCopyable {
public:
    // Never given twice. `None` is for what no surface has seen yet.
    enum class Id : uint32_t { None };

    RenderSide();
    ~RenderSide();

    [[nodiscard]] Id getId() const { return id; }
    [[nodiscard]] static bool hasEnded(Id side);

private:
    const Id id;
};

} // namespace Mirath::EngineModel
