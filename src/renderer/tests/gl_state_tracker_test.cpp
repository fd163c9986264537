/*
 * Checks which GL calls a state tracker makes when draws request some states and leave the rest at
 * base values. A draw is played as requests followed by restoreUnrequested(), with no actual
 * drawing. GLModel captures the calls, replays them into a map of current values and counts them,
 * so the tests can compare both the resulting state and the number of calls.
 */
#include "renderer/gl_state/gl_state_tracker.h"

#include "platform/gles/call_capture.h"
#include "renderer/context/gles_library.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <map>
#include <random>
#include <string>

using namespace Mirath::GraphicsEngine;
using platform::GlCall;

namespace {

using Values = std::vector<double>;

// The states that the tracker's calls have left in GL.
class GLModel {
public:
    GLModel() {
        chooseGlLibrary(zel_testing::GlLibrary::Recording);
        loadLibrary();
        capture.answerAll(0);
    }

    // Takes over the calls since the last time and returns how many there were.
    std::size_t update() {
        const std::vector<GlCall> calls = capture.take();
        // A later call of the same function overwrites the earlier one, as in GL. Arguments are
        // kept under the function's name; glEnable and glDisable share an entry under the
        // capability's number instead: glEnable(GL_BLEND) sets "3042" to {1}, glDisable(GL_BLEND)
        // to {0}.
        for (const GlCall& call : calls) {
            std::string state = call.name;
            Values values;
            for (const platform::GlArgument& argument : call.arguments)
                values.push_back(argument.number);
            if (call.is("glEnable") || call.is("glDisable")) {
                state = std::to_string(int(values[0]));
                values = {call.is("glEnable") ? 1.0 : 0.0};
            }
            states[state] = values;
        }
        return calls.size();
    }

    // A state that was not set yet gives an empty list, which equals none of the expected values.
    const Values& get(const std::string& state) { return states[state]; }
    const Values& get(GLenum capability) { return states[std::to_string(capability)]; }

private:
    platform::GlCallCapture capture;
    std::map<std::string, Values> states;
};

} // namespace

TEST(GLStateTracker, bringsEveryStateToItsBaseValueAtTheFirstDraw) {
    GLModel gl;
    GLStateTracker tracker;
    tracker.registerAll();
    tracker.request<GLState::Blending>(true);
    tracker.restoreUnrequested();
    // Six capabilities and ten functions with values of their own, one call for each, although
    // only blending was requested.
    EXPECT_EQ(gl.update(), 16U);
    const std::pair<GLenum, double> capabilities[] = {{GL_BLEND, 1},     {GL_DEPTH_TEST, 1},
                                                      {GL_CULL_FACE, 0}, {GL_STENCIL_TEST, 0},
                                                      {GL_DITHER, 0},    {GL_RASTERIZER_DISCARD, 0}};
    for (const auto& [capability, expected] : capabilities)
        EXPECT_EQ(gl.get(capability), Values{expected}) << capability;
    EXPECT_EQ(gl.get("glLineWidth"), Values{1});
    EXPECT_EQ(gl.get("glDepthMask"), Values{1});
    EXPECT_EQ(gl.get("glCullFace"), Values{GL_BACK});
    EXPECT_EQ(gl.get("glFrontFace"), Values{GL_CCW});
    EXPECT_EQ(gl.get("glColorMask"), (Values{1, 1, 1, 1}));
    EXPECT_EQ(gl.get("glBlendFuncSeparate"),
              (Values{GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA}));
    EXPECT_EQ(gl.get("glBlendEquationSeparate"), (Values{GL_FUNC_ADD, GL_FUNC_ADD}));
    EXPECT_EQ(gl.get("glStencilMask"), Values{0xFFFFFFFF});
    EXPECT_EQ(gl.get("glStencilFunc"), (Values{GL_ALWAYS, 0, 0xFFFFFFFF}));
    EXPECT_EQ(gl.get("glStencilOp"), (Values{GL_KEEP, GL_KEEP, GL_KEEP}));
}

// Whatever drawables request, each draws with its requests and the base values of all else.
TEST(GLStateTracker, drawsWithExactlyWhatWasRequested) {
    GLModel gl;
    GLStateTracker tracker;
    tracker.registerAll();
    tracker.restoreUnrequested();
    gl.update();
    std::mt19937 random(3);
    const auto chance = [&random](unsigned one) { return random() % one == 0; };

    bool baseDepthTest = true;
    for (int draw = 0; draw < 2000; ++draw) {
        // What the draw must end up with: base values first, replaced below by what is requested.
        // A request may also equal the base value.
        double blending = 0, lineWidth = 1, depthTest = baseDepthTest;
        Values colorMask{1, 1, 1, 1};
        if (chance(2)) {
            blending = chance(2);
            tracker.request<GLState::Blending>(blending != 0);
        }
        if (chance(2)) {
            lineWidth = 1 + random() % 3;
            tracker.request<GLState::LineWidth>(float(lineWidth));
        }
        if (chance(2)) {
            depthTest = chance(2);
            tracker.request<GLState::DepthTest>(depthTest != 0);
        }
        if (chance(3)) {
            colorMask = {1, 0, 1, 0};
            tracker.request<GLState::ColorMask>({true, false, true, false});
        }
        if (chance(10)) { // the drawable could not be drawn
            // Dropped requests must leave no trace in the draw, so the expectation goes back to
            // the base values.
            tracker.dropRequests();
            blending = 0, lineWidth = 1, depthTest = baseDepthTest, colorMask = {1, 1, 1, 1};
        }
        tracker.restoreUnrequested();
        gl.update();
        ASSERT_EQ(gl.get(GL_BLEND), Values{blending}) << draw;
        ASSERT_EQ(gl.get(GL_DEPTH_TEST), Values{depthTest}) << draw;
        ASSERT_EQ(gl.get("glLineWidth"), Values{lineWidth}) << draw;
        ASSERT_EQ(gl.get("glColorMask"), colorMask) << draw;
    }
}

TEST(GLStateTracker, callsGLOnlyForChanges) {
    GLModel gl;
    GLStateTracker tracker;
    tracker.registerAll();
    tracker.restoreUnrequested();
    gl.update();
    const GLState::BlendFunction::Value additive{GL_ONE, GL_ONE, GL_ONE, GL_ONE};
    // The first draw turns blending on and sets its function; the culling request equals what GL
    // has already. The same requests again need no call.
    for (const std::size_t expected : {2U, 0U, 0U}) {
        tracker.request<GLState::Blending>(true);
        tracker.request<GLState::BlendFunction>(additive);
        tracker.request<GLState::FaceCulling>(false); // its base value
        tracker.restoreUnrequested();
        EXPECT_EQ(gl.update(), expected);
    }
    // Without requests, blending and its function go back to their base values, once.
    for (const std::size_t expected : {2U, 0U}) {
        tracker.restoreUnrequested();
        EXPECT_EQ(gl.update(), expected);
    }
}

TEST(GLStateTracker, returnsToABaseValueThatWasChanged) {
    GLModel gl;
    GLStateTracker tracker;
    tracker.setBase<GLState::DepthTest>(false);
    tracker.registerAll();
    tracker.restoreUnrequested();
    gl.update();
    EXPECT_EQ(gl.get(GL_DEPTH_TEST), Values{0});
    tracker.request<GLState::DepthTest>(true);
    tracker.restoreUnrequested();
    // The first call ends the draw that requested the test. The second is a draw without requests
    // and must bring back the changed base, false, not the true that the tests above have as base.
    tracker.restoreUnrequested();
    gl.update();
    EXPECT_EQ(gl.get(GL_DEPTH_TEST), Values{0});
}

TEST(GLStateTracker, discardsNothingOnVersionTwo) {
    GLModel gl;
    // Loading in GLModel sets a version as well, so this one is set afterwards. Rasterizer discard
    // came with OpenGL ES 3.0: neither the request nor the return to the base may call GL.
    setLoadedVersion(GLESVersion2);
    GLStateTracker tracker;
    tracker.request<GLState::RasterizerDiscard>(true);
    tracker.restoreUnrequested();
    tracker.restoreUnrequested();
    EXPECT_EQ(gl.update(), 0U);
}
