#pragma once

// Hands out the built-in programs by number: each is made on its first request and shared from then on. A
// storage belongs to one surface's visual logic, which serialises its requests.

#include "scene_model/properties/program_property.h"

#include <cstdint>
#include <functional>
#include <map>

namespace Mirath::EngineModel {

class ProgramPropertyStorage {
public:
    virtual ~ProgramPropertyStorage() = default;
    [[nodiscard]] virtual SmartPtr<ProgramProperty> getProgramProperty(int32_t id) = 0;
};

class ProgramPropertyStorageImplFactory : public ProgramPropertyStorage {
public:
    using Creator = std::function<ProgramProperty*()>; // the storage owns what it returns

    // Throws for an id without a creator.
    [[nodiscard]] SmartPtr<ProgramProperty> getProgramProperty(int32_t id) override;
    // The first creator of an id stays.
    void registerCreator(int32_t id, Creator creator) { creators.try_emplace(id, std::move(creator)); }

private:
    std::map<int32_t, SmartPtr<ProgramProperty>> programs;
    std::map<int32_t, Creator> creators;
};

} // namespace Mirath::EngineModel
