/*
 * Connects the engine's object registry to one written in Java. Making a MemoryRegistrator creates
 * its adapter and installs it in JavaMachine; from then on each registry call turns its key into
 * an address and goes through one helper to the matching virtual method. The destructor uninstalls
 * the adapter, which itself stays in memory.
 */
#include "api/base/memory_registrator.h"

#include "core/runtime/java_machine.h"

#include <atomic>

namespace Qenx {

using Mirath::Runtime::JavaMachine;

namespace {

// The engine reads its registry without a lock or a count, so none that was ever installed is freed.
class MemoryRegistratorImpl : public AdapterOf<MemoryRegistrator>, public JavaMachine::ObjectRegistry {
public:
    explicit MemoryRegistratorImpl(MemoryRegistrator& owner)
        : AdapterOf(owner), older(newest.exchange(this)) {
        // This reference is not given back here, so the adapter outlives its owner, and a thread
        // that has just fetched the registry pointer can still call it.
        retain();
    }

    bool registerObject(const void* key, jobject object) override {
        return ask(&MemoryRegistrator::Register, object, toAddress(key));
    }
    bool unregisterObject(const void* key) override {
        return ask(&MemoryRegistrator::Deregister, toAddress(key));
    }
    bool addToManagementList(const void* key) override {
        return ask(&MemoryRegistrator::AddToManagementList, toAddress(key));
    }
    bool removeFromManagementList(const void* key) override {
        return ask(&MemoryRegistrator::RemoveFromManagementList, toAddress(key));
    }
    jobject getObject(const void* key) override {
        return ask(&MemoryRegistrator::GetObjectByPointer, toAddress(key));
    }

private:
    static long long toAddress(const void* key) { return reinterpret_cast<long long>(key); }

    template <typename Result, typename... Arguments>
    Result ask(Result (MemoryRegistrator::*operation)(Arguments...), Arguments... arguments) {
        // Stays false or null if the call below does not run the function, so that is what the
        // engine gets once the owner has ended.
        Result result{};
        call([&](MemoryRegistrator& owner) { result = (owner.*operation)(arguments...); });
        return result;
    }

    // A chain of all, which shows leak checkers that they are kept on purpose.
    static inline std::atomic<MemoryRegistratorImpl*> newest = nullptr;
    [[maybe_unused]] MemoryRegistratorImpl* const older;
};

} // namespace

MemoryRegistrator::MemoryRegistrator() {
    JavaMachine::setObjectRegistry(&getAdapter<MemoryRegistratorImpl>(*this));
}

MemoryRegistrator::~MemoryRegistrator() {
    // Only the registrator whose adapter is installed removes it. If A is made and then B, ending
    // A leaves B at work.
    if (JavaMachine::getObjectRegistry() == findAdapter<MemoryRegistratorImpl>())
        JavaMachine::setObjectRegistry(nullptr);
}

} // namespace Qenx
