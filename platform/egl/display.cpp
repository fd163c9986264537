/*
 * Keeps the count of initialisations and the tables of live contexts and surfaces behind one
 * mutex. A handle is valid for as long as it is in its table. Removal takes it out under the lock,
 * while surfaces and leftover contexts are destroyed after the lock is released.
 */
#include "platform/egl/display.h"

#include <utility>

namespace platform {

Display& Display::instance() {
    // Never destroyed: threads may draw until the process is gone.
    static auto* const display = new Display;
    return *display;
}

bool Display::initialize() {
    if (!mesa())
        return false;
    std::lock_guard lock(mutex);
    ++initialisations;
    return true;
}

void Display::terminate() {
    std::unordered_set<EGLContext> leftContexts;
    std::unordered_map<EGLSurface, std::shared_ptr<Surface>> leftSurfaces;
    {
        std::lock_guard lock(mutex);
        // Two initialisations need two calls: the count goes from 2 to 1 and returns, then from 1
        // to 0 and goes on. The first test keeps a surplus call from making it negative.
        if (initialisations == 0 || --initialisations > 0)
            return;
        // Emptied under the lock, so no thread can find a handle whose context is about to be
        // destroyed.
        leftContexts.swap(contexts);
        leftSurfaces.swap(surfaces);
    }
    // What a thread has bound lives on until it binds something else.
    for (EGLContext context : leftContexts)
        mesa()->egl.destroyContext(mesa()->display, context);
}

bool Display::isInitialized() const {
    std::lock_guard lock(mutex);
    return initialisations > 0;
}

void Display::addContext(EGLContext context) {
    std::lock_guard lock(mutex);
    contexts.insert(context);
}

bool Display::hasContext(EGLContext context) const {
    std::lock_guard lock(mutex);
    return contexts.contains(context);
}

bool Display::removeContext(EGLContext context) {
    std::lock_guard lock(mutex);
    return contexts.erase(context) > 0;
}

EGLSurface Display::addSurface(std::shared_ptr<Surface> surface) {
    std::lock_guard lock(mutex);
    // Read before the move empties the pointer. The handle is the object's address, unique for as
    // long as the table holds its share.
    const EGLSurface handle = surface.get();
    surfaces.emplace(handle, std::move(surface));
    return handle;
}

std::shared_ptr<Surface> Display::findSurface(EGLSurface handle) const {
    std::lock_guard lock(mutex);
    const auto found = surfaces.find(handle);
    return found == surfaces.end() ? nullptr : found->second;
}

bool Display::removeSurface(EGLSurface handle) {
    std::shared_ptr<Surface> removed; // destroyed without the lock
    std::lock_guard lock(mutex);
    const auto found = surfaces.find(handle);
    if (found == surfaces.end())
        return false;
    removed = std::move(found->second);
    surfaces.erase(found);
    return true;
}

} // namespace platform
