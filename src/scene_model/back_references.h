#pragma once

// Plain pointers from an attachment back to its render targets. A target removes itself before it goes, but
// knows nothing of lists that were copied meanwhile: each therefore carries a SelfReference, and entries
// whose user is gone are dropped. Neither class locks.

#include "core/system/non_copyable.h"
#include "core/system/smart_ptr.h"

#include <algorithm>
#include <cstddef>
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

template <typename User>
class BackReferences {
public:
    // False when the user is already in the list.
    bool add(User* user) {
        const Reference& reference = user->getSelfReference().get();
        if (std::ranges::find(references, reference) != references.end())
            return false;
        references.push_back(reference);
        return true;
    }

    // The last entry takes the place of the removed one. False when the user is not in the list.
    bool remove(const User* user) {
        while (!references.empty() && isDead(references.back()))
            references.pop_back();
        if (user == nullptr)
            return false;
        const auto found = std::ranges::find(references, user->getSelfReference().get());
        if (found == references.end())
            return false;
        *found = references.back();
        references.pop_back();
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

    [[nodiscard]] static bool isDead(const Reference& reference) { return *reference == nullptr; }

    void dropDead() const { std::erase_if(references, isDead); }

    mutable std::vector<Reference> references;
};

} // namespace Mirath::EngineModel
