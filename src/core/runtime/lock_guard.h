#pragma once

// Holds a lock (Mutex, FastMutex, ConditionVariable) for the length of a scope; a local object of one thread.

namespace Mirath::Runtime {

template <typename Lock>
class LockGuard {
public:
    [[nodiscard]] explicit LockGuard(Lock& lock) : lock(lock) {
        lock.acquire();
        locked = true;
    }

    virtual ~LockGuard() {
        if (locked)
            lock.release();
    }

    LockGuard(const LockGuard&) = delete;
    LockGuard& operator=(const LockGuard&) = delete;

private:
    bool locked = false;
    Lock& lock;
};

} // namespace Mirath::Runtime
