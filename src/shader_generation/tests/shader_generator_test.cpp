/*
 * Checks the GLSL text that ShaderGenerator builds and the messages of the errors it raises.
 * Declaring a name returns an expression, and assigning to that expression appends a statement to
 * main instead of changing a value. The source then consists of the declarations that main uses,
 * sorted by kind, followed by main itself. The later tests cover how expressions wrap each other
 * and what is left of them once their generator is gone.
 */
#include "shader_generation/code_generator/shader_generator.h"
#include "shader_generation/tests/error_of.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel::CodeGenerator {

namespace {

using Attribute = ShaderGenerator::Attribute;
using BuiltinInVariable = ShaderGenerator::BuiltinInVariable;
using BuiltinOutVariable = ShaderGenerator::BuiltinOutVariable;
using Constant = ShaderGenerator::Constant;
using GlobalVariable = ShaderGenerator::GlobalVariable;
using InVariable = ShaderGenerator::InVariable;
using LocalVariable = ShaderGenerator::LocalVariable;
using OutVariable = ShaderGenerator::OutVariable;
using Uniform = ShaderGenerator::Uniform;

} // namespace

TEST(ShaderGenerator, WritesWhatMainUsesAndNothingElse) {
    ShaderGenerator generator;
    // Even an empty generator writes a main function.
    EXPECT_EQ(generator.getSource(), "void main()\n{\n}\n");

    const auto color = generator.declare(Uniform{Type::Vec4, "QEColor"});
    // Stands in no statement, so neither the source nor the list of uniforms may show it.
    generator.declare(Uniform{Type::Vec4, "QEUnused"});
    // The assignment to the temporary is what adds the statement. The expression itself need not
    // be kept.
    generator.declare(OutVariable{Type::Vec4, "vColor"}) = color;
    generator.addStatement("discard");
    const std::string body = "uniform vec4 QEColor;\n\nvarying vec4 vColor;\n\n"
                             "void main()\n{\n  vColor = QEColor;\n  discard;\n}\n";
    EXPECT_EQ(generator.getSource(), body);
    generator.setHeader("#version 100\n");
    // A blank line is put between the header and the first section.
    EXPECT_EQ(generator.getSource(), "#version 100\n\n" + body);
    EXPECT_EQ(generator.listUniforms(), "uniform vec4 QEColor;\n\n");
    EXPECT_EQ(generator.listAttributes(), "");
}

// One name of every kind, in both dialects.
TEST(ShaderGenerator, DeclaresEveryKindInItsSection) {
    // Version 0 writes attribute and varying, version 1 writes in and out. The body of main is the
    // same in both, so the two expectations share it.
    const auto write = [](std::uint32_t version) {
        ShaderGenerator generator(version);
        // Declared first but printed after vIn, because sections follow the kind and not the order
        // of the calls: constants, attributes, uniforms, inputs, outputs, globals.
        const auto out = generator.declare(OutVariable{Type::Vec4, "vOut"});
        const auto size = generator.declare(Constant{Type::Int, "QEBones_Size", "60"});
        // The second argument makes it an array. The brackets hold the name of the constant,
        // QEBones[QEBones_Size], and not its value 60.
        const auto bones = generator.declare(Uniform{Type::Vec4, "QEBones"}, size);
        const auto global = generator.declare(GlobalVariable{Type::Vec4, "table"}, size);
        // Locals are declared inside main. The variable can be const here because assigning to it
        // only writes a statement.
        const auto local = generator.declare(LocalVariable{Type::Vec4, "sum"});
        local = ValueExpression(bones, Type::Vec4, "", "[0]");
        local += generator.declare(Attribute{Type::Vec4, "QEPositions"});
        local -= generator.declare(InVariable{Type::Vec4, "vIn"});
        // Builtin variables such as gl_FragCoord and gl_Position appear in statements but get no
        // declaration, as GLSL provides them.
        local *= generator.declare(BuiltinInVariable{Type::Vec4, "gl_FragCoord"});
        local /= ValueExpression(global, Type::Vec4, "", "[1]");
        out = local;
        generator.declare(BuiltinOutVariable{Type::Vec4, "gl_Position"}) = local;
        return generator.getSource();
    };
    const std::string statements = "void main()\n{\n  vec4 sum;\n\n"
                                   "  sum = QEBones[0];\n  sum += QEPositions;\n  sum -= vIn;\n"
                                   "  sum *= gl_FragCoord;\n  sum /= table[1];\n  vOut = sum;\n"
                                   "  gl_Position = sum;\n}\n";
    EXPECT_EQ(write(0), "const int QEBones_Size = 60;\n\nattribute vec4 QEPositions;\n\n"
                        "uniform vec4 QEBones[QEBones_Size];\n\nvarying vec4 vIn;\n\nvarying vec4 vOut;\n\n"
                        "vec4 table[QEBones_Size];\n\n" +
                            statements);
    EXPECT_EQ(write(1), "const int QEBones_Size = 60;\n\nin vec4 QEPositions;\n\n"
                        "uniform vec4 QEBones[QEBones_Size];\n\nin vec4 vIn;\n\nout vec4 vOut;\n\n"
                        "vec4 table[QEBones_Size];\n\n" +
                            statements);
}

TEST(ShaderGenerator, GivesOutputsTheirLocationsInVersionOneOnly) {
    ShaderGenerator generator(1);
    const auto color = generator.declare(Uniform{Type::Vec4, "QEColor"});
    generator.declare(OutVariable{Type::Vec4, "my_FragData0", 0}) = color;
    generator.declare(OutVariable{Type::Vec4, "my_FragData1", 1}) = color;
    // An output keeps the form of the version in force when it was declared. The first two retain
    // their layout, while vColor becomes a varying and its location 2 is not written.
    generator.setVersion(0);
    generator.declare(OutVariable{Type::Vec4, "vColor", 2}) = color;
    static_cast<void>(generator.getSource());
    EXPECT_EQ(generator.listOutVariables(),
              "layout(location = 0) out vec4 my_FragData0;\n"
              "layout(location = 1) out vec4 my_FragData1;\nvarying vec4 vColor;\n\n");
}

TEST(ShaderGenerator, KeepsNamesUniqueWithinTheirKind) {
    ShaderGenerator generator;
    const auto size = generator.declare(Constant{Type::Int, "x", "4"});
    // The same name is free again for each other kind, so all four declarations of x succeed.
    generator.declare(Uniform{Type::Vec4, "x"});
    generator.declare(GlobalVariable{Type::Float, "x"});
    generator.declare(BuiltinInVariable{Type::Vec2, "x"});
    EXPECT_EQ(errorOf([&] {
                  // Being an array does not make it another uniform: the name alone counts. The
                  // same goes for the global below, which also differs in type.
                  return generator.declare(Uniform{Type::Vec4, "x"}, size);
              }),
              "Uniform'x' is already declared");
    EXPECT_EQ(errorOf([&] {
                  return generator.declare(GlobalVariable{Type::Int, "x"}, size);
              }),
              "Global variable'x' is already declared");
    EXPECT_EQ(errorOf([&] {
                  // Input and output builtins share one set of names, so the input x declared
                  // above is in the way.
                  return generator.declare(BuiltinOutVariable{Type::Vec4, "x"});
              }),
              "Builtin variable'x' is already declared");

    // The combined lookups find what was declared last.
    EXPECT_EQ(valueType(generator.getValue("x")).type, Type::Vec2);
    // The builtin input came later but can't be assigned to, so the lookup arrives at the global
    // variable, which is a float.
    EXPECT_EQ(valueType(generator.getLValue("x")).type, Type::Float);
    EXPECT_EQ(valueType(generator.getConstant("x")).type, Type::Int);

    // A declaration that can't be printed leaves its name free.
    EXPECT_EQ(errorOf([&] { return generator.declare(Uniform{Type{30}, "y"}); }), "Unknown data type: 30");
    EXPECT_EQ(errorOf([&] { return generator.getUniform("y"); }), "Uniform 'y' is not declared");
}

TEST(ShaderGenerator, NamesTheKindThatIsMissing) {
    using Lookup = ValueExpression (ShaderGenerator::*)(const std::string&) const;
    // The getters share one signature, so pointers to them let a single loop check every message.
    // Here the kinds are called Global and Builtin, shorter than in the messages about duplicates.
    const std::pair<Lookup, std::string> cases[] = {
        {&ShaderGenerator::getUniform, "Uniform"},         {&ShaderGenerator::getAttribute, "Attribute"},
        {&ShaderGenerator::getConstant, "Constant"},       {&ShaderGenerator::getGlobalVariable, "Global"},
        {&ShaderGenerator::getInVariable, "In variable"},  {&ShaderGenerator::getOutVariable, "Out variable"},
        {&ShaderGenerator::getBuiltinVariable, "Builtin"}, {&ShaderGenerator::getValue, "Value"},
        {&ShaderGenerator::getLValue, "LValue"},
    };
    const ShaderGenerator generator;
    for (const auto& [lookup, kind] : cases)
        EXPECT_EQ(errorOf([&] { return (generator.*lookup)("tmp"); }), kind + " 'tmp' is not declared");
}

TEST(ShaderGenerator, RefusesAssignmentsThatCanNotBe) {
    ShaderGenerator vertex;
    ShaderGenerator fragment;
    const auto position = vertex.declare(Uniform{Type::Vec3, "uPos"});
    const auto color = vertex.declare(OutVariable{Type::Vec4, "vColor"});
    const auto other = fragment.declare(Uniform{Type::Vec4, "QEColor"});
    EXPECT_EQ(errorOf([&] {
                  // A vec3 does not fit a vec4, and the message quotes the whole statement that
                  // was refused.
                  color = position;
                  return 0;
              }),
              "In statement 'vColor = uPos' types of subexpression mismatch");
    EXPECT_EQ(errorOf([&] {
                  color -= position;
                  return 0;
              }),
              "In statement 'vColor -= uPos' types of subexpression mismatch");
    EXPECT_EQ(errorOf([&] {
                  // Both sides are vec4, so the types agree and only the foreign origin is left to
                  // object to.
                  color = other;
                  return 0;
              }),
              "Expression 'QEColor' is originated from another shader");
    EXPECT_EQ(errorOf([&] {
                  // Selecting a component does not make a uniform assignable. The message names
                  // the wrapped uPos, without the .x.
                  ValueExpression(position, Type::Float, "", ".x") /= position;
                  return 0;
              }),
              "Expression 'uPos' is not an lvalue and can't be on a left side of an '/='");
    // Refused statements leave nothing behind, neither in main nor as used declarations.
    EXPECT_EQ(vertex.getSource(), "void main()\n{\n}\n");
    // This operator is not held to equal types: the same vec4 and vec3 that = and -= refuse are
    // accepted.
    color *= position;
    EXPECT_NE(vertex.getSource().find("  vColor *= uPos;\n"), std::string::npos);
}

TEST(ValueExpression, WrapsItsChild) {
    ShaderGenerator generator;
    const auto size = generator.declare(Constant{Type::Int, "n", "2"});
    const auto array = generator.declare(Uniform{Type::Vec4, "a"}, size);
    // The text is prefix, child, suffix, so wrapping works from the inside out: a[0], then
    // -(a[0].rgb), then vec2(-(a[0].rgb)).
    const ValueExpression element(array, Type::Vec4, "", "[0]");
    const ValueExpression negated(element, Type::Vec3, "-(", ".rgb)");
    const ValueExpression cast(negated, Type::Vec2, "vec2(", ")");
    EXPECT_EQ(toString(cast), "vec2(-(a[0].rgb))");
    EXPECT_EQ(valueType(array), (ValueType{Type::Vec4, true}));
    // The type is the one passed to the wrapper, and a wrapped array element no longer counts as
    // an array.
    EXPECT_EQ(valueType(cast), (ValueType{Type::Vec2, false}));
}

// Expressions may outlive their generator. A new one at the same address is not taken for it.
TEST(ValueExpression, OutlivesItsGenerator) {
    auto generator = std::make_unique<ShaderGenerator>();
    const auto color = generator->declare(OutVariable{Type::Vec4, "vColor"});
    const auto function = generator->link(makeFunction("vec4 f() { return vec4(1.0); }"));
    // Made while the generator lives, so that the call can be tried as a right side after its end.
    const auto called = function.call({});
    generator.reset();
    EXPECT_EQ(toString(color), "vColor");
    EXPECT_EQ(errorOf([&] {
                  // Both sides have lost their generator. The message names the left one.
                  color = called;
                  return 0;
              }),
              "Expression 'vColor' belongs to a shader that no longer exists");
    EXPECT_EQ(errorOf([&] {
                  markUsed(called);
                  return 0;
              }),
              "Function 'f' belongs to a shader that no longer exists");

    ShaderGenerator next;
    const auto output = next.declare(OutVariable{Type::Vec4, "vNext"});
    EXPECT_EQ(errorOf([&] {
                  // The left side is alive this time, so the old colour is reported as foreign and
                  // not as belonging to a lost shader.
                  output = color;
                  return 0;
              }),
              "Expression 'vColor' is originated from another shader");
}

} // namespace Mirath::EngineModel::CodeGenerator
