#pragma once

// A context's share in the process's EGL display. EGL counts no users: whoever terminates the display ends
// the contexts of all others. So only the first user initialises it and only the last one terminates it. Part
// of a context; any thread may take and give up its share.

#include "core/system/non_copyable.h"

#include <EGL/egl.h>

namespace Mirath::GraphicsEngine {

class DisplayUser : private System::NonCopyable {
public:
    ~DisplayUser() { (void)leave(); }

    // False when the display can't be initialised.
    [[nodiscard]] bool join(EGLDisplay defaultDisplay);
    // False when the display was to be terminated and EGL refused.
    [[nodiscard]] bool leave();

private:
    EGLDisplay display = EGL_NO_DISPLAY; // set while this is a user
};

} // namespace Mirath::GraphicsEngine
