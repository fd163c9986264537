/*
 * Checks what copies of shader and program properties retain and how a storage makes programs on
 * demand. Shaders go into programs, a clone of a program refers to the same shaders, and the
 * storage maps a number to a creator that it calls when the program is first asked for. Failures
 * in the storage are reported by exceptions and leave it usable.
 */
#include "scene_model/properties/program_storage.h"

#include "core/runtime/exception.h"

#include <gtest/gtest.h>

namespace Mirath::EngineModel {
namespace {

SmartPtr<ShaderProperty> makeShader(uint32_t type) {
    return SmartPtr<ShaderProperty>(new ExternalResourceShaderProperty(type, "Custom.vert"));
}

TEST(ShaderProperty, CopiesKeepWhatTheApplicationGave) {
    StringShaderProperty shader(ShaderType::Fragment, "void main() {}");
    EXPECT_THROW(static_cast<void>(shader.getDefinition(0)), Exception);
    shader.addDefinition("A");
    // Matches the 14 characters of the text, yet the clone starts again at 0 while its data size
    // still covers the text.
    shader.setSourceSize(14);

    const SmartPtr<Property> clone = shader.clone();
    const ShaderProperty& copy = *propertyCast<ShaderProperty>(*clone);
    EXPECT_EQ(copy.getDefinition(0), "A");
    EXPECT_EQ(copy.getSourceSize(), 0U);
    EXPECT_EQ(std::string(copy.getData(), copy.getDataSize()), "void main() {}");
    EXPECT_EQ(copy.getShaderType(), 1U);
    EXPECT_EQ(copy.getDataType(), 0U);
    EXPECT_EQ(makeShader(0)->getDataType(), 2U);
}

TEST(ProgramProperty, ClonesShareTheShaders) {
    const SmartPtr<ShaderProperty> vertex = makeShader(ShaderType::Vertex);
    const TransformFeedbackProgramPropertyHolder feedback({"b", "a"}, vertex);
    const SmartPtr<Property> clone = feedback.clone();
    auto* const copy = propertyCast<TransformFeedbackProgramProperty>(*clone);
    ASSERT_NE(copy, nullptr);
    // The cast goes by the visited kind, so looking for ProgramProperty alone passes a transform
    // feedback program by.
    EXPECT_EQ(propertyCast<ProgramProperty>(*clone), nullptr);
    EXPECT_EQ(copy->getShader(0), vertex);
    // Types without a shader, negative ones included, give an empty pointer rather than an
    // exception.
    for (const int type : {1, 2, -1})
        EXPECT_FALSE(copy->getShader(type)) << type;
    EXPECT_EQ(copy->getOutputAttrsList(), (std::vector<std::string>{"b", "a"}));
}

TEST(ProgramPropertyStorage, MakesEachProgramOnce) {
    ProgramPropertyStorageImplFactory storage;
    int made = 0;
    storage.registerCreator(3, [&made]() -> ProgramProperty* {
        if (++made == 1)
            throw Exception("not yet");
        return new ShaderHolderProgramProperty(makeShader(0), makeShader(1));
    });
    // The first creator for a number stays. Had this one replaced it, the program below would be
    // empty.
    storage.registerCreator(3, [] { return nullptr; });

    // The throw must not be stored as a result: the next call runs the creator again. That makes
    // two runs, and the third request is served from the storage, so the count stays at 2.
    EXPECT_THROW(static_cast<void>(storage.getProgramProperty(3)), Exception);
    const SmartPtr<ProgramProperty> program = storage.getProgramProperty(3);
    EXPECT_TRUE(program);
    EXPECT_EQ(storage.getProgramProperty(3), program);
    EXPECT_EQ(made, 2);

    // Asked twice, because a failed request must not leave an entry behind that the second one
    // would find.
    for (int i = 0; i < 2; ++i) {
        try {
            static_cast<void>(storage.getProgramProperty(-42));
            ADD_FAILURE() << "no creator, yet a program";
        } catch (const Runtime::Exception& exception) {
            EXPECT_EQ(exception.getAdditionalInformation(),
                      "FactoryErrorPolicyException - onUnknownType, aId - -42");
        }
    }
}

} // namespace
} // namespace Mirath::EngineModel
