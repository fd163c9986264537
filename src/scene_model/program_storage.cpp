/*
 * Makes a program the first time its number is asked for and hands out that same shared one
 * afterwards.
 */
#include "scene_model/program_storage.h"

#include "core/runtime/exception.h"

namespace Mirath::EngineModel {

SmartPtr<ProgramProperty> ProgramPropertyStorageImplFactory::getProgramProperty(int32_t aId) {
    // Taken by reference, so the reset below also stores the program.
    SmartPtr<ProgramProperty>& program = programs[aId];
    if (program)
        return program;
    const auto creator = creators.find(aId);
    if (creator == creators.end())
        throw Runtime::Exception(Runtime::Exception::IllegalState,
                                 "FactoryErrorPolicyException - onUnknownType, aId - " + std::to_string(aId));
    program.reset(creator->second());
    return program;
}

} // namespace Mirath::EngineModel
