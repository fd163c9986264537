/*
 * Checks that a cache of OpenGL ES bindings leaves GL in the state that was asked for and yet
 * skips calls that would change nothing. A long random run of steps binds, enables, deletes and
 * recreates objects through the cache or changes GL behind it; after the binding steps GL itself
 * is asked for the result. A second test counts the calls for a program whose name is deleted.
 */
#include "renderer/gl_state/gl_bindings.h"

#include "platform/gles/call_capture.h"
#include "renderer/context/context.h"
#include "testing/gl_library.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <functional>
#include <memory>
#include <random>

using namespace Mirath::GraphicsEngine;

namespace {

struct Bindings : GLBindings {
    Bindings() { sizeBindingRecords(); }
};

GLuint get(GLenum name) {
    // Stays -1 if GL rejects the query; as an unsigned number that matches none of the values
    // compared with it.
    GLint value = -1;
    glGetIntegerv(name, &value);
    return static_cast<GLuint>(value);
}

GLuint getAttribute(GLuint index, GLenum name) {
    GLint value = -1;
    glGetVertexAttribiv(index, name, &value);
    return static_cast<GLuint>(value);
}

class GLBindingsTest : public testing::Test {
protected:
    GLBindingsTest() {
        // The library is chosen before the context is made, and the cache is created with the
        // context already current.
        chooseGlLibrary(zel_testing::GlLibrary::Recording);
        context.reset(createOffscreen(1, 1, {}, nullptr));
        context->makeCurrent();
        bindings = std::make_unique<Bindings>();
        makeBuffers();
        makeTextures();
    }

    void makeBuffers() { glGenBuffers(static_cast<GLsizei>(buffers.size()), buffers.data()); }
    void makeTextures() { glGenTextures(static_cast<GLsizei>(textures.size()), textures.data()); }

    unsigned pick(std::size_t count) { return static_cast<unsigned>(random() % count); }

    // Asking for the same once more reaches GL no more.
    void request(const std::function<void()>& operation) {
        operation();
        // The capture begins after the first call, so it sees just the repetition.
        platform::GlCallCapture capture;
        operation();
        EXPECT_TRUE(capture.take().empty());
    }

    void bindSomeBuffer() {
        const GLuint buffer = buffers[pick(buffers.size())];
        request([&] { bindings->bindArrayBuffer(buffer); });
        EXPECT_EQ(get(GL_ARRAY_BUFFER_BINDING), buffer);
        const GLuint elements = buffers[pick(buffers.size())];
        request([&] { bindings->bindElementArrayBuffer(elements); });
        EXPECT_EQ(get(GL_ELEMENT_ARRAY_BUFFER_BINDING), elements);
    }

    void bindSomeTexture() {
        const unsigned unit = pick(3);
        const GLuint texture = textures[pick(textures.size())];
        request([&] { bindings->bindTexture(unit, GL_TEXTURE_2D, texture); });
        EXPECT_EQ(get(GL_ACTIVE_TEXTURE), GL_TEXTURE0 + unit);
        EXPECT_EQ(get(GL_TEXTURE_BINDING_2D), texture);
    }

    void setSomeAttribute() {
        const unsigned index = pick(3);
        const auto size = static_cast<GLint>(1 + pick(4));
        // glVertexAttribPointer also stores the buffer bound to GL_ARRAY_BUFFER at that moment.
        // The cache must therefore notice another buffer even if index, size and stride are as
        // before.
        bindSomeBuffer();
        request([&] {
            bindings->vertexAttribPointer(index, size, GL_FLOAT, false, 32, nullptr);
            bindings->enableVertexAttribArray(index);
        });
        EXPECT_EQ(getAttribute(index, GL_VERTEX_ATTRIB_ARRAY_ENABLED), 1U);
        EXPECT_EQ(getAttribute(index, GL_VERTEX_ATTRIB_ARRAY_SIZE), static_cast<GLuint>(size));
        EXPECT_EQ(getAttribute(index, GL_VERTEX_ATTRIB_ARRAY_BUFFER_BINDING), get(GL_ARRAY_BUFFER_BINDING));
    }

    void dropSomeAttribute() {
        const unsigned index = pick(3);
        bindings->useConstantVertexAttrib(index);
        EXPECT_EQ(getAttribute(index, GL_VERTEX_ATTRIB_ARRAY_ENABLED), 0U);
    }

    // The driver gives the freed names to the next objects.
    void replaceObjects() {
        // A cache that still remembered the old names would take the new objects for bound and
        // skip the call, although GL unbinds what is deleted.
        bindings->deleteBuffers(static_cast<GLint>(buffers.size()), buffers.data());
        makeBuffers();
        bindings->deleteTextures(static_cast<GLint>(textures.size()), textures.data());
        makeTextures();
    }

    void runForeignCode() {
        // After the reset the cache may not rely on what it recorded; the direct calls below
        // change buffers, units and attributes that later steps pick from.
        bindings->resetGLBindings();
        EXPECT_EQ(get(GL_ARRAY_BUFFER_BINDING), 0U);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glActiveTexture(GL_TEXTURE2);
        glBindTexture(GL_TEXTURE_2D, textures[0]);
        glDisableVertexAttribArray(0);
        glVertexAttribPointer(1, 3, GL_SHORT, GL_TRUE, 0, nullptr);
    }

    std::unique_ptr<Context> context;
    std::unique_ptr<Bindings> bindings;
    std::array<GLuint, 4> buffers{};
    std::array<GLuint, 4> textures{};
    std::mt19937 random{3};
};

} // namespace

TEST_F(GLBindingsTest, bindWhatIsAskedForWhateverHappenedBefore) {
    const std::function<void()> steps[] = {
        [this] { bindSomeBuffer(); },    [this] { bindSomeTexture(); }, [this] { setSomeAttribute(); },
        [this] { dropSomeAttribute(); }, [this] { replaceObjects(); },  [this] { runForeignCode(); },
    };
    // With four buffers, four textures and three units or attributes, repeats and reused names are
    // frequent. The fixed seed gives the same steps in each run, and the loop ends at the first
    // failing one.
    for (int i = 0; i < 2000 && !HasFailure(); ++i)
        steps[pick(std::size(steps))]();
}

TEST_F(GLBindingsTest, useAProgramAgainWhoseNameWasDeleted) {
    const GLuint program = glCreateProgram();
    platform::GlCallCapture capture;
    capture.answerAll(0);
    const auto countUses = [&] {
        bindings->useProgram(program);
        bindings->useProgram(program);
        return std::ranges::count_if(capture.take(),
                                     [](const auto& call) { return call.is("glUseProgram"); });
    };
    EXPECT_EQ(countUses(), 1);
    // If the cache kept the name, the next count would be 0, and a new program of that name would
    // not be put to use.
    bindings->deleteProgram(program);
    EXPECT_EQ(countUses(), 1);
}
