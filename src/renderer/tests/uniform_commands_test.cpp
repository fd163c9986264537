/*
 * Runs uniform commands against captured GL calls and checks which function each property type
 * reaches, with what count and from which memory. A property goes through send(), which executes
 * one command and returns the single call it made. The templated expect() uses that for vectors,
 * quaternions and matrices, the scalar checks for plain numbers. The last test covers an array
 * whose count exceeds its storage.
 */
#include "renderer/commands/uniform_commands.h"

#include "platform/gles/call_capture.h"
#include "renderer/tests/drawing_render.h"

#include <gtest/gtest.h>

using namespace Mirath::GraphicsEngine;
using namespace Mirath::EngineModel;
using namespace Mirath::Math;

namespace {

class UniformCommands : public DrawingTest {
protected:
    template <typename Property>
    platform::GlCall send(const Property& property) {
        // The 7 is an arbitrary location that has to come back as the first argument.
        NonTextureUniform<Property> command(property, 7);
        platform::GlCallCapture capture;
        capture.answerAll(0);
        command.execute(render);
        const std::vector<platform::GlCall> calls = capture.take();
        EXPECT_EQ(calls.size(), 1U);
        // at() throws when nothing was captured, so an empty list ends the test instead of being
        // read.
        EXPECT_EQ(calls.at(0).arguments[0].number, 7);
        return calls.at(0);
    }

    // One value and an array of three, of which two are in use.
    template <typename Value>
    void expect(const std::string& function) {
        SCOPED_TRACE(function);
        TypedPropertyHolder<Value> single;
        const platform::GlCall one = send<TypedProperty<Value>>(single);
        EXPECT_EQ(one.name, function);
        EXPECT_EQ(one.arguments[1].number, 1);
        // Matrix functions take a transpose flag between count and data, which is why the data is
        // looked up as the last argument.
        if (function.find("Matrix") != std::string::npos) {
            EXPECT_EQ(one.arguments[2].number, GL_FALSE);
        }
        // Comparing addresses shows that GL reads straight from the property, without a copy in
        // between.
        EXPECT_EQ(one.arguments.back().bits, reinterpret_cast<uintptr_t>(&single.get()));

        TypedArrayPropertyHolder<TypedArrayProperty<Value>> array(3);
        // Storage for three and a count of two tell the cases apart: sending the capacity would
        // give 3.
        array.setCount(2);
        const platform::GlCall two = send<TypedArrayProperty<Value>>(array);
        EXPECT_EQ(two.name, function);
        EXPECT_EQ(two.arguments[1].number, 2);
        EXPECT_EQ(two.arguments.back().bits, reinterpret_cast<uintptr_t>(array.getData()));
    }
};

} // namespace

TEST_F(UniformCommands, sendEveryKindOfProperty) {
    expect<Vector2f>("glUniform2fv");
    expect<Vector3f>("glUniform3fv");
    expect<Vector4f>("glUniform4fv");
    expect<Vector2i>("glUniform2iv");
    expect<Vector3i>("glUniform3iv");
    expect<Vector4i>("glUniform4iv");
    expect<Quaternionf>("glUniform4fv");
    expect<Matrix2f>("glUniformMatrix2fv");
    expect<Matrix3f>("glUniformMatrix3fv");
    expect<Matrix4f>("glUniformMatrix4fv");

    // For single scalars argument 1 is the value itself, for arrays it is the count, so the last
    // two calls expect 4.
    const auto expectScalar = [this](const auto& property, const char* function, double value) {
        const platform::GlCall call = send(property);
        EXPECT_STREQ(call.name, function);
        EXPECT_EQ(call.arguments[1].number, value);
    };
    expectScalar(TypedPropertyHolder<bool>(true), "glUniform1i", 1);
    expectScalar(TypedPropertyHolder<int>(-5), "glUniform1i", -5);
    expectScalar(TypedPropertyHolder<float>(0.5F), "glUniform1f", 0.5);
    expectScalar(TypedArrayPropertyHolder<TypedArrayProperty<float>>(4), "glUniform1fv", 4);
    expectScalar(TypedArrayPropertyHolder<TypedArrayProperty<int>>(4), "glUniform1iv", 4);
}

// The application may shrink the storage and leave the count as it was.
TEST_F(UniformCommands, readNoFurtherThanThereIs) {
    TypedArrayPropertyHolder<TypedArrayProperty<float>> array(4);
    // The count is still 4 and the storage holds 1, so the smaller number must be sent or GL would
    // read past the end.
    array.getArray().resize(1);
    EXPECT_EQ(send(array).arguments[1].number, 1);
}
