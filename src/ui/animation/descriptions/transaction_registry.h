#pragma once

// The open transactions and the defaults of every thread. One for the process, made on first use; any thread
// may call it.

#include "core/runtime/mutex.h"
#include "core/runtime/thread_key.h"
#include "core/system/non_copyable.h"
#include "ui/animation/descriptions/animation_base.h"

#include <map>
#include <vector>

namespace Mirath::UIEngine::Animations {

class TransactionRegistry : private System::NonCopyable {
public:
    // Only its own thread touches it.
    struct ThreadDefaults {
        bool enabled = false;
        SmartPtr<AnimationBase> settings{new AnimationBase};
    };

    // Throws once the process, at its exit, has destroyed the registry.
    [[nodiscard]] static SmartPtr<TransactionRegistry> getInstance();

    // These are about the calling thread. Every setter of a property asks the first, so it takes one look; it
    // is true until `getCurrentSettings` has found nothing.
    [[nodiscard]] static bool mayHaveSettings();
    void push(const SmartPtr<AnimationBase>& settings);
    bool pop();
    [[nodiscard]] SmartPtr<AnimationBase> getCurrentSettings();
    [[nodiscard]] ThreadDefaults& getDefaults();

    // The innermost entry of these settings, if the thread has one.
    void remove(Runtime::ThreadKey thread, const SmartPtr<AnimationBase>& settings);
    void forget(Runtime::ThreadKey thread);

private:
    Runtime::Mutex mutex;
    std::map<Runtime::ThreadKey, std::vector<SmartPtr<AnimationBase>>> stacks;
    std::map<Runtime::ThreadKey, ThreadDefaults> defaults;
};

} // namespace Mirath::UIEngine::Animations
