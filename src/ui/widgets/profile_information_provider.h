#pragma once

// Writes to the log what a surface draws with and which layers it has. UI thread only.

#include "core/logging/module_stream.h"
#include "ui/base/fwd.h"

namespace Mirath::UIEngine {

class ProfileInformationProvider {
public:
    // Bits; others are ignored.
    enum Section : unsigned { GLInfoSection = 1, SurfaceSection = 2 };

    static void dump(const LayersSurface& surface, unsigned flags);
    static void dumpToStream(const LayersSurface& surface, Logging::ModuleStream& stream, unsigned flags);
    // With all below it.
    static void dumpLayer(const WidgetLayer& layer, Logging::ModuleStream& stream, unsigned depth);
};

} // namespace Mirath::UIEngine
