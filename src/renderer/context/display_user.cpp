/*
 * Counts the display's users across the process under one mutex, with at most one share per
 * object.
 */
#include "renderer/context/display_user.h"

#include "core/runtime/mutex.h"

#include <utility>

namespace Mirath::GraphicsEngine {

namespace {

// Never destroyed, since contexts may end while the process exits.
struct Users {
    Runtime::Mutex mutex;
    int count = 0;
};

Users& getUsers() {
    static Users& users = *new Users;
    return users;
}

} // namespace

bool DisplayUser::join(EGLDisplay defaultDisplay) {
    if (display != EGL_NO_DISPLAY)
        return true;
    Users& users = getUsers();
    Runtime::LockGuard guard(users.mutex);
    // The count rises only after EGL has succeeded, so a failed join leaves nothing to undo.
    if (users.count == 0 && eglInitialize(defaultDisplay, nullptr, nullptr) == EGL_FALSE)
        return false;
    ++users.count;
    display = defaultDisplay;
    return true;
}

bool DisplayUser::leave() {
    if (display == EGL_NO_DISPLAY)
        return true;
    Users& users = getUsers();
    Runtime::LockGuard guard(users.mutex);
    const EGLDisplay left = std::exchange(display, EGL_NO_DISPLAY);
    // With two users the first leave gets to 1 and skips EGL; the second gets to 0 and terminates.
    return --users.count > 0 || eglTerminate(left) == EGL_TRUE;
}

} // namespace Mirath::GraphicsEngine
