#pragma once

// A renderer's part in the caches of the objects that OpenGL ES shares: textures, buffers and what is
// attached to targets. They belong to a group of contexts and outlive the renderer that made them. Part of
// the renderer, whose context is current.

#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"
#include "renderer/caches/cache_registry.h"

#include <cstdint>

namespace Mirath::GraphicsEngine {

class SharedCaches : private System::NonCopyable {
public:
    // Joins the group of the current context.
    void join();
    // Ends the caches if no other context will ever know them.
    void leave(RenderOpenGL& render);

    [[nodiscard]] const System::SmartPtr<CacheRegistry>& getRegistry() const { return registry; }

private:
    std::uint64_t group = 0;
    System::SmartPtr<CacheRegistry> registry{new CacheRegistry};
    bool joined = false;
};

} // namespace Mirath::GraphicsEngine
