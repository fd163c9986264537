#pragma once

// The GLSL types the code generator knows, and the parsers that read types and function signatures from
// GLSL text. Nothing here keeps state; any thread may call it, also during static initialisation.

#include <string>
#include <vector>

namespace Mirath::EngineModel::CodeGenerator {

class TokenReader;

// Enumerator and GLSL name of every type, in the order of their codes. No other name is a type.
#define MIRATH_GLSL_TYPES(X)                                                                                 \
    X(Void, "void")                                                                                          \
    X(Bool, "bool")                                                                                          \
    X(Int, "int")                                                                                            \
    X(UInt, "uint")                                                                                          \
    X(Float, "float")                                                                                        \
    X(Double, "double")                                                                                      \
    X(BVec2, "bvec2")                                                                                        \
    X(BVec3, "bvec3")                                                                                        \
    X(BVec4, "bvec4")                                                                                        \
    X(IVec2, "ivec2")                                                                                        \
    X(IVec3, "ivec3")                                                                                        \
    X(IVec4, "ivec4")                                                                                        \
    X(UVec2, "uvec2")                                                                                        \
    X(UVec3, "uvec3")                                                                                        \
    X(UVec4, "uvec4")                                                                                        \
    X(Vec2, "vec2")                                                                                          \
    X(Vec3, "vec3")                                                                                          \
    X(Vec4, "vec4")                                                                                          \
    X(DVec2, "dvec2")                                                                                        \
    X(DVec3, "dvec3")                                                                                        \
    X(DVec4, "dvec4")                                                                                        \
    X(Mat2, "mat2")                                                                                          \
    X(Mat3, "mat3")                                                                                          \
    X(Mat4, "mat4")                                                                                          \
    X(Mat2x3, "mat2x3")                                                                                      \
    X(Mat2x4, "mat2x4")                                                                                      \
    X(Mat3x4, "mat3x4")                                                                                      \
    X(Sampler2D, "sampler2D")                                                                                \
    X(SamplerCube, "samplerCube")                                                                            \
    X(SamplerExternalOES, "samplerExternalOES")

enum class Type : int {
#define MIRATH_GLSL_TYPE(enumerator, name) enumerator,
    MIRATH_GLSL_TYPES(MIRATH_GLSL_TYPE)
#undef MIRATH_GLSL_TYPE
};

// The type of a value or of a reference; the length of an array is not part of it.
struct ValueType {
    Type type = Type::Void;
    bool isArray = false;

    bool operator==(const ValueType&) const = default;
};

struct ReturnType {
    Type type = Type::Void;
    std::string precision;
};

// One parameter as written in a signature.
struct ParameterDeclaration {
    bool isConst = false;
    std::string qualifier;
    std::string precision;
    bool isArray = false;
    std::string arraySize;
    Type type = Type::Void;
    std::string name;
};

// The part of a parameter that calls are checked against.
struct Parameter {
    Type type = Type::Void;
    std::string name;
};

struct Signature {
    std::string prototype; // the text through the ")" that closes the parameter list
    std::vector<Parameter> parameters;
    std::string name;
    Type returnType = Type::Void;
};

// The GLSL name of a type; throws for a code outside the table.
[[nodiscard]] const char* getTypeName(Type type);

// True, and the type in `type`, when `name` is a type's name.
[[nodiscard]] bool findType(const std::string& name, Type& type);

[[nodiscard]] Type parseType(const std::string& name);

// Like parseType, and takes a trailing "[]" as the mark of an array.
[[nodiscard]] ValueType parseValueType(const std::string& text);

[[nodiscard]] Type readType(TokenReader& reader);
[[nodiscard]] ReturnType parseReturnType(TokenReader& reader);
[[nodiscard]] ParameterDeclaration parseParameter(TokenReader& reader);

// Reads the signature that `text` begins with; what follows its ")" is not looked at.
[[nodiscard]] Signature parseSignature(const std::string& text);

} // namespace Mirath::EngineModel::CodeGenerator
