/*
 * Keeps a map from each thread's key to its creator's key, behind a recursive mutex. A thread that
 * ends is taken out and its children move up to its parent, so chains of ancestors stay connected.
 * The instance itself is guarded by the lifetime policy's mutex.
 */
#include "core/runtime/thread_tree.h"

#include <algorithm>

namespace Mirath::Runtime {

using Policy = System::LifetimePolicyAtExit<ThreadTree>;

void ThreadTree::init() {
    LockGuard guard(Policy::getMutex());
    System::SmartPtr<ThreadTree>& holder = Policy::getHolder();
    if (holder)
        throw Exception(Exception::IllegalState, "Can not init the ThreadTree, already initialized");
    holder = System::SmartPtr<ThreadTree>(new ThreadTree);
}

ThreadTree& ThreadTree::getInstance() {
    // Held over check and creation, so that two threads cannot both create the tree. init() locks
    // the same mutex again, which therefore has to be recursive.
    LockGuard guard(Policy::getMutex());
    System::SmartPtr<ThreadTree>& holder = Policy::getHolder();
    if (!holder)
        init();
    if (!holder)
        throw Exception(Exception::IllegalState,
                        "Can not get instance of ThreadTree, ThreadTree do not initialized");
    return *holder;
}

void ThreadTree::attach(ThreadKey parent, ThreadKey child) {
    LockGuard guard(mutex);
    if (!parents.emplace(child, parent).second)
        throw Exception(Exception::IllegalState, "Can not attach threads, already in ThreadTree");
}

void ThreadTree::attachStarted(ThreadKey parent, ThreadKey child) {
    LockGuard guard(mutex);
    // Removing the stale entry first also moves the children of the ended thread to its parent;
    // otherwise they would pass to the new thread with the same key.
    if (const auto stale = parents.find(child); stale != parents.end())
        remove(stale);
    parents.emplace(child, parent);
}

void ThreadTree::detach(ThreadKey id) {
    LockGuard guard(mutex);
    const auto entry = parents.find(id);
    if (entry == parents.end())
        throw Exception(Exception::IllegalState, "Can not dettach threads, absent in ThreadTree");
    remove(entry);
}

ThreadKey ThreadTree::getParent(ThreadKey id) {
    LockGuard guard(mutex);
    const auto entry = parents.find(id);
    return entry != parents.end() ? entry->second : 0;
}

std::vector<ThreadKey> ThreadTree::getAncestors(ThreadKey id) {
    // Held for the whole walk, though getParent() locks again at each step: no thread can leave
    // the tree halfway through.
    LockGuard guard(mutex);
    std::vector<ThreadKey> ancestors;
    // Reused keys can close a circle.
    for (ThreadKey next = getParent(id); next != 0 && std::ranges::count(ancestors, next) == 0;
         next = getParent(next))
        ancestors.push_back(next);
    return ancestors;
}

void ThreadTree::remove(Parents::iterator entry) {
    // Copied, since erasing the entry ends its key and value. With 2 under 1 and 3 under 2,
    // removing 2 puts 3 under 1.
    const auto [id, parent] = *entry;
    parents.erase(entry);
    for (auto& [child, childsParent] : parents) {
        // Reused keys can make a thread the child of its own descendant; it never becomes its own parent.
        if (childsParent == id && child != parent)
            childsParent = parent;
    }
}

} // namespace Mirath::Runtime
