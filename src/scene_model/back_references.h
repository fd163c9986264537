#pragma once

// Plain pointers from a shared object back to its users: from a material to its drawables, from an attachment
// to its render targets. A user removes itself before it goes, but knows nothing of lists that were copied
// meanwhile: each user therefore carries a SelfReference, and entries whose user is gone are dropped. Neither
// class locks.

#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"

#include <algorithm>
#include <cstddef>
#include <unordered_map>
#include <vector>

namespace Mirath::EngineModel {

// A member of the user; null for everybody else once the user is gone.
template <typename User>
class SelfReference : private System::NonCopyable {
public:
    explicit SelfReference(User* user) : cell(new User*(user)) {}
    ~SelfReference() { clear(); }

    [[nodiscard]] const System::SmartPtr<User*>& get() const { return cell; }

    // For users whose lists other threads read: called under the lists' lock, before the destructor.
    void clear() {
        if (*cell != nullptr)
            *cell = nullptr;
    }

private:
    System::SmartPtr<User*> cell;
};

// Adding and removing take the same time however many users there are.
template <typename User>
class BackReferences {
public:
    // False when the user is already in the list.
    bool add(User* user) {
        const Reference& reference = user->getSelfReference().get();
        if (find(reference) < references.size())
            return false;
        references.push_back(reference);
        if (places.empty())
            indexIfLong();
        else
            places.emplace(reference.get(), references.size() - 1);
        return true;
    }

    // The last entry takes the place of the removed one. False when the user is not in the list.
    bool remove(const User* user) {
        while (!references.empty() && isDead(references.back()))
            removeAt(references.size() - 1);
        const std::size_t index = user ? find(user->getSelfReference().get()) : references.size();
        if (index >= references.size())
            return false;
        removeAt(index);
        return true;
    }

    [[nodiscard]] std::size_t getCount() const {
        dropDead();
        return references.size();
    }

    // Null for an index beyond the count.
    [[nodiscard]] User* get(std::size_t index) const {
        dropDead();
        return index < references.size() ? *references[index] : nullptr;
    }

    // `visit` must not change the list.
    template <typename Visit>
    void forEach(Visit visit) const {
        dropDead();
        for (const auto& reference : references)
            visit(**reference);
    }

private:
    using Reference = System::SmartPtr<User*>;

    // Most lists have one user, and are spared the memory of an index.
    static constexpr std::size_t longestWithoutIndex = 16;

    [[nodiscard]] static bool isDead(const Reference& reference) { return *reference == nullptr; }

    [[nodiscard]] std::size_t find(const Reference& reference) const {
        if (places.empty())
            return std::size_t(std::find(references.begin(), references.end(), reference) -
                               references.begin());
        const auto place = places.find(reference.get());
        return place == places.end() ? references.size() : place->second;
    }

    void removeAt(std::size_t index) {
        if (!places.empty()) {
            places[references.back().get()] = index;
            places.erase(references[index].get());
        }
        references[index] = references.back();
        references.pop_back();
    }

    void dropDead() const {
        if (std::erase_if(references, isDead) == 0)
            return;
        places.clear();
        indexIfLong();
    }

    void indexIfLong() const {
        if (references.size() <= longestWithoutIndex)
            return;
        for (std::size_t index = 0; index < references.size(); ++index)
            places.emplace(references[index].get(), index);
    }

    mutable std::vector<Reference> references;
    // Of all references or of none. Not by the user's address, which a later user may get.
    mutable std::unordered_map<User* const*, std::size_t> places;
};

} // namespace Mirath::EngineModel
