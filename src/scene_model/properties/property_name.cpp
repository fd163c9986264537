#include "scene_model/properties/property_name.h"

#include "core/runtime/fast_mutex.h"

#include <unordered_map>

namespace Mirath::EngineModel {

namespace {

struct Names {
    Runtime::FastMutex mutex;
    std::unordered_map<std::string, std::atomic<std::size_t>> users;
};

// Never destroyed: holders may end while the process exits.
Names& getNames() {
    static Names& names = *new Names;
    return names;
}

} // namespace

PropertyName::Kept& PropertyName::keep(const std::string& text) {
    Names& names = getNames();
    const Runtime::LockGuard lock(names.mutex);
    Kept& kept = *names.users.try_emplace(text).first;
    ++kept.second;
    return kept;
}

void PropertyName::letGo(Kept& kept) noexcept {
    for (std::size_t users = kept.second; users > 1;) {
        if (kept.second.compare_exchange_weak(users, users - 1))
            return;
    }
    // It may be the last one: only under the lock can nobody find the text meanwhile.
    Names& names = getNames();
    const Runtime::LockGuard lock(names.mutex);
    if (--kept.second == 0)
        names.users.erase(names.users.find(kept.first));
}

} // namespace Mirath::EngineModel
