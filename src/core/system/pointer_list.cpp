/*
 * Keeps the set in one word: zero, a lone pointer, or the marked address of a heap block with a
 * vector and, for longer lists, a hash index into it. Removal from the block nulls an entry;
 * compaction waits until no walk is under way, because walks hold plain positions. The walks of a
 * thread form a chain, through which a list learns whether it is being walked and tells them of
 * its end.
 */
#include "core/system/pointer_list.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

namespace Mirath::System {

namespace {

constexpr std::size_t longestWithoutIndex = 16;

thread_local PointerList::Walk* innermostWalk = nullptr;

} // namespace

// A removed pointer leaves a gap, or each removal would move all that follow. While the list is walked, gaps
// stay, and so does this.
struct PointerList::Many {
    [[nodiscard]] std::size_t find(void* pointer) const {
        if (places.empty())
            return std::size_t(std::ranges::find(entries, pointer) - entries.begin());
        const auto place = places.find(pointer);
        return place != places.end() ? place->second : entries.size();
    }

    void add(void* pointer) {
        entries.push_back(pointer);
        if (!places.empty())
            places.emplace(pointer, entries.size() - 1);
        else if (entries.size() > longestWithoutIndex)
            index();
    }

    bool remove(void* pointer) {
        const std::size_t place = find(pointer);
        if (place == entries.size())
            return false;
        entries[place] = nullptr;
        places.erase(pointer);
        ++gaps;
        return true;
    }

    void closeGaps() {
        // Positions shift here, so the index is rebuilt, or dropped when at most 16 pointers
        // remain.
        std::erase(entries, nullptr);
        gaps = 0;
        places.clear();
        if (entries.size() > longestWithoutIndex)
            index();
    }

    void index() {
        for (std::size_t i = 0; i < entries.size(); ++i) {
            if (entries[i] != nullptr)
                places.emplace(entries[i], i);
        }
    }

    std::vector<void*> entries;
    std::size_t gaps = 0;
    std::unordered_map<void*, std::size_t> places; // of all or of none
};

PointerList::~PointerList() {
    Many* const many = getMany();
    if (many == nullptr)
        return;
    // Walks still on the stack would otherwise read the freed block; with a null list, next() ends
    // and the walk's destructor leaves the list alone.
    for (Walk* walk = innermostWalk; walk != nullptr; walk = walk->outer) {
        if (walk->list == this)
            walk->list = nullptr;
    }
    delete many;
}

PointerList::Many* PointerList::getMany() const {
    // The mark takes the lowest bit, so a listed pointer must have an even address.
    return (content & manyMark) != 0 ? reinterpret_cast<Many*>(content - manyMark) : nullptr;
}

bool PointerList::isWalked() const {
    const Walk* walk = innermostWalk;
    while (walk != nullptr && walk->list != this)
        walk = walk->outer;
    return walk != nullptr;
}

// Once they are half of the list.
void PointerList::closeGaps() const {
    Many& many = *getMany();
    // Of four entries, one gap stays (1 * 2 < 4), and a second closes both (2 * 2 >= 4).
    if (many.gaps != 0 && many.gaps * 2 >= many.entries.size() && !isWalked())
        many.closeGaps();
}

void PointerList::add(void* pointer) {
    if (pointer == nullptr || getOnly() == pointer)
        return;
    if (isEmpty()) {
        content = reinterpret_cast<std::uintptr_t>(pointer);
        return;
    }
    Many* many = getMany();
    if (many == nullptr) {
        many = new Many;
        many->entries = {getOnly()};
        content = reinterpret_cast<std::uintptr_t>(many) | manyMark;
    }
    if (many->find(pointer) == many->entries.size())
        many->add(pointer);
}

void PointerList::remove(void* pointer) {
    if (pointer == nullptr || isEmpty())
        return;
    Many* const many = getMany();
    if (many == nullptr) {
        if (getOnly() == pointer)
            content = 0;
        return;
    }
    if (many->remove(pointer))
        closeGaps();
    // During a walk the gaps keep entries from being empty, so the block is not freed beneath it.
    if (many->entries.empty()) {
        delete many;
        content = 0;
    }
}

PointerList::Walk::Walk(const PointerList& walked)
    : list(&walked), outer(innermostWalk), end(walked.getMany()->entries.size()) {
    innermostWalk = this;
}

PointerList::Walk::~Walk() {
    // Unlinked first, or isWalked() would still count this walk and the gaps would stay.
    innermostWalk = outer;
    if (list != nullptr)
        list->closeGaps();
}

void* PointerList::Walk::next() {
    while (list != nullptr && position < end) {
        // Looked up anew at each step, since an addition may reallocate entries; gaps are skipped.
        if (void* const pointer = list->getMany()->entries[position++])
            return pointer;
    }
    return nullptr;
}

} // namespace Mirath::System
