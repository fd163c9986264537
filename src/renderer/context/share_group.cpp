/*
 * Creates contexts that share their GL objects and records which group each belongs to.
 * createContext() picks the context to share with, then join() enters the member in a process-wide
 * list with its group number. getGroupOf() searches that list, and isLasting() compares a group
 * with that of the hidden context. The list and the hidden context have a mutex each; where both
 * are held, the hidden context's is taken first.
 */
#include "renderer/context/share_group.h"

#include "core/logging/log_always.h"
#include "core/runtime/fast_mutex.h"
#include "renderer/context/display_user.h"

#include <algorithm>
#include <atomic>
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

constexpr EGLint contextAttributes[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};

} // namespace

// Never current and never destroyed, like the display that it uses.
class HiddenContext {
public:
    static HiddenContext& getInstance() {
        static HiddenContext& instance = *new HiddenContext;
        return instance;
    }

    // Made for the first context that asks. EGL_NO_CONTEXT if that fails.
    EGLContext get(EGLDisplay display, EGLConfig config) {
        // Held while the context is made, so that two first callers don't make two. After a
        // failure the next caller tries again.
        const Runtime::LockGuard lock(mutex);
        if (context == EGL_NO_CONTEXT && displayUser.join(display)) {
            // The first caller's config decides for the whole process. A later context whose
            // config doesn't fit it takes the second try in createContext().
            context = eglCreateContext(display, config, EGL_NO_CONTEXT, contextAttributes);
            if (context != EGL_NO_CONTEXT)
                member.join(context, EGL_NO_CONTEXT);
        }
        return context;
    }

    [[nodiscard]] std::uint64_t getGroup() {
        const Runtime::LockGuard lock(mutex);
        // Still 0 while there is no hidden context; the numbers that join() gives start at 1.
        return member.group;
    }

private:
    Runtime::FastMutex mutex;
    DisplayUser displayUser;
    ShareGroupMember member;
    EGLContext context = EGL_NO_CONTEXT;
};

EGLContext ShareGroupMember::createContext(EGLDisplay display, EGLConfig config, EGLContext shareContext) {
    const bool isChosen = shareContext != EGL_NO_CONTEXT;
    EGLContext shared = isChosen ? shareContext : HiddenContext::getInstance().get(display, config);
    EGLContext created = eglCreateContext(display, config, shared, contextAttributes);
    // A context that the caller chose is not replaced: if the driver refuses it, the result is
    // EGL_NO_CONTEXT. Just the hidden one is given up for a second try.
    if (created == EGL_NO_CONTEXT && !isChosen && shared != EGL_NO_CONTEXT) {
        shared = EGL_NO_CONTEXT;
        created = eglCreateContext(display, config, shared, contextAttributes);
        static std::atomic<bool> isReported = false;
        // The exchange lets one thread report, once per process. It isn't reached when the second
        // try fails too.
        if (created != EGL_NO_CONTEXT && !isReported.exchange(true))
            Logging::logAlways(Logging::Priority::Warning, "Core",
                               "A surface can't share textures and meshes with the others: its context has a "
                               "configuration of another kind");
    }
    if (created != EGL_NO_CONTEXT)
        join(created, shared);
    return created;
}

bool ShareGroupMember::isLasting(std::uint64_t group) {
    return group == HiddenContext::getInstance().getGroup();
}

void ShareGroupMember::join(EGLContext newContext, EGLContext shareContext) {
    // Taken out before it goes in again, so that a member is listed once and moves to the end as
    // the newest.
    leave();
    // getGroupOf() takes the mutex itself, so it runs before the lock below.
    const std::uint64_t shared = getGroupOf(shareContext);
    Members& members = getMembers();
    const Runtime::LockGuard lock(members.mutex);
    context = newContext;
    // If a first context gets group 1, one that shares with it gets 1 too, and the next that
    // shares with nothing gets 2.
    group = shareContext != EGL_NO_CONTEXT ? shared : ++members.lastGroup;
    members.all.push_back(this);
}

void ShareGroupMember::leave() {
    Members& members = getMembers();
    const Runtime::LockGuard lock(members.mutex);
    // Does nothing for a member that never joined, as when the creation of its context failed.
    std::erase(members.all, this);
}

std::uint64_t ShareGroupMember::getGroupOf(EGLContext context) {
    Members& members = getMembers();
    const Runtime::LockGuard lock(members.mutex);
    const auto member =
        std::find_if(members.all.rbegin(), members.all.rend(),
                     [context](const ShareGroupMember* one) { return one->context == context; });
    // The address stands in as the group of a context that isn't listed, so EGL_NO_CONTEXT gives
    // 0.
    return member != members.all.rend() ? (*member)->group : reinterpret_cast<std::uintptr_t>(context);
}

} // namespace Mirath::GraphicsEngine
