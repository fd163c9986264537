#pragma once

// SmartPtr, the engine's one shared-ownership pointer, and WeakPtr, its companion for back references.
// Pointers that share an object may be copied, assigned and destroyed on different threads at the same time;
// a single pointer variable that two threads reach needs its owner's lock.

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <new>
#include <type_traits>
#include <utility>

namespace Mirath::System {

// Reports an attempt to own an object that is gone.
class BadWeakPtrException : public std::exception {
public:
    const char* what() const noexcept override { return "Bad weak pointer"; }
};

// A deleter whose parameter type only the counts block still knows.
using SmartPtrAnyDeleter = void (*)();

// What destroys an object: the pointer it was first wrapped as, and a function that knows that pointer's
// type. A pointer converted through a second base class holds another address, which no deleter could free.
struct SmartPtrOrigin {
    using Destroy = void (*)(void* object, SmartPtrAnyDeleter deleter, void* argument);

    void* object = nullptr;
    Destroy destroy = nullptr;
};

// Shared by every pointer to one object. All strong owners together hold one weak count.
struct SmartPtrCounts {
    constexpr SmartPtrCounts(SmartPtrOrigin owned) noexcept : origin(owned) {}

    std::atomic<std::uint64_t> strong = 1;
    std::atomic<std::uint64_t> weak = 1;
    const SmartPtrOrigin origin;
};

// What every empty pointer refers to. It is never counted: it lies in read-only memory.
inline constinit const SmartPtrCounts emptyCounts{{}};

// The content of a SmartPtr and of a WeakPtr. `counts` is never null, not even in an empty pointer.
template <typename T>
struct SmartPtrWords {
    T* object = nullptr;
    SmartPtrAnyDeleter deleter = nullptr;
    void* argument = nullptr;
    SmartPtrCounts* counts = const_cast<SmartPtrCounts*>(&emptyCounts);
};

// Counting that is safe between threads.
struct SmartPtrRefCountedMTPolicy {
    [[nodiscard]] static bool isCounted(const SmartPtrCounts* counts) noexcept {
        return counts != &emptyCounts;
    }

    static void addStrong(SmartPtrCounts* counts) noexcept {
        if (isCounted(counts))
            counts->strong.fetch_add(1);
    }

    static void addWeak(SmartPtrCounts* counts) noexcept {
        if (isCounted(counts))
            counts->weak.fetch_add(1);
    }

    static void releaseWeak(SmartPtrCounts* counts) noexcept {
        if (isCounted(counts) && counts->weak.fetch_sub(1) == 1)
            ::operator delete(counts); // with the object's memory, where one allocation holds both
    }

    // Gives up one strong count. True when the caller must now destroy the object, and then give up the weak
    // count of the strong owners.
    [[nodiscard]] static bool release(SmartPtrCounts* counts) noexcept {
        return isCounted(counts) && counts->strong.fetch_sub(1) == 1;
    }

    // Takes a strong count unless there is none left, and returns the new count, or 0.
    [[nodiscard]] static std::uint64_t tryLock(SmartPtrCounts* counts) noexcept {
        std::uint64_t strong = counts->strong.load(std::memory_order_acquire);
        while (strong != 0 && isCounted(counts)) {
            if (counts->strong.compare_exchange_weak(strong, strong + 1))
                return strong + 1;
        }
        return strong;
    }

    // The same, but an object that is gone is an error.
    static std::uint64_t lock(SmartPtrCounts* counts) {
        const std::uint64_t strong = tryLock(counts);
        if (strong == 0)
            throw BadWeakPtrException();
        return strong;
    }
};

// Dereferences are not checked: whoever can meet an empty pointer tests it first.
struct SmartPtrAssertCheckPolicy {
    static void check(const volatile void*) noexcept {}
};

struct SmartPtrDefaultStoragePolicy {
    template <typename T>
    static void destroyObject(SmartPtrWords<T>& words) {
        const SmartPtrOrigin& origin = words.counts->origin;
        origin.destroy(origin.object, words.deleter, words.argument);
        words.deleter = nullptr;
        words.object = nullptr;
    }
};

// A const pointer still gives a modifiable object.
struct ConstnessPolicyDontConst {
    template <typename T>
    using Pointee = T;
};

template <typename T>
class WeakPtr;

template <typename T, typename Reserved = void, typename CountingPolicy = SmartPtrRefCountedMTPolicy,
          typename CheckPolicy = SmartPtrAssertCheckPolicy,
          typename StoragePolicy = SmartPtrDefaultStoragePolicy,
          typename ConstnessPolicy = ConstnessPolicyDontConst>
class SmartPtr {
public:
    using Deleter = void (*)(T* object, void* argument);
    using Pointee = typename ConstnessPolicy::template Pointee<T>;

    template <typename U>
    using Sibling = SmartPtr<U, Reserved, CountingPolicy, CheckPolicy, StoragePolicy, ConstnessPolicy>;

    constexpr SmartPtr() noexcept = default;
    constexpr SmartPtr(std::nullptr_t) noexcept {}

    // Takes ownership; the object is destroyed even when there is no memory left to count its owners.
    explicit SmartPtr(T* object) : SmartPtr(object, nullptr) {}

    // `deleter` is called with the object and `argument` in place of the object's destruction.
    SmartPtr(T* object, Deleter deleter, void* argument = nullptr) {
        if (object == nullptr)
            return;
        words.object = object;
        words.deleter = reinterpret_cast<SmartPtrAnyDeleter>(deleter);
        words.argument = argument;
        try {
            void* const memory = ::operator new(sizeof(SmartPtrCounts));
            words.counts = new (memory) SmartPtrCounts({mutableAddress(object), &destroyOriginal});
        } catch (...) {
            destroyOriginal(mutableAddress(object), words.deleter, argument);
            throw;
        }
    }

    // A new object in one allocation with its counts. Its memory stays until the last weak reference has
    // gone.
    template <typename... Arguments>
    [[nodiscard]] static SmartPtr make(Arguments&&... arguments) {
        struct Together {
            SmartPtrCounts counts;
            alignas(T) std::byte object[sizeof(T)];
        };
        static_assert(alignof(Together) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);

        auto* const together = static_cast<Together*>(::operator new(sizeof(Together)));
        SmartPtr made;
        try {
            made.words.object = new (together->object) T(std::forward<Arguments>(arguments)...);
        } catch (...) {
            ::operator delete(together);
            throw;
        }
        const auto end = [](void* object, SmartPtrAnyDeleter, void*) { static_cast<T*>(object)->~T(); };
        made.words.counts = new (&together->counts) SmartPtrCounts({together->object, end});
        return made;
    }

    // A pointer to `object`, something inside what `owner` holds, that keeps the owner's object alive.
    template <typename U>
    SmartPtr(const Sibling<U>& owner, T* object) noexcept
        : words{object, owner.words.deleter, owner.words.argument, owner.words.counts} {
        CountingPolicy::addStrong(words.counts);
    }

    SmartPtr(const SmartPtr& other) noexcept : SmartPtr(other, other.words.object) {}
    SmartPtr(SmartPtr&& other) noexcept : words(std::exchange(other.words, {})) {}

    template <typename U>
    requires std::is_convertible_v<U*, T*> SmartPtr(const Sibling<U>& other)
    noexcept : SmartPtr(other, static_cast<T*>(other.words.object)) {}

    template <typename U>
    requires std::is_convertible_v<U*, T*> SmartPtr(Sibling<U>&& other)
    noexcept : words{other.words.object, other.words.deleter, other.words.argument, other.words.counts} {
        other.words = {};
    }

    // From a base class to a class derived from it; the caller knows that the object is one.
    template <typename U>
    requires(!std::is_convertible_v<U*, T*> &&
             requires(U * object) { static_cast<T*>(object); }) explicit SmartPtr(const Sibling<U>& other)
        : words{nullptr, other.words.deleter, other.words.argument, other.words.counts} {
        CountingPolicy::lock(words.counts);
        words.object = static_cast<T*>(other.words.object);
    }

    // Takes ownership through a weak reference, or throws BadWeakPtrException when the object is gone.
    explicit SmartPtr(const WeakPtr<T>& weak) {
        if (weak.words.object == nullptr)
            return;
        CountingPolicy::lock(weak.words.counts);
        words = weak.words;
    }

    ~SmartPtr() {
        if (!CountingPolicy::release(words.counts))
            return;
        StoragePolicy::destroyObject(words);
        CountingPolicy::releaseWeak(words.counts);
    }

    // The new object is held before the old one is let go, so a pointer may be assigned to itself.
    SmartPtr& operator=(const SmartPtr& other) noexcept {
        SmartPtr(other).swap(*this);
        return *this;
    }

    SmartPtr& operator=(SmartPtr&& other) noexcept {
        SmartPtr(std::move(other)).swap(*this);
        return *this;
    }

    void reset() noexcept { SmartPtr().swap(*this); }
    void reset(T* object) { SmartPtr(object).swap(*this); }
    void swap(SmartPtr& other) noexcept { std::swap(words, other.words); }

    [[nodiscard]] Pointee* get() const noexcept { return words.object; }

    Pointee* operator->() const noexcept {
        CheckPolicy::check(words.object);
        return words.object;
    }

    std::add_lvalue_reference_t<Pointee> operator*() const noexcept {
        CheckPolicy::check(words.object);
        return *words.object;
    }

    explicit operator bool() const noexcept { return words.object != nullptr; }

private:
    template <typename, typename, typename, typename, typename, typename>
    friend class SmartPtr;
    template <typename>
    friend class WeakPtr;

    explicit SmartPtr(const SmartPtrWords<T>& lockedWords) noexcept : words(lockedWords) {}

    static void* mutableAddress(T* object) noexcept {
        return const_cast<void*>(static_cast<const volatile void*>(object));
    }

    static void destroyOriginal(void* object, SmartPtrAnyDeleter deleter, void* argument) {
        T* const original = static_cast<T*>(object);
        if (deleter != nullptr)
            reinterpret_cast<Deleter>(deleter)(original, argument);
        else
            delete original;
    }

    SmartPtrWords<T> words;
};

static_assert(sizeof(SmartPtr<int>) == 4 * sizeof(void*));

template <typename T, typename U>
bool operator==(const SmartPtr<T>& a, const SmartPtr<U>& b) noexcept {
    return a.get() == b.get();
}

template <typename T>
bool operator==(const SmartPtr<T>& pointer, std::nullptr_t) noexcept {
    return pointer.get() == nullptr;
}

template <typename T>
void swap(SmartPtr<T>& a, SmartPtr<T>& b) noexcept {
    a.swap(b);
}

// Refers to an object without keeping it alive.
template <typename T>
class WeakPtr {
public:
    constexpr WeakPtr() noexcept = default;

    template <typename U>
    requires std::is_convertible_v<U*, T*> WeakPtr(const SmartPtr<U>& strong)
    noexcept : WeakPtr(strong.words, strong.words.object) {}

    WeakPtr(const WeakPtr& other) noexcept : WeakPtr(other.words, other.words.object) {}
    WeakPtr(WeakPtr&& other) noexcept : words(std::exchange(other.words, {})) {}

    template <typename U>
    requires std::is_convertible_v<U*, T*> WeakPtr(const WeakPtr<U>& other)
    noexcept : WeakPtr(other.words, other.words.object) {}

    ~WeakPtr() { SmartPtrRefCountedMTPolicy::releaseWeak(words.counts); }

    WeakPtr& operator=(const WeakPtr& other) noexcept {
        WeakPtr(other).swap(*this);
        return *this;
    }

    WeakPtr& operator=(WeakPtr&& other) noexcept {
        WeakPtr(std::move(other)).swap(*this);
        return *this;
    }

    void reset() noexcept { WeakPtr().swap(*this); }
    void swap(WeakPtr& other) noexcept { std::swap(words, other.words); }

    // Shares the object, or gives an empty pointer when it is gone.
    [[nodiscard]] SmartPtr<T> lock() const {
        if (words.object == nullptr || SmartPtrRefCountedMTPolicy::tryLock(words.counts) == 0)
            return SmartPtr<T>();
        return SmartPtr<T>(words);
    }

private:
    template <typename, typename, typename, typename, typename, typename>
    friend class SmartPtr;
    template <typename>
    friend class WeakPtr;

    template <typename U>
    WeakPtr(const SmartPtrWords<U>& source, T* object) noexcept
        : words{object, source.deleter, source.argument, source.counts} {
        SmartPtrRefCountedMTPolicy::addWeak(words.counts);
    }

    SmartPtrWords<T> words;
};

static_assert(sizeof(WeakPtr<int>) == 4 * sizeof(void*));

} // namespace Mirath::System
