#include "renderer/context/share_group.h"

#include "core/runtime/fast_mutex.h"

#include <algorithm>
#include <vector>

namespace Mirath::GraphicsEngine {

namespace {

// Never destroyed, since contexts may end while the process exits.
struct Members {
    Runtime::FastMutex mutex;
    std::vector<const ShareGroupMember*>
        all;                     // the newest last: it may have the address of a context that is ending
    std::uint64_t lastGroup = 0; // counts far below the addresses that name foreign groups
};

Members& getMembers() {
    static Members& members = *new Members;
    return members;
}

} // namespace

void ShareGroupMember::join(EGLContext newContext, EGLContext shareContext) {
    leave();
    const std::uint64_t shared = getGroupOf(shareContext);
    Members& members = getMembers();
    const Runtime::LockGuard lock(members.mutex);
    context = newContext;
    group = shareContext != EGL_NO_CONTEXT ? shared : ++members.lastGroup;
    members.all.push_back(this);
}

void ShareGroupMember::leave() {
    Members& members = getMembers();
    const Runtime::LockGuard lock(members.mutex);
    std::erase(members.all, this);
}

std::uint64_t ShareGroupMember::getGroupOf(EGLContext context) {
    Members& members = getMembers();
    const Runtime::LockGuard lock(members.mutex);
    const auto member =
        std::find_if(members.all.rbegin(), members.all.rend(),
                     [context](const ShareGroupMember* one) { return one->context == context; });
    return member != members.all.rend() ? (*member)->group : reinterpret_cast<std::uintptr_t>(context);
}

} // namespace Mirath::GraphicsEngine
