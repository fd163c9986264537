#pragma once

// An ordered set of plain pointers that may change, or end, while it is walked: what stands behind a list of
// listeners. One pointer lies in the list itself; more of them take memory, and many are found by hash. No
// lock: its owner keeps it on one thread at a time.

#include "core/system/non_copyable.h"

#include <cstddef>
#include <cstdint>

namespace Mirath::System {

class PointerList : private NonCopyable {
public:
    // For a list of several: from the first pointer to the last one that was there when it began, without
    // those that are removed meanwhile. Lives on the stack.
    class Walk : private NonCopyable {
    public:
        explicit Walk(const PointerList& list);
        ~Walk();

        // Null at the end.
        [[nodiscard]] void* next();

    private:
        friend class PointerList;

        const PointerList* list; // null once that has ended
        Walk* const outer;       // of this thread
        std::size_t position = 0;
        const std::size_t end;
    };

    PointerList() = default;
    ~PointerList();

    [[nodiscard]] bool isEmpty() const { return content == 0; }
    // Neither does anything for null.
    void add(void* pointer);
    void remove(void* pointer);

    // `visit` may change the list, or end it: what is removed is not visited any more, what is added not yet.
    template <typename T, typename Visit>
    void forEach(Visit visit) const {
        if (isEmpty())
            return;
        if (void* const only = getOnly())
            return visit(*static_cast<T*>(only));
        Walk walk(*this);
        while (void* const pointer = walk.next())
            visit(*static_cast<T*>(pointer));
    }

private:
    struct Many;

    static constexpr std::uintptr_t manyMark = 1;

    // The pointer of a list of one, which needs no walk; else null.
    [[nodiscard]] void* getOnly() const {
        return (content & manyMark) == 0 ? reinterpret_cast<void*>(content) : nullptr;
    }
    [[nodiscard]] Many* getMany() const;
    [[nodiscard]] bool isWalked() const;
    void closeGaps() const;

    std::uintptr_t content = 0; // a pointer, or that to a `Many` with the mark
};

} // namespace Mirath::System
