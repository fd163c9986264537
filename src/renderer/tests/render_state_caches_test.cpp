/*
 * Checks which GL calls the caches of render state make, and how the engine's codes become GL
 * enums. A test sets up a property and gives it to apply, which brings GL to the base state,
 * records what the cache does and writes it as text; call writes the expected calls in the same
 * form. Comparing the texts fixes the order of the calls as well, and shows that a value equal to
 * the base is not sent.
 */
#include "renderer/caches/render_state_caches.h"

#include "platform/gles/call_capture.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/gl_state_codes.h"
#include "renderer/tests/drawing_render.h"
#include "scene_model/nodes/camera.h"
#include "testing/engine/refusal.h"

#include <gtest/gtest.h>

#include <sstream>

using namespace Mirath::GraphicsEngine;
using namespace Mirath::EngineModel;
using Mirath::System::refusalOf;

namespace {

// A GL call as the test writes it: the name and the arguments.
template <typename... Arguments>
std::string call(const char* name, Arguments... arguments) {
    // Every argument goes through double, so enums, integers and floats print as apply prints
    // them: call("glLineWidth", 3) gives "glLineWidth 3" and a line break. The stream's six digits
    // are enough for the enums used here.
    std::ostringstream text;
    text << name;
    ((text << ' ' << double(arguments)), ...);
    return text.str() + '\n';
}

class RenderStateCaches : public DrawingTest {
protected:
    // Culling needs a camera to draw with, as its mirroring decides which winding is the front.
    RenderStateCaches() { render.state.camera = &camera; }

    // What reaches GL when a draw asks for the state after one that asked for nothing.
    template <typename Property>
    std::string apply(Property& property) {
        auto& cache = obtainCache(render, property);
        // Called twice with no request in between: the first call still counts what the previous
        // apply asked for, the second finds nothing asked for and leaves GL at the base.
        render.getStateTracker().restoreUnrequested();
        render.getStateTracker().restoreUnrequested();
        // Starts only now, so that the calls which restore the base stay out of the text.
        platform::GlCallCapture capture;
        cache.apply(render);
        std::ostringstream text;
        for (const platform::GlCall& made : capture.take()) {
            text << made.name;
            for (const platform::GlArgument& argument : made.arguments)
                text << ' ' << argument.number;
            text << '\n';
        }
        return text.str();
    }

    Camera camera;
};

} // namespace

TEST_F(RenderStateCaches, blend) {
    AlphaBlendProperty blending;
    EXPECT_EQ(apply(blending), call("glEnable", GL_BLEND)) << "the rest is the base";
    // Four factors, for colour and alpha apart; each differs from the base, as do the equations
    // below, so both calls are expected besides glEnable.
    blending.setFactorsSeparate(BlendFactor::One, BlendFactor::Zero, BlendFactor::SourceAlphaSaturate,
                                BlendFactor::DestinationAlpha);
    blending.setBlendEquation(BlendEquation::Add, BlendEquation::ReverseSubtract);
    EXPECT_EQ(apply(blending),
              call("glEnable", GL_BLEND) +
                  call("glBlendFuncSeparate", GL_ONE, GL_ZERO, GL_SRC_ALPHA_SATURATE, GL_DST_ALPHA) +
                  call("glBlendEquationSeparate", GL_FUNC_ADD, GL_FUNC_REVERSE_SUBTRACT));

    // The colour is sent each time, whatever was sent before.
    blending.setBlendEquation(BlendEquation::Add, BlendEquation::Add);
    // Given only two factors, this also replaces the alpha factors from above: the expected call
    // has GL_ONE and GL_ONE_MINUS_SRC_ALPHA there. The equations are back at the base and are not
    // sent.
    blending.setFactors(BlendFactor::ConstantAlpha, BlendFactor::OneMinusConstantAlpha);
    blending.setBlendColor({0.25F, 0.5F, 0.75F, 1});
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(apply(blending), call("glEnable", GL_BLEND) +
                                       call("glBlendFuncSeparate", GL_CONSTANT_ALPHA,
                                            GL_ONE_MINUS_CONSTANT_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA) +
                                       call("glBlendColor", 0.25, 0.5, 0.75, 1));
}

TEST_F(RenderStateCaches, maskAndTest) {
    StencilProperty stencil;
    // The values are set while the property is still disabled; they must be kept without a call
    // and go out once it is enabled.
    stencil.setGlobalMask(0xF0);
    stencil.setFunction(StencilFunction::Equal, 1, 0xFF);
    stencil.setStencilOperation(StencilOperation::Keep, StencilOperation::Zero, StencilOperation::Replace);
    EXPECT_EQ(apply(stencil), "") << "disabled";
    stencil.setStencilPropertyEnabled(true);
    EXPECT_EQ(apply(stencil), call("glEnable", GL_STENCIL_TEST) + call("glStencilMask", 0xF0) +
                                  call("glStencilFunc", GL_EQUAL, 1, 0xFF) +
                                  call("glStencilOp", GL_KEEP, GL_ZERO, GL_REPLACE));

    ColorMaskProperty colors;
    colors.setWriteState(true, false, true, false);
    EXPECT_EQ(apply(colors), "") << "disabled";
    colors.setColorMaskingEnabled(true);
    // The flags are red, green, blue and alpha, so red and blue are written and the other two are
    // not.
    EXPECT_EQ(apply(colors), call("glColorMask", 1, 0, 1, 0));

    DepthProperty depth;
    EXPECT_EQ(apply(depth), call("glDisable", GL_DEPTH_TEST)) << "off is asked for too";
    // Writing is on in the base, which is why the apply above sent no glDepthMask; only turning it
    // off does.
    depth.setWriteEnabled(false);
    EXPECT_EQ(apply(depth), call("glDisable", GL_DEPTH_TEST) + call("glDepthMask", 0));
}

TEST_F(RenderStateCaches, rasterize) {
    CullFaceProperty culling;
    culling.setCullType(CullType::FrontAndBack);
    EXPECT_EQ(apply(culling), "") << "disabled";
    culling.setFaceCullingEnabled(true);
    const std::string culled = call("glEnable", GL_CULL_FACE) + call("glCullFace", GL_FRONT_AND_BACK);
    // Counterclockwise is the base and needs no call, so this line appears only when clockwise is
    // the outcome.
    const std::string clockwise = call("glFrontFace", GL_CW);
    EXPECT_EQ(apply(culling), culled);
    // Mirroring turns the winding of every triangle around on the screen, so the front has to turn
    // with it, or the wrong faces would be culled.
    camera.setMirrorY(true);
    EXPECT_EQ(apply(culling), culled + clockwise) << "mirrored";
    // Now two reversals cancel out, the property's and the camera's: the front is counterclockwise
    // again and glFrontFace is not called.
    culling.setFrontType(FrontType::Clockwise);
    EXPECT_EQ(apply(culling), culled) << "mirrored twice";
    // Only the camera changes here. The winding must therefore be worked out at each apply and not
    // kept with the property.
    camera.setMirrorY(false);
    EXPECT_EQ(apply(culling), culled + clockwise) << "one property, many cameras";

    LineWidthProperty lineWidth;
    lineWidth.setWidth(3);
    EXPECT_EQ(apply(lineWidth), call("glLineWidth", 3));
    // The width of 3 is still set, but a disabled property asks for nothing and leaves the line
    // width to the base.
    lineWidth.setLineWidthPropertyEnabled(false);
    EXPECT_EQ(apply(lineWidth), "");

    DitherProperty dithering;
    // A fresh GL context has dithering on, but the base has it off; so the default makes no call
    // and only turning it on does.
    EXPECT_EQ(apply(dithering), "");
    dithering.setDitherEnabled(true);
    EXPECT_EQ(apply(dithering), call("glEnable", GL_DITHER));

    DiscardRasterizerProperty discard;
    discard.setDiscardRasterizerEnabled(true);
    EXPECT_EQ(apply(discard), call("glEnable", GL_RASTERIZER_DISCARD));
}

// Runs each translator over a table of its codes. The expected enums are written out one by one,
// so an entry that slips by one place is noticed, and the failure names the code.
TEST(GLStateCodes, standForWhatTheirNamesSay) {
    const struct {
        // The four translators share this signature, which lets one loop serve all the tables.
        GLenum (*translate)(std::uint32_t);
        std::vector<std::pair<std::uint32_t, GLenum>> codes;
    } tables[] = {
        {getGLBlendFactor,
         {{BlendFactor::Zero, GL_ZERO},
          {BlendFactor::One, GL_ONE},
          {BlendFactor::SourceColor, GL_SRC_COLOR},
          {BlendFactor::OneMinusSourceColor, GL_ONE_MINUS_SRC_COLOR},
          {BlendFactor::DestinationColor, GL_DST_COLOR},
          {BlendFactor::OneMinusDestinationColor, GL_ONE_MINUS_DST_COLOR},
          {BlendFactor::SourceAlpha, GL_SRC_ALPHA},
          {BlendFactor::OneMinusSourceAlpha, GL_ONE_MINUS_SRC_ALPHA},
          {BlendFactor::DestinationAlpha, GL_DST_ALPHA},
          {BlendFactor::OneMinusDestinationAlpha, GL_ONE_MINUS_DST_ALPHA},
          {BlendFactor::ConstantColor, GL_CONSTANT_COLOR},
          {BlendFactor::OneMinusConstantColor, GL_ONE_MINUS_CONSTANT_COLOR},
          {BlendFactor::ConstantAlpha, GL_CONSTANT_ALPHA},
          {BlendFactor::OneMinusConstantAlpha, GL_ONE_MINUS_CONSTANT_ALPHA},
          {BlendFactor::SourceAlphaSaturate, GL_SRC_ALPHA_SATURATE}}},
        {getGLBlendEquation,
         {{BlendEquation::Add, GL_FUNC_ADD},
          {BlendEquation::Subtract, GL_FUNC_SUBTRACT},
          {BlendEquation::ReverseSubtract, GL_FUNC_REVERSE_SUBTRACT}}},
        {getGLStencilFunction,
         {{StencilFunction::Always, GL_ALWAYS},
          {StencilFunction::Never, GL_NEVER},
          {StencilFunction::Less, GL_LESS},
          {StencilFunction::LessOrEqual, GL_LEQUAL},
          {StencilFunction::Greater, GL_GREATER},
          {StencilFunction::GreaterOrEqual, GL_GEQUAL},
          {StencilFunction::Equal, GL_EQUAL},
          {StencilFunction::NotEqual, GL_NOTEQUAL}}},
        {getGLStencilOperation,
         {{StencilOperation::Keep, GL_KEEP},
          {StencilOperation::Zero, GL_ZERO},
          {StencilOperation::Replace, GL_REPLACE},
          {StencilOperation::Increment, GL_INCR},
          {StencilOperation::IncrementWrap, GL_INCR_WRAP},
          {StencilOperation::Decrement, GL_DECR},
          {StencilOperation::DecrementWrap, GL_DECR_WRAP},
          {StencilOperation::Invert, GL_INVERT}}},
    };
    for (const auto& [translate, codes] : tables) {
        for (const auto& [code, expected] : codes)
            EXPECT_EQ(translate(code), expected) << "code " << code;
    }
}

// The setters take any number; it is apply that refuses, when the code has to become a GL enum. So
// each step sets a value, applies the property and compares the message.
TEST_F(RenderStateCaches, refuseWhatOpenGLLacks) {
    AlphaBlendProperty blending;
    StencilProperty stencil;
    CullFaceProperty culling;
    // Stencil and culling start out disabled and would then make no calls, so they are enabled for
    // their codes to be used. Blending is on from the start.
    stencil.setStencilPropertyEnabled(true);
    culling.setFaceCullingEnabled(true);
    const auto refusal = [this](auto& property) {
        return refusalOf([&] { static_cast<void>(apply(property)); });
    };

    blending.setFactors(BlendFactor::One, 15);
    EXPECT_EQ(refusal(blending), "RenderAlphaBlendCache::getGLBlendFactor: unknown blend factor");
    // Puts the factors right before the equations are tried, since a refusal of the factor would
    // otherwise hide theirs. The stencil function and the cull type are put right below for the
    // same reason.
    blending.setFactors(BlendFactor::One, BlendFactor::Zero);
    blending.setBlendEquation(BlendEquation::Minimum, BlendEquation::Add);
    EXPECT_EQ(refusal(blending), "GL_MIN blend function not allowed under GLES2");
    // Minimum was refused as the colour equation; Maximum now stands in the alpha place, so both
    // arguments are shown to be checked.
    blending.setBlendEquation(BlendEquation::Add, BlendEquation::Maximum);
    EXPECT_EQ(refusal(blending), "GL_MAX blend function not allowed under GLES2");
    blending.setBlendEquation(5, BlendEquation::Add);
    EXPECT_EQ(refusal(blending),
              "RenderAlphaBlendCache::getGLBlendEquation: unknown blend equation function");
    stencil.setFunction(8, 0, 0);
    EXPECT_EQ(refusal(stencil), "RenderStencilCache:getGLStencilFunction: unknown stencil function");
    stencil.setFunction(StencilFunction::Always, 0, 0);
    // Only the third operation is wrong here: the message must come although the two before it are
    // accepted.
    stencil.setStencilOperation(0, 0, 8);
    EXPECT_EQ(refusal(stencil), "RenderStencilCache:getGLStencilOperation: unknown stencil operation");
    culling.setCullType(3);
    EXPECT_EQ(refusal(culling), "Incorrect CullFace type");
    culling.setCullType(CullType::Back);
    // The cull type is valid again, so this refusal can come only from the front type.
    culling.setFrontType(2);
    EXPECT_EQ(refusal(culling), "Incorrect FrontFace type");
}
