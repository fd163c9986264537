#pragma once

// The counted objects of the graphics library and its smart pointer. Callers change the counts themselves,
// from any thread, so that the layout is part of the library's interface.

#include <atomic>
#include <cstdint>
#include <utility>

namespace platform::skia {

// Callers delete an object through the second entry of its virtual table: the destructor stays first.
struct RefCounted {
    virtual ~RefCounted() = default;

    void ref() { ++count; }
    void unref() {
        if (--count == 0)
            delete this;
    }

    std::atomic<int32_t> count = 1;
};

// Owns one reference. Having a destructor, it is returned through a hidden pointer and passed by address.
template <typename T>
class Ref {
public:
    Ref() = default;
    explicit Ref(T* adopted) : object(adopted) {}
    Ref(Ref&& other) noexcept : object(other.release()) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(object, other.object);
        return *this;
    }
    ~Ref() {
        if (object != nullptr)
            object->unref();
    }

    // With a reference of its own.
    [[nodiscard]] static Ref share(T* object) {
        if (object != nullptr)
            object->ref();
        return Ref(object);
    }

    [[nodiscard]] T* get() const { return object; }
    [[nodiscard]] T* release() { return std::exchange(object, nullptr); }

private:
    T* object = nullptr;
};

} // namespace platform::skia
