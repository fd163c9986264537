/*
 * Lends a separate GL context to the calling thread: Use remembers the thread's binding, switches
 * to the private context and restores the binding at its end.
 */
#include "platform/egl/private_context.h"

namespace platform {

Binding Binding::current() {
    const EglFunctions& egl = mesa()->egl;
    return {egl.getCurrentContext(), egl.getCurrentSurface(EGL_DRAW), egl.getCurrentSurface(EGL_READ)};
}

bool Binding::bind() const {
    return mesa()->egl.makeCurrent(mesa()->display, draw, read, context);
}

PrivateContext::PrivateContext(EGLConfig config) {
    const EGLint attributes[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    context = mesa()->egl.createContext(mesa()->display, config, EGL_NO_CONTEXT, attributes);
}

PrivateContext::~PrivateContext() {
    mesa()->egl.destroyContext(mesa()->display, context);
}

// The binding is read before the lock is taken, and glFinish needs a context to act on.
PrivateContext::Use::Use(PrivateContext& owner, EGLSurface surface)
    : before(Binding::current()), owner(owner), lock(owner.mutex) {
    if (before.context)
        mesa()->gl.glFinish();
    moveTo(surface);
}

// The lock is released after this body, so the context is unbound before another thread can bind
// it.
PrivateContext::Use::~Use() {
    mesa()->gl.glFinish();
    before.bind();
}

void PrivateContext::Use::moveTo(EGLSurface surface) {
    Binding{owner.context, surface, surface}.bind();
}

} // namespace platform
