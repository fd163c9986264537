#pragma once

// Records which thread created which, so that a thread finds the factories registered for its creator. One
// tree for the process; any thread may use it.

#include "core/runtime/mutex.h"
#include "core/runtime/thread_key.h"
#include "core/system/lifetime_policy_at_exit.h"
#include "core/system/non_copyable.h"

#include <map>
#include <vector>

namespace Mirath::Runtime {

class ThreadTree : private System::NonCopyable {
public:
    virtual ~ThreadTree() = default;

    // Creates the tree; there must be none yet.
    static void init();
    // Creates the tree on first use.
    static ThreadTree& getInstance();

    void attach(ThreadKey parent, ThreadKey child);
    // Attaches a thread that has just started. An entry already there is of an ended thread that had this key
    // and never detached itself.
    void attachStarted(ThreadKey parent, ThreadKey child);
    // The children of `id` are handed to its parent.
    void detach(ThreadKey id);
    // 0 for a thread that is not in the tree.
    ThreadKey getParent(ThreadKey id);
    // The parent, its parent and so on, as they are at one moment: threads between them may end at any time.
    std::vector<ThreadKey> getAncestors(ThreadKey id);

private:
    using Parents = std::map<ThreadKey, ThreadKey>;

    ThreadTree() = default;
    void remove(Parents::iterator entry);

    Mutex mutex;
    Parents parents;
};

} // namespace Mirath::Runtime
