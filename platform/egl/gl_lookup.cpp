/*
 * Finds OpenGL ES functions by name through the lookup that was set last, or through Mesa while
 * none is set.
 */
#include "platform/egl/gl_lookup.h"

#include <atomic>

#include "platform/egl/mesa.h"

namespace platform {

namespace {

std::atomic<GlLookup> lastLookup{nullptr};

} // namespace

void setGlLookup(GlLookup lookup) {
    lastLookup = lookup;
}

GlFunction findGlFunction(const char* name) {
    if (const GlLookup lookup = lastLookup)
        return lookup(name);
    return mesa() ? mesa()->egl.getProcAddress(name) : nullptr;
}

} // namespace platform
