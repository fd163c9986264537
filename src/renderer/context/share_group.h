#pragma once

// A context's place among those that share their GL objects, which EGL itself does not tell. Part of a
// context; any thread may join, leave and ask.

#include "core/system/non_copyable.h"

#include <EGL/egl.h>

#include <cstdint>

namespace Mirath::GraphicsEngine {

class ShareGroupMember : private System::NonCopyable {
public:
    ~ShareGroupMember() { leave(); }

    // `newContext` was made to share with `shareContext`, or with none for EGL_NO_CONTEXT.
    void join(EGLContext newContext, EGLContext shareContext);

    // Equal for contexts that share. A context that the engine did not make is a group of its own.
    [[nodiscard]] static std::uint64_t getGroupOf(EGLContext context);

private:
    void leave();

    EGLContext context = EGL_NO_CONTEXT;
    std::uint64_t group = 0;
};

} // namespace Mirath::GraphicsEngine
