/*
 * Fixes how the parser reads GLSL text: blanks and comments, tokens, types, parameters, signatures
 * and the @{name:type} references in a helper's source. The tests go from the small parts to the
 * large ones: parseParameter works on a TokenReader, and makeFunction takes a whole source. Error
 * messages are compared word for word through errorOf, so changing a message means changing it
 * here too. The last test feeds in damaged text and accepts either a function or an Exception.
 */
#include "shader_generation/code_generator/function.h"
#include "shader_generation/code_generator/token_reader.h"
#include "shader_generation/code_generator/types.h"
#include "shader_generation/tests/error_of.h"

#include <gtest/gtest.h>

#include <random>

namespace Mirath::EngineModel::CodeGenerator {

TEST(TokenReader, SkipsBlanksAndComments) {
    const struct {
        std::string text;
        std::string rest;
    } cases[] = {{"  // note\n  vec2 f", "vec2 f"},
                 {"/* a */vec2", "vec2"},
                 {"/* a ** b **/x", "x"},
                 {" \t\n\v\f\r", ""},
                 {"/x", "/x"},
                 {" /", "/"},
                 {"/*/ a */b", "b"},
                 {"\xA0 x", "\xA0 x"}};
    for (const auto& [text, rest] : cases) {
        TokenReader reader(text);
        reader.skipBlanks();
        EXPECT_EQ(text.substr(reader.getPosition()), rest) << text;
    }
    // A line comment needs its newline: text that ends within one is refused, too.
    for (const std::string text : {"// note", "/* a", "/*", "/*/"}) {
        const std::string kind = text[1] == '/' ? "single" : "multi";
        EXPECT_EQ(errorOf([&] { return TokenReader(text).readToken(); }),
                  "Unterminated " + kind + " line comment detected");
    }
}

TEST(TokenReader, ReadsTokensAndRests) {
    const std::string text = "  highp  vec4 (float 16] x";
    TokenReader reader(text);
    EXPECT_EQ(reader.readToken(), "highp");
    EXPECT_EQ(reader.peekChar(), 'v');
    EXPECT_EQ(reader.readToken(), "vec4");
    // A token ends at a blank, not at punctuation. The blank behind it is taken as well, while
    // readUntil keeps blanks, as " x" below shows.
    EXPECT_EQ(reader.readToken(), "(float");
    EXPECT_EQ(reader.readUntil(']'), "16");
    // readUntil stops before its character, so a second call gets nothing until getChar takes it.
    EXPECT_EQ(reader.readUntil(']'), "");
    EXPECT_EQ(reader.getChar(), ']');
    EXPECT_EQ(reader.readUntil(']'), " x");
    // At the end a token is one zero character, not an empty string.
    EXPECT_EQ(reader.readToken(), std::string(1, '\0'));
}

TEST(Types, ReadsValueTypes) {
    EXPECT_EQ(parseValueType("vec4[]"), (ValueType{Type::Vec4, true}));
    EXPECT_EQ(parseValueType("samplerExternalOES"), (ValueType{Type::SamplerExternalOES, false}));
    // The numbers of the types are fixed, and 29 is the last, as 30 is refused below.
    EXPECT_EQ(static_cast<int>(parseType("samplerExternalOES")), 29);
    EXPECT_EQ(static_cast<int>(parseType("vec2")), 15);
    for (const std::string text : {"Vec4", "vec4[3]", "[]vec4", "vec4[][]", "vec4 ", "mat4x3"})
        EXPECT_EQ(errorOf([&] { return parseValueType(text); }), "Unknown type '" + text + "'");
    EXPECT_EQ(errorOf([] { return parseValueType("[]"); }), "Unknown type ''");
    EXPECT_EQ(errorOf([] { return parseValueType("foo[]"); }), "Unknown type 'foo'");
    EXPECT_EQ(errorOf([] { return getTypeName(Type{30}); }), "Unknown data type: 30");
    EXPECT_EQ(errorOf([] { return getTypeName(Type{-1}); }), "Unknown data type: -1");
}

TEST(Types, ReadsParametersInTheirFixedOrder) {
    const std::string full = "const in highp vec3 v[4]";
    TokenReader reader(full);
    const ParameterDeclaration parameter = parseParameter(reader);
    EXPECT_TRUE(parameter.isConst);
    EXPECT_EQ(parameter.qualifier, "in");
    EXPECT_EQ(parameter.precision, "highp");
    EXPECT_EQ(parameter.type, Type::Vec3);
    EXPECT_EQ(parameter.name, "v");
    EXPECT_TRUE(parameter.isArray);
    EXPECT_EQ(parameter.arraySize, "4");

    // Each qualifier has one place and is looked for once, so a `const` after `in` or a second
    // `const` is taken for the type and refused.
    for (const std::string text : {"in const vec3 v", "highp in vec3 v", "const const vec3 v", ")", ""}) {
        TokenReader wrong(text);
        EXPECT_EQ(errorOf([&] { return parseParameter(wrong); }),
                  "Type expected while parsing function parameter'");
    }
    // The text may end anywhere.
    for (const std::string text : {"float", "float a[", "float a[4"}) {
        TokenReader cut(text);
        EXPECT_EQ(parseParameter(cut).type, Type::Float) << text;
    }
}

TEST(Types, ReadsSignatures) {
    const Signature signature =
        parseSignature("vec4 qeProject(mat4 wvp, vec3 pos)\n{\n  return wvp * vec4(pos, 1.0);\n}");
    EXPECT_EQ(signature.prototype, "vec4 qeProject(mat4 wvp, vec3 pos)");
    EXPECT_EQ(signature.name, "qeProject");
    EXPECT_EQ(signature.returnType, Type::Vec4);
    ASSERT_EQ(signature.parameters.size(), 2u);
    EXPECT_EQ(signature.parameters[0].type, Type::Mat4);
    EXPECT_EQ(signature.parameters[1].name, "pos");
    EXPECT_TRUE(parseSignature("highp vec4 f()").parameters.empty());

    // An empty list is "()" with nothing between; a blank inside makes the parser look for a type.
    // At the end of the text the reader gives a zero character, which is joined to a std::string
    // here because a plain literal would end at it.
    const struct {
        std::string text;
        std::string error;
    } cases[] = {
        {"f()", "Unknown type 'f'"},
        {"float f;", "Unexpected input character: ';' while waiting for '('"},
        {"float f(float a float b)", "Unexpected input character: 'f' while waiting for ')'"},
        {"float f( )", "Type expected while parsing function parameter'"},
        {"float f(float a", std::string("Unexpected input character: '") + '\0' + "' while waiting for ')'"},
    };
    for (const auto& [text, error] : cases)
        EXPECT_EQ(errorOf([&] { return parseSignature(text); }), error) << text;
}

TEST(References, SplitTheSource) {
    const References references = parseReferences("@{a:float}+@{b:vec4[]} @{a}");
    // True marks plain text and false a reference. The text behind the last reference is kept even
    // when empty, but none is put before a reference at the start.
    const std::vector<Function::Piece> pieces = {{"a", false}, {"+", true},  {"b", false},
                                                 {" ", true},  {"a", false}, {"", true}};
    EXPECT_EQ(references.pieces, pieces);
    EXPECT_EQ(*references.types.find("a"), (ValueType{Type::Float, false}));
    EXPECT_EQ(*references.types.find("b"), (ValueType{Type::Vec4, true}));
    // The type may come later than the first use.
    EXPECT_EQ(parseReferences("@{x} @{x:vec4}").types.find("x")->type, Type::Vec4);

    // One typed use is enough, but two must agree, the array mark included. The type isn't
    // trimmed, hence ' vec4'.
    const struct {
        std::string text;
        std::string error;
    } cases[] = {
        {"x @{QEColor", "Unterminated reference detected"},
        {"x @{", "Unterminated reference detected"},
        {"x @{QEColor:vec4", "Unterminated typed reference detected"},
        {"@{x}", "Reference's 'x' type is undefined"},
        {"@{x:void}", "Reference's 'x' type is undefined"},
        {"@{x:vec4} @{x:vec3}", "Reference 'x' defines different types in different positions"},
        {"@{x:vec4} @{x:vec4[]}", "Reference 'x' defines different types in different positions"},
        {"@{x: vec4}", "Unknown type ' vec4'"},
    };
    for (const auto& [text, error] : cases)
        EXPECT_EQ(errorOf([&] { return parseReferences(text); }), error) << text;
}

// Any text either makes a function or is refused; under the address sanitizer this also finds reads past it.
TEST(References, SurviveDamagedSources) {
    const std::string source = "highp vec4 f(const in lowp vec3 v[4], /* a */ float b) // c\n"
                               "{ return @{QEColor:vec4[]}[0] * @{QEColor}; }";
    // A fixed seed gives the same texts in each run, so a failure can be repeated.
    std::mt19937 random(7);
    int refused = 0;
    for (int round = 0; round < 20000; ++round) {
        std::string damaged = source.substr(0, random() % (source.size() + 1));
        for (unsigned changes = random() % 4; changes > 0 && !damaged.empty(); --changes)
            damaged[random() % damaged.size()] = static_cast<char>(random());
        // Asks the string to give back spare room, so that a read past the end leaves its memory
        // block and is noticed.
        damaged.shrink_to_fit();
        try {
            // The prototype has to be the beginning of the text it was read from. An exception of
            // an unrelated type isn't caught and fails the test.
            EXPECT_EQ(damaged.find(makeFunction(damaged).getImpl()->prototype), 0u);
        } catch (const Exception&) {
            ++refused;
        }
    }
    // Both outcomes must occur, or the damage would be too heavy or too light to test anything.
    EXPECT_GT(refused, 0);
    EXPECT_LT(refused, 20000);
}

} // namespace Mirath::EngineModel::CodeGenerator
