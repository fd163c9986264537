/*
 * Sets the material's program, and refuses an empty pointer before anything is changed, so that
 * the previous program stays in place.
 */
#include "ui/visual_layers/materials/transition_material.h"

#include "core/runtime/exception.h"
#include "scene_model/properties/program_property.h"

namespace Mirath::UIEngine {

void TransitionMaterial::setProgram(const SmartPtr<EngineModel::ProgramProperty>& program) {
    if (!program)
        throw Runtime::NullPointerException("TransitionMaterial: Bad material type");
    setProperty(PROPERTY_NAME_PROGRAM, program);
}

} // namespace Mirath::UIEngine
