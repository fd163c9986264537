#pragma once

// The engine's one logging object: the root of the module tree and the switches that Java sets.
// To log a line: `Logging::getModule("Surface").debug() << "Size: " << width;`

#include "core/logging/module.h"
#include "core/system/non_copyable.h"

#include <atomic>
#include <string>

namespace Mirath::System {
template <typename T>
class LifetimePolicyAtExit;
}

namespace Mirath::Logging {

class Logging : private System::NonCopyable {
public:
    // Created on first use, destroyed when the process exits.
    static Logging& getInstance();
    virtual ~Logging();

    Module& getRootModule() { return root; }
    // The root's child of that name.
    Module& getModule(const std::string& name) { return root.getModule(name); }

    // While off, which it is at first, no module logs anything. Every log call asks, so this takes no lock.
    static bool isDebugInfoEnabled() { return debugInfoEnabled; }
    static void setDebugInfoEnabled(bool enabled) { debugInfoEnabled = enabled; }

    // Whether Systrace writes records.
    static bool isSystraceEnabled() { return systraceEnabled; }
    static void setSystraceEnabled(bool enabled) { systraceEnabled = enabled; }

    // Replaces the filters of the root and of its direct children.
    void setPriority(Priority priority);
    // Whether a priority filter of the root lets debug events pass.
    bool isDebugEnabled() const;

private:
    friend class System::LifetimePolicyAtExit<Logging>;
    Logging() = default;

    Module root;

    static inline std::atomic<bool> debugInfoEnabled = false;
    static inline std::atomic<bool> systraceEnabled = false;
};

// Short for the logging object's.
inline Module& getModule(const std::string& name) {
    return Logging::getInstance().getModule(name);
}

} // namespace Mirath::Logging
