/*
 * Looks up a shader's definitions by index and throws when the index isn't below their count.
 */
#include "scene_model/properties/shader_property.h"

namespace Mirath::EngineModel {

const std::string& ShaderProperty::getDefinition(std::size_t index) const {
    if (index >= definitions.size())
        throw Exception("ShaderProperty error: Definition index is out of range.");
    // A later addDefinition may reallocate the vector and end this reference.
    return definitions[index];
}

} // namespace Mirath::EngineModel
