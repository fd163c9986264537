#pragma once

// Plain pointers from a shared object back to its users: from a material to its drawables, from an attachment
// to its render targets. A user removes itself before it goes, but knows nothing of lists that were copied
// meanwhile: each user therefore carries a SelfReference, and entries whose user is gone are dropped. Neither
// class locks.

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
        if (find(user) < references.size())
            return false;
        references.push_back(user->getSelfReference().get());
        return true;
    }

    // The last entry takes the place of the removed one. False when the user is not in the list.
    bool remove(const User* user) {
        const std::size_t index = find(user);
        if (index >= references.size())
            return false;
        references[index] = references.back();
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
    void dropDead() const {
        std::erase_if(references, [](const auto& reference) { return *reference == nullptr; });
    }

    [[nodiscard]] std::size_t find(const User* user) const {
        dropDead();
        const auto entry = std::find_if(references.begin(), references.end(),
                                        [user](const auto& reference) { return *reference == user; });
        return static_cast<std::size_t>(entry - references.begin());
    }

    mutable std::vector<System::SmartPtr<User*>> references;
};

} // namespace Mirath::EngineModel
