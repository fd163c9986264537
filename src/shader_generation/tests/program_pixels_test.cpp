// Draws the same things with generated programs and with the built-in ones that are written by hand.

#define EGL_EGLEXT_PROTOTYPES
#define GL_GLEXT_PROTOTYPES
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
// After the functions' own types.
#include <GLES2/gl2ext.h>

#include "shader_generation/builtin_programs/shader_sources.h"
#include "shader_generation/tests/program_inputs.h"
#include "testing/gl_window.h"

#include <array>

namespace Mirath::UIEngine {

namespace {

using namespace EngineModel;
using Features = CachedProgramGenerator::Features;

// Side of the square window, and of the one-coloured picture that shows whether anything was
// drawn.
constexpr int pictureSize = 64;

// A slanted quad with a see-through picture, blended into a coloured window. All values are asymmetric.
class Painting {
public:
    // The window member is built before this body runs, which the GL and EGL calls below depend
    // on. Both textures stay bound to their own targets of unit 0, where samplers that are never
    // set look for them.
    Painting() {
        std::array<uint8_t, 8 * 8 * 4> texels;
        // A row has 8 * 4 = 32 bytes, so i / 32 is the row and each row shifts the pattern by 11,
        // wrapping at 256. Byte 32 becomes 1184 + 11 = 1195, stored as 171.
        for (std::size_t i = 0; i < texels.size(); ++i)
            texels[i] = static_cast<uint8_t>(i * 37 + i / 32 * 11);
        const GLuint texture = createTexture(GL_TEXTURE_2D);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 8, 8, 0, GL_RGBA, GL_UNSIGNED_BYTE, texels.data());

        // The same picture as the image of another producer.
        createTexture(GL_TEXTURE_EXTERNAL_OES);
        const EGLImageKHR image = eglCreateImageKHR(
            eglGetCurrentDisplay(), eglGetCurrentContext(), EGL_GL_TEXTURE_2D_KHR,
            reinterpret_cast<EGLClientBuffer>(static_cast<std::uintptr_t>(texture)), nullptr);
        // Acts on the texture that createTexture has just left bound to the external target.
        glEGLImageTargetTexture2DOES(GL_TEXTURE_EXTERNAL_OES, image);
    }

    // Sets the program, uniforms, attributes, clear colour and blending anew on each call, so that
    // two pictures differ only by their shaders.
    zel_testing::Picture draw(const ShaderTexts& texts, bool premultiplied) {
        program = glCreateProgram();
        zel_testing::attachShader(program, GL_VERTEX_SHADER, texts.vertex);
        zel_testing::attachShader(program, GL_FRAGMENT_SHADER, texts.fragment);
        glLinkProgram(program);
        glUseProgram(program);
        // Needs the linked program for its locations and the current one for its values, so it
        // follows both calls.
        setUniforms();
        setVertices();
        glClearColor(0.2f, 0.5f, 0.3f, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glEnable(GL_BLEND);
        // A premultiplied colour already contains its alpha and must not be multiplied again. The
        // alpha channel is blended alike in both cases: over the window's 1 it gives a + 1 * (1 -
        // a) = 1.
        glBlendFuncSeparate(premultiplied ? GL_ONE : GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                            GL_ONE_MINUS_SRC_ALPHA);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR)) << texts.vertex << texts.fragment;
        return window.drawn();
    }

private:
    static GLuint createTexture(GLenum target) {
        GLuint texture = 0;
        glGenTextures(1, &texture);
        glBindTexture(target, texture);
        // The default filter wants mipmaps. With level 0 alone the texture would be incomplete
        // without this.
        glTexParameteri(target, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        return texture;
    }

    // A uniform that the program lacks has location -1, which glUniform calls ignore, so one list
    // serves all programs.
    void setUniforms() const {
        const auto location = [this](const char* name) { return glGetUniformLocation(program, name); };
        // Column by column: the corner (1, 1) goes to x = 0.8 - 0.2 + 0.05 = 0.65 and y = 0.1 +
        // 0.7 - 0.1 = 0.7.
        const float transform[] = {0.8f, 0.1f, 0, 0, -0.2f, 0.7f, 0, 0, 0, 0, 1, 0, 0.05f, -0.1f, 0, 1};
        glUniformMatrix4fv(location("QEWorldViewProjection"), 1, GL_FALSE, transform);
        glUniform4f(location("QETextureRect"), 0.25f, 0.25f, 0.5f, 0.75f);
        glUniform4f(location("QEColor"), 0.5f, 0.25f, 0.75f, 0.6f);
        glUniform1f(location("QEOpacity"), 0.7f);
        // Two bones, row by row: a turn with a shift, and a shift.
        const float bones[] = {0, -1, 0, 0.2f, 1, 0, 0, 0.1f, 0, 0, 1, 0,
                               1, 0,  0, 0.3f, 0, 1, 0, 0,    0, 0, 1, 0};
        // Each row ends with its shift, so the first bone takes (1, 0) to (0.2, 1.1).
        glUniform4fv(location("QEMatrixes"), 6, bones);
    }

    void setVertices() const {
        setAttribute("QEPositions", 3, {-1, -1, 0, 1, -1, 0, -1, 1, 0, 1, 1, 0});
        setAttribute("QETextureCoords", 2, {0, 0, 1, 0, 0, 1, 1, 1});
        setAttribute("QEBones", 4, {0, 1, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0, 0, 0, 1});
        // The weights of each vertex add up to 1. The third vertex names bone 0 twice, 0.25 +
        // 0.25, and the fourth uses the last of the four places.
        setAttribute("QEWeights", 4,
                     {0.75f, 0.25f, 0, 0, 1, 0, 0, 0, 0.5f, 0.25f, 0.25f, 0, 0.5f, 0, 0, 0.5f});
    }

    void setAttribute(const char* name, int components, const std::vector<float>& values) const {
        const GLint location = glGetAttribLocation(program, name);
        // Programs without skinning have no QEBones, for example, and -1 is no valid attribute
        // index.
        if (location < 0)
            return;
        GLuint buffer = 0;
        glGenBuffers(1, &buffer);
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
        glBufferData(GL_ARRAY_BUFFER, values.size() * sizeof(float), values.data(), GL_STATIC_DRAW);
        // Remembers the buffer bound at this moment, so the next attribute can bind its own. The
        // null pointer is an offset of zero into it.
        glVertexAttribPointer(location, components, GL_FLOAT, GL_FALSE, 0, nullptr);
        glEnableVertexAttribArray(location);
    }

    zel_testing::GlWindow window{pictureSize, pictureSize};
    GLuint program = 0;
};

ShaderTexts getBuiltin(std::string_view vertex, std::string_view fragment) {
    return {std::string(BuiltinShaderSources::find(vertex)),
            std::string(BuiltinShaderSources::find(fragment))};
}

} // namespace

TEST(ProgramPixels, AreThoseOfTheBuiltinPrograms) {
    struct Case {
        Features features;
        std::string vertex;
        std::string fragment;
    };
    const Features picture{.hasTexture = true, .hasTextureRect = true, .hasTextureCoords = true};
    const Features skin{
        .hasTexture = true, .hasTextureCoords = true, .hasOpacity = true, .hasSkinning = true};
    Features faded = picture;
    faded.hasOpacity = true;
    Features premultiplied = faded;
    premultiplied.premultiplied = true;
    Features video = faded;
    video.hasExternalTexture = true;
    std::vector<Case> cases = {
        {picture, "RectUVTransform.vert", "Texture.frag"},
        {faded, "RectUVTransform.vert", "TextureOpacity.frag"},
        {premultiplied, "RectUVTransform.vert", "TextureOpacityPremult.frag"},
        {video, "RectUVTransform.vert", "VideoTexture.frag"},
        {{.hasColor = true, .hasOpacity = true}, "WorldViewProjection.vert", "Color.frag"},
        {skin, "SkeletalAnimationTexture.vert", "TextureOpacity.frag"},
    };
    // Each pass works on a copy, so the blend mode starts from the same value twice and goes up in
    // step with the names. The second pass yields TextureOpacityPremultiplyBlendAdd.frag, for
    // example.
    for (Features blended : {faded, premultiplied}) {
        blended.hasColor = true;
        for (const char* mode : {"One", "Add", "Multiply"}) {
            const std::string prefix = blended.premultiplied ? "TextureOpacityPremultiply" : "TextureOpacity";
            cases.push_back({blended, "RectUVTransform.vert", prefix + "Blend" + mode + ".frag"});
            ++blended.blendMode;
        }
    }

    Painting painting;
    for (const auto& [features, vertex, fragment] : cases) {
        SCOPED_TRACE(vertex + " " + fragment);
        const auto expected = painting.draw(getBuiltin(vertex, fragment), features.premultiplied);
        // Two empty windows would be equal as well, so the expected picture must differ from one
        // filled with its own corner pixel.
        EXPECT_FALSE(expected == zel_testing::Picture(pictureSize, pictureSize, expected.at(0, 0)))
            << "nothing was drawn";
        for (const bool gles30 : {false, true}) {
            const auto drawn = painting.draw(generateShaders(features, gles30), features.premultiplied);
            EXPECT_TRUE(zel_testing::samePicture(expected, drawn));
        }
    }
}

} // namespace Mirath::UIEngine
