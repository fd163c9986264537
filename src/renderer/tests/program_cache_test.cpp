/*
 * Checks how shader programs are compiled, linked, stored and reused by the caches of a render. A
 * test builds a program property from shaders given as text or by resource name, gets its cache
 * with createCache or obtainCache, and then looks at the cache, the recorded GL calls, the debug
 * log or the programs stored at the provider. The provider serves both ends: it holds the sources
 * behind the names and takes the linked programs, under a pair that tells the two shaders apart.
 */
#include "core/logging/appender_android.h"
#include "core/logging/logging.h"
#include "platform/gles/call_capture.h"
#include "platform/log/log_capture.h"
#include "renderer/caches/cache_creation.h"
#include "renderer/caches/programs/render_shader_cache.h"
#include "renderer/caches/programs/trans_feedback_program_cache.h"
#include "testing/engine/refusal.h"
#include "testing/engine/render_window.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Mirath::GraphicsEngine;
using namespace Mirath::EngineModel;
using Mirath::System::refusalOf;
using Mirath::System::SmartPtr;

namespace {

// The tests count on this text: it has one attribute and two uniforms, since the array matrices
// counts once, and the varying moved is the one that transform feedback writes.
const std::string vertexSource = R"(attribute vec4 position;
uniform mat4 matrices[3];
uniform float scale;
varying vec4 moved;
void main() { moved = matrices[0] * position + matrices[2] * position; gl_Position = moved * scale; })";
const std::string fragmentSource = "void main() { gl_FragColor = vec4(1.0); }";

using Shader = SmartPtr<ShaderProperty>;

// The property carries the source itself, so nothing is asked of the provider's shaders.
Shader text(uint32_t type, const std::string& source) {
    return Shader(new StringShaderProperty(type, source));
}
// Carries only a name; the source is looked up in the provider's shaders, and a name without an
// entry there makes the link fail.
Shader resource(uint32_t type, const std::string& name) {
    return Shader(new ExternalResourceShaderProperty(type, name));
}

class ProgramCache : public testing::Test {
protected:
    // The order counts: the library is chosen before the window brings up a render, and the
    // sources are in place before a test asks for a cache.
    ProgramCache() {
        chooseGlLibrary(zel_testing::GlLibrary::Recording);
        window = std::make_unique<RenderWindow>(8, 8, true);
        window->provider->shaders = {{"vertex", vertexSource}, {"fragment", fragmentSource}};
    }

    std::unique_ptr<RenderWindow> window;
};

// The debug log while it lives.
class DebugLog {
public:
    DebugLog() {
        Mirath::Logging::Logging::setDebugInfoEnabled(true);
        Mirath::Logging::getModule("Render").setAppenders({appender});
    }
    // The flag holds for the whole logging, so it is turned off again for the tests that follow.
    ~DebugLog() { Mirath::Logging::Logging::setDebugInfoEnabled(false); }

    // Lines after another, wherever they begin.
    [[nodiscard]] bool holds(const std::vector<std::string>& lines) const {
        // The lines must match consecutive records, but each needs only to be contained in its
        // record, so whatever the appender puts around the text does no harm.
        const std::vector<platform::LogRecord> records = capture.records();
        return std::search(records.begin(), records.end(), lines.begin(), lines.end(),
                           [](const platform::LogRecord& record, const std::string& line) {
                               return record.text.find(line) != std::string::npos;
                           }) != records.end();
    }

private:
    SmartPtr<Mirath::Logging::Appender> appender{new Mirath::Logging::AppenderAndroid()};
    platform::LogCapture capture;
};

// As holds looks for substrings, a frame line longer than fifty signs would match too.
const std::string stars(50, '*');
const std::string dashes(50, '-');

} // namespace

TEST_F(ProgramCache, keepsProgramsOfNamedShadersBetweenRuns) {
    // This reference is used across every restartRender below, so the provider and its map have to
    // outlive the render.
    auto& programs = window->provider->programs;
    // Links in a renderer of its own, as after a start; answers whether that took a compiler.
    const auto compiles = [this](const Shader& vertex, const Shader& fragment) {
        // A new render has no linked program left, so the link has to come either from the
        // provider's map or from the compiler.
        window->restartRender();
        ShaderHolderProgramProperty program(vertex, fragment);
        // Begins after the restart, so that only the calls for this program are counted.
        platform::GlCallCapture capture;
        RenderProgramCache& cache = createCache(*window->render, static_cast<ProgramProperty&>(program));
        EXPECT_TRUE(cache.isLinked());
        EXPECT_EQ(cache.getAttributeCount(), 1U);
        EXPECT_EQ(cache.getUniformCount(), 2U);
        cache.use(*window->render);
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
        const std::vector<platform::GlCall> calls = capture.take();
        // A program taken from the map is loaded as a whole; a single compile call means that it
        // was not used.
        return std::ranges::any_of(calls, [](const auto& call) { return call.is("glCompileShader"); });
    };
    // Makes a new property each time, because a shader property keeps its cache, and that would
    // belong to the render before.
    const auto namedVertex = [] { return resource(ShaderType::Vertex, "vertex"); };
    const auto namedFragment = [] { return resource(ShaderType::Fragment, "fragment"); };

    EXPECT_TRUE(compiles(namedVertex(), namedFragment()));
    ASSERT_TRUE(programs.contains({"vertex", "fragment"}));
    EXPECT_FALSE(compiles(namedVertex(), namedFragment()));

    // The driver no longer takes what it once gave.
    std::vector<char>& stored = programs[{"vertex", "fragment"}];
    // The reference above stays on the same map entry, so bytes that are stored anew show up in
    // it, and their number must come back to this size.
    const std::size_t size = stored.size();
    // Garbage of half the size, then of 4, 3 and 0 bytes. Each must lead to a normal compile that
    // replaces the entry, so that the next run does without the compiler again.
    for (const std::size_t left : {size / 2, std::size_t(4), std::size_t(3), std::size_t(0)}) {
        stored.resize(left);
        std::ranges::fill(stored, 'x');
        EXPECT_TRUE(compiles(namedVertex(), namedFragment())) << left;
        EXPECT_EQ(stored.size(), size);
        EXPECT_FALSE(compiles(namedVertex(), namedFragment())) << left;
    }

    // A fragment shader given as text does not prevent storing: its source takes the place of the
    // name in the key.
    EXPECT_TRUE(compiles(namedVertex(), text(ShaderType::Fragment, fragmentSource)));
    EXPECT_FALSE(compiles(namedVertex(), text(ShaderType::Fragment, fragmentSource)));
    EXPECT_TRUE(programs.contains({"vertex", fragmentSource}));
    // With the vertex shader given as text nothing is stored, so the second run compiles as well
    // and the map stays at the two entries made above.
    EXPECT_TRUE(compiles(text(ShaderType::Vertex, vertexSource), namedFragment()));
    EXPECT_TRUE(compiles(text(ShaderType::Vertex, vertexSource), namedFragment()));
    EXPECT_EQ(programs.size(), 2U);
}

TEST_F(ProgramCache, listsVariablesUnderBothNames) {
    ShaderHolderProgramProperty program(text(ShaderType::Vertex, R"(#version 300 es
in vec4 position;
uniform vec4 colors[4];
uniform float scale;
void main() { gl_Position = position * scale + colors[gl_VertexID]; })"),
                                        text(ShaderType::Fragment, "#version 300 es\nvoid main() {}"));
    RenderProgramCache& cache = createCache(*window->render, static_cast<ProgramProperty&>(program));
    ASSERT_EQ(cache.getAttributeCount(), 1U); // gl_VertexID is none
    EXPECT_EQ(cache.getAttribute(0).name, "position");
    ASSERT_EQ(cache.getUniformCount(), 2U);
    // The driver is free to list the uniforms in either order, so the array is searched for first;
    // with two uniforms, 1 - array is the other one.
    const std::size_t array = cache.getUniform(0).name == "colors" ? 0 : 1;
    EXPECT_EQ(cache.getUniform(array).reportedName, "colors[0]");
    EXPECT_EQ(cache.getUniform(array).size, 4);
    EXPECT_EQ(cache.getUniform(1 - array).reportedName, "scale");

    int location = -1;
    // Looking up works by the bare name only; the form with [0] that GL reports is not found.
    EXPECT_TRUE(cache.findUniformLocation("colors", location));
    EXPECT_EQ(location, cache.getUniform(array).location);
    EXPECT_FALSE(cache.findUniformLocation("colors[0]", location));
}

TEST_F(ProgramCache, refusesAShaderThatDoesNotCompile) {
    const std::string wrong = "void main() { nonsense }";
    const Shader vertex = text(ShaderType::Vertex, wrong);
    ShaderHolderProgramProperty program(vertex, resource(ShaderType::Fragment, "fragment"));
    // Has to exist before the first use, or the messages of the failure would not be recorded.
    const DebugLog log;
    const auto use = [&] {
        obtainCache(*window->render, static_cast<ProgramProperty&>(program)).use(*window->render);
    };
    // The second attempt must be refused like the first: a failed compile may not count as done
    // just because the cache object exists by now.
    for (int attempt = 0; attempt < 2; ++attempt)
        EXPECT_EQ(refusalOf(use), "RenderShaderCache error: Shader compilation error, additional information "
                                  "in Debug configuration");
    EXPECT_FALSE(program.getCache()->isValid());
    EXPECT_FALSE(vertex->getCache()->isValid());
    EXPECT_EQ(vertex->getSourceSize(), wrong.size());
    EXPECT_TRUE(log.holds({stars, "!!!!! Shader compilation error !!!!!", dashes, "Shader info:", wrong,
                           dashes, "Shader source:", wrong, dashes, "Compilation error:", "", stars}));
}

// The driver has both texts in its cache by then.
TEST_F(ProgramCache, refusesShadersThatAreMeantForTheOtherStage) {
    const auto use = [&](const std::string& vertex, const std::string& fragment) {
        ShaderHolderProgramProperty program(text(ShaderType::Vertex, vertex),
                                            text(ShaderType::Fragment, fragment));
        obtainCache(*window->render, static_cast<ProgramProperty&>(program)).use(*window->render);
    };
    use(vertexSource, fragmentSource);
    // The swapped text writes gl_FragColor in a vertex shader, where GLSL has no such variable, so
    // it must fail although the same text has just compiled for the other stage.
    EXPECT_NE(refusalOf([&] { use(fragmentSource, vertexSource); }).find("compilation error"),
              std::string::npos);
}

// Whoever draws asks first: the program before would stay in use.
TEST_F(ProgramCache, saysThatAProgramDidNotLink) {
    ShaderHolderProgramProperty program(resource(ShaderType::Vertex, "vertex"),
                                        resource(ShaderType::Fragment, "missing"));
    const DebugLog log;
    RenderProgramCache& cache = createCache(*window->render, static_cast<ProgramProperty&>(program));
    // The two answers differ here: a failed link leaves the cache valid, so only isLinked tells
    // whether there is a program to draw with.
    EXPECT_TRUE(cache.isValid());
    EXPECT_FALSE(cache.isLinked());
    EXPECT_TRUE(log.holds({stars, "!!!!! Program link error !!!!!", dashes, "Link error: ", stars}));
    EXPECT_TRUE(window->provider->programs.empty());

    // The application has it by now.
    const std::uint64_t generation = cache.getLinkGeneration();
    window->provider->shaders["missing"] = fragmentSource;
    // Both are invalidated, the shader so that its source is read again and the program so that
    // the next use links again.
    program.getShader(ShaderType::Fragment)->invalidate();
    program.invalidate();
    cache.use(*window->render);
    EXPECT_TRUE(cache.isLinked());
    // A new link can move attributes and uniforms, so locations read under the older generation no
    // longer count.
    EXPECT_GT(cache.getLinkGeneration(), generation);
}

TEST_F(ProgramCache, replacesShadersThatWereMadeAnew) {
    const Shader vertex = text(ShaderType::Vertex, vertexSource);
    ShaderHolderProgramProperty program(vertex, text(ShaderType::Fragment, fragmentSource));
    RenderProgramCache& cache = createCache(*window->render, static_cast<ProgramProperty&>(program));
    // Takes the compiled shader away from its property; killDeadCaches then clears up, and use has
    // to compile the vertex shader anew for the same program.
    vertex->setCache(SmartPtr<Cache>());
    window->render->killDeadCaches();
    program.invalidate();
    cache.use(*window->render);
    EXPECT_TRUE(cache.isLinked());

    // The program was made current by use, which is how its GL name is found here.
    GLint name = 0;
    glGetIntegerv(GL_CURRENT_PROGRAM, &name);
    GLint attached = 0;
    glGetProgramiv(static_cast<GLuint>(name), GL_ATTACHED_SHADERS, &attached);
    // The new vertex shader must take the old one's place: OpenGL ES attaches no second shader of
    // the same type to a program.
    EXPECT_EQ(attached, 2);
}

// With varyings, the same two shaders make another program. Drivers differ in whether it needs the second
// one.
TEST_F(ProgramCache, linksProgramsThatWriteVaryings) {
    for (const Shader& fragment : {Shader(), resource(ShaderType::Fragment, "fragment")}) {
        TransformFeedbackProgramPropertyHolder program({"moved"}, resource(ShaderType::Vertex, "vertex"),
                                                       fragment);
        platform::GlCallCapture capture;
        createCache(*window->render, static_cast<TransformFeedbackProgramProperty&>(program));
        const std::vector<platform::GlCall> calls = capture.take();
        // The name of the program is taken from the first argument of the recorded link call, so
        // the checks below ask GL about exactly the program that was linked.
        const auto link =
            std::ranges::find_if(calls, [](const auto& call) { return call.is("glLinkProgram"); });
        ASSERT_NE(link, calls.end());
        const auto name = static_cast<GLuint>(link->arguments[0].bits);
        const auto get = [name](GLenum parameter) {
            GLint value = 0;
            glGetProgramiv(name, parameter, &value);
            return value;
        };
        EXPECT_EQ(get(GL_ATTACHED_SHADERS), fragment ? 2 : 1);
        if (fragment) {
            EXPECT_EQ(get(GL_LINK_STATUS), GL_TRUE);
            EXPECT_EQ(get(GL_TRANSFORM_FEEDBACK_VARYINGS), 1);
            EXPECT_EQ(get(GL_TRANSFORM_FEEDBACK_BUFFER_MODE), GL_INTERLEAVED_ATTRIBS);
        }
    }
    // Not stored even with both shaders named: the key holds nothing of the varyings, so the entry
    // would be taken for the plain program of the same shaders.
    EXPECT_TRUE(window->provider->programs.empty());
}
