/*
 * Keeps one cache registry for each share group in a process-wide map and counts the renderers
 * that joined. join swaps the member's private registry for the group's, and leave closes it with
 * the last renderer unless the group is lasting.
 */
#include "renderer/caches/shared_caches.h"

#include "renderer/context/share_group.h"

#include <map>

namespace Mirath::GraphicsEngine {

namespace {

struct Group {
    System::SmartPtr<CacheRegistry> registry{new CacheRegistry};
    int renderers = 0;
};

// Never destroyed, since renderers may end while the process exits.
struct Groups {
    Runtime::FastMutex mutex;
    std::map<std::uint64_t, Group> all;
};

Groups& getGroups() {
    static Groups& groups = *new Groups;
    return groups;
}

} // namespace

void SharedCaches::join() {
    Groups& groups = getGroups();
    const Runtime::LockGuard lock(groups.mutex);
    group = ShareGroupMember::getGroupOf(eglGetCurrentContext());
    Group& joinedGroup = groups.all[group];
    ++joinedGroup.renderers;
    registry = joinedGroup.registry;
    joined = true;
}

void SharedCaches::leave(RenderOpenGL& render) {
    // A renderer that never joined still has its private registry, so it closes that itself.
    bool isLast = true;
    if (joined) {
        Groups& groups = getGroups();
        const Runtime::LockGuard lock(groups.mutex);
        const auto left = groups.all.find(group);
        // The count drops first, whatever isLasting says. With two renderers, the first to leave
        // gets 1 and is not last, the second gets 0.
        isLast = --left->second.renderers == 0 && !ShareGroupMember::isLasting(group);
        if (isLast)
            groups.all.erase(left);
    }
    if (isLast) {
        // The member still holds the registry after the erase, so closing it needs no lock on the
        // groups.
        registry->close(render);
    } else {
        (void)registry->beginFrame(render); // frames of others have to know that it deletes
        registry->killDeadCaches(render);
    }
    registry->leave(render);
}

} // namespace Mirath::GraphicsEngine
