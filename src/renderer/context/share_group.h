#pragma once

// A context's place among those that share their GL objects, which EGL itself does not tell: all that the
// engine makes share with one hidden context, which outlives them. Part of a context; any thread may join,
// leave and ask.

#include "core/system/non_copyable.h"

#include <EGL/egl.h>

#include <cstdint>

namespace Mirath::GraphicsEngine {

class ShareGroupMember : private System::NonCopyable {
public:
    ~ShareGroupMember() { leave(); }

    // Makes the context, to share with `shareContext` or, for EGL_NO_CONTEXT, with the hidden one. Where the
    // driver refuses the latter, it stands alone. EGL_NO_CONTEXT when there is none.
    [[nodiscard]] EGLContext createContext(EGLDisplay display, EGLConfig config, EGLContext shareContext);

    // Equal for contexts that share. A context that the engine did not make is a group of its own.
    [[nodiscard]] static std::uint64_t getGroupOf(EGLContext context);
    // Whether contexts that are yet to come will know the group's objects.
    [[nodiscard]] static bool isLasting(std::uint64_t group);

private:
    friend class HiddenContext;

    void join(EGLContext newContext, EGLContext shareContext);
    void leave();

    EGLContext context = EGL_NO_CONTEXT;
    std::uint64_t group = 0;
};

} // namespace Mirath::GraphicsEngine
