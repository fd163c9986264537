/*
 * Tests how GLSL functions written as text are linked into a generated shader. A function is made
 * from its source, linked with values bound to its references, and called through the reference
 * that link returns; assigning the call to an output puts it into main, and getSource then writes
 * main with what it reaches. Mistakes surface at three stages: wrong bindings on link, wrong
 * arguments on call, and missing or recursive callees only in getSource. The tests compare the
 * whole source or the exact error text.
 */
#include "shader_generation/code_generator/function.h"
#include "shader_generation/code_generator/shader_generator.h"
#include "shader_generation/tests/error_of.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel::CodeGenerator {

namespace {

// Each test gets its own generator with these values declared but no function linked, so a test
// can bind tint as it needs.
class FunctionLinking : public testing::Test {
protected:
    // Has to stay the first member, because the ones below are declared through it while they are
    // initialised. For the same reason size precedes table, whose array length it is.
    ShaderGenerator generator;
    ValueExpression color = generator.declare(ShaderGenerator::Uniform{Type::Vec4, "uColor"});
    ValueExpression size = generator.declare(ShaderGenerator::Constant{Type::Int, "uTable_Size", "3"});
    ValueExpression table = generator.declare(ShaderGenerator::Uniform{Type::Vec4, "uTable"}, size);
    ValueExpression output =
        generator.declare(ShaderGenerator::BuiltinOutVariable{Type::Vec4, "gl_FragColor"});
    // A reference in @{} is replaced by the value bound to it on link. Its type is given at the
    // first use and left out at the second; with uColor bound, the body becomes c * uColor *
    // uColor.a.
    Function tint = makeFunction("vec4 tint(vec4 c)\n{\n  return c * @{QEColor:vec4} * @{QEColor}.a;\n}");
};

} // namespace

TEST_F(FunctionLinking, BringsInWhatACallNeeds) {
    // The second argument lists the functions that the body calls, which ties them to what is
    // linked under those names.
    const Function outer = makeFunction("vec4 outer(vec4 c) { return tint(c) + pick(); }", {"tint", "pick"});
    const Function pick = makeFunction("vec4 pick() { return @{table:vec4[]}[1]; }");
    // The callees may follow their caller, and what nobody calls stays out.
    const auto reference = generator.link(outer);
    generator.link(makeFunction("float idle() { return 1.0; }"));
    generator.link(pick, {{"table", table}});
    generator.link(tint, {{"QEColor", color}});
    const auto call = reference.call({color});
    // Linking and building a call write nothing yet: main stays empty and no declaration appears
    // until a statement uses the call.
    EXPECT_EQ(generator.getSource(), "void main()\n{\n}\n");

    // This assignment adds a statement to main rather than replacing the C++ variable. From there
    // outer brings in tint and pick, pick brings in uTable, and uTable brings in the constant that
    // sizes it, while idle stays out. Prototypes come before the bodies, so outer can call
    // functions defined after it.
    output = call;
    const std::string source = "const int uTable_Size = 3;\n\n"
                               "uniform vec4 uColor;\nuniform vec4 uTable[uTable_Size];\n\n"
                               "vec4 outer(vec4 c);\nvec4 pick();\nvec4 tint(vec4 c);\n\n"
                               "vec4 outer(vec4 c) { return tint(c) + pick(); }\n"
                               "vec4 pick() { return uTable[1]; }\n"
                               "vec4 tint(vec4 c)\n{\n  return c * uColor * uColor.a;\n}\n\n"
                               "void main()\n{\n  gl_FragColor = outer(uColor);\n}\n";
    EXPECT_EQ(generator.getSource(), source);
    // Asking again must give the same text, so collecting the dependencies may not add to the
    // generator's state.
    EXPECT_EQ(generator.getSource(), source);
}

TEST_F(FunctionLinking, DeclaresFunctionsThatGlslProvides) {
    const auto sampler = generator.declare(ShaderGenerator::Uniform{Type::Sampler2D, "QETexture"});
    const auto uv = generator.declare(ShaderGenerator::InVariable{Type::Vec2, "vUv"});
    // Only the signature is given, which is enough to check arguments. The expected source holds
    // neither a prototype nor a body for it.
    const auto sample = generator.declareFunction("vec4 texture2D(sampler2D texture, vec2 uv)");
    output = sample.call({sampler, uv});
    EXPECT_EQ(generator.getSource(), "uniform sampler2D QETexture;\n\nvarying vec2 vUv;\n\n"
                                     "void main()\n{\n  gl_FragColor = texture2D(QETexture, vUv);\n}\n");
    // Functions are told apart by name alone, so another sampler type does not make an overload.
    EXPECT_EQ(errorOf([&] {
                  return generator.declareFunction("vec4 texture2D(samplerExternalOES texture, vec2 uv)");
              }),
              "Function 'texture2D' is already declared/linked");
    EXPECT_TRUE(generator.getFunction("texture2D"));
    EXPECT_FALSE(generator.getFunction("texture"));
}

// A function stands outside main, so it can use uniforms but neither a local variable of main nor
// the result of a call made there.
TEST_F(FunctionLinking, ChecksBindings) {
    const auto local = generator.declare(ShaderGenerator::LocalVariable{Type::Vec4, "local"});
    const auto white = generator.link(makeFunction("vec4 white() { return vec4(1.0); }")).call({});
    // Wraps the array with a suffix to give uTable[0], a plain vec4. It can be bound where the
    // whole array is refused.
    const ValueExpression element(table, Type::Vec4, "", "[0]");
    const std::string notLinkable =
        "Reference 'QEColor' can not be linked to a function (as it is local variable or temporary)";
    const std::pair<Bindings, std::string> cases[] = {
        {{}, "Undefined reference 'QEColor' for function 'tint'"},
        {{{"QEColor", color}, {"QEOther", color}}, "Unknown reference 'QEOther' for function 'tint'"},
        {{{"QEColor", local}}, notLinkable},
        {{{"QEColor", white}}, notLinkable},
        {{{"QEColor", table}}, "Reference's 'QEColor' type does not match with function reference"},
        {{{"QEColor", size}}, "Reference's 'QEColor' type does not match with function reference"},
    };
    for (const auto& [bindings, error] : cases)
        EXPECT_EQ(errorOf([&] { return generator.link(tint, bindings); }), error);
    // The failed attempts must not have registered the name, or the valid link that follows would
    // be rejected as a repeat.
    EXPECT_FALSE(generator.getFunction("tint"));
    EXPECT_TRUE(generator.link(tint, {{"QEColor", element}}));
    // The binding differs from the linked one, yet the name is taken, so one function cannot be
    // linked twice with different values.
    EXPECT_EQ(errorOf([&] {
                  return generator.link(tint, {{"QEColor", color}});
              }),
              "Function 'tint' is already linked");
}

TEST_F(FunctionLinking, ChecksArguments) {
    const auto step =
        generator.link(makeFunction("float qeLinstep(float a, float b, float c) { return a; }"));
    const auto x = generator.declare(ShaderGenerator::LocalVariable{Type::Float, "x"});
    // The suffix picks one component of the vec4, which turns it into the float that the third
    // parameter expects.
    const auto call = step.call({x, x, ValueExpression(color, Type::Float, "", ".a")});
    EXPECT_EQ(toString(call), "qeLinstep(x, x, uColor.a)");
    EXPECT_EQ(valueType(call), (ValueType{Type::Float, false}));

    ShaderGenerator other;
    const auto foreign = other.declare(ShaderGenerator::Uniform{Type::Float, "far"});
    // The order of the checks shows in the messages. The array is reported as such although its
    // element type is wrong too, and the foreign value is reported although one argument is also
    // too few for three parameters.
    const std::pair<std::vector<ValueExpression>, std::string> cases[] = {
        {{x, x}, "Function's 'qeLinstep' expects 3 parameters, given: 2"},
        {{x, table, x}, "Function's 'qeLinstep' parameter 'b' can not be an array type"},
        {{x, x, color}, "Function's 'qeLinstep' parameter 'c' type differs from argument type"},
        {{foreign},
         "In function 'qeLinstep' call argument 'far' and function are declared in different shader objects"},
    };
    for (const auto& [arguments, error] : cases)
        EXPECT_EQ(errorOf([&] { return step.call(arguments); }), error);
    // A default-made reference belongs to no generator and must report that instead of failing in
    // some other way.
    EXPECT_EQ(errorOf([] { return FunctionReference().call({}); }),
              "A function that is not declared can not be called");
}

TEST_F(FunctionLinking, ReportsCalleesThatAreMissingOrCallBack) {
    // Linking accepts a callee that is not there yet, since callees may follow their caller. The
    // gap is reported only when the source is written, and the call in main is what makes first
    // needed.
    const auto first = generator.link(makeFunction("vec4 first() { return second(); }", {"second"}));
    output = first.call({});
    EXPECT_EQ(errorOf([&] { return generator.getSource(); }),
              "Undefined reference to 'second' in a function 'first'");
    generator.link(makeFunction("vec4 second() { return first(); }", {"first"}));
    // The walk from main goes from first to second and back to first. Running it twice shows that
    // a walk broken off by the error leaves no marks that would change the next result.
    for (int attempt = 0; attempt < 2; ++attempt) {
        EXPECT_EQ(errorOf([&] { return generator.getSource(); }),
                  "Function 'first' calls itself, which GLSL does not allow");
    }
}

} // namespace Mirath::EngineModel::CodeGenerator
