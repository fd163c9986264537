/*
 * Turns a record of a shader variable into the text of its GLSL declaration. The methods differ
 * mainly in the keyword they put before the type and name, which one helper joins; arrays add
 * their size in brackets after the name. The ES 3.00 generator replaces just the forms whose
 * keywords changed and inherits the rest.
 */
#include "shader_generation/code_generator/definition_generator.h"

namespace Mirath::EngineModel::CodeGenerator {

namespace {

// The keywords bring their own trailing space, or are empty. "uniform " with a type printed as
// vec4 and the name QEColor gives "uniform vec4 QEColor".
std::string define(const std::string& keywords, const auto& record) {
    return keywords + getTypeName(record.type) + " " + record.name;
}

// A size printed as 8 becomes "[8]".
std::string inBrackets(const ValueExpression& size) {
    return "[" + toString(size) + "]";
}

} // namespace

std::string GLES20DefinitionGenerator::defineUniform(const Uniform& uniform) const {
    return define("uniform ", uniform);
}

// Goes through the virtual defineUniform, so a dialect that overrides that one changes arrays too.
std::string GLES20DefinitionGenerator::defineUniformArray(const Uniform& uniform,
                                                          const ValueExpression& size) const {
    return defineUniform(uniform) + inBrackets(size);
}

std::string GLES20DefinitionGenerator::defineAttribute(const Attribute& attribute) const {
    return define("attribute ", attribute);
}

// The value is inserted as it stands, so it must already be a GLSL expression of the constant's
// type.
std::string GLES20DefinitionGenerator::defineConstant(const Constant& constant) const {
    return define("const ", constant) + " = " + constant.value;
}

std::string GLES20DefinitionGenerator::defineGlobalVariable(const GlobalVariable& variable) const {
    return define("", variable);
}

std::string GLES20DefinitionGenerator::defineGlobalVariableArray(const GlobalVariable& variable,
                                                                 const ValueExpression& size) const {
    return defineGlobalVariable(variable) + inBrackets(size);
}

// ES 1.00 uses the same keyword on both sides of the link, so this prints what defineOutVariable
// does.
std::string GLES20DefinitionGenerator::defineInVariable(const InVariable& variable) const {
    return define("varying ", variable);
}

std::string GLES20DefinitionGenerator::defineOutVariable(const OutVariable& variable) const {
    return define("varying ", variable);
}

std::string GLES20DefinitionGenerator::defineLocalVariable(const LocalVariable& variable) const {
    return define("", variable);
}

std::string GLES30DefinitionGenerator::defineAttribute(const Attribute& attribute) const {
    return define("in ", attribute);
}

std::string GLES30DefinitionGenerator::defineInVariable(const InVariable& variable) const {
    return define("in ", variable);
}

std::string GLES30DefinitionGenerator::defineOutVariable(const OutVariable& variable) const {
    if (!variable.location)
        return define("out ", variable);
    return define("layout(location = " + std::to_string(*variable.location) + ") out ", variable);
}

} // namespace Mirath::EngineModel::CodeGenerator
