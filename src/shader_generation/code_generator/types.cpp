/*
 * Maps GLSL type names to `Type` codes and back, and parses signatures by recursive descent on a
 * `TokenReader`. The parsers share the reader, and each leaves it where the next one starts:
 * return type, function name, then the parameters. Text that doesn't fit ends in an exception,
 * while `findType` reports an unknown name by its result.
 */
#include "shader_generation/code_generator/types.h"

#include "shader_generation/code_generator/exception.h"
#include "shader_generation/code_generator/token_reader.h"

#include <algorithm>
#include <iterator>

namespace Mirath::EngineModel::CodeGenerator {

namespace {

// Constant data, so that functions made during static initialisation find it ready.
constexpr const char* typeNames[] = {
#define MIRATH_GLSL_TYPE(enumerator, name) name,
    MIRATH_GLSL_TYPES(MIRATH_GLSL_TYPE)
#undef MIRATH_GLSL_TYPE
};

// Doesn't skip blanks on either side. The position therefore ends up right behind the expected
// character, which `parseSignature` relies on to cut the prototype.
void expect(TokenReader& reader, char expected) {
    if (reader.peekChar() != expected) {
        throw Exception(std::string("Unexpected input character: '") + reader.peekChar() +
                        "' while waiting for '" + expected + "'");
    }
    reader.getChar();
}

// Takes the token into `part` and reads the next one when it is of the kind asked for.
void readOptional(TokenReader& reader, std::string& token, bool (*isKind)(const std::string&),
                  std::string& part) {
    if (!isKind(token))
        return;
    part = token;
    token = reader.readToken();
}

} // namespace

const char* getTypeName(Type type) {
    // An enum can hold a code without an enumerator after a cast, so the range is checked before
    // indexing.
    const int code = static_cast<int>(type);
    if (code < 0 || code >= static_cast<int>(std::size(typeNames)))
        throw Exception("Unknown data type: " + std::to_string(code));
    return typeNames[code];
}

bool findType(const std::string& name, Type& type) {
    // The table is in the order of the enumerators, so the index of a name is its code. `type`
    // stays untouched when nothing is found.
    const auto found = std::find(std::begin(typeNames), std::end(typeNames), name);
    if (found == std::end(typeNames))
        return false;
    type = static_cast<Type>(found - std::begin(typeNames));
    return true;
}

Type parseType(const std::string& name) {
    Type type = Type::Void;
    if (!findType(name, type))
        throw Exception("Unknown type '" + name + "'");
    return type;
}

ValueType parseValueType(const std::string& text) {
    const std::size_t brackets = text.find("[]");
    if (brackets == std::string::npos)
        return {parseType(text), false};
    // The first "[]" must also be the end of the text. In "vec3[]" it is found at 4, which is 6 -
    // 2; in "vec3[][]" it is at 4 but would have to be at 6, so that throws.
    if (brackets != text.size() - 2)
        throw Exception("Unknown type '" + text + "'");
    return {parseType(text.substr(0, brackets)), true};
}

Type readType(TokenReader& reader) {
    return parseType(reader.readToken());
}

ReturnType parseReturnType(TokenReader& reader) {
    ReturnType result;
    std::string token = reader.readToken();
    readOptional(reader, token, TokenReader::isPrecisionQualifier, result.precision);
    result.type = parseType(token);
    return result;
}

// Qualifiers are optional but their order is fixed: const, direction, precision. "const in highp
// vec3 n[4]" gives all three, Vec3, the name "n" and the array size "4" as text. In "highp in vec3
// n" the token "in" arrives where a type is due, and that throws.
ParameterDeclaration parseParameter(TokenReader& reader) {
    ParameterDeclaration result;
    std::string token = reader.readToken();
    std::string constKeyword;
    readOptional(reader, token, TokenReader::isConstKeyword, constKeyword);
    result.isConst = !constKeyword.empty();
    readOptional(reader, token, TokenReader::isParameterQualifier, result.qualifier);
    readOptional(reader, token, TokenReader::isPrecisionQualifier, result.precision);
    if (!findType(token, result.type))
        throw Exception("Type expected while parsing function parameter'");

    result.name = reader.readToken();
    if (reader.peekChar() == '[') {
        reader.getChar();
        result.isArray = true;
        result.arraySize = reader.readUntil(']');
        reader.getChar();
    }
    return result;
}

Signature parseSignature(const std::string& text) {
    TokenReader reader(text);
    Signature signature;
    signature.returnType = parseReturnType(reader).type;
    signature.name = reader.readToken();

    expect(reader, '(');
    if (reader.peekChar() != ')') {
        while (true) {
            ParameterDeclaration parameter = parseParameter(reader);
            // Calls are checked by type, so the qualifiers and the array size are dropped here;
            // they live on in the prototype.
            signature.parameters.push_back({parameter.type, std::move(parameter.name)});
            if (reader.peekChar() != ',')
                break;
            reader.getChar();
        }
    }
    expect(reader, ')');

    // Cuts a function's body off: "float f(vec3 a) { ... }" leaves "float f(vec3 a)".
    signature.prototype = text.substr(0, reader.getPosition());
    return signature;
}

} // namespace Mirath::EngineModel::CodeGenerator
