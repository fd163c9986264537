#pragma once

// What the engine calls in place of a call-back object of the application, its owner. Java may delete the
// owner at any time; the adapter lives on as an orphan for as long as the engine counts it. Any thread.
//
//     class ListenerAdapter : public AdapterOf<Listener>, public Engine::Listener {
//         using AdapterOf::AdapterOf;
//         void onEvent(int id) override { call([&](Listener& owner) { owner.onEvent(id); }); }
//     };
//     engine.setListener(listener.getAdapter<ListenerAdapter>(listener).share<Engine::Listener>());

#include "api/base/inside_frame.h"
#include "core/runtime/fast_mutex.h"
#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"

#include <atomic>
#include <cstdint>
#include <utility>

namespace Qenx {

class Adapter {
public:
    Adapter(const Adapter&) = delete;
    Adapter& operator=(const Adapter&) = delete;
    virtual ~Adapter() = default; // only `unref` deletes

    // One count is the owner's, one each holder's. The last one destroys the adapter.
    void retain() noexcept { count.fetch_add(1, std::memory_order_relaxed); }
    void unref() noexcept;

    // These count too, and keep the owner's Java object on the registry's management list meanwhile.
    void hold();
    void drop() noexcept;

    // This adapter as one of its engine interfaces. All who share it make one `hold` together.
    template <typename Interface>
    [[nodiscard]] Mirath::System::SmartPtr<Interface> share() {
        return {shareAdapter(), &dynamic_cast<Interface&>(*this)};
    }

    // Clears the owner and waits for the calls that run on other threads.
    void orphan() noexcept;
    [[nodiscard]] bool isOrphan() const noexcept { return owner == nullptr; }

protected:
    // The owner's address is its key in the object registry: the one that its Java proxy holds.
    explicit Adapter(void* owner) : owner(owner) {}

    // One running call. While it lasts, the adapter lives and no other thread gets past `orphan`.
    class Call : private Mirath::System::NonCopyable {
    public:
        explicit Call(Adapter& adapter) noexcept;
        ~Call();

        // Null for an orphan.
        [[nodiscard]] void* getOwner() const noexcept { return owner; }
        [[nodiscard]] static std::uint32_t countOnThisThread(const Adapter& adapter) noexcept;

    private:
        Adapter& adapter;
        const Call* const outer;
        void* owner = nullptr;
    };

    [[nodiscard]] void* getOwnerAddress() const noexcept { return owner; }

private:
    friend class AdapterOwner;

    Mirath::System::SmartPtr<Adapter> shareAdapter();

    std::atomic<void*> owner;
    std::atomic<std::uint32_t> count = 1;
    std::atomic<std::uint32_t> runningCalls = 0;
    Mirath::Runtime::FastMutex sharedLock;
    Mirath::System::WeakPtr<Adapter> shared;
    Adapter* nextOfOwner = nullptr;
};

template <typename Owner>
class AdapterOf : public Adapter {
public:
    explicit AdapterOf(Owner& owner) : Adapter(&owner) {}

    // Runs `function(owner)`, or answers false when the owner is gone. Takes no lock and allocates nothing.
    // The function may end the owner.
    template <typename Function>
    bool call(Function&& function) {
        const Call running(*this);
        if (running.getOwner() == nullptr)
            return false;
        std::forward<Function>(function)(*static_cast<Owner*>(running.getOwner()));
        return true;
    }

    // The same for the calls that come in the middle of a frame.
    template <typename Function>
    bool callInsideFrame(Function&& function) {
        const InsideFrame inside;
        return call(std::forward<Function>(function));
    }

    // Null for an orphan. For the getters that hand the owner back to Java; whoever uses it, uses `call`.
    [[nodiscard]] Owner* getOwner() const noexcept { return static_cast<Owner*>(getOwnerAddress()); }
};

// Base of every call-back class: keeps the owner's count of each of its adapters.
class AdapterOwner : private Mirath::System::NonCopyable {
public:
    // The owner's one adapter of this kind, made from the arguments on first use.
    template <typename Kind, typename... Arguments>
    Kind& getAdapter(Arguments&&... arguments) {
        Adapter* first = firstAdapter;
        if (Kind* const found = find<Kind>(first))
            return *found;
        Kind* const made = new Kind(std::forward<Arguments>(arguments)...);
        while (!prepend(*made, first)) {
            if (Kind* const found = find<Kind>(first)) { // another thread was faster
                made->Adapter::unref();
                return *found;
            }
        }
        return *made;
    }

    // Null when none of this kind was made.
    template <typename Kind>
    [[nodiscard]] Kind* findAdapter() const noexcept {
        return find<Kind>(firstAdapter);
    }

    // Must come before any destructor of the owner: see `Qenx::destroy`.
    void orphanAdapters() noexcept;

protected:
    AdapterOwner() = default;
    ~AdapterOwner();

private:
    template <typename Kind>
    static Kind* find(Adapter* first) noexcept {
        for (Adapter* adapter = first; adapter != nullptr; adapter = adapter->nextOfOwner)
            if (auto* const found = dynamic_cast<Kind*>(adapter))
                return found;
        return nullptr;
    }

    // Fails, and renews `first`, when the list begins otherwise by now.
    bool prepend(Adapter& adapter, Adapter*& first) noexcept;

    std::atomic<Adapter*> firstAdapter = nullptr;
};

} // namespace Qenx
