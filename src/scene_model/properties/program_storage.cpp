/*
 * Finds a built-in program by number, or has its registered creator make it.
 */
#include "scene_model/properties/program_storage.h"

#include "core/runtime/exception.h"

namespace Mirath::EngineModel {

SmartPtr<ProgramProperty> ProgramPropertyStorageImplFactory::getProgramProperty(int32_t id) {
    // An unknown id leaves an empty entry behind, so a request after its creator is registered
    // still succeeds.
    SmartPtr<ProgramProperty>& program = programs[id];
    if (program)
        return program;
    const auto creator = creators.find(id);
    if (creator == creators.end())
        throw Runtime::Exception(Runtime::Exception::IllegalState,
                                 "FactoryErrorPolicyException - onUnknownType, aId - " + std::to_string(id));
    program.reset(creator->second());
    return program;
}

} // namespace Mirath::EngineModel
