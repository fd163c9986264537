/*
 * Puts a transaction's settings on the calling thread's stack in the registry and takes them off
 * again. The stack entry is found by the settings pointer, which is how the destructor can remove
 * it from the middle. Current settings and defaults are read from the same registry.
 */
#include "ui/animation/descriptions/animation_transaction.h"

#include "core/runtime/exception.h"
#include "core/runtime/thread.h"
#include "ui/animation/descriptions/transaction_registry.h"

namespace Mirath::UIEngine::Animations {

AnimationTransaction::AnimationTransaction() : settings(new AnimationBase) {
    settings->setDuration(Duration::fromMilliseconds(250));
}

AnimationTransaction::~AnimationTransaction() {
    if (state != State::Begun)
        return;
    try {
        TransactionRegistry::getInstance()->remove(begunOn, settings);
    } catch (const Runtime::Exception&) {
        // The process is exiting, and the entry went with the registry.
    }
}

bool AnimationTransaction::begin() {
    TransactionRegistry::getInstance()->push(settings);
    // Set after the push, so a push that throws leaves the destructor nothing to remove.
    state = State::Begun;
    begunOn = Runtime::Thread::getCurrentThreadKey();
    return true;
}

bool AnimationTransaction::end() {
    // Comes first: if it throws, a begun transaction stays Begun and its destructor still removes
    // the entry.
    settings->validate();
    state = State::Ended;
    return TransactionRegistry::getInstance()->pop();
}

SmartPtr<AnimationBase> AnimationTransaction::getCurrentSettings() {
    if (!TransactionRegistry::mayHaveSettings())
        return {};
    return TransactionRegistry::getInstance()->getCurrentSettings();
}

void AnimationTransaction::setDefaultEnabled(bool enabled) {
    TransactionRegistry::getInstance()->getDefaults().enabled = enabled;
}

bool AnimationTransaction::getDefaultEnabled() {
    return TransactionRegistry::getInstance()->getDefaults().enabled;
}

AnimationBase& AnimationTransaction::getDefaults() {
    return *TransactionRegistry::getInstance()->getDefaults().settings;
}

} // namespace Mirath::UIEngine::Animations
